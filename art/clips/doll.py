"""How all dolls move. One file with every clip; whoever writes a new one looks at `art/sheet clips NAME`.

Acting in five rules: something gets ready before it moves; hips lead, hands arrive last; nothing stops at once; feet
that carry weight stay where they are; the face is part of the pose."""
import numpy as np
from studio.clip_file import clip_file
from studio.figure import OFFSET, REST, turn
from studio.maths import vec
from studio.motion import between, clip, spring, wave
from studio.motion_check import faults
from studio.recipe import files

GRIP = vec(0, .95, 0)                     # where a finger holds a dangling doll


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


@clip(4, loop=True)
def idle(f, t, phase):
    stand(f, t)


@clip(.3, swing=0)
def blink(f, t, phase):
    """Eyelids alone, for a layer of its own that is added to whatever the face does."""
    f.moods["blink"] = between(t, (0, 0), (.07, 1), (.12, 1), (.27, 0))


@clip(.5, swing=0)
def posture_soft(f, t, phase):
    """Added to all else, as is the next: what counts is how far it ends from its beginning. Light, chin up."""
    there = between(t, (0, 0), (.5, 1))
    f.spine(x=-3 * there)
    f.head(x=-2 * there, z=3 * there)
    for side, mirror in (("L", 1), ("R", -1)):
        f.bone(f"Clav_{side}_skn", z=-3 * mirror * there)
        f.bone(f"Hand_{side}_skn", z=12 * mirror * there)


@clip(.5, swing=0)
def posture_broad(f, t, phase):
    """Heavy: belly first, arms away from it."""
    there = between(t, (0, 0), (.5, 1))
    f.spine(x=4 * there)
    f.head(x=-4 * there)
    for side, mirror in (("L", 1), ("R", -1)):
        f.bone(f"Clav_{side}_skn", z=4 * mirror * there)
        f.bone(f"Arm_{side}_skn", z=5 * mirror * there)


def clear_of_the_skirt(f, there):
    for side, mirror in (("L", 1), ("R", -1)):
        f.bone(f"Arm_{side}_skn", z=11 * mirror * there)


@clip(.5, swing=0)
def posture_soft_wide(f, t, phase):
    posture_soft(f, t, phase)
    clear_of_the_skirt(f, between(t, (0, 0), (.5, 1)))


@clip(.5, swing=0)
def posture_broad_wide(f, t, phase):
    posture_broad(f, t, phase)
    clear_of_the_skirt(f, between(t, (0, 0), (.5, 1)))


@clip(1, loop=True)
def icon(f, t, phase):
    """For the picture in the tray: glad to be chosen, with clear arms."""
    stand(f)
    f.pelvis((.008, -.005, 0), 0, 6, -2)
    f.spine(x=-3, y=4, z=3)
    f.head(x=-2, y=4, z=6)
    f.feet()
    f.arm("L", -4, 10, -8, 22)
    f.arm("R", -4, 14, 4, 34)
    f.moods["smile"] = .8


@clip(4)
def standing_break_1(f, t, phase):
    """Hears something: looks left, leans right, finds nothing and is glad."""
    look = between(t, (.2, 0), (.55, 34), (1.35, 36), (1.75, -32), (2.55, -35), (3.0, 0))
    lean = between(t, (.35, 0), (.8, 1), (1.4, 1), (1.95, -1), (2.6, -1), (3.1, 0))
    glad = between(t, (2.9, 0), (3.2, 1), (3.5, 1), (3.9, 0))
    stand(f)
    f.pelvis((.016 * lean, -.005 - .012 * abs(lean) - .014 * glad, .01 * abs(lean)), 0, 8 * lean, -3 * lean)
    f.spine(x=5 * abs(lean) - 4 * glad, y=look * .30, z=5 * lean)
    f.head(x=2 + 4 * abs(lean) - 6 * glad, y=look * .75, z=-7 * lean + 9 * glad)
    f.eyes(y=between(t, (.1, 0), (.25, 16), (.8, 4), (1.45, 4), (1.6, -16), (2.1, -4), (2.7, -4), (3.0, 0)))
    f.feet()
    for hand, forward in (("L", -lean), ("R", lean)):
        f.arm(hand, -4, 8 + 14 * max(forward, 0), -24 + 10 * abs(lean) + 12 * glad,
              16 + 26 * max(forward, 0) + 20 * glad)
    f.moods["smile"] = glad


@clip(4)
def standing_break_2(f, t, phase):
    """A long stretch on tiptoe, then everything drops and shakes loose."""
    ready = between(t, (0, 0), (.35, 1), (.7, 0))
    up = between(t, (.4, 0), (1.1, 1), (1.9, 1), (2.15, 0))
    drop = spring(t, 2.15, 2.2, 3.6)
    shake = between(t, (2.3, 0), (2.5, 1), (3.1, 1), (3.5, 0)) * wave(t, 3.2)
    stand(f)
    f.pelvis((0, -.005 - .026 * ready + .034 * up - .030 * drop, .012 * up), 0, 5 * shake, 0)
    f.spine(x=5 * ready - 9 * up + 7 * drop, y=9 * shake, squash=-.020 * up + .012 * drop)
    f.head(x=2 + 6 * ready - 15 * up + 9 * drop, y=22 * wave(t, 3.2, -.08) * abs(shake), z=5 * up)
    f.feet(heels=(22 * up, 22 * up))
    late = between(t, (.45, 0), (1.2, 1), (1.95, 1), (2.3, 0))
    for hand in "LR":
        f.arm(hand, -4, 8, -24 + 76 * late - 12 * ready + 14 * drop, 16 - 8 * late + 22 * drop)
    f.moods["blink"] = between(t, (.6, 0), (1.0, 1), (1.9, 1), (2.2, 0))
    f.moods["open"] = between(t, (.8, 0), (1.2, .75), (1.7, .75), (2.1, 0))
    f.moods["smile"] = between(t, (2.5, 0), (2.9, .8), (3.5, .8), (3.9, 0))


