"""Osiria's pyjama: cactuses that bloom in the desert's night."""
from studio.cloth import dyed
from studio.models import garment
from studio.night_prints import CREAM, GOLD, night
from studio.tailor import LONG, shoes, top, trousers

DUSK, GREEN, PINK = "#3F6E8C", "#8CC79A", "#F58FA8"


def cactus(tile, x, y):
    tile.line([(x, y - .15), (x, y + .11)], .080, GREEN)
    tile.line([(x - .11, y + .06), (x - .11, y - .02), (x, y - .04)], .050, GREEN)
    tile.line([(x + .11, y + .09), (x + .11, y + .02), (x, y)], .050, GREEN)
    tile.flower(x, y + .155, .050, PINK, CREAM)


@garment(in_wardrobe=False)
def cactus_top():
    return top("CactusTop", night(DUSK, cactus), GOLD, sleeves=LONG)


@garment(in_wardrobe=False)
def cactus_trousers():
    return trousers("CactusTrousers", night(DUSK, cactus), GOLD)


@garment(in_wardrobe=False)
def cactus_slippers():
    return shoes("CactusSlippers", dyed(GREEN), CREAM)
