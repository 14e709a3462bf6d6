"""How the dolls talk with each other: each speaks in a manner of its own, all for the same time, and whoever listens
answers. Mouths move in syllables."""
import numpy as np
from studio.clips import clip
from studio.motion import between, wave
from studio.poses import also_with_full_hands, speak, stand
from studio.turns import SPOKEN, TURNS

TURN, ANSWER = 2.6, 1.6
ANSWERED = .22                 # when the voice is heard (VoiceMoment in assets/dolls/moves/company)


def raise_shoulder(f, hand, share):
    side = 1 if hand == "L" else -1
    f.bone(f"Clav_{hand}_skn", z=10 * side * share, shift=(.008 * side * share, .014 * share, .020 * share))


@also_with_full_hands(TURN, whole=False)
def talking(f, t, phase):
    """As anybody might: a mitten goes along with the words."""
    up = between(t, (0, 0), (.3, 1), (2.2, 1), (2.55, 0))
    stand(f)
    f.spine(x=2 * up, y=3 * wave(t, .8) * up)
    f.head(x=2 - 2 * up + 3 * up * wave(t, 1.6), z=6 * up * wave(t, .8))
    f.hand("R", (-.200 - .030 * wave(t, .8), -.060 + .025 * wave(t, 1.6), .200), elbow=(1, -1, -.2), share=up,
           hand=(-20, 10, 10))
    f.moods["smile"] = .5 * up
    speak(f, t, (SPOKEN, 1.1), (1.3, 2.25))


@also_with_full_hands(TURN, whole=False)
def velvetine_talking(f, t, phase):
    """Chin up; each word is sent off with a wave."""
    up = between(t, (0, 0), (.3, 1), (2.2, 1), (2.55, 0))
    away = sum(between(t, (start, 0), (start + .18, 1), (start + .42, 0)) for start in (.35, 1.0, 1.65))
    stand(f)
    f.spine(x=-4 * up, y=5 * away, z=-2 * up)
    f.head(x=2 - 7 * up + 3 * away, y=5 * away, z=6 * up)
    raise_shoulder(f, "R", up)
    f.hand("R", (-.240 - .060 * away, .020 + .050 * away, .190 - .060 * away), elbow=(1, -.9, 0), share=up,
           hand=(0, 0, 10 + 40 * away))
    f.moods["blink"] = .45 * up
    f.moods["smile"] = .4 * up
    speak(f, t, *TURNS["velvetine"])


@also_with_full_hands(TURN, whole=False)
def boltessa_talking(f, t, phase):
    """Counts on her mittens: one, two ... and has an idea."""
    up = between(t, (0, 0), (.3, 1), (1.45, 1), (1.6, 0))
    tap = up * (.5 - .5 * np.cos(2 * np.pi * (t - .3) / .45)) if t > .3 else 0
    idea = between(t, (1.5, 0), (1.72, 1), (2.25, 1), (2.55, 0))
    stand(f)
    f.spine(x=5 * up - 6 * idea)
    f.head(x=2 + 8 * up - 10 * idea, z=5 * up - 7 * idea)
    f.hand("L", (.085, -.055, .225), elbow=(1, -.8, 0), share=up, hand=(0, 30, 0))
    f.hand("R", (-.075, .000 - .030 * tap, .235), elbow=(1, -.8, 0), share=up, hand=(0, 30, 0))
    if idea:
        raise_shoulder(f, "R", idea)
        f.hand("R", (-.310, .160, .060), elbow=(1, -1, 0), share=idea, hand=(0, 0, 30))
    f.moods["surprised"] = between(t, (1.5, 0), (1.65, .8), (1.9, .3), (2.2, 0))
    f.moods["smile"] = idea
    speak(f, t, *TURNS["boltessa"])


@also_with_full_hands(TURN, whole=False)
def howlina_talking(f, t, phase):
    """Draws the melody in the air, her eyes shut."""
    up = between(t, (0, 0), (.35, 1), (2.15, 1), (2.55, 0))
    line = wave(t, 1.05, -.1)
    stand(f)
    f.spine(x=-4 * up, z=5 * line * up)
    f.head(x=2 - 7 * up, y=5 * line * up, z=-9 * line * up)
    raise_shoulder(f, "R", up)
    f.hand("R", (-.235 - .055 * line, .040 + .055 * wave(t, 2.1), .190), elbow=(1, -.9, 0), share=up,
           hand=(0, 0, 20 - 24 * line))
    f.moods["blink"] = between(t, (.1, 0), (.35, 1), (2.1, 1), (2.35, 0))
    f.moods["smile"] = .5 * up
    speak(f, t, *TURNS["howlina"], loud=.8)


