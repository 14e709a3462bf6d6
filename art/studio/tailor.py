"""The cuts that clothes are made of. A garment is a print, a dye, and one of these:

    @garment
    def jumper():
        return top("Jumper", printed(leaves(), .11), MUSTARD, sleeves=LONG)

The band's colour ends each piece: hem, cuffs, waist, sole. Prints are in `cloth`, what is sewn on in `trimmings`.
What single parts have of their own is given by name: see Garment."""
import numpy as np
from .body import arm, leg, torso, weights as body_weights
from .cloth import (Cloth, Garment, along_arm, banded, dyed, flare_weights, gown_weights, skirt_weights,
                    sleeve_weights)
from .colours import lighter, rgb
from .maths import mix, rotation, smooth_step
from .shapes import join, soft_min
from .skeleton import INDEX
from .tile_picture import HANGING, SIDEWAYS
from .trimmings import SMALL, disc, patch, roll, strap

SIDES = ("left", 1), ("right", -1)

# Rows of sleeves, from the shoulder, and of trousers, from the crotch upwards: metres, looseness.
SHORT = [(0, .010), (.018, .016), (.045, .015), (.075, .015), (.104, .015), (.118, .012), (.122, .006)]
PUFFED = [(0, .010), (.018, .020), (.045, .028), (.075, .028), (.102, .019), (.114, .010), (.118, .005)]
BALLOON = [(0, .010), (.014, .034), (.042, .050), (.072, .048), (.098, .028), (.110, .010), (.114, .005)]
LONG = [(0, .010), (.018, .016), (.045, .015), (.080, .015), (.115, .015), (.150, .015), (.187, .015), (.201, .012),
        (.205, .006)]
WIDE = [(0, .010), (.018, .018), (.050, .017), (.090, .021), (.130, .030), (.165, .040), (.190, .046), (.194, .040)]
RINGED = [(0, .010), (.012, .030), (.040, .036), (.054, .008), (.068, .034), (.096, .034), (.110, .007), (.124, .030),
          (.154, .030), (.168, .006), (.180, .022), (.200, .020), (.206, .006)]
SEAT, TIGHT_SEAT, WAIST = [(.060, .010)], [(.060, -.004)], [(.085, .009), (.105, .008), (.112, .005)]
KNEE, ANKLE = .140, .100          # where trouser legs end, above the ground
CROTCH, ABOVE_CROTCH = .172, np.array([0, .006, .012, .018, .027])          # there, rows lie closer

# How loose trouser legs are, from the hem upwards. Boots reach up to .152 metres: below, legs are either tight enough
# to be tucked in or wide enough to hang over them.
STRAIGHT, ROOMY = [.011] * 6, [.016, .016, .015, .013, .012, .011]
FLARED = [.060, .070, .076, .066, .048, .028, .012]
PUMPKIN = [.004, .016, .030, .036, .030, .018, .011]
BLOOMERS = [.011, .010, .005, .002, .001, .001]          # tight where a skirt lies over them
SEGMENTED = [.006, .009, .010, .013, .010, .026, .030, .026, .012]

# Rows of shoes, from the ground upwards.
SHOE = [(0, .007), (.004, .012), (.016, .012), (.018, .009), (.035, .009), (.052, .009), (.068, .010), (.086, .014),
        (.106, .016), (.112, .011)]
BOOT = SHOE[:7] + [(.086, .018), (.110, .021), (.136, .021), (.150, .022), (.152, .014)]
SLIPPER = [(0, .004), (.004, .009), (.014, .009), (.030, .008), (.044, .008), (.056, .008), (.064, .008), (.068, .002)]


# ---- for the trunk ----

def top(name, cloth, band, sleeves=SHORT, **own):
    """sleeves: None for a top that gets others."""
    garment = Garment(name, **own)
    rows = [(0, .016), (.010, .018), (.040, .013), (.075, .010), (.11, .009), (.14, .009), (.18, .009), (.22, .009),
            (.245, .008)]
    garment.wrap(torso, (0, 0, .230), (0, 0, .475), rows, banded(cloth, 0, .016, band), sides=30, hides=(.03, .012),
                 part="trunk")
    add_sleeves(garment, cloth, band, sleeves)
    return garment


def hooded_jumper(name, cloth, band, lining, sleeves=LONG):
    """The hood hangs on the back; it has a pocket for both mittens, and strings."""
    garment = top(name, cloth, band, sleeves)
    add_hood(garment, cloth, lining)
    patch(garment, "trunk", np.array([(.080, -.034), (.080, .004), (.046, .036), (-.046, .036), (-.080, .004),
                                      (-.080, -.034)]), band, at=(0, .072), thickness=.009)
    for _, side in SIDES:
        strap(garment, "trunk", band, [(side * 18, .215), (side * 16, .158)], .009, steps=3)
        patch(garment, "trunk", disc(.016, 8), band, at=(side * 16, .152), thickness=.018, rings=SMALL)
    return garment


