"""Stuffed cushions."""
import numpy as np
from studio.colours import CORAL, CREAM, DUSTY_BLUE, MUSTARD
from studio.materials import FELT, GLAZE
from studio.models import prop
from studio.tile_picture import ABOVE
from studio.wood import Kit, at, heart, plump_star


@prop
def heart_cushion():
    kit = Kit()
    with kit.placed(at(z=.171, turn_x=-10)):
        kit.stuffed(heart(.330, 28), .135, "#E97C93", FELT)
        kit.turned([(.018, 0), (.014, .010), (0, .013)], 10, 0, CREAM, GLAZE, place=at(0, -.064, .022, turn_x=90))
    return [kit.build("HeartCushion")]


@prop
def star_cushion():
    kit = Kit()
    with kit.placed(at(z=.142, turn_x=-10)):
        kit.stuffed(plump_star(.340), .125, MUSTARD, FELT)
        kit.turned([(.018, 0), (.014, .010), (0, .013)], 10, 0, CORAL, GLAZE, place=at(0, -.059, 0, turn_x=90))
    return [kit.build("StarCushion")]


@prop(view=ABOVE)
def floor_cushion():
    """Deep, and sewn like a flower: a seat for a doll."""
    kit = Kit()

    def pinched(points):
        turn, r = np.arctan2(points[:, 1], points[:, 0]), np.hypot(points[:, 0], points[:, 1])
        return points * np.stack([1 - .13 * (1 - np.abs(np.sin(turn * 4))**.8) * (r > .1)] * 2 + [np.ones(len(points))], 1)
    kit.turned([(0, .012), (.120, 0), (.200, .026), (.226, .075), (.200, .124), (.110, .146), (.030, .132), (0, .122)], 32, .02, DUSTY_BLUE, FELT, steps=1, bend=pinched)
    kit.turned([(.220, .064), (.236, .069), (.236, .081), (.220, .086)], 32, 0, CREAM, FELT, bend=pinched)
    kit.turned([(.046, .124), (.036, .144), (0, .150)], 12, 0, MUSTARD, GLAZE)
    return [kit.build("FloorCushion")]
