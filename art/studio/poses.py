"""Poses from which clips begin and to which they return, and what mittens do in many of them."""
import functools
from .clips import clip
from .figure import OFFSET
from .maths import vec
from .motion import between, wave


def stand(f, t=0.0):
    """The everyday pose at a moment of a 4 s round; every clip that starts or ends standing starts or ends here."""
    phase = t / 4
    side, breath = wave(phase), wave(phase, 2)
    f.pelvis((.011 * side, -.005 + .002 * breath, 0), 0, 3 * side, -1.8 * side)
    f.spine(x=1.5 * breath, y=-2 * side, z=2.6 * wave(phase, 1, -.04))
    f.head(x=2 + 1.5 * wave(phase, 2, -.10), y=5 * wave(phase, 1, .10), z=-3.5 * wave(phase, 1, -.08))
    f.feet()
    for hand in "LR":
        lag = wave(phase, 2, -.12)
        f.arm(hand, x=-4, y=8, z=-24 + 2 * lag, elbow=16 + 2 * lag)


def seat(f, t=0.0, lean=0.0, side=0.0, kick=(0.0, 0.0)):
    """On the floor or on a chair: the seat is at height 0, the legs stick out in front like a toy's."""
    phase = t / 4
    f.pelvis((0, -.148, 0), -6 + lean * .4, 0, 2 * side)
    f.spine(x=5 + lean + 1.5 * wave(phase, 2), z=5 * side + 1.4 * wave(phase))
    f.head(x=1 + 1.5 * wave(phase, 2, -.1), y=5 * wave(phase, 1, .1), z=-6 * side - 2.5 * wave(phase, 1, -.08))
    f.gather_clothes()
    f.bone("Tail_01_skn", x=30)                                   # out of the seat
    left, right = kick
    f.feet(left=(.030, -.010 + .040 * left, .128), right=(-.030, -.010 + .040 * right, .128),
           left_turn=(-66 - 16 * left, 14, 0),
           right_turn=(-66 - 16 * right, -14, 0), knees=(.4, 1, 0))
    for hand in "LR":
        f.arm(hand, -10, 12, -14, 20 + 2 * wave(phase, 2, -.1))


def speak(f, t, *words, loud=.7):
    """Each word has a beginning and an end; within it the mouth opens about five times a second."""
    for start, end in words:
        said = between(t, (start, 0), (start + .06, 1), (end - .08, 1), (end, 0))
        f.moods["open"] = max(f.moods["open"], loud * said * (.25 + .75 * abs(wave(t - start, 2.4))))


SIDES = {"left": "L", "right": "R", "two_hands": "LR"}


def for_each_hand(seconds, loop=False, hands=tuple(SIDES), swing=1.0):
    """One clip for each hand, and one for both: `eating(f, t, "L")` becomes EatingLeft."""
    def register(recipe):
        for name in hands:
            @functools.wraps(recipe)
            def pose(f, t, phase, hands=SIDES[name]):
                recipe(f, t, hands)
                if len(hands) > 1:
                    between_mittens(f)
            pose.__name__ = f"{recipe.__name__}_{name}"
            clip(seconds, loop, swing, whole=False)(pose)
        return recipe
    return register


def also_with_full_hands(seconds, whole=True):
    """A gesture, and the same with nothing but face and trunk: `waving` is also written as WavingCalm. For company: what
    a doll holds must not fly about."""
    def register(pose):
        @functools.wraps(pose)
        def calm(f, t, phase):
            pose(f, t, phase)
        calm.__name__ = f"{pose.__name__}_calm"
        clip(seconds, whole=whole)(pose)
        clip(seconds, whole=False, stands=False, arms=False)(calm)
        return pose
    return register


def between_mittens(f):
    """What both hands hold hangs at the right one."""
    (left, (turned, right)) = f.world("Hand_L_skn")[1], f.world("Hand_R_skn")
    middle = (left + right) / 2 + vec(0, -.035, .060)
    f.shift["Prop_R_jnt"] = turned.T @ (middle - right) - OFFSET["Prop_R_jnt"]


def hold(f, hands, share=1.0):
    """A mitten before the belly, a little to the side: the face stays free."""
    for hand in hands:
        side = 1 if hand == "L" else -1
        apart = .150                                                # both at the rim of a bowl
        f.hand(hand, (side * apart, -.075, .190), elbow=(1, -.9, -.3), share=share, hand=(0, 18, 0))
