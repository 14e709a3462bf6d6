"""Howlina's dream is a stage: a jacket with stars on its shoulders, wide trousers, and boots on a rainbow."""
from studio.cloth import banded, dyed, printed
from studio.models import garment
from studio.night_prints import star as printed_star
from studio.pictures import Tile, woven
from studio.tailor import BOOT, FLARED, SIDES, jacket, shoes, trousers
from studio.trimmings import patch, star, strap

PINK, GOLD, VIOLET, TURQUOISE, CREAM, CORAL = "#EE6FA0", "#FBD04F", "#7A5FB8", "#59C3C3", "#FFF6E4", "#F2795E"


def glitter():
    tile = Tile(256, 256, TURQUOISE)
    for x, y, size in ((.25, .25, .13), (.75, .75, .13), (.75, .25, .06), (.25, .75, .06)):
        printed_star(tile, x, y, size, CREAM)
    return woven(tile.picture())


@garment
def star_jacket():
    piece = jacket("StarJacket", dyed(PINK), GOLD, printed(glitter(), .070))
    for name, side in SIDES:
        patch(piece, f"{name}_sleeve", star(.070), GOLD, at=(80 * side, .052), thickness=.030)
        patch(piece, "trunk", star(.038), CREAM, at=(60 * side, .070), thickness=.009)
    return piece


@garment
def star_flares():
    piece = trousers("StarFlares", dyed(VIOLET), VIOLET, hem=.070, legs=FLARED)
    for part, side in SIDES:
        patch(piece, f"{part}_leg", star(.054), GOLD, at=(36 * side, .040), thickness=.009)
        patch(piece, f"{part}_leg", star(.030), PINK, at=(58 * side, .108), thickness=.008)
    return piece


@garment
def rainbow_boots():
    cloth = dyed(VIOLET)
    for index, colour in enumerate((CORAL, GOLD, TURQUOISE)):
        cloth = banded(cloth, .014 + .013 * index, .027 + .013 * index, colour, stitched=False)
    piece = shoes("RainbowBoots", cloth, PINK, rows=[(d, loose + .003 * (d < .07)) for d, loose in BOOT],
                  sole_height=.014)
    for part, side in SIDES:
        patch(piece, f"{part}_shoe", star(.036), GOLD, at=(0, .092), thickness=.010)
        strap(piece, f"{part}_shoe", GOLD, [(-179, .140), (0, .140), (179, .140)], .016, .006, steps=14)
    return piece
