"""How each doll stands when it has nothing to do: hips, head and feet tell who it is. All breathe and sway as `stand` does,
so that every other clip can begin and end there."""
from studio.clips import clip
from studio.motion import wave
from studio.poses import stand


def stance(f, t, hips=0, turn=0, roll=0, low=0, lean=0, bend=0, head=(0, 0, 0), left=(0, 0), right=(0, 0), toes=(0, 0),
           arms=((8, -24, 16), (8, -24, 16)), sway=1.0):
    """hips: metres to its left, turn and roll in degrees, low in metres. lean: of the back, forwards; bend: to its left.
    left, right: metres by which the feet stand aside and ahead; toes: degrees by which they point outwards.
    arms: left and right, forwards, up, and how far the elbow bends."""
    phase = t / 4
    side, breath = wave(phase) * sway, wave(phase, 2)
    stand(f, t)
    f.pelvis((hips + .011 * side, -.005 - low + .002 * breath, 0), 0, turn + 3 * side, roll - 1.8 * side)
    f.spine(x=lean + 1.5 * breath, y=-turn * .6 - 2 * side, z=bend + 2.6 * sway * wave(phase, 1, -.04))
    x, y, z = head
    f.head(x=2 + x + 1.5 * wave(phase, 2, -.10), y=y + 5 * sway * wave(phase, 1, .10),
           z=z - 3.5 * sway * wave(phase, 1, -.08))
    f.feet(left=(left[0], 0, left[1]), right=(-right[0], 0, right[1]), left_turn=(0, toes[0], 0),
           right_turn=(0, -toes[1], 0))
    lag = wave(phase, 2, -.12)
    for hand, (ahead, up, elbow) in zip("LR", arms):
        f.arm(hand, x=-4, y=ahead, z=up + 2 * lag, elbow=elbow + 2 * lag)


@clip(4, loop=True)
def velvetine_stands(f, t, phase):
    """Gracious: on one hip, a foot ahead, a hand held out for a kiss."""
    stance(f, t, hips=-.028, turn=11, roll=6, bend=7, lean=-3, head=(-5, -7, -10), left=(-.006, .036), toes=(18, 4),
           arms=((20, 8, 52), (2, -18, 14)))


@clip(4, loop=True)
def boltessa_stands(f, t, phase):
    """Ready to tinker: straight as a post, hands up, an ear for what rattles."""
    stance(f, t, lean=2, head=(1, 12, 9), left=(.012, .004), right=(.012, .004), toes=(6, 6),
           arms=((30, -20, 56), (24, -22, 44)), sway=.5)


@clip(4, loop=True)
def howlina_stands(f, t, phase):
    """Up too early: toes inwards, the head sinks to one side, and all of her sways to a tune."""
    stance(f, t, hips=.012, roll=-3, low=.006, lean=5, bend=-4, head=(7, 0, 17), toes=(-14, -12),
           arms=((4, -27, 8), (4, -27, 8)), sway=1.6)


@clip(4, loop=True)
def tidelle_stands(f, t, phase):
    """Open arms, as if somebody was coming."""
    stance(f, t, lean=-4, head=(-6, 0, -5), left=(.014, .006), right=(.014, -.004), toes=(14, 14),
           arms=((16, 20, 28), (16, 13, 28)), sway=1.3)


@clip(4, loop=True)
def osiria_stands(f, t, phase):
    """Listens: turned aside, an ear ahead, a hand at her chest."""
    stance(f, t, hips=.016, turn=-10, roll=-3, lean=3, bend=-3, head=(2, 14, -13), right=(.002, .030), toes=(5, 14),
           arms=((6, -24, 18), (34, -16, 66)))


@clip(4, loop=True)
def glacia_stands(f, t, phase):
    """A penguin: chest out, flippers off her sides, feet apart."""
    stance(f, t, lean=-6, head=(3, -5, 0), left=(.010, 0), right=(.010, 0), toes=(26, 26),
           arms=((-8, -2, 4), (-8, -2, 4)), sway=1.2)


@clip(4, loop=True)
def stonar_stands(f, t, phase):
    """Slow and strong: broad, low, the head ahead of him."""
    stance(f, t, low=.012, lean=7, head=(-3, 0, 3), left=(.022, 0), right=(.022, 0), toes=(16, 16),
           arms=((10, 2, 38), (10, 2, 38)), sway=.7)


@clip(4, loop=True)
def fangor_stands(f, t, phase):
    """Thinks of supper: belly first, hands on it."""
    stance(f, t, low=.004, lean=-5, head=(5, -8, 6), left=(.018, .012), right=(.018, -.004), toes=(20, 12),
           arms=((38, -20, 62), (38, -20, 62)))
