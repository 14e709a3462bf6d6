"""What Boltessa wears for puddles: a yellow coat, trousers with patches, and boots that are frogs."""
from studio.cloth import dyed, printed
from studio.models import garment
from studio.pictures import Tile, woven
from studio.tailor import BOOT, SIDES, add_hood, coat, shoes, trousers
from studio.trimmings import SMALL, buttons, disc, patch, square, star, strap

YELLOW, BLUE, TEAL, CREAM, GREEN, DARK, CORAL = ("#FBCB45", "#3F7CB0", "#4FA3A0", "#FFF6E4", "#79B85A", "#3E3A46",
                                                 "#F0836C")


def stripes():
    tile = Tile(128, 128, CREAM)
    tile.polygon([(0, 0), (1, 0), (1, .5), (0, .5)], BLUE)
    return woven(tile.picture())


def drops():
    tile = Tile(256, 256, TEAL)
    for x, y in ((.25, .25), (.75, .75)):
        tile.ellipse(x, y - .03, .075, .075, CREAM)
        tile.polygon([(x - .068, y), (x + .068, y), (x, y + .15)], CREAM)
    return woven(tile.picture())


@garment
def raincoat():
    piece = coat("Raincoat", dyed(YELLOW), BLUE, printed(stripes(), .030))
    add_hood(piece, YELLOW, BLUE, neck=.282)
    buttons(piece, "trunk", BLUE, [(0, .200), (0, .140), (0, .080)], radius=.025)
    for _, side in SIDES:
        patch(piece, "trunk", square(.090, .034), BLUE, at=(side * 48, .085), thickness=.008, rings=SMALL)
    return piece


@garment
def puddle_trousers():
    piece = trousers("PuddleTrousers", printed(drops(), .060), YELLOW)
    patch(piece, "left_leg", star(.042), YELLOW, at=(-5, .072), thickness=.008)
    patch(piece, "right_leg", disc(.032, 12), CORAL, at=(5, .072), thickness=.008)
    return piece


@garment
def frog_boots():
    piece = shoes("FrogBoots", dyed(GREEN), CREAM, rows=BOOT)
    for part, side in SIDES:
        for eye in (-1, 1):
            patch(piece, f"{part}_shoe", disc(.021, 10), CREAM, at=(0, .084), beside=(eye * .026, 0), thickness=.022)
            patch(piece, f"{part}_shoe", disc(.011, 8), DARK, at=(0, .082), beside=(eye * .023, -.004), thickness=.028,
                  rings=SMALL)
        strap(piece, f"{part}_shoe", DARK, [(-26, .050), (-14, .040), (0, .036), (14, .040), (26, .050)], .009, .011)
    return piece
