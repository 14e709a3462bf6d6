"""What dolls do for fun: dance for themselves, and play with toys. How they dance together: songs.py."""
import numpy as np
from studio.clips import clip
from studio.figure import OFFSET
from studio.maths import vec
from studio.motion import between, wave
from studio.poses import hold, speak, stand


# ---- dancing: 120 beats a minute ----

@clip(4, loop=True)
def dancing_1(f, t, phase):
    """Side to side with a dip on each beat, fists pumping."""
    side, dip = wave(phase, 4), .5 - .5 * np.cos(4 * np.pi * 4 * phase)
    f.pelvis((.034 * side, -.008 - .026 * dip, 0), 0, 8 * side, -7 * side)
    f.spine(x=3 + 4 * dip, y=-10 * side, z=11 * wave(phase, 4, -.05))
    f.head(x=1 + 6 * wave(phase, 8, -.35), y=8 * side, z=-11 * wave(phase, 4, -.11))
    f.feet(heels=(24 * max(-side, 0), 24 * max(side, 0)))
    for hand, mirror in (("L", 1), ("R", -1)):
        pump = wave(phase, 4, -.08) * mirror
        f.hand(hand, (mirror * (.245 + .010 * pump), -.045 + .040 * pump, .110), elbow=(1, -.5, -.6), hand=(0, 10, 30))
    f.moods["smile"] = 1


@clip(4, loop=True)
def dancing_2(f, t, phase):
    """The twist: hips and shoulders turn against each other, ever lower, then up again."""
    twist, low = wave(phase, 8), .5 - .5 * np.cos(2 * np.pi * 2 * phase)
    f.pelvis((0, -.014 - .034 * low, -.006 * low), 5 * low, 24 * twist, 0)
    f.spine(x=7 * low, y=-36 * wave(phase, 8, -.05), z=4 * wave(phase, 2))
    f.head(x=-4 * low, y=10 * twist, z=9 * wave(phase, 2, -.1))
    f.feet(heels=(8, 8), swivel=20 * twist)
    for hand, mirror in (("L", 1), ("R", -1)):
        swing = wave(phase, 8, -.10) * mirror
        f.hand(hand, (mirror * .235, -.075 + .020 * low, .085 - .060 * swing), elbow=(1, -.3, -.7), hand=(0, 10, 10))
    f.moods["smile"] = 1
    f.moods["blink"] = between(phase, (.28, 0), (.31, 1), (.44, 1), (.47, 0))


@clip(4, loop=True)
def dancing_3(f, t, phase):
    """Hops on the beat, an arm in the air, and changes sides."""
    beat = (phase * 8) % 1
    jump = np.sin(np.pi * (beat - .30) / .55) if .30 < beat < .85 else 0.0
    crouch = np.clip(1 - abs(beat - .05) / .25, 0, 1) + np.clip(1 - abs(beat - 1.05) / .25, 0, 1)
    side = between((phase * 2) % 1, (0, -1), (.14, 1), (.5, 1), (.64, -1), (1, -1))
    height = .055 * jump
    f.pelvis((.012 * side, -.008 - .030 * crouch + height, 0), 4 * crouch, 10 * side, -4 * side)
    f.spine(x=6 * crouch - 4 * jump, z=7 * side, squash=.012 * crouch - .010 * jump)
    f.head(x=5 * crouch - 6 * jump, z=-9 * side)
    tuck = .012 * jump
    f.feet(left=(.006 * jump, height + tuck, 0), right=(-.006 * jump, height + tuck, 0), left_turn=(24 * jump, 0, 0),
           right_turn=(24 * jump, 0, 0))
    for hand, mirror in (("L", 1), ("R", -1)):
        raised = .5 + .5 * side * mirror
        f.arm(hand, -4, 14 + 14 * (1 - raised), -14 + 54 * raised + 10 * jump, 44 - 40 * raised)
    f.moods["smile"] = 1
    f.moods["open"] = .35 * jump


# ---- playing: a toy has its place before the doll, and the mittens go there ----

