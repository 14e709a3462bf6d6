"""What Howlina wears on the first day: an evening dress full of moons."""
import numpy as np
from studio.cloth import dyed, printed
from studio.models import garment
from studio.pictures import Tile, woven
from studio.tailor import SIDES, dress, shoes
from studio.trimmings import disc, patch

CREAM, GOLD, ROSE = "#FFF0D2", "#FFD06A", "#DE6C86"


def moons():
    tile = Tile(256, 256, ROSE)
    for x, y in ((.26, .28), (.76, .78)):
        tile.ellipse(x, y, .15, .15, CREAM)
        tile.ellipse(x + .07, y + .03, .125, .125, ROSE)
    for x, y, size in ((.74, .26, .10), (.25, .76, .10), (.50, .50, .05), (.0, .02, .05)):
        points = [(x + np.sin(a) * r, y + np.cos(a) * r) for a,
                  r in zip(np.arange(10) * np.pi / 5, (size, size * .45) * 5)]
        tile.polygon(points, GOLD)
    return woven(tile.picture())


@garment
def moon_dress():
    return dress("MoonDress", printed(moons(), .105), CREAM)


@garment
def slippers():
    piece = shoes("Slippers", dyed(ROSE), CREAM)
    for part, _ in SIDES:
        patch(piece, f"{part}_shoe", disc(.032, 12), GOLD, at=(0, .080), thickness=.024)
    return piece
