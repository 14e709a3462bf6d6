"""How dolls eat and drink, and what they think of it."""
import numpy as np
from studio.clips import clip
from studio.maths import vec
from studio.motion import between, wave
from studio.poses import for_each_hand, hold, speak, stand


def to_mouth(f, hands, share, tip=0.0, apart=.075, forward=.262, height=-.078):
    """Brings one or both mittens below the mouth. tip: the head leans back and the wrists turn with it."""
    f.tip = tip
    for hand in hands:
        side = 1 if hand == "L" else -1
        f.bone(f"Clav_{hand}_skn", y=-14 * side * share, shift=(-.008 * side * share, .010 * share, .034 * share))
        f.hand(hand, (side * apart, height, forward), of="Head_skn", elbow=(1, -.9, -.1), share=share,
               hand=(-tip, 24 * share, 0))
        f.shift[f"Prop_{hand}_jnt"] = f.world(f"Hand_{hand}_skn")[0].T @ vec(0, 0, .035 * share)   # clear of snouts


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
    speak(f, t, (.24, 1.1), loud=.4)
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