def add_hood(garment, cloth, lining, neck=.222):
    """It lies on the back. neck: metres along the trunk."""
    roll(garment, "trunk", lining, neck, .054, lambda turn: .012 + .026 * smooth_step(30, 140, turn))
    roll(garment, "trunk", cloth, neck - .042, .095, lambda turn: .001 + .050 * smooth_step(60, 160, turn))


def jacket(name, cloth, band, shirt, sleeves=LONG):
    """Open in front, over a shirt."""
    garment = Garment(name)
    rows = [(0, .016), (.010, .017), (.045, .012), (.09, .008), (.14, .006), (.19, .006), (.245, .006)]
    garment.wrap(torso, (0, 0, .230), (0, 0, .475), rows, shirt, sides=10, span=(-55, 55), hides=None, part="shirt")
    rows = [(0, .036), (.010, .038), (.040, .028), (.075, .021), (.11, .017), (.14, .015), (.18, .014), (.22, .012),
            (.245, .009)]
    garment.wrap(torso, (0, 0, .230), (0, 0, .475), rows, banded(cloth, 0, .016, band), sides=28, span=(24, 336),
                 hides=(.03, .012), part="trunk")
    for _, side in SIDES:
        strap(garment, "trunk", band, [(side * 27, .002), (side * 27, .12), (side * 27, .243)], .016, steps=8)
    add_sleeves(garment, cloth, band, sleeves)
    return garment


def add_sleeves(garment, cloth, band, rows):
    if not rows:
        return
    cuff = banded(cloth, rows[-1][0] - .012, rows[-1][0] + .030, band)
    seen = max(.015, 2 * rows[-1][1])                                # metres of the arm inside of a wide sleeve
    for name, side in SIDES:
        garment.wrap(lambda p, side=side: arm_without_thumb(p, side), along_arm(side, .015), along_arm(side, .2), rows, cuff,
                     sides=16, folds=.002, hides=(.03, seen),
                     weights=lambda p, side=side: sleeve_weights(p, side, falls=rows is WIDE),
                     part=f"{name}_sleeve")
    garment.cover(lambda p: in_the_armpits(p) & (np.abs(p[:, 0]) < .094 + .79 * (rows[-1][0] - seen)))


def arm_without_thumb(p, side):
    """Its back, in front too: a thumb would pull a point out of each cuff."""
    return arm(np.column_stack([p[:, 0], np.abs(p[:, 1]), p[:, 2]]), side)


def in_the_armpits(p):
    """Where arm and trunk melt into each other the body is wider than either, and would show below a raised arm."""
    return (np.abs(p[:, 0]) < .178) & (p[:, 2] > .30) & (p[:, 2] < .43)


# ---- from top to toe ----

def dress(name, cloth, band, sleeves=PUFFED, sleeve_cloth=None, **own):
    """Its skirt swings and lies on the lap; bloomers belong to it."""
    garment = Garment(name, **own)
    rows = [(0, .056), (.006, .062), (.03, .055), (.058, .047), (.098, .034), (.138, .020), (.178, .011), (.208, .008),
            (.238, .009), (.278, .009), (.318, .009), (.343, .008)]
    garment.wrap(torso, (0, 0, .132), (0, 0, .475), rows, banded(cloth, 0, .020, band), sides=34, hangs=True,
                 folds=.013, weights=skirt_weights, hides=(.05, .012), part="trunk")
    add_bloomers(garment, cloth, band)
    add_sleeves(garment, sleeve_cloth or cloth, band, sleeves)
    return garment


def gown(name, cloth, band, sleeves=LONG, sleeve_cloth=None):
    """Down to the feet. It goes with the legs, so that they need nothing below."""
    garment = Garment(name)
    rows = [(0, .084), (.008, .094), (.04, .088), (.08, .076), (.12, .064), (.16, .050), (.20, .034), (.24, .018),
            (.28, .010), (.31, .008), (.35, .009), (.40, .009), (.443, .008)]
    garment.wrap(torso, (0, 0, .032), (0, 0, .475), rows, banded(cloth, 0, .026, band), sides=36, hangs=True,
                 folds=.016,
                 pleats=9, weights=gown_weights, hides=(.24, .012), part="trunk")
    add_sleeves(garment, sleeve_cloth or cloth, band, sleeves)
    return garment


