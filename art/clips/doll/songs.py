"""How dolls dance to each song of the dance floor: four moves of eight beats, and a sway for no song at all.

On the first beat and after the last one everybody stands in the same pose, so any move follows any other. Each song has
a manner of its own, to be told without a sound: the glitter ball points and poses, the robot is stiff and square, the
beach ball is all hips and waves."""
from types import SimpleNamespace
import numpy as np
from studio.clips import clip
from studio.maths import smooth_step, vec
from studio.motion import wave

BEATS = 8
FIST, ELBOW = vec(.240, -.050, .110), vec(1, -.5, -.6)      # before and after each move: beside the waist


def move(recipe):
    """`recipe(d, beat)` says how the dancer differs from the common pose; all numbers begin and end there at 0."""
    def pose(f, t, phase):
        beat = phase * BEATS
        d = SimpleNamespace(shift=vec(0, 0, 0), hips=vec(0, 0, 0), spine=vec(0, 0, 0), head=vec(0, 0, 0),
                            dip=.5 + .5 * np.cos(2 * np.pi * beat), hand={"L": FIST, "R": FIST},
                            elbow={"L": ELBOW, "R": ELBOW}, wrist={"L": vec(0, 10, 24), "R": vec(0, 10, 24)}, feet={},
                            moods={"smile": 1})
        recipe(d, beat)
        f.pelvis(d.shift + vec(0, -.008 - .024 * d.dip, 0), *d.hips)
        f.spine(*(d.spine + vec(3 + 3 * d.dip, 0, 0)))
        f.head(*(d.head + vec(1 + 3 * d.dip, 0, 0)))
        f.feet(**d.feet)
        for hand, mirror in (("L", 1), ("R", -1)):
            raised = smooth_step(0, .1, d.hand[hand][1])                          # the shoulder goes along
            f.bone(f"Clav_{hand}_skn", z=5 * raised * mirror, shift=vec(.004 * mirror, .006, .004) * raised)
            f.hand(hand, d.hand[hand] * vec(mirror, 1, 1), elbow=d.elbow[hand], hand=d.wrist[hand])
        f.moods.update(d.moods)
    pose.__name__, pose.__module__, pose.__wrapped__ = recipe.__name__, recipe.__module__, recipe
    return clip(4, loop=True)(pose)


def on_beats(beat, quick, *values):
    """A value for each beat. It is there when the beat sounds, and moves on in the last `quick` part of it."""
    now = int(beat) % BEATS
    share = smooth_step(1 - quick, 1, beat % 1)
    return np.asarray(values[now]) * (1 - share) + np.asarray(values[(now + 1) % BEATS]) * share


def within(beat, ease=1.0):
    """How far the dancer is in its own manner: 0 at both ends."""
    return smooth_step(0, ease, beat) * (1 - smooth_step(BEATS - ease, BEATS, beat))


def hop(d, beat, height, tuck=0.0):
    """Both feet leave the floor after a beat and are back on the next one."""
    air = np.sin(np.pi * np.clip((beat % 1 - .28) / .56, 0, 1))
    d.shift = d.shift + vec(0, height * air, 0)
    up = (height + tuck) * air
    d.feet.update(left=(0, up, 0), right=(0, up, 0), left_turn=(22 * air, 0, 0), right_turn=(22 * air, 0, 0))
    return air


# ---- no song: a soft sway from foot to foot ----

@move
def swaying(d, beat):
    side = wave(beat / BEATS, 2)
    d.dip *= .45
    d.shift = vec(.024 * side, 0, 0)
    d.hips, d.spine = vec(0, 4 * side, -4 * side), vec(0, -4 * side, 6 * wave(beat / BEATS, 2, -.04) + 1.5)
    d.head = vec(0, 5 * side, -7 * wave(beat / BEATS, 2, -.08) - 3.4)
    d.feet = {"heels": (14 * max(-side, 0), 14 * max(side, 0))}
    for hand, mirror in (("L", 1), ("R", -1)):
        d.hand[hand] = FIST + vec(.004, .012, 0) * side * mirror


# ---- glitter ball: point, and pose ----

UP, ACROSS, OUT = vec(.335, .116, .045), vec(.030, -.070, .172), vec(.285, .010, .085)

ROUND_THE_CHEEK = vec(.30, -.10, .16)                        # on the way from one to the other


