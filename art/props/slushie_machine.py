"""Two columns of frozen juice, their taps, and a tray for cups. The juice sinks when its node is made lower."""
from studio.colours import CORAL, CREAM, MUSTARD
from studio.materials import GLAZE, LIQUID
from studio.models import prop
from studio.wood import Kit, at

WIDTH, DEPTH = .52, .34
FLAVOURS = (("Left", -.125, "#F2708C"), ("Right", .125, "#62BFE8"))


@prop
def slushie_machine():
    kit = Kit()
    kit.box((0, .01, .03), (WIDTH, DEPTH, .06), .025, CORAL, GLAZE, steps=1)
    kit.box((0, .09, .14), (WIDTH - .04, .14, .22), .035, CORAL, GLAZE)
    kit.box((0, -.06, .062), (WIDTH - .10, .16, .012), .005, "#D9CDBB", GLAZE)
    kit.box((0, .02, .255), (WIDTH, .28, .045), .02, CREAM, GLAZE, steps=1)
    kit.box((0, .14, .42), (WIDTH - .06, .03, .30), .012, CREAM, GLAZE)
    kit.box((0, .03, .575), (WIDTH - .01, .26, .07), .032, CORAL, GLAZE, steps=2)
    for _, x, _ in FLAVOURS:
        kit.tube([(x, -.10, .25), (x, -.15, .235), (x, -.155, .19)], .022, 7, CREAM, GLAZE, smooth=1)
    body = kit.build("SlushieMachine")
    things = [body]
    for name, x, colour in FLAVOURS:
        slush = Kit()
        slush.turned([(.098, .275), (.106, .31), (.100, .36), (.108, .41), (.100, .46), (.104, .51), (.07, .545)], 16,
                     0,
                     colour, LIQUID, place=at(x, .03))
        things.append(slush.build(f"Liquid{name}", floor=False, pivot=(x, .03, .275), parent=body))
        lever = Kit()
        lever.tube([(x, -.145, .245), (x, -.175, .31)], .012, 5, MUSTARD, GLAZE, smooth=0)
        lever.turned([(0, -.034), (.028, -.018), (.032, .004), (.020, .026), (0, .034)], 9, 0, MUSTARD, GLAZE,
                     place=at(x, -.178, .325))
        things.append(lever.build(f"Lever{name}", floor=False, pivot=(x, -.14, .24), parent=body))
    return things
