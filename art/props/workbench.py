"""The robot's bench: a vice with a handle that turns, drawers of tin, a thick wooden top."""
from studio.colours import CORAL, CREAM, HONEY, MUSTARD, darker
from studio.materials import GLAZE
from studio.models import prop
from studio.wood import Kit, at

TEAL, COPPER, WIDTH, DEPTH, TOP = "#6DB3B6", "#E39A6A", 1.16, .48, .56
DRAWERS = (.386, .183)                                                       # each has room for an apple


@prop
def workbench():
    kit = Kit()
    kit.box((0, 0, TOP - .035), (WIDTH, DEPTH, .075), .028, HONEY, steps=2)
    for x in (-1, 1):
        for y in (-.16, .16):
            kit.box((x * (WIDTH / 2 - .08), y, .25), (.085, .085, .50), .025, COPPER, GLAZE)
    kit.box((0, .02, .0625), (WIDTH - .14, DEPTH - .12, .035), .012, HONEY)
    kit.box((.26, .03, .29), (.38, .36, .42), .015, TEAL, GLAZE)
    for z in DRAWERS:                                                        # behind them
        kit.surface((.095, -.1508, z - .08), (.33, 0, 0), (0, 0, .16), darker(TEAL, .35), GLAZE, cut_every=1)
    kit.box((-.30, -.15, TOP + .06), (.28, .09, .16), .025, TEAL, GLAZE, steps=1)
    kit.box((-.30, -.02, TOP + .02), (.16, .26, .06), .018, TEAL, GLAZE)
    body = kit.build("Workbench")
    things = [body]
    vice = Kit()
    vice.box((-.30, -.265, TOP + .06), (.28, .07, .16), .022, TEAL, GLAZE, steps=1)
    vice.turned([(.024, 0), (.024, .09), (.040, .10), (.040, .14), (0, .145)], 9, 0, COPPER, GLAZE,
                place=at(-.30, -.29, TOP + .05, turn_x=90))
    vice.tube([(-.42, -.41, TOP + .05), (-.18, -.41, TOP + .05)], .014, 6, CREAM, GLAZE, smooth=0)
    for side in (-1, 1):
        vice.turned([(0, -.03), (.026, -.015), (.026, .015), (0, .03)], 8, 0, CORAL, GLAZE,
                    place=at(-.30 + side * .12, -.41, TOP + .05))
    for side in (-1, 1):                                         # it looks forward to its next piece of work
        vice.turned([(.027, 0), (.021, .009), (0, .012)], 9, 0, CREAM, GLAZE,
                    place=at(-.30 + side * .058, -.299, TOP + .104, turn_x=90))
        vice.turned([(.013, 0), (0, .006)], 8, 0, "#4A3B4A", GLAZE, place=at(-.30 + side * .055, -.309, TOP + .102, turn_x=90))
    things.append(vice.build("Vice", floor=False, pivot=(-.30, -.25, TOP + .05), parent=body))
    for i, colour in enumerate((CORAL, MUSTARD)):
        drawer, z = Kit(), DRAWERS[i]
        drawer.box((.26, -.165, z), (.36, .04, .194), .014, colour, GLAZE, steps=1)
        drawer.box((.26, -.02, z - .0955), (.33, .28, .012), .004, CREAM, GLAZE)
        drawer.box((.26, -.198, z), (.14, .035, .028), .012, CREAM, GLAZE)
        things.append(drawer.build(f"Drawer{i + 1}", floor=False, pivot=(.26, -.15, z), parent=body))
    return things