@move
def glitter_step(d, beat):
    """One mitten points at the ceiling, then across; the other foot taps its heel. After four beats the other side."""
    first = beat < 4
    pointing, other = ("R", "L") if first else ("L", "R")
    side = -1 if first else 1                                # of the pointing mitten
    high = on_beats(beat, .55, 0, 1, 0, 1, 0, 1, 0, 1)
    low = on_beats(beat, .55, 0, 0, 1, 0, 0, 0, 1, 0)
    d.hand[pointing] = FIST + (UP - FIST) * high + (ACROSS - FIST) * low + ROUND_THE_CHEEK * high * low
    d.hand[other] = FIST + (OUT - FIST) * .6 * high
    d.elbow[pointing] = ELBOW + (vec(1, -.9, 0) - ELBOW) * high
    d.shift = vec(side * (.030 * high - .020 * low), 0, 0)
    d.hips, d.spine = vec(0, side * 10 * (high - low), -side * 6 * high), vec(-4 * high, side * -8 * low, side * -9 * high)
    d.head = vec(-7 * high + 5 * low, side * (14 * high - 8 * low), side * 7 * high)
    d.feet = {"heels": (0, 22 * high) if other == "R" else (22 * high, 0)}
    d.moods["open"] = .4 * high


@move
def glitter_twist(d, beat):
    """The mittens roll round each other before the chest, the hips twist below; then both arms fly open."""
    rolls = smooth_step(0, 1, beat) * (1 - smooth_step(5, 5.6, beat))
    opens = smooth_step(5.4, 6, beat) * (1 - smooth_step(7.2, 8, beat))
    twist = wave(beat, .5) * within(beat)
    for hand, turned in (("L", 0), ("R", .5)):
        ring = vec(.085, -.045 + .042 * wave(beat, 1, turned), .190 + .034 * wave(beat, 1, turned + .25))
        d.hand[hand] = FIST + (ring - FIST) * rolls + (UP - FIST) * opens
        d.elbow[hand] = ELBOW + (vec(1, -.7, -.2) - ELBOW) * max(rolls, opens)
    d.hips, d.spine = vec(0, 20 * twist, 0), vec(5 * rolls - 6 * opens, -24 * twist, 0)
    d.head = vec(3 * rolls - 8 * opens, 6 * twist, 8 * wave(beat, .25) * rolls)
    d.feet = {"heels": (9 * rolls, 9 * rolls), "swivel": 17 * twist}
    d.moods["open"] = .6 * opens
    d.moods["blink"] = .9 * opens


@move
def glitter_hop(d, beat):
    """A star in the air on each second beat, and a pose on the ground between them."""
    jumps = (beat % 2 >= 1) * 1.0
    air = hop(d, beat, .060) * jumps if jumps else 0.0
    pose = on_beats(beat, .5, 0, 0, 1, 0, -1, 0, 1, 0)       # whose mitten is up
    for hand, mirror in (("L", 1), ("R", -1)):
        up = max(pose * mirror, 0)
        away = max(-pose * mirror, 0)
        d.hand[hand] = FIST + (UP - FIST) * max(up, air) + (OUT - FIST) * .7 * away * (1 - air)
        d.elbow[hand] = ELBOW + (vec(1, -.9, 0) - ELBOW) * max(up, air)
    d.hips, d.spine = vec(0, 12 * pose, -6 * pose), vec(-5 * air, -4 * pose, 9 * pose)
    d.head = vec(-6 * air - 4 * abs(pose), 12 * pose, -8 * pose)
    d.moods["open"] = .7 * air


@move
def glitter_wave(d, beat):
    """A mitten draws a long arc over the whole crowd, slowly, and the eyes go with it; then the other one."""
    pointing, other = ("R", "L") if beat < 4 else ("L", "R")
    side, half = (-1, beat) if beat < 4 else (1, beat - 4)
    on = smooth_step(0, 1, half) * (1 - smooth_step(3.2, 4, half))
    along = smooth_step(.6, 3.2, half)
    arc = ACROSS + (vec(.335, .105, .060) - ACROSS) * along + vec(.040, -.030, .060) * np.sin(np.pi * along)
    d.hand[pointing] = FIST + (arc - FIST) * on
    d.elbow[pointing] = ELBOW + (vec(1, -.9, -.1) - ELBOW) * on
    d.hand[other] = FIST + vec(.030, .030, -.030) * on
    lean = on * (2 * along - 1) * side
    d.shift, d.hips = vec(.028 * lean, 0, 0), vec(0, 14 * lean, -5 * lean)
    d.spine, d.head = vec(0, 8 * lean, -6 * lean), vec(-3 * on, 16 * lean, 4 * lean)
    d.feet = {"heels": (20 * max(-lean, 0), 20 * max(lean, 0))}
    d.moods["blink"] = .55 * on


