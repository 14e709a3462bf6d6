"""What dolls do all day: stand, sit and lie, get bored, are carried, and hold things."""
import numpy as np
from studio.clips import clip
from studio.figure import REST, turn
from studio.maths import vec
from studio.motion import between, spring, wave
from studio.poses import for_each_hand, hold, seat, stand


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

@clip(4, loop=True, stands=False)
def sitting(f, t, phase):
    seat(f, t)


@clip(4, stands=False)
def seated_break_1(f, t, phase):
    """Kicks the feet and sways to a tune in the head."""
    on = between(t, (0, 0), (.5, 1), (3.3, 1), (3.9, 0))
    sway = on * wave(t, .75)
    seat(f, lean=-3 * on, side=1.5 * sway, kick=(on * (.5 + .5 * wave(t, 1.5)), on * (.5 - .5 * wave(t, 1.5))))
    for hand in "LR":
        f.arm(hand, -10, 12 + 6 * sway, -14 + 14 * on, 20)
    f.moods["smile"] = on
    f.moods["blink"] = between(t, (.9, 0), (1.2, 1), (2.4, 1), (2.7, 0))


@clip(3.6, stands=False)
def seated_break_2(f, t, phase):
    """Claps its mittens."""
    on = between(t, (.1, 0), (.5, 1), (2.7, 1), (3.3, 0))
    clap = on * (.5 - .5 * np.cos(2 * np.pi * 2.2 * (t - .5))) if .5 < t < 2.8 else 0
    seat(f, lean=4 * on - 3 * clap)
    f.head(x=1 - 7 * on + 4 * clap, z=6 * on * wave(t, .55))
    for hand, side in (("L", 1), ("R", -1)):
        f.hand(hand, (side * (.058 + .085 * (1 - clap)), .035, .165), elbow=(1, -.5, .2), share=on, hand=(0, 10, 10))
    f.moods["smile"] = on


@clip(4, loop=True, swing=.5, stands=False)
def lying(f, t, phase):
    """Asleep on its back; the middle of the body lies above the origin, the head towards the back."""
    asleep(f, phase, 8, 6, spread=9)


@clip(4, loop=True, swing=.5, stands=False)
def lying_across(f, t, phase):
    """The same in a bed that is seen from the side: its face is turned to whoever looks in."""
    asleep(f, phase, -52, 4, spread=2)


def asleep(f, phase, aside, tilt, spread):
    breath = wave(phase)
    place = vec(0, .130 + .002 * breath, .17)
    f.pelvis(place - REST["Hips_skn"], -90, 0, 0)
    f.spine(x=20 + 2 * breath)
    f.bone("Head_skn", 32 - 1.5 * breath, aside, tilt, shift=(0, 0, .035))     # on a pillow: its face is seen
    f.bone("Tail_01_skn", x=-60)                                  # out of the mattress
    for side in "LR":
        f.leg(side, x=4, z=spread, knee=6, foot=12)
        f.arm(side, 0, 2, 2 + 2 * breath, 12)
    f.moods["blink"] = 1


# ---- carried and put down ----

GRIP = vec(0, .95, 0)                     # where a finger holds a dangling doll


@clip(1.6, loop=True, swing=1.3, stands=False)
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


# ---- hands that take and hold ----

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
