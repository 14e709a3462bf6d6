"""A soda fountain like a small jukebox: three taps in three colours."""
from studio.colours import CREAM, MUSTARD
from studio.materials import GLAZE, GLOW
from studio.models import prop
from studio.wood import Kit, arch, at, circle

TEAL, WIDTH, DEPTH = "#5FA9A4", .48, .30
TAPS = (("#F2708C", -.14), ("#F3B94F", 0), ("#8FCB7A", .14))


@prop
def soda_machine():
    kit = Kit()
    kit.box((0, 0, .025), (WIDTH + .03, DEPTH + .02, .05), .022, CREAM, GLAZE, steps=1)
    kit.box((0, -.08, .052), (WIDTH - .10, .13, .010), .004, "#CFC3B2", GLAZE)
    kit.cutout(arch(WIDTH, .34, .56), .17, .03, TEAL, GLAZE, place=at(y=.06, z=.03))
    kit.cutout(arch(WIDTH - .10, .31, .46), .03, .008, "#FFE3A6", GLOW, place=at(y=-.024, z=.08), glued=True)
    kit.cutout(arch(WIDTH - .16, .28, .40), .03, .008, CREAM, GLAZE, place=at(y=-.032, z=.11), glued=True)
    kit.box((0, -.06, .31), (WIDTH - .06, .11, .07), .03, CREAM, GLAZE, steps=1)
    for x, z, size in ((-.07, .43, .026), (.05, .455, .034), (.01, .405, .018)):       # bubbles
        kit.cutout(circle(size, 12), .012, .003, "#7FD3E6", GLAZE, place=at(x, -.052, z), glued=True)
    body = kit.build("SodaMachine")
    things = [body]
    for i, (colour, x) in enumerate(TAPS):
        kit = Kit()
        kit.tube([(x, -.115, .30), (x, -.130, .265), (x, -.130, .225)], .016, 7, MUSTARD, GLAZE, smooth=1)
        kit.turned([(.016, 0), (.028, .045), (.027, .065), (.016, .082), (0, .085)], 9, 0, colour, GLAZE,
                   place=at(x, -.115, .325, turn_x=18))
        things.append(kit.build(f"Tap{i + 1}", floor=False, pivot=(x, -.10, .31), parent=body))
    return things
