"""Tidelle's pyjama: ducks that float in a bath."""
from studio.cloth import dyed
from studio.models import garment
from studio.night_prints import CREAM, night
from studio.tailor import LONG, shoes, top, trousers

WATER, YELLOW, CORAL, DARK = "#7CC3D6", "#FBD45C", "#F0836C", "#5A4A52"


def duck(tile, x, y):
    tile.polygon([(x - .15, y - .02), (x - .19, y + .07), (x - .06, y + .01)], YELLOW)
    tile.ellipse(x - .02, y - .05, .135, .085, YELLOW)
    tile.ellipse(x + .065, y + .065, .075, .075, YELLOW)
    tile.ellipse(x + .150, y + .050, .040, .022, CORAL)
    tile.ellipse(x + .085, y + .085, .016, .016, DARK)
    tile.line([(x - .17, y - .13), (x - .06, y - .115), (x + .05, y - .13), (x + .15, y - .115)], .022, CREAM)


@garment(in_wardrobe=False)
def duck_top():
    return top("DuckTop", night(WATER, duck), YELLOW, sleeves=LONG)


@garment(in_wardrobe=False)
def duck_trousers():
    return trousers("DuckTrousers", night(WATER, duck), YELLOW)


@garment(in_wardrobe=False)
def duck_slippers():
    return shoes("DuckSlippers", dyed(YELLOW), CORAL)
