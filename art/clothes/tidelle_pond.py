"""What Tidelle wears at the pond: dungarees with a fish, a skirt of waves, and flippers."""
import numpy as np
from studio.cloth import dyed, printed
from studio.models import garment
from studio.pictures import Tile, woven
from studio.tailor import SHOE, SIDES, dungarees, shoes, skirt
from studio.trimmings import SMALL, disc, oval, patch, stuffed

BLUE, LIGHT, YELLOW, WHITE, CORAL, DARK = "#3F78AE", "#5C97C8", "#FBD04F", "#FFF9EC", "#F0836C", "#3E3A46"


def stripes():
    tile = Tile(128, 128, WHITE)
    tile.polygon([(0, .25), (1, .25), (1, .65), (0, .65)], CORAL)
    return woven(tile.picture())


def waves():
    tile = Tile(256, 256, BLUE)
    x = np.linspace(0, 1, 25)
    for low, colour in ((.05, WHITE), (.38, "#8CCBDD"), (.71, LIGHT)):
        wave = .045 * np.sin(x * 4 * np.pi)
        tile.polygon(np.concatenate([np.stack([x, low + wave], 1), np.stack([x, low + .15 + wave], 1)[::-1]]), colour)
    return woven(tile.picture())


@garment
def fish_dungarees():
    piece = dungarees("FishDungarees", dyed(BLUE), LIGHT, printed(stripes(), .036), YELLOW)
    at, thickness = (0, .052), .020
    patch(piece, "trunk", np.array([(-.016, 0), (-.046, .026), (-.039, 0), (-.046, -.026)]), YELLOW, at,
          thickness - .002,
          rings=SMALL)
    patch(piece, "trunk", oval(.076, .052, 10), YELLOW, at, thickness, beside=(.006, 0), rings=SMALL)
    patch(piece, "trunk", disc(.006, 6), DARK, at, thickness + .006, beside=(.022, .006), rings=SMALL)
    return piece


@garment
def wave_skirt():
    return skirt("WaveSkirt", printed(waves(), .085), WHITE, folds=.012, pleats=17)


@garment
def flippers():
    piece = shoes("Flippers", dyed(YELLOW), CORAL, rows=SHOE)
    for part, side in SIDES:
        stuffed(piece, YELLOW, [(x * side, y, .020) for x, y in ((.098, -.080), (.106, -.150), (.112, -.195))],
                [.046, .058, .072], flatness=4.5, faces="z", sides=10, rings=4)
        for rib in (-1, 1):
            line = (.102 + .016 * rib, -.125), (.112 + .032 * rib, -.232)
            stuffed(piece, CORAL, [(x * side, y, .028) for x, y in line], [.007, .009], faces="z", sides=6, rings=3)
    return piece