# ---- robot hop: stiff and square, nothing moves between the beats ----

LIFTED, AHEAD, DOWN = vec(.325, .100, .045), vec(.205, .020, .130), vec(.236, -.085, .020)
SQUARE = vec(1, .1, -.1)


def clockwork(d, beat):
    """No swing in the knees, but a small jolt as each beat strikes."""
    d.dip = 1 - within(beat, .5) * (1 - .35 * np.exp(-7 * (beat % 1)) * smooth_step(0, .06, beat % 1))
    d.moods.update(smile=1 - .6 * within(beat), surprised=.25 * within(beat))
    for hand in "LR":
        d.elbow[hand] = ELBOW + (SQUARE - ELBOW) * within(beat, .5)
        d.wrist[hand] = vec(0, 10, 24) * (1 - within(beat, .5))


@move
def robot_step(d, beat):
    """Marches on the spot; forearms up and down like signals."""
    clockwork(d, beat)
    left = on_beats(beat, .22, 0, 1, 0, 1, 0, 1, 0, 1)
    right = on_beats(beat, .22, 0, 0, 1, 0, 1, 0, 1, 0)
    d.hand["L"] = FIST + (LIFTED - FIST) * right + (DOWN - FIST) * left
    d.hand["R"] = FIST + (LIFTED - FIST) * left + (DOWN - FIST) * right
    d.feet = {"left": (0, .042 * left, .012 * left), "right": (0, .042 * right, .012 * right)}
    d.shift = vec(.014 * (right - left), 0, 0)
    d.head = vec(0, 16 * on_beats(beat, .22, 0, 0, 1, 1, 0, 0, -1, -1), 0)


@move
def robot_twist(d, beat):
    """Turns like a crane, arms straight ahead; the head comes after."""
    clockwork(d, beat)
    trunk = on_beats(beat, .22, 0, 1, 1, 0, -1, -1, 0, 0)
    bow = on_beats(beat, .22, 0, 0, 0, 0, 0, 0, 1, 0)
    ahead = on_beats(beat, .22, 0, 1, 1, 1, 1, 1, 1, 1)
    for hand in "LR":
        d.hand[hand] = FIST + (AHEAD - FIST) * ahead
    d.hips, d.spine = vec(0, 10 * trunk, 0), vec(20 * bow, 34 * trunk, 0)
    d.head = vec(6 * bow, 24 * on_beats((beat - .5) % BEATS, .22, 0, 1, 1, 0, -1, -1, 0, 0) - 40 * trunk, 0)


@move
def robot_hop(d, beat):
    """Small stiff hops, each a quarter further round; forearms go up and down together."""
    clockwork(d, beat)
    air = hop(d, beat, .040) if 0 < beat < 7 else 0.0
    turned = on_beats(beat, .5, 0, 1, 1, 0, 0, -1, -1, 0)
    up = on_beats(beat, .3, 0, 1, 0, 1, 0, 1, 0, 1)
    for hand in "LR":
        d.hand[hand] = FIST + (LIFTED - FIST) * up + (AHEAD - FIST) * (1 - up) * within(beat, .5)
    if air:
        d.feet.update(left_turn=(0, 0, 0), right_turn=(0, 0, 0))
    d.feet["swivel"] = 26 * turned
    d.hips, d.head = vec(0, 30 * turned, 0), vec(0, -14 * turned, 0)


@move
def robot_wave(d, beat):
    """One forearm is a wiper, the other hangs; the head tips from side to side with it."""
    clockwork(d, beat)
    waving, other, side = ("R", "L", -1) if beat < 4 else ("L", "R", 1)
    up = on_beats(beat, .22, 0, 1, 1, 1, 0, 1, 1, 1)
    wipe = on_beats((beat * 2) % BEATS, .4, 0, 1, 0, 1, 0, 1, 0, 1)
    d.hand[waving] = FIST + (LIFTED + vec(.010 * wipe, -.040 - .040 * wipe, .030) - FIST) * up
    d.hand[other] = FIST + (DOWN - FIST) * up
    d.head = vec(0, 0, side * (8 - 16 * wipe) * up)
    d.spine = vec(0, side * 8 * up, side * -5 * up)


