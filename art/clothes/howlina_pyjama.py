"""Howlina's pyjama: the moon, for someone who is awake all night."""
from studio.cloth import dyed
from studio.models import garment
from studio.night_prints import CREAM, GOLD, night
from studio.tailor import LONG, shoes, top, trousers

NIGHT = "#2F4670"


def moon(tile, x, y):
    tile.ellipse(x, y, .13, .13, CREAM)
    tile.ellipse(x + .065, y + .03, .105, .105, NIGHT)


@garment(in_wardrobe=False)
def moon_top():
    return top("MoonTop", night(NIGHT, moon), GOLD, sleeves=LONG)


@garment(in_wardrobe=False)
def moon_trousers():
    return trousers("MoonTrousers", night(NIGHT, moon), GOLD)


@garment(in_wardrobe=False)
def moon_slippers():
    return shoes("MoonSlippers", dyed(NIGHT), GOLD)
