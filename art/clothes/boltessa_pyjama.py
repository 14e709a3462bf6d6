"""Boltessa's pyjama: sheep to count."""
from studio.cloth import dyed
from studio.models import garment
from studio.night_prints import CREAM, GOLD, cloud, night
from studio.tailor import LONG, shoes, top, trousers

PEACH, FACE = "#F0A08C", "#5F5468"


def sheep(tile, x, y):
    for leg in (-.05, .05):
        tile.line([(x + leg, y - .05), (x + leg, y - .13)], .030, FACE)
    cloud(tile, x, y)
    tile.ellipse(x + .13, y + .03, .048, .060, FACE)


@garment(in_wardrobe=False)
def sheep_top():
    return top("SheepTop", night(PEACH, sheep), GOLD, sleeves=LONG)


@garment(in_wardrobe=False)
def sheep_trousers():
    return trousers("SheepTrousers", night(PEACH, sheep), GOLD)


@garment(in_wardrobe=False)
def sheep_slippers():
    return shoes("SheepSlippers", dyed(GOLD), CREAM)