@also_with_full_hands(TURN, whole=False)
def tidelle_talking(f, t, phase):
    """Offers each word on open palms."""
    up = between(t, (0, 0), (.3, 1), (2.2, 1), (2.55, 0))
    left, right = (sum(between(t, (start, 0), (start + .25, 1), (start + .6, 0)) for start in starts)
                   for starts in ((.25, 1.6), (.9,)))
    stand(f)
    f.spine(x=3 * up, y=8 * (left - right))
    f.head(x=2 - 2 * up, y=4 * (left - right), z=7 * (right - left))
    for hand, side, offered in (("L", 1, left), ("R", -1, right)):
        f.hand(hand, (side * (.165 + .055 * offered), -.060 + .040 * offered, .185 + .045 * offered),
               elbow=(1, -1, -.2), share=up, hand=(-30, 10, 10))
    f.moods["smile"] = .7 * up
    speak(f, t, *TURNS["tidelle"])


@also_with_full_hands(TURN, whole=False)
def osiria_talking(f, t, phase):
    """Leans forward, and whispers behind her mitten."""
    near = between(t, (0, 0), (.4, 1), (2.1, 1), (2.5, 0))
    stand(f)
    f.spine(x=12 * near + 1.5 * wave(t, 1.4) * near)
    f.head(x=2 + 2 * near, z=6 * near)
    f.bone("Ear_L_01_skn", y=16 * near)
    f.bone("Ear_R_01_skn", y=-16 * near)
    f.bone("Clav_R_skn", shift=(0, .012 * near, .026 * near))
    f.hand("R", (-.200, .010, .265), of="Head_skn", elbow=(1, -.8, 0), share=near, hand=(0, 20 * near, 20 * near))
    f.eyes(y=between(t, (.9, 0), (1.05, 10), (1.35, 10), (1.5, 0)))
    f.moods["surprised"] = .3 * near
    f.moods["smile"] = .5 * near
    speak(f, t, *TURNS["osiria"], loud=.4)


@also_with_full_hands(TURN, whole=False)
def glacia_talking(f, t, phase):
    """Stands still. One small wing says it all."""
    wing = between(t, (1.25, 0), (1.45, 1), (1.75, 1), (2.05, 0))
    stand(f)
    f.spine(x=-2 * wing)
    f.head(x=2 - 3 * between(t, (.1, 0), (.4, 1), (2.2, 1), (2.5, 0)), z=4 * wing)
    f.arm("L", -4, 8, -24 + 56 * wing + 10 * wing * wave(t, 4), 16 - 8 * wing, hand=(0, 0, 30 * wing))
    f.moods["smile"] = .6 * wing
    speak(f, t, *TURNS["glacia"], loud=.55)


@also_with_full_hands(TURN, whole=False)
def stonar_talking(f, t, phase):
    """A long pause, three slow words, a nod."""
    think = between(t, (0, 0), (.3, 1), (.7, 1), (.95, 0))
    up = between(t, (.7, 0), (1.1, 1), (1.9, 1), (2.4, 0))
    nod = between(t, (2.0, 0), (2.15, 1), (2.4, 0))
    stand(f)
    f.spine(x=4 * think + 3 * nod)
    f.head(x=2 - 3 * think + 9 * nod, y=6 * think, z=6 * think)
    f.eyes(x=-10 * think, y=8 * think)
    f.hand("R", (-.205, -.060 + .020 * wave(t, 2.2), .200), elbow=(1, -1, -.2), share=up, hand=(-20, 10, 10))
    f.moods["blink"] = max(.35, nod)
    f.moods["blink"] *= between(t, (0, 0), (.3, 1), (2.3, 1), (2.6, 0))
    f.moods["smile"] = .7 * nod
    speak(f, t, *TURNS["stonar"], loud=.6)


