"""Things of the workbench scene that no room of the house has."""
import numpy as np
from studio.colours import BERRY, CORAL, CREAM, HONEY, MUSTARD
from studio.materials import FELT, GLAZE, GLOW, PAPER, WOOD
from studio.models import model
from studio.rooms import lay
from studio.wood import Kit, at, circle, star

# The box stands in its scene as it is, so its front looks along +y. Its lid then opens by turning forwards about x,
# from 0 up.
TURNED = at(turn_z=180)
WIDTH, DEPTH, HEIGHT, BOARD = .96, .52, .42, .036


@model
def corner():
    """A wall and a floor, with points enough for the light of lamps."""
    lay("boltessa_wallpaper", "floor_dorm")
    wall, floor = Kit(), Kit()
    wall.surface((-3.5, 1, 0), (7, 0, 0), (0, 0, 2.6), material="wall")
    floor.surface((-3.5, -2.4, 0), (7, 0, 0), (0, 3.4, 0), material="floor")
    return [wall.build_room("Wall"), floor.build_room("Floor")]


@model
def toy_box():
    kit = Kit()
    with kit.placed(TURNED):
        for x in (-1, 1):
            kit.box((x * (WIDTH - BOARD) / 2, 0, HEIGHT / 2 + .03), (BOARD, DEPTH - .02, HEIGHT), .010, "#7FA9C9", WOOD,
                    steps=1)
            for y in (-1, 1):
                kit.box((x * (WIDTH / 2 - .030), y * (DEPTH / 2 - .030), HEIGHT / 2 + .015), (.078, .078, HEIGHT + .03),
                        .022, HONEY, WOOD, steps=1)
        for y in (-1, 1):
            kit.box((0, y * (DEPTH - BOARD) / 2, HEIGHT / 2 + .03), (WIDTH - .06, BOARD, HEIGHT), .010, "#7FA9C9", WOOD,
                    steps=1)
        kit.box((0, 0, .05), (WIDTH - .06, DEPTH - .06, BOARD), .008, "#6B8FAE", WOOD)
        for x, size, colour in ((-.27, .17, CREAM), (0, .11, MUSTARD), (.27, .17, CREAM)):
            kit.cutout(star(size, 5, .55), .014, .004, colour, FELT,
                       place=at(x, -DEPTH / 2 + .002, .205 if x else .165), glued=True)
    body = kit.build("ToyBox")

    hinge = (0, -DEPTH / 2, HEIGHT + .03)
    lid = Kit()
    with lid.placed(TURNED):
        lid.box((0, -.012, HEIGHT + .056), (WIDTH + .05, DEPTH + .040, .050), .022, CORAL, WOOD, steps=2)
        lid.box((0, -.012, HEIGHT + .090), (WIDTH - .10, DEPTH - .10, .030), .014, "#F0A48C", WOOD, steps=1)
    lid = lid.build("Lid", floor=False, pivot=hinge, parent=body)

    place = (0, DEPTH / 2 + .022, HEIGHT - .020)       # before the box, below the lid
    latch = Kit()
    with latch.placed(TURNED):
        latch.box((0, -place[1], place[2]), (.046, .026, .190), .013, MUSTARD, GLAZE, steps=2)
        latch.turned([(0, 0), (.017, 0), (.012, .012), (0, .014)], 12, 0, CREAM, GLAZE,
                     place=at(0, -place[1] - .010, place[2], turn_x=90))
    latch = latch.build("Latch", floor=False, pivot=place, parent=body)

    axle = (-WIDTH / 2 - .005, 0, .250)                # at the viewer's right
    key = Kit()
    with key.placed(TURNED):
        key.tube([(-axle[0] - .01, 0, axle[2]), (-axle[0] + .100, 0, axle[2])], .015, 10, MUSTARD, GLAZE, smooth=0)
        for side in (-1, 1):
            key.ring((-axle[0] + .135, 0, axle[2] + side * .062), .050, .017, 20, 8, MUSTARD, GLAZE)
    key = key.build("Key", floor=False, pivot=axle, parent=body)
    return [body, lid, latch, key]


@model
def globe_lamp():
    """White: the game gives it its colour."""
    kit = Kit()
    kit.turned([(0, 0), (.085, 0), (.090, .014), (.052, .040), (.060, .066), (0, .066)], 20, .006, HONEY, WOOD, steps=1)
    body = kit.build("GlobeLamp")
    globe, radius = Kit(), .140
    globe.turned([(radius * np.sin(t), -radius * np.cos(t)) for t in np.linspace(.35, np.pi, 14)], 24, 0, "#FFFFFF",
                 GLAZE, place=at(z=.190))
    return [body, globe.build("Globe", floor=False, pivot=(0, 0, .190), parent=body)]


