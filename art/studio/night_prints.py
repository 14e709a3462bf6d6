"""Cloth for the evening: a motif and a star, in turns."""
import numpy as np
from .cloth import printed
from .pictures import Tile, woven

CREAM, GOLD = "#FFF8E8", "#F9CF6B"


def night(ground, motif):
    """motif(tile, x, y) draws one stamp, about a quarter of the tile wide."""
    tile = Tile(256, 256, ground)
    for x, y in ((.25, .27), (.75, .77)):
        motif(tile, x, y)
        star(tile, (x + .5) % 1, y, .085)
    return printed(woven(tile.picture()), .100)


def star(tile, x, y, size, colour=GOLD):
    turns, reach = np.arange(10) * np.pi / 5, (size, size * .48) * 5
    tile.polygon([(x + np.sin(a) * r, y + np.cos(a) * r) for a, r in zip(turns, reach)], colour)


def cloud(tile, x, y):
    for dx, dy, size in ((-.09, 0, .065), (0, .035, .09), (.09, 0, .07), (0, -.02, .08)):
        tile.ellipse(x + dx, y + dy, size, size * .85, CREAM)
