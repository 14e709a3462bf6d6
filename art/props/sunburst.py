"""A sun of painted boards on the hangout's wall. The origin lies on the wall, in its middle."""
import numpy as np
from studio.colours import CORAL
from studio.materials import GLAZE, GLOW, WOOD
from studio.models import prop
from studio.wood import Kit, at, circle


@prop
def sunburst():
    rays = Kit()
    for i in range(16):                                          # long and short ones by turns, with round tips
        long, wide = (.62, .082) if i % 2 else (.50, .064)
        tip = [(long - wide + wide * np.sin(t), wide * np.cos(t)) for t in np.linspace(0, np.pi, 8 if i % 2 else 7)]
        rays.cutout([(.20, -.034), *tip[::-1], (.20, .034)], .025, .008, CORAL if i % 2 else "#F0AC4E", WOOD,
                    place=at(y=-.016, turn_y=i * 22.5), glued=True)
    face = Kit()
    face.cutout(circle(.21, 24), .05, .018, CORAL, WOOD, place=at(y=-.03), glued=True)
    face.cutout(circle(.15, 20), .05, 0, "#FFE9A8", GLOW, place=at(y=-.045), glued=True)
    for side in (-1, 1):
        face.turned([(.017, 0), (.014, .004), (0, .006)], 10, 0, "#7A4A3A", GLAZE, place=at(side * .055, -.069, .025, turn_x=90))
        face.turned([(.024, 0), (.020, .003), (0, .004)], 10, 0, CORAL, GLAZE, place=at(side * .092, -.069, -.022, turn_x=90))
    smile = [(x, -.072, -.035 + 9 * x * x) for x in np.linspace(-.045, .045, 6)]
    face.tube(smile, .006, 5, "#7A4A3A", GLAZE, smooth=0)
    body = rays.build("Sunburst", floor=False)
    return [body, face.build("Face", floor=False, pivot=(0, -.045, 0), parent=body)]
