"""What dolls do for each other and about each other."""
import numpy as np
from studio.motion import between, spring, wave
from studio.poses import also_with_full_hands, stand


@also_with_full_hands(2.6)
def waving(f, t, phase):
    """A big hello with the right mitten, beside the cheek and clear of it."""
    ready = between(t, (0, 0), (.18, 1), (.40, 0))
    up = between(t, (.16, 0), (.55, 1), (1.95, 1), (2.4, 0))
    swing = between(t, (.45, 0), (.7, 1), (1.7, 1), (2.0, 0)) * wave(t, 2.6)
    stand(f)
    f.pelvis((.016 * up, -.005 - .014 * ready, 0), 0, -4 * up, 2 * up)
    f.spine(x=3 * ready - 3 * up, y=-5 * up, z=-6 * up)
    f.head(x=2 + 5 * ready - 3 * up, y=-4 * up, z=-9 * up + 1.5 * wave(t, 2.6, -.2) * up)
    f.feet()
    f.bone("Clav_R_skn", z=-12 * up, shift=(-.012 * up, .016 * up, .020 * up))
    f.hand("R", (-.305 - .010 * swing, .120 - .020 * swing, .050), elbow=(1, -1, 0), share=up,
           hand=(0, 0, 38 * up - 26 * swing))
    f.arm("L", -4, 8 + 8 * up, -24 + 8 * up, 16 + 16 * up)
    f.moods["smile"] = up


@also_with_full_hands(2.2)
def surprised(f, t, phase):
    """Ducks, jumps, and only then understands."""
    duck = between(t, (0, 0), (.12, 1), (.22, 0))
    jump = np.sin(np.pi * (t - .20) / .30) if .20 < t < .50 else 0.0
    shock = between(t, (.16, 0), (.30, 1), (1.2, 1), (1.8, 0))
    land = spring(t, .50, 2.4, 6)
    stand(f)
    height = .075 * jump
    f.pelvis((0, -.005 - .030 * duck + height - .026 * land, -.016 * shock), -2 * shock)
    f.spine(x=8 * duck - 8 * shock + 5 * land, squash=.014 * duck - .014 * jump + .010 * land)
    f.head(x=2 + 8 * duck - 8 * shock + 5 * land)
    f.feet(left=(.008 * jump, height, 0), right=(-.008 * jump, height, 0), left_turn=(30 * jump, 0, 0),
           right_turn=(30 * jump, 0, 0))
    late = between(t, (.18, 0), (.36, 1), (1.2, 1), (1.85, 0))
    for hand in "LR":
        f.arm(hand, -4, 8 - 6 * late, -24 + 66 * late + 6 * land, 16 - 4 * late)
    f.moods["surprised"] = shock
    f.moods["smile"] = between(t, (1.5, 0), (1.75, .7), (1.95, .7), (2.2, 0))