# ---- what only one of them does: it takes the place of the second break ----

@clip(4)
def velvetine_break(f, t, phase):
    """Smooths her bent ear, and is pleased with it."""
    up = between(t, (.2, 0), (.75, 1), (2.5, 1), (3.0, 0))
    stroke = up * (.5 - .5 * np.cos(2 * np.pi * 1.1 * (t - .75))) if .75 < t < 2.57 else 0
    proud = between(t, (2.6, 0), (3.0, 1), (3.5, 1), (3.95, 0))
    stand(f)
    f.pelvis((.014 * up, -.005 - .004 * stroke, 0), 0, 6 * up - 8 * proud, -3 * up)
    f.spine(x=2 * up - 5 * proud, y=5 * up, z=-7 * up)
    f.head(x=2 + 3 * up - 7 * proud, y=-4 * up, z=-4 * up + 9 * proud)
    f.feet()
    f.bone("Ear_L_01_skn", z=-56 * up - 8 * stroke + 16 * spring(t, 2.6, 2, 3))
    f.bone("Ear_L_02_skn", z=-14 * stroke)
    f.bone("Clav_L_skn", z=14 * up, shift=(.012 * up, .018 * up, .014 * up))
    f.hand("L", (.340, .150 - .060 * stroke, .060), elbow=(1, -1, 0), share=up, hand=(0, 0, 30 * up - 30 * stroke))
    f.arm("R", -4, 8 + 10 * proud, -24 + 16 * proud, 16 + 30 * proud)
    f.moods["blink"] = max(.55 * stroke, between(t, (2.9, 0), (3.05, 1), (3.4, 1), (3.6, 0)))
    f.moods["smile"] = between(t, (.9, 0), (1.3, .5), (2.6, .5), (3.0, 1), (3.5, 1), (3.95, 0))


@clip(4)
def boltessa_break(f, t, phase):
    """Knocks on her head and listens: is there a loose bolt? There is none."""
    up = between(t, (.15, 0), (.6, 1), (1.55, 1), (1.95, 0))
    knock = up * max(wave(t, 3.2, -.1), 0)
    listen = between(t, (1.5, 0), (1.9, 1), (2.7, 1), (3.0, 0))
    nod = between(t, (2.95, 0), (3.1, 1), (3.7, 1), (3.95, 0))
    stand(f)
    f.pelvis((-.012 * listen, -.005 - .006 * listen, 0), 0, 0, 2 * listen)
    f.spine(x=2 * up + 3 * listen, z=4 * listen)
    f.head(x=2 + 5 * listen + 9 * nod * abs(wave(t, 1.6)), y=5 * up - 12 * listen, z=-1 * up - 3 * knock + 17 * listen)
    f.eyes(y=between(t, (1.5, 0), (1.7, -12), (2.2, -12), (2.35, 12), (2.7, 12), (2.9, 0)))
    f.feet()
    f.bone("Clav_R_skn", z=-14 * up, shift=(-.012 * up, .018 * up, .018 * up))
    f.hand("R", (-.326 + .016 * knock, .135, .045), elbow=(1, -1, 0), share=up, hand=(0, 0, 14 * up + 16 * knock))
    f.arm("L", -4, 8 + 14 * listen, -24 + 14 * listen, 16 + 24 * listen)
    f.moods["surprised"] = .6 * listen
    f.moods["blink"] = .7 * knock
    f.moods["smile"] = nod


@clip(4.4)
def howlina_break(f, t, phase):
    """Sings two long notes, an arm flung out, and enjoys them herself."""
    breath = between(t, (.1, 0), (.6, 1), (.9, 0))
    first = between(t, (.75, 0), (1.05, 1), (1.75, 1), (1.95, 0))
    second = between(t, (2.0, 0), (2.25, 1), (3.3, 1), (3.6, 0))
    song = max(first, second)
    open_wide = between(t, (.6, 0), (1.2, 1), (3.3, 1), (3.9, 0))
    trill = wave(t, 5) * second
    stand(f)
    f.pelvis((.010 * (first - second), -.005 + .010 * second - .010 * breath, 0), 0, 8 * (first - second), 0)
    f.spine(x=4 * breath - 9 * song, z=4 * (first - second), squash=.012 * breath - .014 * second)
    f.head(x=2 + 6 * breath - 10 * first - 15 * second + 1.5 * trill, z=9 * first - 9 * second + 2 * trill)
    f.feet(heels=(14 * second, 14 * second))
    f.arm("L", -4, 8, -24 + 66 * open_wide + 4 * trill, 16 - 6 * open_wide)
    f.arm("R", -4, 34 * open_wide + 8, -24 + 18 * open_wide, 16 + 60 * open_wide)
    f.moods["open"] = .75 * first + .95 * second + .05 * trill
    f.moods["blink"] = song
    f.moods["smile"] = between(t, (3.5, 0), (3.8, 1), (4.1, 1), (4.4, 0))


