"""Three lockers with doors that open; each has a shelf."""
from studio.colours import CREAM, lighter
from studio.materials import FELT, GLAZE, GLOW
from studio.models import prop
from studio.wood import Kit, at, circle, heart, star

WIDTH, DEPTH, HEIGHT = .90, .40, 1.34
DOORS = (("#E98B6F", "heart"), ("#EDB652", "star"), ("#8DB6CA", "moon"))
CASE = "#F4E6C8"


@prop
def lockers():
    kit = Kit()
    each, wall = WIDTH / 3, .03
    kit.box((0, DEPTH / 2 - .015, HEIGHT / 2 + .03), (WIDTH - .02, .03, HEIGHT - .06), .01, "#D9C49A", GLAZE)
    for i in range(4):
        kit.box((-WIDTH / 2 + wall / 2 + i * (WIDTH - wall) / 3, 0, HEIGHT / 2 + .03), (wall, DEPTH, HEIGHT - .04),
                .010,
                CASE, GLAZE)
    for i, (colour, _) in enumerate(DOORS):                                # lined in the colour of its door
        kit.surface((-WIDTH / 2 + wall + i * (WIDTH - wall) / 3, DEPTH / 2 - .032, .06), (each - wall, 0, 0),
                    (0, 0, HEIGHT - .06), lighter(colour, .62), GLOW, cut_every=1)
    for z, tall in ((.05, .05), (.92, .02)):
        kit.box((0, .01, z), (WIDTH - .02, DEPTH - .03, tall), .008, CASE, GLAZE)
    kit.box((0, 0, HEIGHT + .02), (WIDTH + .03, DEPTH + .03, .06), .025, CREAM, GLAZE, steps=1)
    kit.box((0, 0, .02), (WIDTH - .04, DEPTH - .06, .04), .01, "#B07C4A", GLAZE)
    body = kit.build("Lockers")
    return [body] + [door(f"Door{i + 1}", body, -WIDTH / 2 + i * each, each, *DOORS[i]) for i in range(3)]


def door(name, body, left, width, colour, sign):
    kit, y, low, high = Kit(), -DEPTH / 2 - .015, .045, HEIGHT - .015
    middle = left + width / 2
    kit.box((middle, y, (low + high) / 2), (width - .005, .035, high - low), .014, colour, GLAZE, steps=1)
    kit.box((middle, y - .017, (low + high) / 2), (width - .065, .014, high - low - .065), .006, lighter(colour, .07), GLAZE,
            skip="+y")
    for i in range(2):
        kit.box((middle, y - .024, .22 + i * .07), (width - .14, .012, .028), .005, CREAM, GLAZE, skip="+y")
    outline = {"heart": heart(.15, 14), "star": star(.17, inner=.55), "moon": circle(.068, 16)}[sign]
    kit.cutout(outline, .016, .005, CREAM, FELT, place=at(middle, y - .027, 1.06), glued=True)
    kit.turned([(.014, 0), (.028, .018), (.022, .034), (0, .04)], 9, 0, CREAM, GLAZE,
               place=at(left + width - .055, y - .014, .70, turn_x=90))
    return kit.build(name, floor=False, pivot=(left + .01, y + .015, 0), parent=body)
