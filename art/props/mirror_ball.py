"""A ball of small mirrors that turns below the ceiling. It hangs from its origin."""
import numpy as np
from studio.materials import GLAZE, GLOW
from studio.models import prop
from studio.wood import Kit, at

TINTS = ("#FFFFFF", "#DDEFF5", "#FFE6C0", "#F6D0DC", "#CDE9DF", "#E9E2FF")


@prop
def mirror_ball():
    kit, radius, drop = Kit(seed=4), .17, .42
    kit.turned([(0, -.03), (.04, -.025), (.045, 0), (0, 0)], 10, .006, "#EFBF62", GLAZE, steps=1)
    kit.tube([(0, 0, -.02), (0, 0, radius - drop)], .007, 5, "#EFBF62", GLAZE, smooth=0)
    hanger = kit.build("MirrorBall", floor=False)
    ball, random = Kit(), np.random.default_rng(2)
    core = [(np.cos(t) * radius * .96, np.sin(t) * radius * .96) for t in np.linspace(-np.pi / 2, np.pi / 2, 11)]
    ball.turned(core, 14, 0, "#8FA3AE", GLAZE, place=at(z=-drop))
    for latitude in np.linspace(-66, 66, 7):
        ring = np.cos(np.radians(latitude)) * radius
        count = max(5, int(ring * 6.283 / .068))
        for i in range(count):
            turn = i * 360 / count + latitude
            size = 6.283 * ring / count * .45
            corners = [(-size, 0, -.022), (size, 0, -.022), (size, 0, .022), (-size, 0, .022)]
            ball.piece(corners, [(0, -1, 0)] * 4, [(0, 0)] * 4, [(0, 1, 2, 3)], TINTS[random.integers(6)],
                       GLOW if random.random() < .3 else GLAZE,
                       place=at(z=-drop) @ at(turn_z=turn) @ at(turn_x=-latitude) @ at(y=-radius))
    return [hanger, ball.build("Ball", floor=False, pivot=(0, 0, -drop), parent=hanger)]
