"""The cuts that most clothes share. A garment is a print, a dye, and one of these:

    @garment
    def jumper():
        return top("Jumper", printed(leaves(), .11), MUSTARD, sleeves=LONG)

The band's colour ends each piece: hem, cuffs, waist, sole. Prints are in `cloth`."""
import numpy as np
from .body import arm, leg, torso
from .cloth import Garment, along_arm, banded, dyed
from .shapes import join
from .tile_picture import SIDEWAYS

# Rows of sleeves, from the shoulder, and of trousers, from the crotch upwards: metres, looseness.
SHORT = [(0, .010), (.018, .016), (.045, .015), (.075, .015), (.104, .015), (.118, .012), (.122, .006)]
PUFFED = [(0, .010), (.018, .020), (.045, .028), (.075, .028), (.102, .019), (.114, .010), (.118, .005)]
LONG = [(0, .010), (.018, .016), (.045, .015), (.080, .015), (.115, .015), (.150, .015), (.187, .015), (.201, .012),
        (.205, .006)]
SEAT, WAIST = [(0, .006), (.012, .010), (.035, .011), (.060, .010)], [(.085, .009), (.105, .008), (.112, .005)]
KNEE, ANKLE = .140, .100                       # where trouser legs end, above the ground


def top(name, cloth, band, sleeves=SHORT):
    garment = Garment(name)
    rows = [(0, .016), (.010, .018), (.040, .013), (.075, .010), (.11, .009), (.14, .009), (.18, .009), (.22, .009),
            (.245, .008)]
    garment.wrap(torso, (0, 0, .230), (0, 0, .475), rows, banded(cloth, 0, .016, band), sides=30, hides=(.03, .012))
    add_sleeves(garment, cloth, band, sleeves)
    return garment


def dress(name, cloth, band, sleeves=PUFFED, sleeve_cloth=None, stickers=()):
    """Its skirt swings and lies on the lap; bloomers belong to it. stickers: their places on skirt and
    bodice, which are one piece: see Garment.wrap."""
    garment = Garment(name)
    rows = [(0, .056), (.006, .062), (.03, .055), (.058, .047), (.098, .034), (.138, .020), (.178, .011), (.208, .008),
            (.238, .009), (.278, .009), (.318, .009), (.343, .008)]
    garment.wrap(torso, (0, 0, .132), (0, 0, .475), rows, banded(cloth, 0, .020, band),
                 sides=34, hangs=True, folds=.013, skirt=True, hides=(.05, .012), stickers=stickers)
    add_trousers(garment, cloth, band, KNEE, SEAT)
    add_sleeves(garment, sleeve_cloth or cloth, band, sleeves)
    return garment


def add_sleeves(garment, cloth, band, rows):
    cuff = banded(cloth, rows[-1][0] - .012, rows[-1][0] + .030, band)
    for side in (1, -1):
        garment.wrap(lambda p, side=side: arm(p, side), along_arm(side, .015), along_arm(side, .2), rows, cuff,
                     sides=16, folds=.002)
    garment.cover(in_the_armpits)


def in_the_armpits(p):
    """Where arm and trunk melt into each other the body is wider than either, and would show below a raised arm."""
    return (np.abs(p[:, 0]) < .178) & (p[:, 2] > .30) & (p[:, 2] < .43)


def trousers(name, cloth, band, hem=ANKLE):
    garment = Garment(name)
    add_trousers(garment, cloth, band, hem, SEAT + WAIST)
    return garment


def add_trousers(garment, cloth, band, hem, rows):
    def hips(p):
        return join(.030, torso(p), leg(p, 1), leg(p, -1))
    rim = garment.wrap(hips, (0, 0, .176), (0, 0, .290), rows, banded(cloth, .100, .130, band), sides=30,
                       hides=(.02, .02))
    garment.close(rim, cloth, sag=.040)                              # between the legs
    for side in (1, -1):
        rows = [(d, .011) for d in np.linspace(0, .212 - hem, 6)]
        if hem == ANKLE:
            rows[0] = (0, .005)                                      # slips into the shoe
        garment.wrap(lambda p, side=side: leg(p, side), (.088 * side, .002, hem), (.080 * side, .002, .212), rows,
                     banded(cloth, 0, .014, band), sides=18, hides=(.016, -.02))


def shoes(name, cloth, sole, height=.112):
    garment = Garment(name, view=SIDEWAYS)
    for side in (1, -1):
        rows = [(0, .007), (.004, .012), (.016, .012), (.018, .009), (.035, .009), (.052, .009), (.068, .010),
                (.086, .014),
                (height - .006, .016), (height, .011)]
        rim = garment.wrap(lambda p, side=side: leg(p, side), (.096 * side, -.022, .001), (.094 * side, -.012, .120),
                           rows, banded(cloth, 0, .017, sole, stitched=False), sides=22, hangs=True, hides=(-.02, .012))
        garment.close(rim, dyed(sole))                               # seen when a doll sits
    return garment

