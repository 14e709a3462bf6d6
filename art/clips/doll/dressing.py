"""How dolls like to be made beautiful."""
import numpy as np
from studio.clips import clip
from studio.motion import between, wave
from studio.poses import stand


@clip(1.6, loop=True, whole=False)
def tickled(f, t, phase):
    """It giggles and squirms, and does not want it to end."""
    squirm, giggle = wave(phase, 2), abs(wave(phase, 4))
    stand(f)
    f.pelvis((.010 * squirm, -.010 - .004 * giggle, -.006), 0, 5 * squirm, 0)
    f.spine(x=3 * giggle, y=-7 * squirm, z=5 * squirm, squash=.012)
    f.head(x=-2 - 2 * giggle, y=5 * squirm, z=9 * wave(phase, 2, -.1))
    f.feet()
    for hand, side in (("L", 1), ("R", -1)):
        f.bone(f"Clav_{hand}_skn", shift=(0, .020, .016))
        f.hand(hand, (side * (.150 - .010 * giggle), -.025 + .018 * squirm * side, .165), elbow=(1, -.8, -.2),
               hand=(0, 30, 0))
    f.moods["smile"] = f.moods["blink"] = 1
    f.moods["open"] = .25 + .3 * giggle


@clip(3.4, whole=False)
def showing_off(f, t, phase):
    """One cheek, the other cheek, and a deep look at whoever did it."""
    on = between(t, (0, 0), (.35, 1), (2.8, 1), (3.3, 0))
    cheek = between(t, (.1, 0), (.5, 1), (1.1, 1), (1.5, -1), (2.1, -1), (2.5, 0))
    flutter = between(t, (2.3, 0), (2.4, 1), (2.9, 1), (3.0, 0)) * (.5 - .5 * np.cos(2 * np.pi * 5 * t))
    stand(f)
    f.pelvis((.014 * cheek, -.005, 0), 0, 10 * cheek, -2 * cheek)
    f.spine(x=-4 * on, y=6 * cheek, z=-4 * cheek)
    f.head(x=2 - 6 * on, y=18 * cheek, z=8 * cheek)
    f.eyes(y=-12 * cheek)
    f.feet()
    for hand, side in (("L", 1), ("R", -1)):
        near = on * max(-cheek * side, .25)
        f.bone(f"Clav_{hand}_skn", shift=(0, .014 * on, .026 * on))
        f.hand(hand, (side * .225, .020 + .030 * near, .185), elbow=(1, -.8, .1), share=on, hand=(0, 0, 36 * on))
    f.moods["smile"] = on
    f.moods["blink"] = flutter
