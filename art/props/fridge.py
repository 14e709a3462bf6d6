"""A round-shouldered fridge whose two doors open; shelves inside carry what a child puts there."""
from studio.colours import BERRY, CORAL, DUSTY_BLUE, LEAF, MINT, lighter
from studio.materials import FELT, GLAZE, GLOW, PAPER
from studio.models import prop
from studio.wood import Kit, at, circle, heart, star

YELLOW, LINING, HANDLE = "#F5DFA0", "#D9EDF0", "#FFFDF6"
WIDTH, DEPTH, HEIGHT, WALL = 0.62, 0.52, 1.38, 0.05
FRONT, DIVISION = -DEPTH / 2, 0.92                     # the freezer begins above the division


@prop
def fridge():
    kit = Kit()
    back = DEPTH / 2
    kit.box((0, back - WALL / 2, HEIGHT / 2 + .02), (WIDTH, WALL, HEIGHT), .024, YELLOW, GLAZE)
    for side in (-1, 1):
        kit.box((side * (WIDTH - WALL) / 2, 0, HEIGHT / 2 + .02), (WALL, DEPTH, HEIGHT), .024, YELLOW, GLAZE,
                cut_every=.5)
        kit.turned([(0, 0), (.025, 0), (.03, .04), (0, .04)], 8, .006, "#8A7671", GLAZE, steps=1,
                   place=at(side * .22, -.16))
    for z in (.045, DIVISION, HEIGHT - .005):
        kit.box((0, 0, z), (WIDTH - .02, DEPTH - .01, WALL), .02, YELLOW, GLAZE, cut_every=.3)
    kit.box((0, back - WALL, HEIGHT / 2), (WIDTH - .08, .01, HEIGHT - .1), .004, LINING, GLOW)
    for z in (.36, .64):
        kit.box((0, .005, z), (WIDTH - .08, DEPTH - .09, .018), .008, "#CFE6E6", GLAZE, cut_every=.3)
    body = kit.build("Fridge")
    return [body, door("Door", body, .04, DIVISION - .01, magnets),
            door("FreezerDoor", body, DIVISION + .01, HEIGHT + .01, drawing)]


def magnets(kit, y):
    kit.cutout(heart(.10), .014, .005, CORAL, FELT, place=at(.12, y, .60), glued=True)
    kit.cutout(star(.085, 5, .55), .014, 0, DUSTY_BLUE, GLAZE, place=at(.02, y, .75, turn_y=14), glued=True)
    kit.turned([(.026, 0), (.022, .009), (0, .012)], 10, 0, MINT, GLAZE, place=at(.19, y + .006, .78, turn_x=90))


def drawing(kit, y):
    """Somebody has drawn a house, and is proud of it."""
    with kit.placed(at(.075, y, 1.155, turn_y=-5, scale=(1.3, 1, 1.3))):
        kit.cutout([(-.105, -.085), (.105, -.085), (.105, .085), (-.105, .085)], .006, 0, "#FFFEFA", PAPER, glued=True)
        for outline, colour, x, z in (([(-.100, -.080), (.100, -.080), (.100, -.048), (-.100, -.048)], LEAF, 0, 0),
                                      ([(-.034, -.030), (.034, -.030), (.034, .030), (-.034, .030)], "#8DB6CA", -.030, -.030),
                                      ([(-.050, 0), (.050, 0), (0, .044)], BERRY, -.030, 0),
                                      (circle(.020, 8), "#F2A33C", .062, .046)):
            kit.cutout(outline, 0, 0, colour, PAPER, place=at(x, -.0045, z), glued=True)
        kit.turned([(.017, 0), (.014, .008), (0, .010)], 9, 0, BERRY, GLAZE, place=at(0, -.002, .078, turn_x=90))


def door(name, body, bottom, top, decorate):
    """Hinged on the right."""
    kit, middle, thickness = Kit(), (bottom + top) / 2, .05
    y = FRONT - thickness / 2
    kit.box((0, y, middle), (WIDTH, thickness, top - bottom), .024, YELLOW, GLAZE, steps=1)
    kit.box((0, y - thickness / 2, middle), (WIDTH - .07, .014, top - bottom - .07), .006, lighter(YELLOW, .25), GLAZE, skip="+y")
    x, grip = -WIDTH / 2 + .09, min(.13, (top - bottom) * .3)
    kit.tube([(x, y - .02, middle - grip), (x, y - .06, middle - grip + .015), (x, y - .06, middle + grip - .015),
              (x, y - .02, middle + grip)], .014, 6, HANDLE, GLAZE, smooth=2)
    decorate(kit, y - thickness / 2 - .010)
    return kit.build(name, floor=False, pivot=(WIDTH / 2 - .01, FRONT, middle), parent=body)