def coat(name, cloth, band, leggings, sleeves=LONG[:2] + LONG[3:5] + LONG[6:]):
    """Wider downwards, and closed in front; leggings belong to it."""
    garment = Garment(name)
    rows = [(0, .046), (.008, .052), (.04, .042), (.08, .030), (.12, .020), (.16, .014), (.20, .013), (.25, .012),
            (.305, .010)]
    garment.wrap(torso, (0, 0, .170), (0, 0, .475), rows, banded(cloth, 0, .018, band), sides=24, hangs=True,
                 weights=skirt_weights, hides=(.05, .012), part="trunk")
    add_trousers(garment, leggings, band, ANKLE, SEAT)
    add_sleeves(garment, cloth, band, sleeves)
    return garment


def dungarees(name, cloth, bib, shirt, band, sleeves=SHORT, **own):
    """Over a shirt that belongs to them."""
    garment = Garment(name, **own)
    add_trousers(garment, cloth, band, ANKLE, SEAT + [(.085, .013), (.112, .017), (.130, .021), (.133, .010)])
    rows = [(0, .004), (.03, .006), (.065, .008), (.10, .009), (.145, .009), (.185, .008)]
    garment.wrap(torso, (0, 0, .290), (0, 0, .475), rows, shirt, sides=28, hides=(.005, .012), part="trunk")
    add_sleeves(garment, shirt, band, sleeves)
    for _, side in SIDES:
        for front in (24, 156):
            strap(garment, "trunk", bib, [(side * front, .0), (side * front, .183)], .026, .007, steps=5)
    bib_outline = [(.092, -.056), (.086, -.030), (.070, -.006), (.062, .038), (.050, .052), (-.050, .052), (-.062, .038),
                   (-.070, -.006), (-.086, -.030), (-.092, -.056),
                   (-.022, -.056), (.022, -.056)]                       # its lower edge goes round the belly
    patch(garment, "trunk", np.array(bib_outline), garment.cloths.get("bib", bib), at=(0, .056), thickness=.008)
    for _, side in SIDES:
        patch(garment, "trunk", disc(.014, 8), band, at=(side * 23, .098), thickness=.019, rings=SMALL)
    return garment


# ---- for the legs ----

def with_long_legs(points):
    """Dolls have so short ones that trousers would look like bowls in their tray."""
    below = np.maximum(.190 - points[:, 2], 0)
    return points + np.column_stack([.22 * np.sign(points[:, 0]) * below, 0 * below, -1.1 * below])


def with_long_sleeves(points):
    """Their arms are as short: a jumper would pass for a T-shirt."""
    height, weights = points[:, 2:], body_weights(points)
    width = 1 - .25 * smooth_step(.44, .30, height)
    result = points * np.hstack([width, width, width**0]) - .6 * np.maximum(.400 - height, 0) * (0, 0, 1)
    for name, side in ("L", 1), ("R", -1):
        share = weights[:, [INDEX[f"{bone}_{name}_skn"] for bone in ("Arm", "Forearm", "Hand")]].sum(1, keepdims=True)
        shoulder, arm = along_arm(side, 0), along_arm(side, 1) - along_arm(side, 0)
        longer = points - shoulder + np.outer(.45 * np.maximum((points - shoulder) @ arm - .05, 0), arm)
        result = result * (1 - share) + (longer @ rotation("y", 22 * side).T + shoulder) * share
    return result


def with_long_hem(points):
    """A skirt, in the same way."""
    return points - np.outer(.7 * np.maximum(.245 - points[:, 2], 0), (0, 0, 1))


def with_open_hem(points):
    """A bubble would pass for a pot."""
    below = np.maximum(.245 - points[:, 2:], 0)
    return with_long_hem(points) * np.column_stack([1 + 40 * below**2] * 2 + [np.ones(len(points))])


def trousers(name, cloth, band, hem=ANKLE, legs=STRAIGHT, **own):
    garment = Garment(name, view=HANGING, pictured=with_long_legs, **own)
    add_trousers(garment, cloth, band, hem, SEAT + WAIST, legs)
    return garment


def hips(p):
    return join(.030, torso(p), leg(p, 1), leg(p, -1))


def hips_and_legs(p):
    """As smooth as trousers are, and with a clear gap between the legs."""
    legs = soft_min(leg(p, 1), leg(p, -1), .004)
    softness = .030 + .020 * smooth_step(.215, .190, p[:, 2])        # above, tops lie closely on them
    share = smooth_step(CROTCH - .010, CROTCH + .016, p[:, 2])
    return legs * (1 - share) + join(softness, torso(p), legs) * share


