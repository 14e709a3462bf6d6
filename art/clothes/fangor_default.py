"""What Fangor wears on the first day: flames on his shirt, and room for a full belly."""
import numpy as np
from studio.cloth import dyed, printed
from studio.models import garment
from studio.pictures import Tile, woven
from studio.tailor import KNEE, ROOMY, SIDES, shoes, top, trousers
from studio.trimmings import SMALL, patch, stuffed

TEAL, ORANGE, YELLOW, CREAM = "#3F8F93", "#EE8445", "#F8C555", "#FFF1D6"


def flames():
    tile = Tile(256, 256, ORANGE)
    for x, y in ((.25, .25), (.75, .75)):
        for size, colour in ((.20, YELLOW), (.11, CREAM)):
            tile.ellipse(x, y - .04, size * .62, size * .62, colour)
            tile.polygon([(x - size * .58, y), (x + size * .58, y), (x + size * .15, y + size * 1.15)], colour)
    return woven(tile.picture())


@garment
def shirt():
    return top("Shirt", printed(flames(), .085), YELLOW)


@garment
def shorts():
    piece = trousers("Shorts", dyed(TEAL), YELLOW, hem=KNEE, legs=ROOMY)
    for _, side in SIDES:
        for colour, share in ((ORANGE, 1), (YELLOW, .55)):
            flame = np.array([(.022, -.030), (.034, -.008), (.018, .010), (.012, .044), (-.012, .018), (-.020, .030),
                              (-.034, -.006), (-.022, -.030)]) * (side * share, share)
            patch(piece, "hips", flame, colour, at=(side * 42, .024), thickness=.008 + .005 * (share < 1), rings=SMALL)
    return piece


@garment
def boots():
    piece = shoes("Boots", dyed(ORANGE), CREAM)
    for part, side in SIDES:
        for claw in (-1, 0, 1):
            x = .100 + .034 * claw
            y = -.125 + .012 * abs(claw)
            stuffed(piece, CREAM, [(x * side, y, .034), (x * side, y - .035, .022)], [.015, .007], faces="z", rings=2)
    return piece