@clip(4)
def tidelle_break(f, t, phase):
    """Rubs her cheeks clean with both mittens, as otters do."""
    up = between(t, (.15, 0), (.6, 1), (2.8, 1), (3.25, 0))
    rub = up * wave(t, 2.2)
    shake = between(t, (3.0, 0), (3.15, 1), (3.5, 1), (3.75, 0)) * wave(t, 4)
    stand(f)
    f.pelvis((.006 * rub, -.005 - .010 * up, 0), 0, 3 * rub, 0)
    f.spine(x=4 * up, z=4 * rub)
    f.head(x=2 - 2 * up, y=12 * shake, z=-4 * rub)
    f.feet()
    for hand, side in (("L", 1), ("R", -1)):
        f.bone(f"Clav_{hand}_skn", shift=(0, .014 * up, .032 * up))
        f.hand(hand, (side * .200, .040 + .020 * rub * side, .222), elbow=(1, -.7, .1), share=up, hand=(0, 0, 30))
    f.moods["blink"] = between(t, (.5, 0), (.7, 1), (2.8, 1), (3.0, 0))
    f.moods["smile"] = between(t, (.6, 0), (1.0, .8), (3.4, .8), (3.9, 0))


@clip(4.2)
def osiria_break(f, t, phase):
    """One ear hears something, then the other; it was a good story. She giggles behind her mitten."""
    left = between(t, (.1, 0), (.25, 1), (.9, 1), (1.05, 0))
    right = between(t, (.95, 0), (1.1, 1), (1.8, 1), (1.95, 0))
    giggle = between(t, (1.9, 0), (2.35, 1), (3.4, 1), (3.9, 0))
    jolt = giggle * abs(wave(t, 3))
    stand(f)
    f.pelvis((.010 * (left - right), -.005 - .006 * jolt, 0), 0, 4 * (left - right), 0)
    f.spine(x=8 * giggle - 2 * jolt, y=6 * (left - right))
    f.head(x=2 + 7 * giggle - 3 * jolt, y=13 * (left - right) + 6 * giggle, z=-8 * (left - right) + 7 * giggle)
    f.eyes(y=12 * (left - right))
    f.feet()
    f.bone("Ear_L_01_skn", y=48 * left, z=-14 * left)
    f.bone("Ear_R_01_skn", y=-48 * right, z=14 * right)
    f.bone("Clav_R_skn", shift=(0, .012 * giggle, .026 * giggle))
    f.hand("R", (-.085, .000, .300), of="Head_skn", elbow=(1, -.8, 0), share=giggle, hand=(0, 30 * giggle, 0))
    f.arm("L", -4, 8 + 16 * giggle, -24 + 6 * giggle, 16 + 30 * giggle)
    f.moods["surprised"] = .5 * max(left, right)
    f.moods["smile"], f.moods["blink"] = giggle, .8 * giggle


@clip(4)
def glacia_break(f, t, phase):
    """Waddles on the spot with her wings out, and bows."""
    on = between(t, (.1, 0), (.45, 1), (2.45, 1), (2.8, 0))
    sway = on * wave(t, 1.5)
    bow = between(t, (2.7, 0), (3.05, 1), (3.35, 1), (3.85, 0))
    stand(f)
    f.pelvis((.030 * sway, -.008 - .010 * bow, -.016 * bow), 4 * bow, 5 * sway, -9 * sway)
    f.spine(x=16 * bow, z=-5 * sway)
    f.head(x=2 + 10 * bow, y=-5 * sway, z=11 * sway)
    f.feet(heels=(20 * max(-sway, 0), 20 * max(sway, 0)))
    for hand, side in (("L", 1), ("R", -1)):
        f.arm(hand, -4, 8 - 22 * bow, -24 + 34 * on + 8 * sway * side + 30 * bow, 16 - 8 * on)
        f.bone(f"Hand_{hand}_skn", z=34 * side * max(on, bow))
    f.moods["smile"] = max(.7 * on, bow)
    f.moods["blink"] = bow


@clip(5.2)
def stonar_break(f, t, phase):
    """Slowly draws in his head, thinks it over in there, and comes out again."""
    inside = between(t, (.3, 0), (1.5, 1), (3.0, 1), (3.9, 0))
    peek = between(t, (2.3, 0), (2.6, 1), (3.0, 1), (3.3, 0))
    glad = between(t, (3.8, 0), (4.2, 1), (4.7, 1), (5.2, 0))
    stand(f)
    f.pelvis((0, -.005 - .020 * inside, 0), 2 * inside)
    f.spine(x=6 * inside - 4 * glad, squash=.022 * inside)
    f.head(x=2 + 5 * inside - 5 * glad, y=10 * peek, z=7 * glad)
    f.shift["Head_skn"] = np.array([0, -.026 * inside, .004 * inside])
    f.feet()
    for hand in "LR":
        f.arm(hand, -4, 8 + 18 * inside, -24 - 4 * inside + 12 * glad, 16 + 20 * inside)
    f.moods["blink"] = between(t, (1.0, 0), (1.6, 1), (2.3, 1), (2.5, 0))
    f.moods["smile"] = glad