def add_trousers(garment, cloth, band, hem, seat, legs=STRAIGHT):
    """One cloth from the hems to the waist. seat: rows of the hips above the legs."""
    known = list(zip(np.linspace(hem, .212, len(legs)), legs))
    if hem == ANKLE and legs is STRAIGHT:
        known[0] = (hem, .005)                                       # slips into the shoe
    known += [(.176 + distance, looseness) for distance, looseness in seat]
    known = np.array(known)

    def rows(heights, start=0.0):
        return list(zip(heights - start, np.interp(heights, *known.T)))

    heights, waist = known[:, 0], known[-1, 0]
    heights = np.concatenate([heights[heights < CROTCH - .006], CROTCH + ABOVE_CROTCH, heights[heights > CROTCH + .034]])
    wide = dict(weights=flare_weights, aside=.070) if legs is FLARED else {}       # or they stand up before a seated doll
    garment.wrap_legs(hips_and_legs, rows(heights), CROTCH, cloth, band, **wide)
    inside = 0 if hem >= KNEE else .016          # margin between the legs, where skin would come through above short hems
    garment.cover(lambda p: (hips(p) < .020) & (p[:, 2] < waist - .020)
                  & (p[:, 2] > hem + np.where(np.abs(p[:, 0]) < .080, inside, .016)))

    places = dict(cloth=None, hides=None)                            # for trimmings
    garment.wrap(hips_and_legs, (0, 0, .176), (0, 0, .290), rows(np.linspace(.176, waist, 8), .176), sides=30, part="hips",
                 **places)
    for name, side in SIDES:
        garment.wrap(hips_and_legs, (.088 * side, .002, hem), (.080 * side, .002, .212),
                     rows(np.linspace(hem, .212, 9), hem), sides=18, part=f"{name}_leg", side=side, **places, **wide)


def add_bloomers(garment, cloth, band, waist=()):
    """What is seen of them lies below a skirt."""
    add_trousers(garment, cloth, band, KNEE, TIGHT_SEAT + list(waist), BLOOMERS)
    garment.cover(lambda p: (np.abs(p[:, 0]) < .18) & (p[:, 2] > .170) & (p[:, 2] < .260))


FLARE, BUBBLE = [.060, .066, .053, .040, .026, .012], [.018, .038, .066, .074, .052, .012]


def skirt(name, cloth, band, shape=FLARE, length=.160, folds=.012, pleats=8, **own):
    """Its waist fits below every top. shape: how loose it is, from the hem up to where tops end."""
    garment = Garment(name, view=HANGING, pictured=with_open_hem if shape is BUBBLE else with_long_hem, **own)
    swings = length - .058
    rows = list(zip(np.array([0, .06, .25, .50, .75, 1]) * swings, shape))
    rows += [(swings + .016, .009), (swings + .040, .008), (length, .005)]
    garment.wrap(below_the_waist, (0, 0, .288 - length), (0, 0, .288), rows, banded(cloth, 0, .018, band), sides=34,
                 folds=folds, pleats=pleats, weights=gown_weights if length > .19 else skirt_weights, hides=(.05, .012),
                 part="skirt")
    add_bloomers(garment, cloth, band)
    return garment


def below_the_waist(p):
    """The trunk, which goes on downwards as wide as the hips."""
    return hips(np.column_stack([p[:, :2], np.maximum(p[:, 2], .215)]))


def tutu(name, cloth, band, tulle):
    """Tulle that stands off, on tight shorts. tulle: colours of its layers from the lowest."""
    garment = Garment(name, view=HANGING, pictured=with_long_hem)
    add_bloomers(garment, cloth, band, WAIST)
    add_tulle(garment, tulle)
    return garment


def add_tulle(garment, tulle):
    for index, (colour, reach, droop) in enumerate(zip(tulle, (.062, .086, .104), (.100, .080, .052))):
        rows = [(0, reach), (droop * .45, reach * .70), (droop * .80, reach * .36), (droop, .012)]
        garment.wrap(below_the_waist, (0, 0, .216 + .008 * index - droop), (0, 0, .300), rows, tulle_of(colour),
                     sides=40,
                     folds=.010, pleats=20, weights=skirt_weights, hides=None, part=f"tulle_{index}")


def tulle_of(colour):
    """Lighter towards its rim."""
    return Cloth(lambda flat: mix(rgb(colour), lighter(colour, .45), smooth_step(.080, 0, flat[:, 1])))


# ---- for the feet ----

def shoes(name, cloth, sole, rows=SHOE, sole_height=.017):
    """Slippers are cut low, and cover the toes."""
    garment = Garment(name, view=SIDEWAYS)
    for part, side in SIDES:
        shoe = garment.wrap(lambda p, side=side: leg(p, side), (.096 * side, -.022, .001), (.094 * side, -.012, .120),
                            rows, banded(cloth, 0, sole_height, sole, stitched=False), sides=22, hangs=True,
                            rise=.32 if rows is SLIPPER else 0, hides=(-.02, .012), part=f"{part}_shoe")
        garment.close(shoe, dyed(sole))                              # seen when a doll sits
    return garment