@model
def arrow():
    """Points down at what authors should look at."""
    kit = Kit()
    kit.cutout([(0, 0), (.14, .15), (.06, .15), (.06, .34), (-.06, .34), (-.06, .15), (-.14, .15)], .02, 0, BERRY,
               PAPER)
    return [kit.build("Arrow")]


@model
def bell():
    """To ring with one finger."""
    kit = Kit()
    kit.turned([(0, 0), (.112, 0), (.116, .016), (.096, .034), (0, .036)], 24, .006, HONEY, WOOD, steps=1)
    kit.turned([(.098, .040), (.096, .072), (.078, .112), (.044, .136), (0, .142)], 24, 0, MUSTARD, GLAZE)
    kit.turned([(0, .140), (.014, .140), (.014, .156), (.026, .162), (.024, .176), (0, .180)], 16, 0, CORAL, GLAZE)
    return [kit.build("Bell")]


@model
def window():
    """For a wall. Its panes are a node of their own, which can be lit."""
    width, height, frame = .62, .74, .054
    kit = Kit()
    for side in (-1, 1):
        kit.box((side * (width - frame) / 2, 0, height / 2), (frame, .050, height), .014, CREAM, WOOD, steps=1)
        kit.box((0, 0, height / 2 + side * (height - frame) / 2), (width, .050, frame), .014, CREAM, WOOD, steps=1)
    kit.box((0, -.004, height / 2), (.030, .036, height - frame), .008, CREAM, WOOD)
    kit.box((0, -.004, height / 2), (width - frame, .036, .030), .008, CREAM, WOOD)
    kit.box((0, -.085, .010), (width + .10, .200, .036), .014, HONEY, WOOD, steps=1)
    body = kit.build("Window")
    panes = Kit()
    panes.box((0, .012, height / 2), (width - frame, .012, height - frame), 0, "#FFD790", GLOW)
    return [body, panes.build("Panes", floor=False, pivot=(0, .012, height / 2), parent=body)]


COLUMN, ROW, ROWS = .58, .62, 3                          # of one example


@model
def shelf():
    """Three boards for examples, six on each. Their front edges are broad enough for names."""
    kit = Kit()
    width, depth = 6 * COLUMN, .44
    for side in (-1, 1):
        kit.box((side * (width / 2 + .035), 0, ROW * ROWS / 2 + .06), (.07, depth + .02, ROW * ROWS + .12), .022,
                HONEY, WOOD, steps=2)
    kit.box((0, depth / 2 - .01, ROW * ROWS / 2 + .05), (width, .02, ROW * ROWS + .06), .004, "#F3E3C4", WOOD)
    for row in range(ROWS):
        kit.box((0, 0, row * ROW + .055), (width, depth, .05), .008, HONEY, WOOD)
        kit.box((0, -depth / 2 - .006, row * ROW + .042), (width, .026, .084), .012, CREAM, WOOD, steps=1)
    kit.box((0, 0, ROWS * ROW + .095), (width + .20, depth + .08, .05), .02, CORAL, WOOD, steps=2)
    return [kit.build("Shelf")]


@model
def mat():
    """What an example lies on."""
    kit = Kit()
    kit.cutout(circle(.200, 40, 20, .05), .010, .003, "#8FC4BE", FELT, place=at(z=.005, turn_x=90))
    kit.cutout(circle(.172, 24), .010, .003, CREAM, FELT, place=at(z=.009, turn_x=90))
    return [kit.build("Mat")]


@model
def card():
    """White, with a second set of texture coordinates, by which baked light finds its place."""
    kit = Kit()
    kit.surface((-.5, 0, 0), (1, 0, 0), (0, 0, 1))
    built = kit.build_room("Card")
    light = built.data.uv_layers.new(name="Light")
    for corner in built.data.loops:
        x, _, z = built.data.vertices[corner.vertex_index].co
        light.data[corner.index].uv = (x + .5, z)
    return [built]


@model
def stick():
    """A flat one with a stripe, so that one sees how it is turned. It stands on its lower end."""
    kit = Kit()
    kit.box((0, 0, .070), (.044, .016, .140), .007, HONEY, WOOD, steps=1)
    kit.box((0, -.008, .070), (.016, .006, .100), .002, CORAL, WOOD)
    return [kit.build("Stick")]