@clip(4.2)
def fangor_break(f, t, phase):
    """Something stirs in his tummy. A burp! Whoever was that?"""
    stir = between(t, (.1, 0), (.5, 1), (1.45, 1), (1.6, 0))
    burp = between(t, (1.5, 0), (1.62, 1), (2.0, .8), (2.25, 0))
    shame = between(t, (2.15, 0), (2.5, 1), (3.0, 1), (3.4, 0))
    grin = between(t, (3.0, 0), (3.35, 1), (3.8, 1), (4.2, 0))
    rumble = stir * wave(t, 5)
    stand(f)
    f.pelvis((.003 * rumble, -.005 - .018 * stir + .008 * burp, .008 * burp), 3 * stir)
    f.spine(x=7 * stir - 12 * burp + 4 * shame, z=1.5 * rumble, squash=.016 * stir - .012 * burp)
    f.head(x=2 + 12 * stir - 18 * burp + 6 * shame - 4 * grin, y=between(t, (2.4, 0), (2.6, 18), (2.8, 18), (3.1, -14),
                                                                        (3.3, 0)), z=6 * grin)
    f.feet(heels=(12 * burp, 12 * burp))
    for hand, side in (("L", 1), ("R", -1)):
        f.hand(hand, (side * .115, -.120, .165), elbow=(1, -.4, -.3), share=stir, hand=(0, 20, 0))
    f.bone("Clav_R_skn", shift=(0, .012 * shame, .026 * shame))
    f.hand("R", (-.085, .000, .300), of="Head_skn", elbow=(1, -.8, 0), share=shame, hand=(0, 30 * shame, 0))
    f.moods["surprised"] = max(.5 * stir, .8 * shame)
    f.moods["blink"] = burp
    f.moods["open"] = burp
    f.moods["smile"] = grin


# ---- sitting and lying ----

def seat(f, t=0.0, lean=0.0, side=0.0, kick=(0.0, 0.0)):
    """On the floor or on a chair: the seat is at height 0, the legs stick out in front like a toy's."""
    phase = t / 4
    f.pelvis((0, -.148, 0), -6 + lean * .4, 0, 2 * side)
    f.spine(x=5 + lean + 1.5 * wave(phase, 2), z=5 * side + 1.4 * wave(phase))
    f.head(x=1 + 1.5 * wave(phase, 2, -.1), y=5 * wave(phase, 1, .1), z=-6 * side - 2.5 * wave(phase, 1, -.08))
    f.gather_skirt()
    f.bone("Tail_01_skn", x=30)                                   # out of the seat
    left, right = kick
    f.feet(left=(.030, -.010 + .040 * left, .128), right=(-.030, -.010 + .040 * right, .128),
           left_turn=(-66 - 16 * left, 14, 0),
           right_turn=(-66 - 16 * right, -14, 0), knees=(.4, 1, 0))
    for hand in "LR":
        f.arm(hand, -10, 12, -14, 20 + 2 * wave(phase, 2, -.1))


@clip(4, loop=True)
def sitting(f, t, phase):
    seat(f, t)


@clip(4)
def seated_break_1(f, t, phase):
    """Kicks the feet and sways to a tune in the head."""
    on = between(t, (0, 0), (.5, 1), (3.3, 1), (3.9, 0))
    sway = on * wave(t, .75)
    seat(f, lean=-3 * on, side=1.5 * sway, kick=(on * (.5 + .5 * wave(t, 1.5)), on * (.5 - .5 * wave(t, 1.5))))
    for hand in "LR":
        f.arm(hand, -10, 12 + 6 * sway, -14 + 14 * on, 20)
    f.moods["smile"] = on
    f.moods["blink"] = between(t, (.9, 0), (1.2, 1), (2.4, 1), (2.7, 0))


@clip(3.6)
def seated_break_2(f, t, phase):
    """Claps its mittens."""
    on = between(t, (.1, 0), (.5, 1), (2.7, 1), (3.3, 0))
    clap = on * (.5 - .5 * np.cos(2 * np.pi * 2.2 * (t - .5))) if .5 < t < 2.8 else 0
    seat(f, lean=4 * on - 3 * clap)
    f.head(x=1 - 7 * on + 4 * clap, z=6 * on * wave(t, .55))
    for hand, side in (("L", 1), ("R", -1)):
        f.hand(hand, (side * (.058 + .085 * (1 - clap)), .035, .165), elbow=(1, -.5, .2), share=on, hand=(0, 10, 10))
    f.moods["smile"] = on


@clip(4, loop=True, swing=.5)
def lying(f, t, phase):
    """Asleep on its back; the middle of the body lies above the origin, the head towards the back."""
    breath = wave(phase)
    place = vec(0, .130 + .002 * breath, .17)
    f.pelvis(place - REST["Hips_skn"], -90, 0, 0)
    f.spine(x=20 + 2 * breath)
    f.bone("Head_skn", 32 - 1.5 * breath, 8, 6, shift=(0, 0, .035))            # on a pillow: its face is seen
    f.bone("Tail_01_skn", x=-60)                                  # out of the mattress
    for side in "LR":
        f.leg(side, x=4, z=9, knee=6, foot=12)
        f.arm(side, 0, 2, 2 + 2 * breath, 12)
    f.moods["blink"] = 1


