"""Lamps that can be moved about. Their light is a node of its own."""
import numpy as np
from studio.colours import CORAL, CREAM, DUSTY_BLUE, HONEY, MINT, rgb
from studio.materials import GLAZE, GLOW, WOOD
from studio.models import prop
from studio.wood import Kit, at, star

WARM = "#FFD790"


def shine(rows, sides):
    """The colours of a shade turned from so many rows: bright at its rim, deeper towards the top, where no bulb reaches."""
    share = np.repeat(np.linspace(0, 1, rows)**1.5, sides + 1)[:, None]
    return (1 - share) * rgb("#FFE2A6") + share * rgb("#F2B066")


@prop
def table_lamp():
    kit = Kit()
    kit.turned([(0, 0), (.072, 0), (.076, .012), (.030, .026), (.056, .068), (.052, .105), (.018, .132), (.014, .180),
                (0, .180)], 16, .006, CORAL, GLAZE, steps=1)
    body = kit.build("TableLamp")
    shade = Kit()
    shade.turned([(.128, .160), (.076, .300), (0, .304)], 30, 0, shine(3, 30), GLOW)
    for radius, z in ((.129, .160), (.077, .300)):
        shade.turned([(radius - .004, z - .008), (radius + .006, z - .006), (radius + .006, z + .006),
                      (radius - .004, z + .008)], 30, 0, CORAL, GLAZE)
    for turn, size in ((-52, .044), (0, .058), (52, .044)):
        shade.cutout(star(size, 5, .55), .006, 0, "#FFF6D8", GLOW, place=at(turn_z=turn) @ at(0, -.1055, .226, turn_x=-20), glued=True)
    return [body, shade.build("Light", floor=False, pivot=(0, 0, .17), parent=body)]


@prop
def floor_lamp():
    """Taller than a doll, with a bent neck."""
    kit = Kit()
    kit.turned([(0, 0), (.130, 0), (.138, .016), (.040, .040), (0, .044)], 20, .006, HONEY, WOOD, steps=1)
    kit.tube([(0, 0, .02), (0, 0, .70), (.030, 0, 1.02), (.150, 0, 1.12), (.235, 0, 1.06)], .017, 8, HONEY, WOOD,
             smooth=4)
    kit.turned([(.034, .030), (.030, .046), (0, .050)], 20, 0, DUSTY_BLUE, GLAZE, place=at(.240, 0, 1.04))
    body = kit.build("FloorLamp")
    shade = Kit()
    shade.turned([(.150, -.120), (.142, -.060), (.085, .020), (.034, .040), (0, .042)], 24, 0, shine(5, 24), GLOW,
                 place=at(.240, 0, 1.04))
    shade.turned([(.145, -.126), (.157, -.124), (.157, -.108), (.145, -.106)], 24, 0, DUSTY_BLUE, GLAZE,
                 place=at(.240, 0, 1.04))
    return [body, shade.build("Light", floor=False, pivot=(.240, 0, 1.04), parent=body)]


@prop
def lantern():
    """For walks in the dark garden."""
    kit = Kit()
    kit.turned([(0, 0), (.082, 0), (.086, .014), (.074, .026), (0, .026)], 12, .004, MINT, GLAZE, steps=1)
    kit.turned([(.092, .190), (.094, .200), (.050, .236), (.020, .246), (0, .248)], 12, .004, MINT, GLAZE, steps=1)
    for i in range(4):
        kit.tube([(.072, 0, .020), (.072, 0, .196)], .0090, 6, MINT, GLAZE, smooth=0, caps=False,
                 place=at(turn_z=i * 90 + 45))
    kit.tube([(np.cos(t) * .052, 0, .242 + np.sin(t) * .062) for t in np.linspace(0, np.pi, 9)], .0085, 6, CREAM, GLAZE,
             smooth=0)
    body = kit.build("Lantern")
    light = Kit()
    warmth = np.repeat([rgb("#F6B765"), rgb("#FFE3A4"), rgb("#F6B765")], 17, 0)          # brightest where its flame is
    light.turned([(.060, .026), (.064, .110), (.060, .192)], 16, 0, warmth, GLOW)
    light.cutout(star(.080), .010, 0, "#FFFBE8", GLOW, place=at(0, -.066, .110), glued=True)
    return [body, light.build("Light", floor=False, pivot=(0, 0, .026), parent=body)]


@prop
def star_light():
    """A night light."""
    kit = Kit()
    kit.turned([(0, 0), (.070, 0), (.074, .016), (.050, .034), (0, .036)], 24, .005, "#8E7CC3", GLAZE, steps=1)
    kit.turned([(.022, .030), (.018, .100)], 10, 0, "#8E7CC3", GLAZE)
    body = kit.build("StarLight")
    light = Kit()
    light.cutout(star(.240, 5, .58), .060, .022, "#F7B63E", GLOW, place=at(z=.146))
    light.cutout(star(.196, 5, .60), .004, 0, "#FFD869", GLOW, place=at(0, -.0305, .145), glued=True)
    for side in (-1, 1):
        light.turned([(.010, 0), (.008, .004), (0, .005)], 9, 0, "#7A4B3A", GLAZE,
                     place=at(side * .026, -.032, .153, turn_x=90))
        light.turned([(.0105, 0), (0, .0015)], 10, 0, "#F7966B", GLOW, place=at(side * .044, -.0325, .134, turn_x=90))
    light.tube([(-.018, -.034, .131), (0, -.035, .122), (.018, -.034, .131)], .0035, 5, "#7A4B3A", GLAZE, smooth=3)
    return [body, light.build("Light", floor=False, pivot=(0, 0, .030), parent=body)]
