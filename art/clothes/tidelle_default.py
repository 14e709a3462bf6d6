"""What Tidelle wears on the first day: a sailor's shirt and shorts with shells."""
from studio.cloth import dyed, printed
from studio.models import garment
from studio.pictures import Tile, woven
from studio.tailor import KNEE, ROOMY, SIDES, shoes, top, trousers
from studio.trimmings import patch, star

WHITE, BLUE, CORAL = "#FFF9EC", "#4C86B5", "#F0836C"


def stripes():
    tile = Tile(128, 128, WHITE)
    tile.polygon([(0, .32), (1, .32), (1, .64), (0, .64)], BLUE)
    return woven(tile.picture())


def shells():
    tile = Tile(256, 256, CORAL)
    for x, y in ((.26, .26), (.76, .76)):
        for degrees in (-50, -25, 0, 25, 50):
            tile.leaf(x + degrees * .0018, y + .03 - abs(degrees) * .0006, .13, WHITE, 90 - degrees)
        tile.ellipse(x, y - .09, .05, .03, WHITE)
    return woven(tile.picture())


@garment
def sailor_shirt():
    return top("SailorShirt", printed(stripes(), .034), CORAL)


@garment
def shell_shorts():
    return trousers("ShellShorts", printed(shells(), .080), WHITE, hem=KNEE, legs=ROOMY)


@garment
def beach_shoes():
    piece = shoes("BeachShoes", dyed(BLUE), WHITE)
    for part, _ in SIDES:
        patch(piece, f"{part}_shoe", star(.036, 5, .45), CORAL, at=(0, .080), thickness=.012)
    return piece