def along(f, side, foot):
    """A long thing leads from a place on the floor through the mitten, which holds it where it is."""
    rotation, wrist = f.world(f"Hand_{side}_skn")
    palm = wrist + rotation @ OFFSET[f"Prop_{side}_jnt"]
    up = (palm - foot) / np.linalg.norm(palm - foot)
    front = vec(0, 0, 1) - up * up[2]
    front /= np.linalg.norm(front)
    f.held[side] = np.stack([np.cross(up, front), up, front], 1)


@clip(4, loop=True, whole=False)
def sweeping(f, t, phase):
    """One mitten on the shaft, the hips do the rest."""
    stroke, lag = wave(t, .5), wave(t, .5, -.07)
    stand(f)
    f.pelvis((.012 * stroke, -.010, 0), 0, 9 * stroke, 0)
    f.spine(x=9, y=13 * stroke, z=-3 * stroke)
    f.head(x=11, y=-6 * stroke, z=-5 * lag)
    f.eyes(x=8, y=-9 * lag)
    f.feet()
    f.bone("Clav_R_skn", shift=(-.010, .004, .026))
    f.hand("R", (-.215 + .030 * lag, -.045, .125), elbow=(1, -.7, -.5), hand=(0, 20, 0))
    f.arm("L", -4, 14 + 6 * stroke, 8 + 6 * stroke, 58)
    foot = vec(.030 + .260 * stroke, .012 + .010 * abs(lag), .337)
    along(f, "R", foot)
    f.moods["smile"] = .7


@clip(6, loop=True, whole=False)
def reading(f, t, phase):
    """Line by line, and then it turns the page."""
    line = (phase * 4) % 1
    eyes = between(line, (0, 10), (.88, -10), (1, 10))
    page = between(t, (4.9, 0), (5.25, 1), (5.5, 1), (5.9, 0))
    nod = wave(phase, 2)
    stand(f)
    f.spine(x=4 + 1.2 * nod)
    f.head(x=13 - 3 * page, y=-.35 * eyes, z=3 * wave(phase))
    f.eyes(x=13, y=eyes)
    for hand, side in (("L", 1), ("R", -1)):
        f.bone(f"Clav_{hand}_skn", shift=(-.006 * side, .004, .030))
        f.hand(hand, (side * .155, -.095, .160), elbow=(1, -.8, -.3), hand=(-20, 16, 0))
    turns = between(t, (4.6, 0), (4.9, 1), (5.5, 1), (5.9, 0))
    f.hand("L", (.085 - .120 * page, -.010 + .020 * page, .205), elbow=(1, -.7, -.2), share=turns)
    f.carry("R", (-.085, -.085, .215), x=52, y=180)
    f.moods["smile"] = .25 + .5 * page
    f.moods["surprised"] = .35 * between(t, (2.6, 0), (2.8, 1), (3.3, 1), (3.6, 0))


@clip(6, loop=True, whole=False)
def telephoning(f, t, phase):
    """The telephone at an ear: it listens, is amazed, and has much to tell."""
    tells = between(t, (2.6, 0), (2.9, 1), (5.3, 1), (5.7, 0))
    amazed = between(t, (1.5, 0), (1.7, 1), (2.3, 1), (2.6, 0))
    nod = wave(phase, 3)
    stand(f)
    f.spine(x=1.5 * nod, z=-3)
    f.head(x=2 + 2 * nod - 4 * amazed, y=6 * wave(phase), z=-9)
    f.eyes(x=-6 * amazed, y=8 * wave(phase, 2))
    f.bone("Clav_R_skn", shift=(0, .010, .012))
    f.hand("R", (-.43, .020, .100), of="Head_skn", elbow=(1, -.9, .1))
    f.arm("L", -4, 10 + 12 * tells, -22 + 10 * tells * wave(t, 1), 18 + 22 * tells)
    f.carry("R", (-.435, .115, .050), z=-90, of="Head_skn")
    f.moods["surprised"] = .8 * amazed
    f.moods["smile"] = .6 * tells
    speak(f, t, (2.8, 3.3), (3.4, 4.1), (4.3, 4.6), (4.7, 5.2))


