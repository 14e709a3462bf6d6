"""Stonar's pyjama: snails, who are in no hurry either."""
import numpy as np
from studio.cloth import dyed
from studio.models import garment
from studio.night_prints import CREAM, GOLD, night
from studio.tailor import LONG, shoes, top, trousers

RAIN, SHELL = "#5F86B5", "#E9A06B"


def snail(tile, x, y):
    tile.line([(x - .16, y - .10), (x + .12, y - .10), (x + .15, y + .03)], .055, CREAM)
    for side in (-.025, .030):
        tile.line([(x + .15, y + .03), (x + .15 + side, y + .09)], .018, CREAM)
    tile.ellipse(x - .02, y, .105, .105, SHELL)
    turn = np.linspace(0, 3.6 * np.pi, 30)
    tile.line([(x - .02 + np.cos(t) * t * .0072, y + np.sin(t) * t * .0072) for t in turn], .020, CREAM)


@garment(in_wardrobe=False)
def snail_top():
    return top("SnailTop", night(RAIN, snail), GOLD, sleeves=LONG)


@garment(in_wardrobe=False)
def snail_trousers():
    return trousers("SnailTrousers", night(RAIN, snail), GOLD)


@garment(in_wardrobe=False)
def snail_slippers():
    return shoes("SnailSlippers", dyed(SHELL), CREAM)
