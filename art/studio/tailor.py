"""The cuts that most clothes share. A garment is a print, a dye, and one of these:

    @model
    def jumper():
        return top("Jumper", printed(leaves(), .11), MUSTARD, sleeves=LONG)

The band's colour ends each piece: hem, cuffs, waist, sole. Prints are in `cloth`."""
import numpy as np
from .body import arm, leg, torso
from .cloth import Garment, along_arm, banded, dyed
from .shapes import join

# Sleeves: metres from the shoulder, looseness.
SHORT = [(0, .010), (.018, .016), (.045, .015), (.062, .015), (.076, .012), (.080, .006)]
PUFFED = [(0, .010), (.018, .020), (.040, .026), (.060, .022), (.074, .010), (.078, .005)]
LONG = [(0, .010), (.018, .016), (.045, .015), (.080, .015), (.115, .015), (.150, .015), (.187, .015), (.201, .012), (.205, .006)]
KNEE, ANKLE = .132, .104                       # where trouser legs end, above the ground


def top(name, cloth, band, sleeves=SHORT):
    garment = Garment(name)
    rows = [(0, .016), (.010, .018), (.040, .013), (.075, .010), (.11, .009), (.14, .009), (.18, .009), (.22, .009), (.245, .008)]
    garment.wrap(torso, (0, 0, .230), (0, 0, .475), rows, banded(cloth, 0, .016, band), sides=30, hides=(.03, .012))
    add_sleeves(garment, cloth, band, sleeves)
    return garment.build()


def dress(name, cloth, band, sleeves=PUFFED):
    """Its skirt swings and lies on the lap."""
    garment = Garment(name)
    rows = [(0, .056), (.006, .062), (.03, .055), (.058, .047), (.098, .034), (.138, .020), (.178, .011), (.208, .008), (.238, .009), (.278, .009), (.318, .009), (.343, .008)]
    garment.wrap(torso, (0, 0, .132), (0, 0, .475), rows, banded(cloth, 0, .020, band), sides=34, hangs=True, folds=.013, skirt=.5, hides=(.05, .012))
    add_sleeves(garment, cloth, band, sleeves)
    return garment.build()


def add_sleeves(garment, cloth, band, rows):
    cuff = banded(cloth, rows[-1][0] - .012, rows[-1][0] + .030, band)
    for side in (1, -1):
        garment.wrap(lambda p, side=side: arm(p, side), along_arm(side, .015), along_arm(side, .2), rows, cuff, sides=16, folds=.002)


def trousers(name, cloth, band, hem=ANKLE):
    def hips(p):
        return join(.030, torso(p), leg(p, 1), leg(p, -1))
    garment = Garment(name)
    rows = [(0, .006), (.012, .010), (.035, .011), (.060, .010), (.085, .009), (.105, .008), (.112, .005)]
    rim = garment.wrap(hips, (0, 0, .176), (0, 0, .290), rows, banded(cloth, .100, .130, band), sides=30, hides=(.02, .02))
    garment.close(rim, cloth, sag=.040)                              # between the legs
    for side in (1, -1):
        rows = [(d, .013 if d < .02 else .011) for d in np.linspace(0, .212 - hem, 6)]
        garment.wrap(lambda p, side=side: leg(p, side), (.088 * side, .002, hem), (.080 * side, .002, .212), rows, banded(cloth, 0, .014, band), sides=18, hides=(.016, -.02))
    return garment.build()


def shoes(name, cloth, sole, height=.092):
    garment = Garment(name)
    for side in (1, -1):
        rows = [(0, .007), (.004, .012), (.016, .012), (.018, .009), (.035, .009), (.052, .009), (.068, .009), (height - .008, .010), (height, .006)]
        rim = garment.wrap(lambda p, side=side: leg(p, side), (.096 * side, -.022, .001), (.094 * side, -.012, .120), rows, banded(cloth, 0, .017, sole, sole), sides=22, hangs=True, hides=(-.02, .012))
        garment.close(rim, dyed(sole))                               # seen when a doll sits
    return garment.build()