@clip(8, loop=True, whole=False)
def singing(f, t, phase):
    """Two verses, as art/studio/voice_lines.py has them; a mitten is flung out at the long notes."""
    verses = ((.02, .50), (.52, .76), (.78, 1.02), (1.04, 1.54), (1.56, 2.60),
              (4.02, 4.76), (4.78, 5.02), (5.04, 5.54), (5.56, 5.80), (5.82, 6.06), (6.08, 7.10))
    note = max(between(t, (at, .3), (at + .10, 1), (end - .10, 1), (end, 0)) * (at <= t <= end) for at, end in verses)
    long = between(t, (1.5, 0), (1.8, 1), (2.6, 1), (3.0, 0)) + between(t, (6.0, 0), (6.3, 1), (7.1, 1), (7.6, 0))
    sway = wave(phase, 4)
    stand(f)
    f.pelvis((.010 * sway, -.008, 0), 0, 0, -2 * sway)
    f.spine(x=2 - 5 * long, z=4 * sway)
    f.head(x=2 - 7 * long + 1.2 * wave(t, 5) * long, z=-6 * sway)
    f.feet()
    f.bone("Clav_R_skn", shift=(0, .008, .030))
    f.hand("R", (-.130, -.062, .185), elbow=(1, -.9, -.2), hand=(0, 24, 0))
    f.arm("L", -4, 10 + 16 * long, -24 + 62 * long, 24 - 6 * long)
    f.carry("R", (-.130, -.098, .235), x=-8, z=5)
    f.moods["open"] = .1 + .75 * note
    f.moods["blink"] = long
    f.moods["smile"] = .3 * (1 - note)


@clip(4, whole=False)
def lifting(f, t, phase):
    """Up with the trophy, three times: for me!"""
    ready = between(t, (0, 0), (.25, 1), (.45, 0))
    up = between(t, (.25, 0), (.65, 1), (3.0, 1), (3.6, 0))
    pump = up * (.5 - .5 * np.cos(2 * np.pi * 1.5 * (t - .65))) if .65 < t < 2.65 else 0
    stand(f)
    f.pelvis((.010 * up, -.005 - .016 * ready + .006 * pump, 0))
    f.spine(x=5 * ready - 6 * up, z=-5 * up)
    f.head(x=2 + 6 * ready - 8 * up - 3 * pump, y=-6 * up, z=7 * up)
    f.feet()
    hold(f, "R")
    f.bone("Clav_R_skn", z=-16 * up, shift=(-.016 * up, .022 * up, .014 * up))
    f.hand("R", (-.318, .110 + .040 * pump, .050), elbow=(1, -1, 0), share=up)
    f.arm("L", -4, 8 + 8 * up, -24 + 74 * up + 8 * pump, 16)
    f.moods["smile"] = up
    f.moods["open"] = .7 * pump
    f.moods["blink"] = between(t, (.7, 0), (.9, .9), (2.6, .9), (2.9, 0))


@clip(4, loop=True, whole=False)
def strumming(f, t, phase):
    """A guitar, neck up to its left; the head keeps the time."""
    beat, sway = wave(phase, 8), wave(phase, 2)
    stand(f)
    f.pelvis((.012 * sway, -.008, 0), 0, -4, -2 * sway)
    f.spine(x=3, y=-6, z=4 * sway)
    f.head(x=4 + 3 * wave(phase, 8, -.1), y=12, z=-7 * sway)
    f.feet()
    for hand, side in (("L", 1), ("R", -1)):
        f.bone(f"Clav_{hand}_skn", shift=(-.006 * side, 0, .032))
    f.hand("L", (.165, .000 + .010 * wave(phase, 2, .2), .165), elbow=(1, -1, -.1), hand=(0, 10, 40))
    f.hand("R", (-.085, -.070 + .026 * beat, .170), elbow=(1, -.5, -.6), hand=(0, 40, 0))
    f.carry("R", (-.170, -.165, .130), z=-62)
    f.moods["smile"] = 1
    f.moods["blink"] = between(phase, (.5, 0), (.54, 1), (.92, 1), (.96, 0))
