"""What Glacia wears on the first day: a thick jumper with snowflakes, warm trousers and red boots."""
import numpy as np
from studio.cloth import dyed, printed
from studio.models import garment
from studio.pictures import Tile, woven
from studio.tailor import LONG, SIDES, shoes, top, trousers
from studio.trimmings import heart, patch, roll

RED, SNOW, BLUE = "#E0605E", "#FFFDF6", "#5C7FB8"


def snowflakes():
    tile = Tile(256, 256, RED)
    for x, y, size in ((.26, .26, .17), (.76, .76, .17)):
        for turn in np.radians((0, 60, 120)):
            u, v = np.cos(turn) * size, np.sin(turn) * size
            tile.line([(x - u, y - v), (x + u, y + v)], .040, SNOW)
        for turn in np.radians(range(0, 360, 60)):
            tile.ellipse(x + np.cos(turn) * size, y + np.sin(turn) * size, .032, .032, SNOW)
    for x, y in ((.76, .26), (.26, .76)):
        tile.ellipse(x, y, .045, .045, SNOW)
    return woven(tile.picture(), .08)


@garment
def jumper():
    return top("Jumper", printed(snowflakes(), .095), SNOW, sleeves=LONG)


@garment
def warm_trousers():
    piece = trousers("WarmTrousers", dyed(BLUE), SNOW)
    for part, _ in SIDES:
        patch(piece, f"{part}_leg", heart(.032), RED, at=(0, .058), thickness=.009)
    return piece


@garment
def snow_boots():
    piece = shoes("SnowBoots", dyed(RED), SNOW)
    for part, _ in SIDES:
        roll(piece, f"{part}_shoe", SNOW, .100, .030, .012, fluffy=.4)
    return piece
