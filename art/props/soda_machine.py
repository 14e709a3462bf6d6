"""A soda fountain: three taps in three colours, and a cup with a straw as its sign."""
from studio.colours import BERRY, CREAM
from studio.materials import GLAZE, GLOW
from studio.models import prop
from studio.wood import Kit, at, circle

TEAL, STEEL, WIDTH, DEPTH = "#5FA9A4", "#DDE3E3", .48, .30
TAPS = (("#F2708C", -.15), ("#F3B94F", 0), ("#8FCB7A", .15))


@prop
def soda_machine():
    kit = Kit()
    kit.box((0, 0, .025), (WIDTH + .03, DEPTH + .02, .05), .022, TEAL, GLAZE, steps=1)
    kit.box((0, -.05, .052), (WIDTH - .08, .17, .010), .004, "#CFC3B2", GLAZE)
    kit.box((0, .10, .19), (WIDTH - .02, .10, .30), .02, CREAM, GLAZE)
    kit.box((0, .03, .40), (WIDTH, .24, .16), .04, TEAL, GLAZE, steps=1)
    sign(kit, at(0, .0, .475))
    body = kit.build("SodaMachine")
    things = [body]
    for i, (colour, x) in enumerate(TAPS):
        tap = Kit()
        tap.turned([(0, .262), (.016, .262), (.018, .290), (.034, .305), (.034, .325)], 10, 0, STEEL, GLAZE,
                   place=at(x, -.05))
        tap.turned([(.052, 0), (.050, .016), (.036, .024), (0, .028)], 14, 0, colour, GLAZE,
                   place=at(x, -.088, .40, turn_x=90))
        things.append(tap.build(f"Tap{i + 1}", floor=False, pivot=(x, -.09, .40), parent=body))
    return things


def sign(kit, place):
    with kit.placed(place):
        kit.turned([(.058, 0), (.084, .185)], 16, 0, BERRY, GLAZE, squash=.6)
        kit.turned([(.092, .180), (.092, .200), (.060, .212), (0, .214)], 16, 0, CREAM, GLAZE, squash=.6)
        kit.tube([(0, 0, .20), (.014, 0, .275), (.070, 0, .300)], .011, 6, "#F3B94F", GLAZE, smooth=0)
        for x, z, size in ((-.020, .055, .016), (.018, .098, .024), (-.022, .140, .013)):       # bubbles
            kit.cutout(circle(size, 12), .012, 0, "#FFF6E6", GLOW, place=at(x, -.034 - z * .085, z), glued=True)
