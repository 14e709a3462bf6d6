"""What potions do to whoever drinks them."""
import numpy as np
from studio.clips import clip
from studio.motion import between, spring, wave
from studio.poses import seat, stand

FLOATS, POPS, LANDS = .25, 4.15, 4.5         # seconds: the bubble round it (assets/effects/potions) bursts with it


@clip(4.6, whole=False)
def hold_orb(f, t, phase):
    """Something shines between its mittens. It lifts it, follows it with its eyes, and is all wonder."""
    there = between(t, (0, 0), (.45, 1), (4.0, 1), (4.5, 0))
    lift = there * (.5 - .5 * np.cos(2 * np.pi * (t - .4) / 1.8)) if .4 < t < 4.0 else 0
    stand(f)
    f.spine(x=-3 * there + 3 * lift, z=2 * wave(t, .5) * there)
    f.head(x=2 + 9 * there - 8 * lift, z=5 * wave(t, .5) * there)
    for hand, side in (("L", 1), ("R", -1)):
        f.bone(f"Clav_{hand}_skn", shift=(0, .010 * there, .030 * there))
        f.hand(hand, (side * .150, -.070 + .040 * lift, .235), elbow=(1, -.9, -.3), share=there, hand=(-40, 10, 24))
    f.moods["surprised"] = between(t, (.1, 0), (.35, .9), (1.0, .9), (1.5, 0))
    f.moods["smile"] = between(t, (1.1, 0), (1.6, 1), (4.0, 1), (4.5, 0))


@clip(4.6, whole=False)
def spicy(f, t, phase):
    """It burns! The mouth is wide open, and both mittens fan it in turn."""
    hot = between(t, (0, 0), (.2, 1), (3.7, 1), (4.2, 0))
    fan = hot * wave(t, 3.4)
    gasp = between(t, (1.95, 0), (2.05, 1), (2.15, 1), (2.25, 0))
    stand(f)
    f.spine(x=-5 * hot + 3 * gasp, y=3 * fan, squash=.008 * gasp)
    f.head(x=2 - 6 * hot + 4 * gasp, y=2 * fan, z=7 * wave(t, .7) * hot)
    f.jaw(hot * (1 - .4 * gasp))
    for hand, side in (("L", 1), ("R", -1)):
        up = .5 + .5 * fan * side
        f.bone(f"Clav_{hand}_skn", shift=(0, .014 * hot, .034 * hot))
        f.hand(hand, (side * .165, -.055 + .090 * up, .285), elbow=(1, -.9, 0), share=hot, hand=(-40 * up, 34, 24 * up))
    f.moods["open"] = hot * (1 - .35 * gasp)
    f.moods["blink"] = .95 * gasp
    f.moods["surprised"] = .75 * hot * (1 - gasp)
    f.moods["smile"] = between(t, (3.8, 0), (4.1, .8), (4.3, .8), (4.55, 0))


def float_(f, t):
    """How high it is, 0 to 1, and how much it sways meanwhile."""
    up = between(t, (FLOATS, 0), (1.1, 1), (POPS, 1), (LANDS - .08, 0))
    return up, up * wave(t, .42), spring(t, LANDS - .08, 2.4, 7)


def wonder(f, t, up, sway):
    """What arms and face do while it is in the air, and as it falls."""
    falls = between(t, (POPS - .02, 0), (POPS + .08, 1), (LANDS, 1), (LANDS + .3, 0))
    paddle = up * wave(t, .9)
    for hand, side in (("L", 1), ("R", -1)):
        f.arm(hand, -4, 8, -24 + 44 * up + 10 * paddle * side + 34 * falls, 16, hand=(0, 0, 12 * up + 10 * paddle))
    f.moods["surprised"] = max(between(t, (.2, 0), (.4, 1), (1.1, 1), (1.5, 0)), falls)
    f.moods["smile"] = between(t, (1.2, 0), (1.6, 1), (POPS - .1, 1), (POPS, 0), (LANDS + .1, 0), (LANDS + .3, .8),
                               (4.9, 0))
    f.moods["open"] = .4 * between(t, (1.6, 0), (1.9, 1), (2.6, 1), (3.0, 0))


@clip(5, stands=False)
def levitate(f, t, phase):
    """Weightless: the feet leave the floor, it paddles about, and comes down again at once."""
    up, sway, land = float_(f, t)
    stand(f)
    f.pelvis((.020 * sway, -.005 + .170 * up + .018 * up * wave(t, .8) - .026 * land, 0), -5 * up, 6 * sway, 7 * sway)
    f.spine(x=-3 * up + 4 * land, z=-6 * sway, squash=.010 * land)
    f.head(x=2 - 4 * up + 4 * land, z=-8 * sway)
    lift, kick = .150 * up, up * wave(t, .9)
    f.feet(left=(.030 * up, lift + .030 * kick, .050 * up + .030 * kick),
           right=(-.030 * up, lift - .030 * kick, .050 * up - .030 * kick),
           left_turn=(30 * up + 10 * kick, 0, 0), right_turn=(30 * up - 10 * kick, 0, 0))
    wonder(f, t, up, sway)


@clip(5, stands=False)
def levitate_seated(f, t, phase):
    """The same off a chair, its legs still before it."""
    up, sway, land = float_(f, t)
    seat(f)
    height = .130 * up + .014 * up * wave(t, .8) - .010 * land
    f.pelvis((.016 * sway, -.148 + height, 0), -6 - 4 * up, 5 * sway, 6 * sway)
    f.spine(x=5 - 4 * up + 3 * land, z=-5 * sway)
    f.head(x=1 - 3 * up, z=-7 * sway)
    kick = up * wave(t, .9)
    f.feet(left=(.030, -.010 + height + .040 * kick, .128), right=(-.030, -.010 + height - .040 * kick, .128),
           left_turn=(-66, 14, 0), right_turn=(-66, -14, 0), knees=(.4, 1, 0))
    wonder(f, t, up, sway)
