"""What Boltessa wears on the first day: a striped shirt and workshop trousers with lightning on them."""
from studio.cloth import dyed, printed
from studio.models import garment
from studio.pictures import Tile, woven
from studio.tailor import LONG, SIDES, shoes, top, trousers
from studio.trimmings import strap

CREAM, CORAL, BLUE, YELLOW, BROWN = "#FFF4DF", "#E9806A", "#4E7FA6", "#F8CB57", "#7A5A4A"


def stripes():
    tile = Tile(128, 128, CREAM)
    tile.polygon([(0, .25), (1, .25), (1, .75), (0, .75)], CORAL)
    return woven(tile.picture())


def lightning():
    tile = Tile(256, 256, BLUE)
    bolt = [(.04, .20), (-.12, -.02), (-.02, -.02), (-.05, -.20), (.12, .04), (.02, .04)]
    for x, y in ((.25, .27), (.75, .77)):
        tile.polygon([(x + u, y + v) for u, v in bolt], YELLOW)
    return woven(tile.picture())


@garment
def shirt():
    return top("Shirt", printed(stripes(), .046), BLUE, sleeves=LONG)


@garment
def workshop_trousers():
    return trousers("WorkshopTrousers", printed(lightning(), .085), YELLOW)


@garment
def work_shoes():
    piece = shoes("WorkShoes", dyed(YELLOW), BROWN)
    for part, _ in SIDES:
        for height in (.078, .094):
            strap(piece, f"{part}_shoe", BROWN, [(-28, height), (28, height)], .011, .007, steps=3)
    return piece
