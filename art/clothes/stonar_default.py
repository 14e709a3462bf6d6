"""What Stonar wears on the first day: a gardener's shirt with leaves, and brown trousers."""
from studio.cloth import dyed, printed
from studio.models import garment
from studio.pictures import Tile, woven
from studio.tailor import SIDES, shoes, top, trousers
from studio.trimmings import SMALL, buttons, oval, patch, square

MUSTARD, LEAF, BROWN, CREAM = "#F4C763", "#5F9158", "#9A6B4C", "#FFF3DA"


def leaves():
    tile = Tile(256, 256, MUSTARD)
    for x, y in ((.26, .26), (.76, .76)):
        for side in (-32, 32):
            tile.leaf(x + side * .0028, y + .04, .13, LEAF, 90 - side)
        tile.line([(x, y - .13), (x, y)], .028, LEAF)
    for x, y in ((.76, .26), (.26, .76)):
        tile.flower(x, y, .085, CREAM, "#E2825A")
    return woven(tile.picture())


@garment
def garden_shirt():
    return top("GardenShirt", printed(leaves(), .095), LEAF)


@garment
def garden_trousers():
    piece = trousers("GardenTrousers", dyed(BROWN), MUSTARD)
    for part, side in SIDES:
        patch(piece, f"{part}_leg", square(.078, .062, .15), LEAF, at=(side * 18, .060), thickness=.009)
        buttons(piece, f"{part}_leg", MUSTARD, [(side * 18, .074)])
    return piece


@garment
def garden_shoes():
    piece = shoes("GardenShoes", dyed(LEAF), CREAM)
    for part, _ in SIDES:
        for side in (-1, 1):
            patch(piece, f"{part}_shoe", oval(.052, .026, 8), MUSTARD, at=(0, .080), beside=(side * .024, 0),
                  thickness=.009, turned=side * 30, rings=SMALL)
    return piece
