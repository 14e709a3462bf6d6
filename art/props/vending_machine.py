"""A snack machine: big buttons, a lit window with treats, and a flap below."""
from studio.colours import CORAL, CREAM, MINT, MUSTARD, rgb
from studio.materials import FELT, GLAZE, GLOW
from studio.models import prop
from studio.wood import Kit, at, heart, star

WIDTH, DEPTH, HEIGHT = .62, .46, 1.32
RED, FRONT = "#E5806B", -.23


@prop
def vending_machine():
    kit = Kit()
    kit.box((0, 0, HEIGHT / 2 + .02), (WIDTH, DEPTH, HEIGHT), .05, RED, GLAZE, steps=2, skip="-z")
    kit.box((0, 0, .03), (WIDTH - .06, DEPTH - .06, .06), .02, "#8A5A50", GLAZE)
    kit.box((0, FRONT + .005, 1.225), (WIDTH - .12, .04, .14), .018, CREAM, GLAZE, steps=1)
    kit.cutout(heart(.10, 14), .014, .005, CORAL, FELT, place=at(0, FRONT - .022, 1.225), glued=True)
    for x, colour in ((-.17, MUSTARD), (.17, MINT)):
        kit.turned([(.035, 0), (.026, .010), (0, .014)], 13, 0, colour, GLAZE,
                   place=at(x, FRONT - .014, 1.225, turn_x=90))
    left, width = -.09, .36                                  # the window
    kit.box((left, FRONT + .002, .80), (width + .06, .03, .62), .014, CREAM, GLAZE, steps=1)
    kit.box((left, FRONT - .006, .80), (width, .03, .56), .008, "#FFF0C8", GLOW)
    for row, z in enumerate((.56, .745, .93)):
        kit.box((left, FRONT - .022, z - .015), (width, .03, .018), .006, "#D9A070", GLAZE)
        for column in range(3):
            treat(kit, left - .115 + column * .115, z, (row * 2 + column) % 4)
    for i, colour in enumerate((MUSTARD, MINT, "#8DB6CA")):
        kit.turned([(.042, 0), (.033, .018), (0, .025)], 14, 0, colour, GLAZE,
                   place=at(.20, FRONT, .98 - i * .12, turn_x=90))
    kit.box((.20, FRONT - .004, .60), (.07, .02, .09), .008, CREAM, GLAZE)
    kit.box((.20, FRONT - .012, .60), (.012, .012, .055), .003, "#6A4A44", GLAZE)
    kit.box((-.02, FRONT + .002, .28), (.44, .03, .24), .014, "#6A4040", GLAZE)
    body = kit.build("VendingMachine")
    flap = Kit()
    flap.box((-.02, FRONT - .020, .28), (.40, .02, .20), .009, CREAM, GLAZE, steps=1)
    flap.box((-.02, FRONT - .034, .22), (.16, .022, .030), .010, MUSTARD, GLAZE)
    return [body, flap.build("Flap", floor=False, pivot=(-.02, FRONT - .01, .38), parent=body)]


def treat(kit, x, z, kind):
    """A bar, a can, a star of sugar, a cake in its paper."""
    y = FRONT - .030
    if kind == 0:
        kit.box((x, y, z + .05), (.07, .03, .10), .012, "#EFA0A8", GLAZE, skip="+y -z")
    elif kind == 1:
        kit.turned([(.036, 0), (.036, .09), (0, .10)], 6, 0, MINT, GLAZE, place=at(x, y, z))
    elif kind == 2:
        kit.cutout(star(.105, inner=.58), .02, 0, MUSTARD, GLAZE, place=at(x, y, z + .046), glued=True)
    else:
        kit.turned([(.026, 0), (.036, .045)], 6, 0, rgb("#8DB6CA"), GLAZE, place=at(x, y, z))
        kit.turned([(.036, .045), (.040, .058), (.024, .082), (0, .090)], 6, 0, "#F3A9B4", GLAZE, place=at(x, y, z))
