"""A floor cupboard with a door and a drawer, and its sister with a sink. They stand side by side below one worktop."""
import numpy as np
from studio.colours import CORAL, CREAM, DUSTY_BLUE, HONEY, MUSTARD, WALNUT, darker, lighter
from studio.materials import GLAZE, GLOW, LIQUID
from studio.models import prop
from studio.wood import Kit, at, heart

WIDTH, DEPTH, HEIGHT, TOP = .58, .54, .62, .66
FRONT = -DEPTH / 2
STEP, LINING, BOARD = .175, "#FBEBCB", "#FFD596"


def case(kit):
    """Open to the front, lined with paper. What stands on the step at the back looks over what stands before it."""
    wall, back, floor, ceiling = .03, DEPTH / 2 - .03, .092, .44
    across = (WIDTH - 2 * wall, 0, 0)
    kit.box((0, .02, .035), (WIDTH - .04, DEPTH - .08, .07), .01, WALNUT)
    kit.surface((wall - WIDTH / 2, back, ceiling), across, (0, 0, HEIGHT - ceiling), lighter(DUSTY_BLUE, .3), cut_every=.3)
    for side in (-1, 1):
        kit.box((side * (WIDTH - wall) / 2, .01, HEIGHT / 2 + .03), (wall, DEPTH - .02, HEIGHT - .06), .009, DUSTY_BLUE,
                grain="z")
    kit.box((0, .01, floor - .012), (WIDTH - .04, DEPTH - .04, .024), .008, BOARD, skip="+y -x +x")
    kit.box((0, .01, ceiling + .012), (WIDTH - .04, DEPTH - .04, .024), .008, darker(DUSTY_BLUE, .2), skip="+y -x +x")
    kit.surface((wall - WIDTH / 2, back, floor), across, (0, 0, ceiling - floor), LINING, GLOW, cut_every=1)
    for i in range(7):
        kit.cutout(heart(.05, 8), 0, 0, "#F5C3A6", GLOW, place=at(-.21 + i * .07, back - .003, .385 - i % 2 * .075), glued=True)
    kit.box((0, back - STEP / 2, floor + .045), (WIDTH - 2 * wall, STEP, .09), .008, BOARD, grain="x", skip="+y -x +x -z")
    lace(kit, back - STEP - .003, floor + .088, WIDTH - 2 * wall)


def lace(kit, y, z, width, bows=6):
    """Cut paper along the edge of a board."""
    each, colour = width / bows, "#FFFAF0"
    kit.surface((-width / 2, y, z - .018), (width, 0, 0), (0, 0, .018), colour, GLOW, cut_every=1)
    for i in range(bows):
        bow = [(np.cos(t) * each / 2, -np.sin(t) * .034) for t in np.linspace(0, np.pi, 7)]
        kit.cutout(bow, 0, 0, colour, GLOW, place=at((i + .5) * each - width / 2, y, z - .018), glued=True)


def knob(kit, x, z):
    kit.turned([(0, 0), (.013, 0), (.027, .018), (.021, .034), (0, .04)], 9, .004, MUSTARD, GLAZE, steps=1,
               place=at(x, FRONT - .026, z, turn_x=90))


def carved_panel(kit, y, z, width, height):
    """A field in its groove, and a tulip that somebody has cut into it. y: the face of the board."""
    kit.box((0, y + .004, z), (width, .012, height), .005, darker(DUSTY_BLUE, .16), grain="z", skip="+y")
    kit.box((0, y, z), (width - .045, .018, height - .045), .009, lighter(DUSTY_BLUE, .20), GLAZE, skip="+y")
    cup = [(.040 * np.cos(t), .018 + .036 * np.sin(t)) for t in np.linspace(-np.pi, 0, 9)]
    flower = [*cup, (.044, .066), (.020, .044), (0, .074), (-.020, .044), (-.044, .066)]
    leaf = [(.005, -.078), (.030, -.070), (.050, -.045), (.056, -.016), (.028, -.030), (.005, -.056)]
    leaves = [*leaf, (.005, -.01), (-.005, -.01), *[(-x, z) for x, z in leaf[::-1]]]
    for outline in (leaves, flower):
        kit.cutout(outline, .006, 0, lighter(DUSTY_BLUE, .62), GLAZE, place=at(0, y - .011, z + .008), glued=True)


def door(body):
    kit, y = Kit(), FRONT - .012
    kit.box((0, y, .265), (WIDTH - .02, .035, .37), .014, DUSTY_BLUE, steps=1, grain="z")
    carved_panel(kit, y - .0175, .265, WIDTH - .12, .27)
    knob(kit, WIDTH / 2 - .055, .30)
    return kit.build("Door", floor=False, pivot=(-WIDTH / 2 + .01, FRONT, .265), parent=body)


@prop
def kitchen_cupboard():
    kit = Kit()
    case(kit)
    kit.box((0, -.02, TOP - .028), (WIDTH, DEPTH + .06, .055), .02, HONEY, steps=1, grain="x")
    body = kit.build("Cupboard")
    drawer, y = Kit(), FRONT - .012
    drawer.box((0, y, .532), (WIDTH - .02, .035, .140), .014, DUSTY_BLUE, steps=1, grain="x")
    drawer.box((0, y + .17, .475), (WIDTH - .09, .32, .014), .004, HONEY)
    for side in (-1, 1):
        drawer.box((side * (WIDTH / 2 - .05), y + .17, .505), (.014, .32, .07), .004, HONEY)
    knob(drawer, 0, .53)
    return [body, door(body), drawer.build("Drawer", floor=False, pivot=(0, FRONT, .53), parent=body)]


@prop
def kitchen_sink():
    kit = Kit()
    case(kit)
    kit.box((0, FRONT - .006, .53), (WIDTH - .02, .035, .13), .014, DUSTY_BLUE, steps=1, grain="x")
    for x, y, size in ((0, -.255, (WIDTH, .13, .055)), (0, .225, (WIDTH, .11, .055)), (-.26, -.01, (.06, .38, .055)),
                       (.26, -.01, (.06, .38, .055))):
        kit.box((x, y, TOP - .028), size, .018, HONEY, grain="x")
    for side in (-1, 1):                                                       # the basin
        kit.box((side * .225, -.01, TOP - .045), (.035, .37, .11), .015, CREAM, GLAZE)
        kit.box((0, -.01 + side * .17, TOP - .045), (.46, .035, .11), .015, CREAM, GLAZE)
    kit.box((0, -.01, TOP - .105), (.44, .34, .02), .006, "#E3DCCB", GLAZE)
    kit.tube([(0, .225, TOP), (0, .225, TOP + .17), (0, .19, TOP + .23), (0, .10, TOP + .22), (0, .085, TOP + .16)],
             .019,
             7, MUSTARD, GLAZE, smooth=2)
    body = kit.build("Sink")
    water = Kit()
    water.surface((-.21, -.17, TOP - .07), (.42, 0, 0), (0, .32, 0), "#9AD7E6", LIQUID, cut_every=1)
    things = [body, door(body), water.build("Liquid", floor=False, pivot=(0, -.01, TOP - .07), parent=body)]
    for name, side in (("TapLeft", -1), ("TapRight", 1)):
        tap = Kit()
        tap.turned([(.020, 0), (.014, .03), (.034, .045), (.030, .062), (0, .065)], 8, 0, CORAL, GLAZE,
                   place=at(side * .11, .225, TOP - .004))
        things.append(tap.build(name, floor=False, pivot=(side * .11, .225, TOP), parent=body))
    return things
