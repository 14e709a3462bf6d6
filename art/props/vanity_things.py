"""Small treasures for the drawers of a dressing table."""
import numpy as np
from studio.colours import BERRY, CREAM, MUSTARD
from studio.materials import FELT, GLAZE, RUBBER
from studio.models import prop
from studio.tile_picture import ABOVE
from studio.wood import Kit, at, curve, heart

ROSE, GOLD, LILAC = "#F08FA6", "#EFBF62", "#B79BD6"


@prop
def lipstick():
    kit = Kit()
    kit.turned([(0, 0), (.030, 0), (.032, .006), (.032, .044), (.028, .050)], 14, .004, LILAC, GLAZE, steps=1)
    kit.turned([(.026, .046), (.026, .068), (0, .068)], 14, .003, GOLD, GLAZE, steps=1)
    kit.turned([(.020, .066), (.020, .092), (.012, .108), (0, .112)], 14, .005, BERRY, RUBBER, steps=1)
    kit.cutout(heart(.030), .005, 0, CREAM, GLAZE, place=at(0, -.031, .024), glued=True)
    return [kit.build("Lipstick")]


@prop
def scent():
    """A round bottle with a ball to squeeze."""
    kit = Kit()
    kit.turned(curve([(0, 0), (.045, .004), (.066, .050), (.040, .098), (.018, .108)], 3), 18, 0, ROSE, GLAZE)
    kit.turned([(.022, .104), (.026, .110), (.026, .128), (.018, .136), (0, .138)], 12, .003, GOLD, GLAZE, steps=1)
    kit.tube([(.020, 0, .122), (.055, -.004, .130), (.080, -.006, .112)], .006, 6, GOLD, GLAZE, smooth=3)
    kit.turned(curve([(0, -.030), (.026, -.010), (.026, .012), (0, .030)], 3), 12, 0, BERRY, FELT,
               place=at(.086, -.006, .088))
    kit.cutout(heart(.046), .008, 0, CREAM, GLAZE, place=at(0, -.064, .054, turn_x=-4), glued=True)
    return [kit.build("Scent")]


def brush(name, handle, band, powder):
    """As fat as a squirrel's tail. Stands on its handle."""
    kit = Kit()
    kit.turned([(0, 0), (.030, 0), (.033, .007), (.021, .046), (.020, .074), (.026, .088)], 14, .004, handle, GLAZE, steps=1)
    kit.turned([(.027, .084), (.032, .089), (.032, .108), (.028, .113)], 16, 0, band, GLAZE)
    kit.turned(curve([(.026, .110), (.050, .142), (.057, .176), (.040, .208), (0, .218)], 3), 18, 0, CREAM, FELT)
    kit.turned(curve([(.0570, .168), (.0590, .178), (.0445, .210), (.020, .2225), (0, .2235)], 3), 18, 0, powder, FELT)
    return [kit.build(name)]


@prop(lean=45)
def powder_brush():
    return brush("PowderBrush", LILAC, GOLD, ROSE)


@prop(lean=45)
def gold_brush():
    return brush("GoldBrush", GOLD, LILAC, MUSTARD)


@prop(view=ABOVE)
def necklace():
    """Seven large beads in a ring."""
    kit = Kit()
    for i in range(9):
        turn = 2 * np.pi * i / 9
        size = .0165 if i else .024
        colour = (CREAM, ROSE, LILAC)[i % 3] if i else MUSTARD
        ball = [(np.sin(a) * size, size - np.cos(a) * size) for a in np.linspace(0, np.pi, 8)]
        kit.turned(ball, 11, 0, colour, GLAZE, place=at(np.sin(turn) * .042, -np.cos(turn) * .042, 0))
    return [kit.build("Necklace")]
