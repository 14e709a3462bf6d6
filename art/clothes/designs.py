"""What children design: each cut in its parts."""
import numpy as np
from studio.cloth import Cloth, banded, dyed, with_stickers
from studio.colours import rgb
from studio.designs import DYES, design
from studio import tailor
from studio.trimmings import roll
from screens.patterns import hearts, stars, zigzag

FIRST, SECOND, THIRD, FOURTH = DYES                    # as taps dye them
LARGE, MIDDLE, SMALL = .115, .100, .070                # stickers
BEHIND = 145                                           # beside the tail
HEM = .042                                             # wide enough for a finger
CHEST_AND_BACK = {"trunk": [(1, 0, .130, LARGE), (4, 180, .130, LARGE)]}
THIGH = .072, .060                                     # a doll stands with its legs apart, which makes them longer
ON_LEGS = [(2, 48, .058, THIGH), (3, -48, .058, THIGH), (4, 128, .105, SMALL)]            # between boots and belly


def hemmed(colour, hem=None):
    """With a line of stitches above its edge; or with a hem in a dye of its own."""
    return banded(dyed(colour), 0, HEM if hem else .018, hem or colour)


def cuffed(colour, rows, cuff=None):
    length = rows[-1][0]
    return banded(dyed(colour), length - (HEM if cuff else .014), length + .030, cuff or colour)


def sleeves(cloth):
    return {"left_sleeve": cloth, "right_sleeve": cloth}


def on_sleeves(height):
    """For the second and the third: a sticker on its back turns the doll round. Arms hang with their fronts to the trunk."""
    return {"left_sleeve": [(2, 38, height, SMALL)], "right_sleeve": [(3, -38, height, SMALL)]}


@design(shown=["#E2637F", "#F9D3DA", "#FFF6EA", "#FFF6EA"], printed=hearts)
def dress():
    skirt = banded(dyed(FIRST), 0, HEM, FOURTH)
    return tailor.dress("Dress", dyed(FIRST), FIRST, cloths={
        "trunk": banded(skirt, .205, 1, SECOND, stitched=False),
        **sleeves(cuffed(THIRD, tailor.PUFFED))},
        stickers={"trunk": [(1, 0, .285, MIDDLE), (2, 0, .118, LARGE), (3, BEHIND, .118, LARGE)]})


@design(shown=["#4A7DB5", "#4A7DB5", "#F4C24B"])
def dungarees():
    bib = with_stickers(dyed(SECOND), [(1, 0, -.004, .084)])
    sewn_over = Cloth(dyed(SECOND).dye, lambda flat: flat[:, 0] == flat[:, 0])
    return tailor.dungarees("Dungarees", dyed(FIRST), SECOND, dyed(THIRD), sewn_over, pictured=tailor.with_long_legs, cloths={
        "bib": bib, "trousers": hemmed(FIRST), **sleeves(cuffed(THIRD, tailor.SHORT))},
        stickers={"trousers": ON_LEGS})


@design(shown=["#D2453F", "#D2453F", "#FFF3DF"], printed=zigzag)
def jumper():
    piece = tailor.top("Jumper", dyed(FIRST), THIRD, tailor.LONG, pictured=tailor.with_long_sleeves, cloths={
        "trunk": hemmed(FIRST, THIRD), **sleeves(cuffed(SECOND, tailor.LONG, THIRD))},
        stickers={**CHEST_AND_BACK, **on_sleeves(.085)})
    roll(piece, "trunk", THIRD, .232, .034, .012)
    return piece


@design(shown=["#F6BE3B", "#EE8A3C"], printed=stars)
def t_shirt():
    piece = tailor.top("TShirt", dyed(FIRST), FIRST, cloths={
        "trunk": hemmed(FIRST), **sleeves(cuffed(SECOND, tailor.SHORT))},
        stickers={**CHEST_AND_BACK, **on_sleeves(.060)})
    roll(piece, "trunk", SECOND, .236, .018, .005)
    return piece


@design(shown=["#4A7DB5", "#4A7DB5"])
def trousers():
    halves = Cloth(lambda flat: np.where(flat[:, :1] > 0, rgb(FIRST), rgb(SECOND)), hemmed(FIRST).stitched)
    return tailor.trousers("Trousers", dyed(FIRST), FIRST, cloths={"trousers": halves},
                           stickers={"trousers": [(number - 1, *place) for number, *place in ON_LEGS]})


@design(shown=["#8A6CC0", "#F4C24B"])
def skirt():
    return tailor.skirt("Skirt", dyed(FIRST), FIRST, length=.188, folds=.012, cloths={"skirt": hemmed(FIRST, SECOND)},
                        stickers={"skirt": [(1, 0, .097, MIDDLE), (2, BEHIND, .097, MIDDLE)]})
