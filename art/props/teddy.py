"""A bear that fits into a present."""
import numpy as np
from studio.colours import BERRY, CREAM
from studio.materials import FELT, GLAZE
from studio.models import prop
from studio.wood import Kit, at, leaf

FUR, DARK = "#D9A066", "#4A3438"


def ball(kit, centre, size, colour=FUR, sides=12, rows=7, **turns):
    """An egg of felt; size: half of its width, depth and height."""
    t = np.linspace(-90, 90, rows)
    side = [(np.cos(a), np.sin(a)) for a in np.radians(t)]
    side[0], side[-1] = (0, -1), (0, 1)
    kit.turned(side, sides, 0, colour, FELT, place=at(*centre, scale=size, **turns))


@prop
def teddy():
    kit = Kit()
    ball(kit, (0, 0, .042), (.036, .032, .040), sides=16, rows=9)
    ball(kit, (0, -.024, .042), (.022, .012, .026), CREAM, 12, 5)
    ball(kit, (0, -.002, .108), (.046, .040, .040), sides=18, rows=9)
    ball(kit, (0, -.036, .098), (.021, .015, .016), CREAM, 12, 5)
    kit.turned([(.0075, 0), (.006, .004), (0, .005)], 8, 0, DARK, GLAZE, place=at(0, -.048, .104, turn_x=90, scale=(1.3, 1, 1)))
    for side in (-1, 1):
        ball(kit, (side * .036, .004, .143), (.018, .010, .018), sides=12, rows=5)
        ball(kit, (side * .036, -.004, .142), (.011, .005, .011), CREAM, 8, 5)
        ball(kit, (side * .040, -.008, .056), (.014, .014, .026), sides=10, rows=7, turn_y=side * -28)
        ball(kit, (side * .024, -.038, .018), (.016, .026, .016), sides=10, rows=7, turn_z=side * 14)
        kit.turned([(.0065, 0), (.005, .004), (0, .005)], 8, 0, DARK, GLAZE, place=at(side * .019, -.038, .117, turn_x=84))
        kit.cutout(leaf(.030, .024, 3), .008, 0, BERRY, FELT, place=at(0, -.034, .073, turn_y=side * 90), glued=True)
    kit.turned([(.007, 0), (0, .006)], 8, 0, BERRY, FELT, place=at(0, -.038, .073, turn_x=90))
    return [kit.build("Teddy")]
