"""What children design: each cut in its parts."""
import numpy as np
from studio.cloth import Cloth, banded, dyed, with_stickers
from studio.colours import rgb
from studio.designs import DYES, design
from studio import tailor
from studio.trimmings import roll

FIRST, SECOND, THIRD, FOURTH = DYES                    # as taps dye them
LARGE, MIDDLE, SMALL = .115, .100, .070                # stickers
BEHIND = 145                                           # beside the tail
HEM = .042                                             # wide enough for a finger
CHEST_AND_BACK = {"trunk": [(1, 0, .130, LARGE), (4, 180, .130, LARGE)]}
KNEES = {"left_leg": [(2, 0, .047, SMALL)], "right_leg": [(3, 0, .047, SMALL)]}


def hemmed(colour, hem=None):
    """With a line of stitches above its edge; or with a hem in a dye of its own."""
    return banded(dyed(colour), 0, HEM if hem else .018, hem or colour)


def cuffed(colour, rows, cuff=None):
    length = rows[-1][0]
    return banded(dyed(colour), length - (HEM if cuff else .014), length + .030, cuff or colour)


def sleeves(cloth):
    return {"left_sleeve": cloth, "right_sleeve": cloth}


def on_sleeves(height):
    """For the second and the third: a sticker on its back turns the doll round."""
    return {"left_sleeve": [(2, 0, height, SMALL)], "right_sleeve": [(3, 0, height, SMALL)]}


def legs(cloth):
    return {"left_leg": cloth, "right_leg": cloth}


@design
def dress():
    skirt = banded(dyed(FIRST), 0, HEM, FOURTH)
    return tailor.dress("Dress", dyed(FIRST), FIRST, cloths={
        "trunk": banded(skirt, .205, 1, SECOND, stitched=False),
        **sleeves(cuffed(THIRD, tailor.PUFFED))},
        stickers={"trunk": [(1, 0, .285, MIDDLE), (2, 0, .118, LARGE), (3, BEHIND, .118, LARGE)]})


@design
def dungarees():
    bib = with_stickers(dyed(SECOND), [(1, 0, -.004, .084)])
    sewn_over = Cloth(dyed(SECOND).dye, lambda flat: flat[:, 0] == flat[:, 0])
    return tailor.dungarees("Dungarees", dyed(FIRST), SECOND, dyed(THIRD), sewn_over, cloths={
        "bib": bib, "hips": dyed(FIRST), **legs(hemmed(FIRST)), **sleeves(cuffed(THIRD, tailor.SHORT))},
        stickers={**KNEES, "hips": [(4, BEHIND, .052, SMALL)]})


@design
def jumper():
    piece = tailor.top("Jumper", dyed(FIRST), THIRD, tailor.LONG, cloths={
        "trunk": hemmed(FIRST, THIRD), **sleeves(cuffed(SECOND, tailor.LONG, THIRD))},
        stickers={**CHEST_AND_BACK, **on_sleeves(.085)})
    roll(piece, "trunk", THIRD, .232, .034, .012)
    return piece


@design
def t_shirt():
    piece = tailor.top("TShirt", dyed(FIRST), FIRST, cloths={
        "trunk": hemmed(FIRST), **sleeves(cuffed(SECOND, tailor.SHORT))},
        stickers={**CHEST_AND_BACK, **on_sleeves(.060)})
    roll(piece, "trunk", SECOND, .236, .018, .005)
    return piece


def halved(left, right):
    """Round the hips, or below them: each half in the dye of its leg, so that they don't look like pants over the legs."""
    def dye(flat):
        x = flat[:, 0]
        return np.where(((x > 0) & (x < np.ptp(x) / 2))[:, None], rgb(left), rgb(right))
    return Cloth(dye)


@design
def trousers():
    over_the_legs = [(0, .014), (.012, .017), (.035, .014), (.060, .010)]
    return tailor.trousers("Trousers", dyed(FIRST), FIRST, seat=over_the_legs, cloths={
        "hips": halved(FIRST, SECOND), "left_leg": hemmed(FIRST), "right_leg": hemmed(SECOND)},
        stickers={"left_leg": [(1, 0, .047, SMALL)], "right_leg": [(2, 0, .047, SMALL)], "hips": [(3, BEHIND, .042, SMALL)]})


@design
def skirt():
    return tailor.skirt("Skirt", dyed(FIRST), FIRST, length=.188, folds=.012, cloths={"skirt": hemmed(FIRST, SECOND)},
                        stickers={"skirt": [(1, 0, .097, MIDDLE), (2, BEHIND, .097, MIDDLE)]})
