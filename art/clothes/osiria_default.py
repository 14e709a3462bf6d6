"""What Osiria wears on the first day: a dress with the patterns of a carpet from the desert."""
from studio.cloth import dyed, printed
from studio.models import garment
from studio.pictures import Tile, woven
from studio.tailor import SIDES, dress, shoes
from studio.trimmings import SMALL, patch, square

TEAL, SAND, ORANGE = "#3F9C9A", "#FFE8BE", "#F2934E"


def carpet():
    tile = Tile(256, 256, TEAL)
    for low, colour in ((.06, SAND), (.56, ORANGE)):
        for x in (0, .5):
            tile.polygon([(x, low), (x + .25, low + .16), (x + .5, low), (x + .5, low + .09), (x + .25, low + .25),
                          (x, low + .09)], colour)
    for x in (.25, .75):
        tile.polygon([(x, .44), (x + .06, .50), (x, .56), (x - .06, .50)], SAND)
        tile.polygon([(x - .25, .94), (x - .19, 1), (x - .25, 1.06), (x - .31, 1)], SAND)
    return woven(tile.picture())


@garment
def desert_dress():
    return dress("DesertDress", printed(carpet(), .090), ORANGE)


@garment
def sand_shoes():
    piece = shoes("SandShoes", dyed(ORANGE), SAND)
    for part, _ in SIDES:
        patch(piece, f"{part}_shoe", square(.056, .056, .02), TEAL, at=(0, .080), thickness=.010, turned=45)
        patch(piece, f"{part}_shoe", square(.026, .026, .02), SAND, at=(0, .080), thickness=.016, turned=45,
              rings=SMALL)
    return piece
