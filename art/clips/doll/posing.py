"""On the catwalk: how dolls stand there to be admired. Each begins and ends in the everyday pose."""
import numpy as np
from studio.clips import clip
from studio.motion import between, wave
from studio.poses import stand


@clip(3.6)
def posing_as_a_star(f, t, phase):
    """One mitten at the hip, the other one high up, a long look round, and a wink."""
    on = between(t, (0, 0), (.40, 1), (3.0, 1), (3.5, 0))
    look = between(t, (.5, 0), (.9, -1), (1.5, -1), (2.1, 1), (2.9, 1), (3.4, 0))
    sway = on * wave(t, .8)
    stand(f)
    f.pelvis((-.024 * on, -.005 - .004 * on, 0), 0, 8 * on, 5 * on + sway)
    f.spine(x=-5 * on, y=-6 * on, z=-9 * on)
    f.head(x=2 - 7 * on, y=16 * look, z=7 * look)
    f.feet()
    f.arm("R", -4, 8, -24 + 74 * on + 5 * sway, 16 - 8 * on)
    f.hand("L", (.225, -.075, .100), elbow=(1, -.2, -.5), share=on)
    f.moods["smile"] = on
    f.moods["blink"] = between(t, (2.2, 0), (2.28, 1), (2.40, 1), (2.50, 0))


@clip(3.6)
def curtsying(f, t, phase):
    """A deep bow with open arms, and up again, very pleased."""
    on = between(t, (0, 0), (.45, 1), (2.9, 1), (3.5, 0))
    low = between(t, (.35, 0), (.95, 1), (1.35, 1), (1.85, 0))
    proud = between(t, (1.6, 0), (2.0, 1), (2.9, 1), (3.4, 0))
    stand(f)
    f.pelvis((0, -.005 - .030 * low, -.010 * low), 5 * low, 0, 0)
    f.spine(x=17 * low - 6 * proud, z=3 * proud * wave(t, .9))
    f.head(x=2 + 15 * low - 8 * proud, z=6 * proud * wave(t, .9, -.05))
    f.feet()
    for hand in "LR":
        f.arm(hand, -4 + 12 * low, 8, -24 + 40 * on - 8 * low, 16 - 6 * on)
    f.moods["smile"] = on
    f.moods["blink"] = between(t, (.6, 0), (.8, 1), (1.4, 1), (1.6, 0))


@clip(3.6, stands=False)
def hurrah(f, t, phase):
    """A hop with both mittens up, one lean to each side."""
    on = between(t, (.20, 0), (.50, 1), (2.9, 1), (3.45, 0))
    side = between(t, (.8, 0), (1.15, 1), (1.75, 1), (2.15, -1), (2.75, -1), (3.2, 0))
    u = np.clip((t - .20) / .34, 0, 1)
    up = 4 * u * (1 - u)
    low = between(t, (0, 0), (.15, 1), (.23, 0), (.52, 0), (.60, 1), (.78, 0))
    stand(f)
    f.pelvis((.016 * side, -.005 + .085 * up - .026 * low, 0), 2 * low, 0, -3 * side)
    f.spine(x=-5 * on + 4 * low, z=7 * side)
    f.head(x=2 - 5 * on, y=6 * side, z=2 * side)
    f.feet(left=(0, .078 * up, 0), right=(0, .078 * up, 0), left_turn=(24 * up, 0, 0), right_turn=(24 * up, 0, 0))
    for hand, mirror in (("L", 1), ("R", -1)):
        f.arm(hand, -4, 8, -24 + 66 * on + 8 * side * mirror, 16 - 8 * on)
    f.moods["smile"] = on
    f.moods["open"] = .5 * between(t, (.2, 0), (.35, 1), (.9, 1), (1.2, 0))