# ---- carried and put down ----

@clip(1.6, loop=True, swing=1.3)
def dangling(f, t, phase):
    """Held by the head: swings like a bell, legs last."""
    swing, late, last = 9 * wave(phase), 9 * wave(phase, 1, -.09), 9 * wave(phase, 1, -.20)
    rotation = turn(0, 0, swing)
    hips = REST["Hips_skn"]
    f.pelvis(rotation @ (hips - GRIP) + GRIP - hips + vec(0, -.012, 0), 4, 0, swing)
    f.spine(z=-2 - (swing - late) * .4, squash=-.018)
    f.head(x=-5, z=-(swing - late) * .5)
    for side, mirror in (("L", 1), ("R", -1)):
        kick = wave(phase, 1, .25 * mirror)
        f.leg(side, x=-8 + 13 * kick, z=6 + (last * .9) * mirror, knee=16 - 12 * kick, foot=24)
        f.arm(side, 0, 14, 20 + late * 1.1 * mirror, 20 + 8 * kick)
    f.moods["open"], f.moods["smile"] = .25, .6


@clip(1.0)
def landing(f, t, phase):
    """Feet touch at 0: knees and trunk give, arms fly up, all comes to rest with a wobble."""
    weight = between(t, (0, .15), (.11, 1), (.30, -.25), (.50, .14), (.70, 0))
    late = between(t, (0, .6), (.08, 1), (.30, .15), (.48, -.2), (.72, 0))
    stand(f)
    f.pelvis((0, -.005 - .062 * weight, -.012 * weight), 7 * weight)
    f.spine(x=5 * weight, squash=.030 * weight)
    f.head(x=2 + 7 * between(t, (0, -.5), (.16, 1), (.36, -.3), (.55, .15), (.8, 0)))
    f.feet()
    for hand in "LR":
        f.arm(hand, -4, 8, -24 + 62 * late, 16 + 16 * weight)
    f.moods["blink"] = between(t, (.02, 0), (.08, 1), (.20, 1), (.32, 0))
    f.moods["smile"] = between(t, (.25, 0), (.45, .9), (.75, .9), (1.0, 0))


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


# ---- greetings and moods ----

@clip(2.6)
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


@clip(2.2)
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


@clip(5)
def sleepy(f, t, phase):
    """Yawns, nods off on its feet, catches itself."""
    yawn = between(t, (.3, 0), (.9, 1), (1.5, 1), (1.9, 0))
    nod = between(t, (2.0, 0), (3.45, 1), (3.65, -.25), (4.0, 0))
    sway = between(t, (1.8, 0), (2.4, 1), (3.4, 1), (3.6, 0)) * wave(t, .6)
    stand(f)
    f.pelvis((.010 * sway, -.005 - .018 * max(nod, 0), .004 * nod), 0, 0, -1.5 * sway)
    f.spine(x=-6 * yawn + 13 * nod, z=4 * sway)
    f.head(x=2 - 12 * yawn + 20 * nod, y=5 * yawn, z=7 * yawn + 9 * sway)
    f.feet()
    f.bone("Clav_R_skn", shift=(0, .012 * yawn, .026 * yawn))
    f.arm("L", -4, 8, -24 - 3 * nod, 16 - 8 * max(nod, 0))
    f.hand("R", (-.085, .000, .300), of="Head_skn", elbow=(1, -.8, 0), share=yawn, hand=(0, 30 * yawn, 0))
    f.moods["open"] = .9 * yawn
    f.moods["blink"] = between(t, (.1, 0), (.5, .55), (.9, 1), (1.6, 1), (2.0, .55), (3.2, 1), (3.5, 1), (3.6, 0),
                               (4.2, .2), (4.8, 0))
    f.moods["surprised"] = between(t, (3.5, 0), (3.62, .8), (3.9, .5), (4.3, 0))


# ---- hands that take, hold, eat and drink ----

SIDES = {"left": "L", "right": "R", "two_hands": "LR"}


def for_each_hand(seconds, loop=False, hands=tuple(SIDES), swing=1.0):
    """One clip for each hand, and one for both: `eating(f, t, "L")` becomes EatingLeft."""
    def register(recipe):
        for name in hands:
            def pose(f, t, phase, hands=SIDES[name]):
                recipe(f, t, hands)
                if len(hands) > 1:
                    between_mittens(f)
            pose.__name__ = f"{recipe.__name__}_{name}"
            clip(seconds, loop, swing, whole=False)(pose)
        return recipe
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


def to_mouth(f, hands, share, tip=0.0, apart=.075, forward=.262, height=-.078):
    """Brings one or both mittens below the mouth. tip: the head leans back and the wrists turn with it."""
    f.tip = tip
    for hand in hands:
        side = 1 if hand == "L" else -1
        f.bone(f"Clav_{hand}_skn", y=-14 * side * share, shift=(-.008 * side * share, .010 * share, .034 * share))
        f.hand(hand, (side * apart, height, forward), of="Head_skn", elbow=(1, -.9, -.1), share=share,
               hand=(-tip, 24 * share, 0))
        f.shift[f"Prop_{hand}_jnt"] = f.world(f"Hand_{hand}_skn")[0].T @ vec(0, 0, .035 * share)   # clear of snouts


