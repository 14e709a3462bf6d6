"""A paper bin that is always hungry: whatever is let go above it is gone."""
import numpy as np
from studio.colours import CORAL, CREAM, DUSTY_BLUE, MINT, MUSTARD
from studio.materials import FELT, GLAZE
from studio.models import prop
from studio.wood import Kit, at

DARK = "#5A4048"


@prop
def paper_bin():
    kit = Kit()
    kit.turned([(0, 0), (.104, 0), (.112, .010), (.146, .268), (.157, .272), (.160, .290), (.150, .298), (.136, .290),
                (.102, .050), (0, .046)], 22, .006, MINT, GLAZE, steps=1)
    kit.turned([(.1430, .266), (.1600, .270), (.1630, .290), (.1500, .3005), (.1370, .296)], 22, 0, CORAL, GLAZE)
    for side in (-1, 1):
        on_front(kit, side * .052, .185, .021, DARK)
        on_front(kit, side * .052 - .006, .193, .007, CREAM, .005)
        on_front(kit, side * .088, .135, .017, CORAL)
    smile = [(x, -np.sqrt(reach(.128)**2 - x * x) - .001, .128 + 9 * x * x) for x in np.linspace(-.042, .042, 7)]
    kit.tube(smile, .0065, 6, DARK, GLAZE, smooth=0)

    def crumpled(points):
        return points * (1 + .13 * np.sin(points[:, 0] * 95 + 1) * np.sin(points[:, 1] * 80)
                         * np.cos(points[:, 2] * 90))[:, None]
    for x, y, z, size, colour in ((-.055, -.020, .262, .056, CREAM), (.050, -.035, .258, .050, "#F9E3A8"),
                                  (.010, .055, .270, .058, "#D5E7EF"), (.070, .050, .250, .046, CREAM)):
        ball = [(np.cos(t) * size, np.sin(t) * size) for t in np.linspace(-np.pi / 3, np.pi / 2, 5)]
        kit.turned([(max(r, 0), h) for r, h in ball], 9, 0, colour, FELT, bend=crumpled, place=at(x, y, z))
    return [kit.build("PaperBin")]


def reach(z):
    """The radius of the outside at that height."""
    return .112 + (.146 - .112) * (z - .010) / .258


def on_front(kit, x, z, size, colour, lift=.003):
    r = reach(z)
    turn = np.degrees(np.arcsin(x / r))
    kit.turned([(size, 0), (size * .85, lift), (0, lift * 1.3)], 12, 0, colour, GLAZE,
               place=at(turn_z=turn) @ at(0, -r + .0005, z, turn_x=97))
