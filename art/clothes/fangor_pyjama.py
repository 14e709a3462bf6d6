"""Fangor's pyjama: doughnuts, in case he wakes up hungry."""
import numpy as np
from studio.cloth import dyed
from studio.models import garment
from studio.night_prints import CREAM, night
from studio.tailor import LONG, shoes, top, trousers

PLUM, DOUGH, ICING, ORANGE = "#8C5A86", "#F0BE7C", "#F58FA8", "#F2934E"


def doughnut(tile, x, y):
    tile.ellipse(x, y, .155, .155, DOUGH)
    tile.ellipse(x, y, .130, .130, ICING)
    tile.ellipse(x, y, .062, .062, DOUGH)
    tile.ellipse(x, y, .045, .045, PLUM)
    for i in range(7):
        a = i * 2 * np.pi / 7
        u, v = x + np.cos(a) * .096, y + np.sin(a) * .096
        tile.line([(u - .012 * np.cos(a * 3), v - .012 * np.sin(a * 3)),
                   (u + .012 * np.cos(a * 3), v + .012 * np.sin(a * 3))], .016, CREAM)


@garment(in_wardrobe=False)
def doughnut_top():
    return top("DoughnutTop", night(PLUM, doughnut), ORANGE, sleeves=LONG)


@garment(in_wardrobe=False)
def doughnut_trousers():
    return trousers("DoughnutTrousers", night(PLUM, doughnut), ORANGE)


@garment(in_wardrobe=False)
def doughnut_slippers():
    return shoes("DoughnutSlippers", dyed(ICING), DOUGH)
