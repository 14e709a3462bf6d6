"""Glacia's pyjama: red fish for sweet dreams."""
from studio.cloth import dyed
from studio.models import garment
from studio.night_prints import CREAM, night
from studio.tailor import LONG, shoes, top, trousers

ICE, RED, DARK = "#DDEFF6", "#EB7B70", "#4A4A66"


def fish(tile, x, y):
    tile.polygon([(x - .06, y), (x - .20, y + .10), (x - .17, y), (x - .20, y - .10)], RED)
    tile.ellipse(x + .02, y, .135, .085, RED)
    tile.line([(x + .035, y + .060), (x + .015, y), (x + .035, y - .060)], .016, CREAM)
    tile.ellipse(x + .095, y + .020, .019, .019, DARK)


@garment(in_wardrobe=False)
def fish_top():
    return top("FishTop", night(ICE, fish), RED, sleeves=LONG)


@garment(in_wardrobe=False)
def fish_trousers():
    return trousers("FishTrousers", night(ICE, fish), RED)


@garment(in_wardrobe=False)
def fish_slippers():
    return shoes("FishSlippers", dyed(RED), CREAM)