@for_each_hand(2, loop=True, swing=0)
def holding(f, t, hands):
    stand(f)
    hold(f, hands)


@for_each_hand(2, loop=True, hands=("left", "right"), swing=0)
def reaching(f, t, hands):
    """An open mitten for what is held out; it beckons a little."""
    stand(f)
    side = 1 if hands == "L" else -1
    f.bone(f"Clav_{hands}_skn", shift=(0, .010, .030))
    f.hand(hands, (side * .165, .010 + .008 * wave(t), .235), elbow=(1, -.8, -.2), hand=(-16, 10, 0))
    f.moods["smile"] = .7


@for_each_hand(2, loop=True, hands=("left", "right"), swing=0)
def awaiting_food(f, t, hands):
    stand(f)
    to_mouth(f, hands, 1, apart=.045)
    f.jaw(.8)
    f.moods["open"] = .75


@for_each_hand(2, loop=True, hands=("left", "right"), swing=0)
def awaiting_drink(f, t, hands):
    stand(f)
    to_mouth(f, hands, 1, apart=.050)
    f.moods["open"] = .24


@for_each_hand(3.8)
def eating(f, t, hands):
    """Three bites, 0.7 s apart; begins where the reach has ended."""
    there = between(t, (2.3, 1), (2.8, 0))
    bite = sum(between(t, (at, 0), (at + .15, 1), (at + .32, 0)) for at in (.62, 1.32, 2.0))
    chew = between(t, (.8, 0), (.95, 1), (3.0, 1), (3.3, 0)) * (.5 - .5 * np.cos(2 * np.pi * 3.4 * t))
    leans = between(t, (0, 0), (.5, 1), (2.3, 1), (2.8, 0))
    stand(f)
    f.pelvis((0, -.005 - .006 * bite, 0))
    f.spine(x=6 * leans + 2 * bite)
    f.head(x=2 + 8 * leans + 7 * bite - 2 * chew, z=3 * wave(t, .5) * leans)
    f.feet()
    f.jaw(chew * (1 - bite))
    hold(f, hands)                                               # the plate, or its full belly
    to_mouth(f, hands, there, apart=.135 if len(hands) > 1 else .045, height=-.078 + .022 * bite)
    f.moods["open"] = max(between(t, (0, .75), (.4, .1)), min(.75 * bite + .16 * chew, 1))
    f.moods["smile"] = between(t, (2.4, 0), (2.8, 1), (3.2, 1), (3.6, 0))


@for_each_hand(4)
def drinking(f, t, hands):
    """The rim is at the lips from 0.8 s on; ends as it holds the cup."""
    there = between(t, (2.5, 1), (3.0, 0))
    lifts = between(t, (.2, 0), (.8, 1), (2.3, 1), (2.7, 0))
    tip = between(t, (.6, 0), (1.1, .6), (2.2, 1), (2.55, 0))
    gulp = between(t, (1.0, 0), (1.1, 1), (2.2, 1), (2.3, 0)) * (.5 - .5 * np.cos(2 * np.pi * 2.6 * t))
    relief = between(t, (2.7, 0), (2.95, 1), (3.3, 1), (3.8, 0))
    stand(f)
    f.pelvis((0, -.005 - .008 * relief, -.006 * tip))
    f.spine(x=4 * there - 9 * tip + 4 * relief, squash=-.006 * tip + .006 * relief)
    f.head(x=2 + 8 * there - 24 * tip - 3 * gulp + 6 * relief, z=6 * relief)
    f.feet()
    f.jaw(.5 * gulp)
    hold(f, hands)
    to_mouth(f, hands, there, 23 * tip, apart=.135 if len(hands) > 1 else .050, height=-.078 + .050 * lifts,
             forward=.262 + .060 * tip)
    f.moods["blink"] = between(t, (.7, 0), (.9, 1), (2.3, 1), (2.6, 0))
    f.moods["open"] = max(.22 * there * (t < 2.6), .5 * between(t, (2.7, 0), (2.9, 1), (3.1, 0)))
    f.moods["smile"] = relief


@clip(3.2)
def tasting_likes(f, t, phase):
    """Chews, stops, and hops for joy."""
    chew = between(t, (0, 0), (.1, 1), (.8, 1), (.95, 0)) * (.5 - .5 * np.cos(2 * np.pi * 3.6 * t))
    wonder = between(t, (.8, 0), (.95, 1), (1.2, 1), (1.35, 0))
    joy = between(t, (1.25, 0), (1.62, 1), (2.6, 1), (3.1, 0))
    bounce = joy * abs(wave(t, 1.6))
    stand(f)
    f.pelvis((.016 * joy * wave(t, 1.6), -.005 - .022 * (joy - bounce), 0), 0, 0, -4 * joy * wave(t, 1.6))
    f.spine(x=3 * chew - 5 * joy, z=8 * joy * wave(t, 1.6, -.06))
    f.head(x=2 + 3 * chew - 6 * wonder - 5 * joy, z=-9 * joy * wave(t, 1.6, -.12))
    f.feet()
    f.jaw(chew)
    for hand in "LR":
        side = 1 if hand == "L" else -1
        f.bone(f"Clav_{hand}_skn", shift=(0, .014 * joy, .030 * joy))
        f.hand(hand, (side * (.185 + .012 * bounce), .060, .205), elbow=(1, -.7, .1), share=joy, hand=(0, 0, 30))
    f.moods["open"] = .2 * chew + .5 * joy * bounce
    f.moods["surprised"] = wonder
    f.moods["smile"] = joy
    f.moods["blink"] = between(t, (1.7, 0), (1.85, 1), (2.3, 1), (2.45, 0))