# ---- beach ball: hips and waves, nothing ever stops ----

@move
def beach_step(d, beat):
    """Hips from side to side; both arms ripple to one side like water, then to the other."""
    on, hips = within(beat), wave(beat, .5)
    side = on_beats(beat, 1, 0, 1, 1, .6, -.6, -1, -1, -.4)
    for hand, mirror in (("L", 1), ("R", -1)):
        ripple = .034 * wave(beat, .5, 0 if mirror > 0 else .2) * on
        reach = side * mirror
        d.hand[hand] = FIST + (vec(.305, .020, .075) - FIST) * max(reach, 0) + (vec(.070, -.040, .182) - FIST) * max(-reach, 0)
        d.hand[hand] = d.hand[hand] + vec(0, ripple, 0)
        d.wrist[hand] = vec(0, 10, 24 + 26 * wave(beat, .5, -.15) * on)
    d.shift = vec(.042 * hips * on, 0, 0)
    d.hips, d.spine = vec(0, 8 * side, -10 * hips * on), vec(0, 0, 13 * hips * on)
    d.head = vec(0, 14 * side, -7 * wave(beat, .5, -.06) * on)
    d.feet = {"heels": (20 * max(-hips * on, 0), 20 * max(hips * on, 0))}


@move
def beach_twist(d, beat):
    """The hips draw large rings, as if there were a hoop; the arms lie on the air."""
    on = within(beat)
    across, ahead = wave(beat, .5), -wave(beat, .5, .25)
    for hand, mirror in (("L", 1), ("R", -1)):
        d.hand[hand] = FIST + (vec(.295, .020 + .040 * wave(beat, .5, .12 * mirror) * mirror, .070) - FIST) * on
    d.dip = d.dip * (1 - on) + .8 * on
    d.shift = vec(.046 * across, 0, .030 * ahead) * on
    d.hips = vec(-9 * ahead, 0, -9 * across) * on
    d.spine, d.head = vec(8 * ahead, 0, 13 * across) * on, vec(0, 6 * across, -6 * across) * on
    d.feet = {"heels": (12 * max(-across, 0) * on, 12 * max(across, 0) * on)}


@move
def beach_hop(d, beat):
    """Hot sand: from one foot to the other, knees high, mittens paddling."""
    on, foot = within(beat), np.sin(np.pi * (beat % 1))
    left = foot * on * (int(beat) % 2)
    right = foot * on * (1 - int(beat) % 2)
    d.shift = vec(.022 * (right - left), .026 * foot * on, 0)
    d.feet = {"left": (.010 * left, .075 * left, .030 * left), "right": (-.010 * right, .075 * right, .030 * right),
              "left_turn": (16 * left, 0, 0), "right_turn": (16 * right, 0, 0), "heels": (12 * right, 12 * left)}
    for hand, mirror in (("L", 1), ("R", -1)):
        paddle = wave(beat, .5, .25) * mirror
        d.hand[hand] = FIST + (vec(.310, .030 + .045 * paddle, .075) - FIST) * on
        d.wrist[hand] = vec(0, 10, 24 + 24 * paddle * on)
    d.hips, d.spine = vec(0, 0, 5 * (left - right)), vec(-3 * on, 0, 8 * (right - left))
    d.head = vec(-4 * on, 0, 9 * (left - right))
    d.moods["open"] = .5 * on * foot


@move
def beach_wave(d, beat):
    """Both arms up, bending from side to side like palms in the wind."""
    on, wind, late = within(beat), wave(beat, .25), wave(beat, .25, -.05)
    for hand, mirror in (("L", 1), ("R", -1)):
        palm = vec(.330, .095 + .018 * late * -mirror, .055)
        d.hand[hand] = FIST + (palm - FIST) * on
        d.elbow[hand] = ELBOW + (vec(1, -.9, 0) - ELBOW) * on
        d.wrist[hand] = vec(0, 10, 24 - 30 * late * mirror * on)
    d.shift = vec(.040 * wind, 0, 0) * on
    d.hips, d.spine = vec(0, 0, -8 * wind) * on, vec(0, 0, -14 * late) * on
    d.head = vec(-3, 0, -10 * wave(beat, .25, -.09)) * on
    d.feet = {"heels": (18 * max(-wind, 0) * on, 18 * max(wind, 0) * on)}
    d.moods["blink"] = .8 * on * smooth_step(2, 2.5, beat) * (1 - smooth_step(5.5, 6, beat))
