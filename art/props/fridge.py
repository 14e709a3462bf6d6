"""A round-shouldered fridge whose two doors open; shelves inside carry what a child puts there."""
from studio.colours import CORAL
from studio.materials import FELT, GLAZE, GLOW
from studio.models import prop
from studio.wood import Kit, at, heart

YELLOW, LINING, HANDLE = "#F5DFA0", "#FFFBEE", "#FFFDF6"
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
        kit.box((0, .02, z), (WIDTH - .08, DEPTH - .12, .018), .008, "#CFE6E6", GLAZE, cut_every=.3)
    body = kit.build("Fridge")
    return [body, door("Door", body, .04, DIVISION - .01, heart_at=.60),
            door("FreezerDoor", body, DIVISION + .01, HEIGHT + .01)]


def door(name, body, bottom, top, heart_at=None):
    """Hinged on the right."""
    kit, middle, thickness = Kit(), (bottom + top) / 2, .05
    y = FRONT - thickness / 2
    kit.box((0, y, middle), (WIDTH, thickness, top - bottom), .024, YELLOW, GLAZE, steps=1)
    x, grip = -WIDTH / 2 + .09, min(.13, (top - bottom) * .3)
    kit.tube([(x, y - .02, middle - grip), (x, y - .06, middle - grip + .015), (x, y - .06, middle + grip - .015),
              (x, y - .02, middle + grip)], .014, 6, HANDLE, GLAZE, smooth=2)
    if heart_at:
        kit.cutout(heart(.10), .014, .005, CORAL, FELT, place=at(.12, y - .03, heart_at))
    return kit.build(name, floor=False, pivot=(WIDTH / 2 - .01, FRONT, middle), parent=body)