@clip(3.2, whole=False)
def tasting_dislikes(f, t, phase):
    """Chews ever slower, shudders, and will have no more of it."""
    chew = between(t, (0, 0), (.1, 1), (.5, 1), (1.1, 0)) * (.5 - .5 * np.cos(2 * np.pi * (3.4 * t - .9 * t * t)))
    yuck = between(t, (.7, 0), (1.1, 1), (2.5, 1), (3.1, 0))
    shudder = between(t, (1.1, 0), (1.2, 1), (1.5, 1), (1.7, 0)) * wave(t, 6)
    no = between(t, (1.6, 0), (1.8, 1), (2.4, 1), (2.6, 0)) * wave(t, 2.2)
    stand(f)
    f.pelvis((0, -.005 - .012 * yuck, -.014 * yuck), -3 * yuck)
    f.spine(x=-4 * yuck, y=4 * shudder + 6 * no, squash=.010 * yuck)
    f.head(x=2 + 2 * chew - 5 * yuck, y=5 * shudder + 24 * no, z=5 * yuck)
    f.feet()
    f.jaw(chew)
    for hand in "LR":
        side = 1 if hand == "L" else -1
        f.hand(hand, (side * .165, -.010, .170), elbow=(1, -.8, -.2), share=yuck, hand=(-30 * yuck, 0, 12 * no))
    f.moods["sad"] = .78 * yuck                                  # short of the tear
    f.moods["open"] = .2 * chew
    f.moods["blink"] = between(t, (1.0, 0), (1.12, 1), (1.5, 1), (1.65, 0))


@clip(2.6, whole=False)
def burping(f, t, phase):
    """Swells, is surprised at what comes out, and giggles behind a mitten."""
    swells = between(t, (0, 0), (.45, 1), (.58, 1), (.68, 0))
    out = between(t, (.56, 0), (.66, 1), (1.0, 1), (1.15, 0))
    giggle = between(t, (1.3, 0), (1.55, 1), (2.1, 1), (2.5, 0))
    stand(f)
    f.pelvis((0, -.005 - .010 * swells - .006 * giggle, 0))
    f.spine(x=-7 * swells + 7 * out + 4 * giggle, squash=-.012 * swells + .014 * out)
    f.head(x=2 - 8 * swells + 8 * out + 6 * giggle, z=(7 + 2 * wave(t, 5)) * giggle)
    f.feet()
    f.jaw(.9 * out)
    f.bone("Clav_R_skn", shift=(0, .012 * giggle, .026 * giggle))
    f.hand("R", (-.085, .000, .300), of="Head_skn", elbow=(1, -.8, 0), share=giggle, hand=(0, 30 * giggle, 0))
    f.moods["open"] = .9 * out
    f.moods["surprised"] = between(t, (1.05, 0), (1.15, 1), (1.3, 1), (1.45, 0))
    f.moods["smile"] = giggle
    f.moods["blink"] = between(t, (.2, 0), (.4, 1), (.56, 1), (.66, 0), (1.55, 0), (1.7, 1), (2.1, 1), (2.25, 0))


@clip(2.6, whole=False)
def shivering(f, t, phase):
    """Cold to the tips of its ears, and worth it."""
    cold = between(t, (0, 0), (.22, 1), (1.5, 1), (1.8, 0))
    shakes = cold * wave(t, 8)
    joy = between(t, (1.6, 0), (1.85, 1), (2.2, 1), (2.5, 0))
    stand(f)
    f.pelvis((0, -.005 - .012 * cold, 0))
    f.spine(x=5 * cold - 4 * joy, y=2.5 * shakes, squash=.012 * cold)
    f.head(x=2 + 4 * cold - 5 * joy, y=5 * shakes, z=5 * joy)
    f.feet()
    for hand in "LR":
        side = 1 if hand == "L" else -1
        f.hand(hand, (side * (.115 + .004 * wave(t, 8, .2)), -.030, .165), elbow=(1, -1, -.2), share=cold,
               hand=(0, 40 * cold, 0))
    f.moods["surprised"] = between(t, (0, 0), (.15, 1), (.6, 1), (.8, 0))
    f.moods["blink"] = between(t, (.6, 0), (.8, 1), (1.5, 1), (1.7, 0))
    f.moods["smile"] = joy


@clip(2.0, whole=False)
def declining(f, t, phase):
    """There is nothing in it! Two empty mittens and a small shake of the head, and no harm is done."""
    on = between(t, (0, 0), (.28, 1), (1.45, 1), (1.85, 0))
    no = between(t, (.2, 0), (.35, 1), (1.2, 1), (1.4, 0)) * wave(t, 1.9)
    stand(f)
    f.pelvis((0, -.005 - .006 * on, 0))
    f.spine(x=-3 * on, y=3 * no)
    f.head(x=2 + 2 * on, y=19 * no, z=6 * on)
    f.feet()
    for hand in "LR":
        side = 1 if hand == "L" else -1
        f.bone(f"Clav_{hand}_skn", shift=(0, .014 * on, .016 * on))
        f.hand(hand, (side * .225, -.040, .180), elbow=(1, -1, -.2), share=on, hand=(-30 * on, 0, 20 * on))
    f.moods["sad"] = .3 * between(t, (0, 0), (.3, 1), (1.1, 1), (1.4, 0))
    f.moods["smile"] = between(t, (1.2, 0), (1.45, .7), (1.7, .7), (1.95, 0))


