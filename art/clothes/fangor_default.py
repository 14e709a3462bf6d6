"""What Fangor wears on the first day: flames on his shirt, and room for a full belly."""
from studio.cloth import dyed, printed
from studio.models import garment
from studio.pictures import Tile, woven
from studio.tailor import KNEE, shoes, top, trousers

TEAL, ORANGE, YELLOW = "#3F8F93", "#EE8445", "#F8C555"


def flames():
    tile = Tile(256, 256, "#FFE9BF")
    for x, y in ((.25, .25), (.75, .75)):
        for size, colour in ((.20, ORANGE), (.11, YELLOW)):
            tile.ellipse(x, y - .04, size * .62, size * .62, colour)
            tile.polygon([(x - size * .58, y), (x + size * .58, y), (x + size * .15, y + size * 1.15)], colour)
    return woven(tile.picture())


@garment
def shirt():
    return top("Shirt", printed(flames(), .085), ORANGE)


@garment
def shorts():
    return trousers("Shorts", dyed(TEAL), YELLOW, hem=KNEE)


@garment
def boots():
    return shoes("Boots", dyed(ORANGE), "#FFF1D6")
