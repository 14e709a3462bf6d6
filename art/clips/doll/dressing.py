"""How dolls like to be made beautiful."""
import numpy as np
from studio.clips import clip
from studio.motion import between, wave
from studio.poses import speak, stand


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
    speak(f, t, (.34, 1.3), loud=.5)


def hop(f, t):
    """Something new is on: a hop, 0.1 s after it was chosen. Poses pelvis and feet; returns how high it is, 0 to 1."""
    up = 4 * np.clip((t - .16) / .30, 0, 1) * (1 - np.clip((t - .16) / .30, 0, 1))
    low = between(t, (0, 0), (.13, 1), (.19, 0), (.44, 0), (.50, 1), (.66, 0))
    f.pelvis((0, -.005 + .075 * up - .026 * low, 0), 2 * low, 0, 0)
    f.feet(left=(0, .070 * up, 0), right=(0, .070 * up, 0), left_turn=(22 * up, 0, 0), right_turn=(22 * up, 0, 0))
    return up


@clip(1.3)
def admiring(f, t, phase):
    """What a dress! Held out with both mittens, it is looked at from the left and from the right."""
    on = between(t, (.30, 0), (.55, 1), (1.05, 1), (1.28, 0))
    side = between(t, (.40, 0), (.60, 1), (.75, 1), (.95, -1), (1.05, -1), (1.25, 0))
    stand(f)
    up = hop(f, t)
    f.spine(x=9 * on, y=12 * side * on, squash=.006 * on)
    f.head(x=2 + 17 * on - 5 * up, y=14 * side * on, z=-5 * side * on)
    for hand, mirror in (("L", 1), ("R", -1)):
        f.arm(hand, -4, 8 + 8 * on, -24 + 34 * up + 8 * on, 16 + 14 * on)
    f.moods["smile"] = between(t, (.1, 0), (.3, 1), (1.1, 1), (1.3, 0))


@clip(1.3, stands=False)
def tapping_foot(f, t, phase):
    """New shoes: do they sound well?"""
    on = between(t, (.42, 0), (.60, 1), (1.05, 1), (1.28, 0))
    tap = on * max(wave(t, 4.4, -.6), 0)
    stand(f)
    up = hop(f, t)
    if not up:
        f.pelvis((.022 * on, -.005 - .010 * on - .006 * (t > .44) * (t < .6), 0), 0, -4 * on, -2 * on)
        f.feet(right=(-.020 * on, .006 * on, .075 * on), right_turn=(-26 * tap, -12 * on, 0))
    f.spine(x=7 * on, y=-6 * on, z=-4 * on)
    f.head(x=2 + 16 * on - 5 * up, y=-10 * on, z=5 * on)
    for hand in "LR":
        f.arm(hand, -4, 8, -24 + 34 * up + 20 * on, 16 + 20 * on)
    f.moods["smile"] = between(t, (.1, 0), (.3, 1), (1.1, 1), (1.3, 0))


@clip(1.3)
def patting_head(f, t, phase):
    """Does it sit well up there? Both mittens ask, below whatever brim there is."""
    on = between(t, (.24, 0), (.50, 1), (1.0, 1), (1.26, 0))
    pat = on * wave(t, 3.6)
    stand(f)
    up = hop(f, t)
    f.spine(x=-4 * on, z=2 * pat)
    f.head(x=2 - 8 * on, z=5 * pat)
    f.eyes(x=-14 * on)
    for hand, mirror in (("L", 1), ("R", -1)):
        f.arm(hand, -4, 8, -24 + 34 * up, 16)
        f.bone(f"Clav_{hand}_skn", shift=(0, .020 * on, .010 * on))
        f.hand(hand, (mirror * (.290 + .012 * pat * mirror), .070, .100), elbow=(1, -.5, .1), share=on,
               hand=(0, 0, 42 * on))
    f.moods["smile"] = between(t, (.1, 0), (.3, 1), (1.1, 1), (1.3, 0))


@clip(1.3)
def twinkling(f, t, phase):
    """Something new in its face: a tilt to each side, and a twinkle."""
    side = between(t, (.30, 0), (.55, 1), (.75, 1), (.95, -.7), (1.05, -.7), (1.27, 0))
    stand(f)
    up = hop(f, t)
    f.spine(x=2 * abs(side), y=5 * side, z=4 * side)
    f.head(x=2 + 3 * abs(side) - 5 * up, y=10 * side, z=13 * side)
    for hand in "LR":
        f.arm(hand, -4, 10, -24 + 34 * up + 6 * abs(side), 16 + 16 * abs(side))
    f.moods["smile"] = between(t, (.1, 0), (.3, 1), (1.1, 1), (1.3, 0))
    f.moods["blink"] = between(t, (.58, 0), (.64, 1), (.70, 1), (.76, 0), (.82, 1), (.86, 1), (.92, 0))


@clip(2.2, stands=False)
def showing_clothes(f, t, phase):
    """Look at me! Once round with open arms, and a hop."""
    ready = between(t, (0, 0), (.22, 1), (.40, 0))
    open_arms = between(t, (.15, 0), (.45, 1), (1.75, 1), (2.15, 0))
    tiptoe = between(t, (.25, 0), (.42, 1), (1.10, 1), (1.25, 0))
    u = np.clip((t - 1.40) / .34, 0, 1)
    up = 4 * u * (1 - u)
    low = between(t, (1.20, 0), (1.36, 1), (1.44, 0), (1.72, 0), (1.80, 1), (1.98, 0))
    stand(f)
    f.pelvis((0, -.005 - .024 * ready + .022 * tiptoe + .095 * up - .030 * low, 0), 3 * (ready + low), -8 * ready, 0)
    f.spine(x=5 * ready - 6 * open_arms + 4 * low, y=-12 * ready)
    f.head(x=2 - 6 * open_arms + 4 * low, y=-14 * ready, z=7 * between(t, (1.75, 0), (1.9, 1), (2.0, 1), (2.18, 0)))
    f.feet(left=(0, .085 * up, 0), right=(0, .085 * up, 0), heels=(26 * tiptoe, 26 * tiptoe),
           left_turn=(24 * up, 0, 0), right_turn=(24 * up, 0, 0))
    for hand in "LR":
        f.arm(hand, -4, 8, -24 - 8 * ready + 46 * open_arms + 22 * up, 16 - 8 * open_arms)
    f.bone("Root_skn", y=360 * between(t, (.28, 0), (1.22, 1)))
    f.moods["smile"] = between(t, (0, 0), (.3, 1), (2.0, 1), (2.2, 0))
    f.moods["open"] = .55 * between(t, (1.3, 0), (1.45, 1), (1.8, 1), (2.0, 0))