@also_with_full_hands(TURN, whole=False)
def fangor_talking(f, t, phase):
    """The fish was this big. No: THIS big."""
    up = between(t, (0, 0), (.3, 1), (2.2, 1), (2.55, 0))
    size = between(t, (.3, 0), (.6, .35), (1.1, .35), (1.4, 1), (2.1, 1), (2.5, .4))
    shake = between(t, (1.4, 0), (1.5, 1), (2.0, 1), (2.2, 0)) * wave(t, 3)
    stand(f)
    f.spine(x=2 * up - 7 * size)
    f.head(x=2 + 2 * up - 6 * size, z=4 * shake)
    for hand, side in (("L", 1), ("R", -1)):
        f.hand(hand, (side * (.120 + .190 * size), -.010 + .030 * size + .012 * shake * side, .205 - .070 * size),
               elbow=(1, -.9, -.2), share=up, hand=(0, 24 - 24 * size, 10))
    f.moods["surprised"] = .5 * between(t, (1.2, 0), (1.4, 1), (2.0, 1), (2.3, 0))
    f.moods["smile"] = .6 * up
    speak(f, t, *TURNS["fangor"], loud=.85)


@also_with_full_hands(TURN, whole=False)
def listening(f, t, phase):
    """All ears, with a nod now and then."""
    there = between(t, (0, 0), (.4, 1), (2.4, 1), (2.6, .6))
    nod = between(t, (.8, 0), (.95, 1), (1.15, 0)) + between(t, (1.75, 0), (1.9, 1), (2.1, 0))
    stand(f)
    f.spine(x=3 * there, z=2 * there)
    f.head(x=2 + 1 * there + 6 * nod, z=8 * there)
    for hand in "LR":
        f.arm(hand, -4, 8 + 10 * there, -24, 16 + 14 * there)
    f.moods["smile"] = .45 * there


# ---- answers; reactions to what happens in the room look the same ----

@also_with_full_hands(ANSWER, whole=False)
def approving(f, t, phase):
    """Yes, yes!"""
    there = between(t, (0, 0), (.2, 1), (1.25, 1), (1.6, 0))
    nod = there * (.5 - .5 * np.cos(2 * np.pi * 2.4 * max(t - .1, 0)))
    stand(f)
    f.spine(x=3 * nod)
    f.head(x=2 - 4 * there + 12 * nod, z=3 * there)
    for hand, side in (("L", 1), ("R", -1)):
        f.hand(hand, (side * .120, -.050, .215), elbow=(1, -.9, -.2), share=there, hand=(0, 30, 0))
    f.moods["smile"] = there
    speak(f, t, (ANSWERED, .55), (.68, 1.1), loud=.4)


@also_with_full_hands(ANSWER, whole=False)
def cheering(f, t, phase):
    """Hurray!"""
    up = between(t, (.05, 0), (.28, 1), (1.2, 1), (1.55, 0))
    shake = up * wave(t, 3.2)
    stand(f)
    f.spine(x=-6 * up, z=3 * shake)
    f.head(x=2 - 7 * up, z=-5 * shake)
    for hand, side in (("L", 1), ("R", -1)):
        f.arm(hand, -4, 8 - 4 * up, -24 + 70 * up + 5 * shake * side, 16 - 4 * up, hand=(0, 0, 14 * up))
    f.moods["smile"] = up
    f.moods["open"] = .7 * between(t, (ANSWERED, 0), (.3, 1), (1.2, 1), (1.55, 0))


@also_with_full_hands(ANSWER, whole=False)
def delighted(f, t, phase):
    """Mittens together, and a wriggle of joy."""
    there = between(t, (.05, 0), (.3, 1), (1.2, 1), (1.55, 0))
    wriggle = there * wave(t, 2.6)
    stand(f)
    f.spine(x=-2 * there, y=7 * wriggle, z=3 * wriggle)
    f.head(x=2 - 4 * there, z=-8 * wriggle)
    for hand, side in (("L", 1), ("R", -1)):
        f.hand(hand, (side * .060, -.010, .235), elbow=(1, -.9, -.1), share=there, hand=(0, 36, 14))
    f.moods["smile"] = there
    speak(f, t, (ANSWERED, .5), (.6, .95), loud=.5)
    f.moods["blink"] = between(t, (.3, 0), (.45, 1), (1.0, 1), (1.15, 0))


@also_with_full_hands(ANSWER, whole=False)
def hungry(f, t, phase):
    """Rubs its belly."""
    there = between(t, (.05, 0), (.3, 1), (1.25, 1), (1.55, 0))
    stand(f)
    f.spine(x=3 * there, z=2 * wave(t, 1.7) * there)
    f.head(x=2 - 3 * there, z=6 * there)
    f.hand("R", (-.030 + .045 * wave(t, 1.7), -.135 + .035 * wave(t, 1.7, .25), .205), elbow=(1, -.7, -.2), share=there,
           hand=(0, 40, 0))
    f.moods["smile"] = there
    f.moods["open"] = .45 * between(t, (ANSWERED, 0), (.33, 1), (.6, 0)) + .45 * between(t, (.75, 0), (.9, 1), (1.15, 0))
    f.moods["blink"] = .4 * there