@for_each_hand(3)
def refusing(f, t, hands):
    """Holds it far away, looks elsewhere and shakes the head; the push is furthest half way through."""
    away = between(t, (0, 0), (.5, 1), (2.2, 1), (2.8, 0))
    no = between(t, (.4, 0), (.65, 1), (1.9, 1), (2.2, 0)) * wave(t, 1.7)
    side = {"L": 1, "R": -1}.get(hands, 0)
    stand(f)
    f.spine(x=-6 * away, y=-6 * side * away)
    f.head(x=2 - 7 * away, y=-14 * side * away + 17 * no, z=4 * away)
    f.feet()
    hold(f, hands)
    for hand in hands:
        mirror = 1 if hand == "L" else -1
        apart = .145 if len(hands) > 1 else .190
        f.bone(f"Clav_{hand}_skn", shift=(0, .008 * away, .034 * away))
        f.hand(hand, (mirror * apart, -.050, .290), elbow=(1, -.9, -.2), share=away, hand=(0, 18, 0))
    f.moods["sad"] = .55 * away
    f.moods["blink"] = between(t, (.45, 0), (.6, 1), (1.7, 1), (1.9, 0))


@for_each_hand(3.8)
def shaking(f, t, hands):
    """Shakes a bottle with all its might, then tries what has become of it."""
    shakes = between(t, (.15, 0), (.4, 1), (1.35, 1), (1.6, 0))
    jolt = shakes * wave(t, 4.5)
    lifts = between(t, (1.5, 0), (1.95, 1), (2.6, 1), (3.0, 0))
    tip = between(t, (1.75, 0), (2.15, .7), (2.5, 1), (2.85, 0))
    gulp = between(t, (2.05, 0), (2.15, 1), (2.6, 1), (2.7, 0)) * (.5 - .5 * np.cos(2 * np.pi * 2.6 * t))
    relief = between(t, (2.95, 0), (3.2, 1), (3.5, 1), (3.8, 0))
    stand(f)
    f.pelvis((0, -.005 - .006 * abs(jolt), 0))
    f.spine(x=5 * shakes - 9 * tip + 4 * relief, y=4 * jolt)
    f.head(x=2 + 5 * shakes - 24 * tip - 3 * gulp + 6 * relief, y=-4 * jolt, z=6 * relief)
    f.feet()
    f.jaw(.5 * gulp)
    there = between(t, (1.45, 0), (1.85, 1), (2.75, 1), (3.2, 0))
    for hand in hands:
        side = 1 if hand == "L" else -1
        apart = .095 if len(hands) > 1 else .135
        f.bone(f"Clav_{hand}_skn", shift=(0, .010, .026))
        near = .082 if len(hands) > 1 else .045                  # its neck, not its belly, meets the lips
        place = vec(side * (apart + (near - apart) * there), -.050 + .045 * jolt + .060 * lifts, .205)
        f.hand(hand, place, elbow=(1, -.9, -.3), hand=(-26 * tip, 18, 0))
    f.tip = 26 * tip
    f.moods["blink"] = max(.8 * shakes, between(t, (1.8, 0), (2.0, 1), (2.6, 1), (2.8, 0)))
    f.moods["open"] = max(.22 * lifts, .5 * between(t, (2.95, 0), (3.1, 1), (3.3, 0)))
    f.moods["smile"] = max(.6 * shakes, relief)


@clip(2, loop=True, whole=False)
def sipping(f, t, phase):
    """Through a straw that ends before its lips: pursed, pulling, content."""
    pull = .5 - .5 * np.cos(2 * np.pi * 2 * phase)
    stand(f)
    f.spine(x=5)
    f.head(x=4 + 1.6 * pull)
    f.jaw(.16 * pull)
    f.moods["open"] = .22 - .10 * pull
    f.moods["smile"] = .35
    f.moods["blink"] = .08 + .2 * pull


# ---- playing: a toy has its place before the doll, and the mittens go there ----

def sweep(f, t, lift):
    """One mitten on the shaft, the hips do the rest. lift: metres from the floor to what is swept."""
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
    foot = vec(.030 + .260 * stroke, lift + .010 * abs(lag), .330 + lift * .55)
    along(f, "R", foot)
    f.moods["smile"] = .7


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
    sweep(f, t, .012)


@clip(4, loop=True, whole=False)
def sweeping_seated(f, t, phase):
    """The crumbs from its lap."""
    sweep(f, t, .262)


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


# ---- a powder brush ----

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


@files
def doll_clips(folder):
    wrong = faults(off_their_feet=("Dangling", "Lying", "Sitting", "SeatedBreak1", "SeatedBreak2"))
    if wrong:
        raise ValueError("\n".join(wrong))
    clip_file(folder / "clips.glb")
