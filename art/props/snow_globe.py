"""A house in a winter's night, under glass. The snow is a part of its own: it can whirl when the globe is shaken."""
import numpy as np
from studio.colours import BERRY, LEAF, MUSTARD
from studio.materials import FELT, GLASS, GLAZE, GLOW, PAPER
from studio.models import prop
from studio.wood import Kit, at, circle

MIDDLE, RADIUS = .140, .096              # of the glass ball
GROUND = .098


@prop
def snow_globe():
    kit = Kit()
    kit.turned([(0, 0), (.084, 0), (.090, .012), (.074, .050), (.064, .060), (0, .060)], 20, .006, "#5F94B5", GLAZE,
               steps=1)
    ball = [(RADIUS * np.cos(t), MIDDLE + RADIUS * np.sin(t)) for t in np.radians(np.linspace(-56, 90, 11))]
    kit.turned(ball, 22, 0, "#FFFFFF", GLASS)
    kit.turned([(.079, .080), (.056, GROUND), (0, GROUND + .006)], 16, 0, "#FFFFFF", FELT)
    kit.cutout(circle(.080, 26), .004, 0, "#6E83BE", PAPER, place=at(0, .046, MIDDLE - .002))
    kit.cutout(circle(.012, 12), .004, 0, "#FFEFB0", GLOW, place=at(.034, .042, MIDDLE + .046))
    house(kit, at(-.014, -.006, GROUND))
    for size, z in ((1, 0), (.72, .020)):
        kit.turned([(.022 * size, 0), (0, .036 * size)], 9, 0, LEAF, FELT, place=at(.044, -.022, GROUND + z))
    body = kit.build("SnowGlobe")
    snow, random = Kit(), np.random.default_rng(5)
    for _ in range(14):
        out, turn, height = .076 * random.random()**.5, random.uniform(3.3, 6.1), random.uniform(-.020, .056)
        snow.turned([(0, -.0052), (.0052, 0), (0, .0052)], 5, 0, "#FFFFFF", GLOW,
                    place=at(np.cos(turn) * out, np.sin(turn) * out * .8, MIDDLE + height))
    return [body, snow.build("Snow", floor=False, pivot=(0, 0, MIDDLE), parent=body)]


def house(kit, place):
    with kit.placed(place):
        kit.cutout([(-.030, 0), (.030, 0), (.030, .040), (0, .068), (-.030, .040)], .050, 0, MUSTARD, GLAZE)
        for side in (-1, 1):
            kit.box((0, 0, 0), (.052, .064, .010), .004, BERRY, GLAZE, place=at(side * .019, 0, .056, turn_y=side * 43))
        kit.box((.012, -.026, .015), (.016, .004, .030), .002, BERRY, GLAZE)
        kit.box((-.012, -.026, .028), (.018, .004, .018), .002, "#FFF0B0", GLOW)