@also_with_full_hands(ANSWER, whole=False)
def laughing(f, t, phase):
    """Ha, ha, ha, and a mitten on its belly."""
    there = between(t, (.05, 0), (.22, 1), (1.25, 1), (1.55, 0))
    ha = there * abs(wave(t, 2.2))
    stand(f)
    f.spine(x=-5 * there + 8 * ha)
    f.head(x=2 - 7 * there + 6 * ha, z=4 * there)
    f.hand("R", (-.070, -.110, .205), elbow=(1, -.7, -.2), share=there, hand=(0, 36, 0))
    f.arm("L", -4, 8 + 10 * there, -24 + 14 * ha, 16 + 18 * there)
    f.moods["smile"], f.moods["blink"] = there, there
    f.moods["open"] = (.35 + .5 * ha) * between(t, (ANSWERED, 0), (.3, 1), (1.25, 1), (1.55, 0))


@also_with_full_hands(ANSWER, whole=False)
def love(f, t, phase):
    """Oh! Both mittens at its cheeks."""
    there = between(t, (.05, 0), (.35, 1), (1.2, 1), (1.55, 0))
    stand(f)
    f.spine(x=-2 * there, z=4 * wave(t, .8) * there)
    f.head(x=2 - 2 * there, z=-9 * wave(t, .8) * there)
    for hand, side in (("L", 1), ("R", -1)):
        f.bone(f"Clav_{hand}_skn", shift=(0, .014 * there, .032 * there))
        f.hand(hand, (side * .205, .035, .222), elbow=(1, -.7, .1), share=there, hand=(0, 0, 30))
    f.moods["smile"] = there
    f.moods["surprised"] = .35 * there
    speak(f, t, (ANSWERED, 1.05), loud=.4)


@also_with_full_hands(ANSWER, whole=False)
def yuck(f, t, phase):
    """Brr, no: both mittens push it away."""
    there = between(t, (.05, 0), (.28, 1), (1.15, 1), (1.55, 0))
    no = between(t, (.35, 0), (.5, 1), (1.1, 1), (1.3, 0)) * wave(t, 2.4)
    stand(f)
    f.spine(x=-6 * there, y=4 * no)
    f.head(x=2 - 4 * there, y=18 * no, z=5 * there)
    for hand, side in (("L", 1), ("R", -1)):
        f.hand(hand, (side * .150, -.010, .205), elbow=(1, -.8, -.2), share=there, hand=(-30 * there, 0, 12 * no))
    f.moods["sad"] = .7 * there
    speak(f, t, (ANSWERED, .8), loud=.5)
    f.moods["blink"] = between(t, (.3, 0), (.42, 1), (.8, 1), (.95, 0))


@also_with_full_hands(2, whole=False)
def freezing(f, t, phase):
    """Hugs itself and shakes."""
    cold = between(t, (0, 0), (.25, 1), (1.5, 1), (1.95, 0))
    shakes = cold * wave(t, 8)
    stand(f)
    f.spine(x=6 * cold, y=2.5 * shakes, squash=.010 * cold)
    f.head(x=2 + 4 * cold, y=5 * shakes)
    for hand, side in (("L", 1), ("R", -1)):
        f.hand(hand, (side * (.115 + .004 * wave(t, 8, .2)), -.030, .195), elbow=(1, -1, -.2), share=cold,
               hand=(0, 40 * cold, 0))
    f.moods["surprised"] = between(t, (0, 0), (.15, 1), (.6, 1), (.9, 0))
    f.moods["blink"] = between(t, (.7, 0), (.9, 1), (1.4, 1), (1.6, 0))


# ---- how a seated doll turns to a friend; added to all else, as postures are ----

@clip(.5, swing=0, whole=False)
def chest_left(f, t, phase):
    f.spine(y=30 * between(t, (0, 0), (.45, 1)))


@clip(.5, swing=0, whole=False)
def chest_right(f, t, phase):
    f.spine(y=-30 * between(t, (0, 0), (.45, 1)))
