"""Two columns of frozen juice with their taps, and below each a place for a cup. What is frozen is white: the game
colours it."""
from studio.colours import CORAL, CREAM, MINT, MUSTARD
from studio.materials import GLAZE, LIQUID
from studio.models import prop
from studio.wood import Kit, at, plump_star

WIDTH, DEPTH = .56, .34
SIDES = (("Left", -.135), ("Right", .135))


@prop
def slushie_machine():
    kit = Kit()
    kit.box((0, .01, .025), (WIDTH, DEPTH, .05), .022, CORAL, GLAZE, steps=1)
    kit.box((0, .10, .18), (WIDTH - .04, .12, .30), .035, CORAL, GLAZE)
    kit.box((0, -.065, .052), (WIDTH - .08, .17, .012), .005, "#D9CDBB", GLAZE)
    kit.box((0, .03, .340), (WIDTH, .26, .042), .02, CREAM, GLAZE, steps=1)
    kit.box((0, .14, .47), (WIDTH - .06, .03, .25), .012, CREAM, GLAZE)
    kit.box((0, .03, .608), (WIDTH - .01, .26, .075), .034, CORAL, GLAZE, steps=1)
    for _, x in SIDES:
        kit.turned([(0, .262), (.020, .262), (.022, .286), (.032, .301), (.032, .325)], 10, 0, CREAM, GLAZE,
                   place=at(x, -.075))
    body = kit.build("SlushieMachine")
    things = [body]
    for name, x in SIDES:
        slush = Kit()
        slush.turned([(.100, .358), (.108, .385), (.102, .425), (.110, .465), (.102, .505), (.106, .545), (.07, .580)], 15, 0,
                     "#FFFFFF", LIQUID, place=at(x, .03))
        things.append(slush.build(f"Liquid{name}", floor=False, pivot=(x, .03, .358), parent=body))
        lever = Kit()
        lever.tube([(x, -.095, .340), (x, -.135, .360), (x, -.150, .400)], .0125, 6, MUSTARD, GLAZE, smooth=2)
        lever.turned([(0, -.036), (.030, -.019), (.034, .004), (.022, .028), (0, .036)], 10, 0, MUSTARD, GLAZE,
                     place=at(x, -.153, .420))
        things.append(lever.build(f"Lever{name}", floor=False, pivot=(x, -.095, .340), parent=body))
        whirl = Kit()                                            # turns while the machine stirs
        whirl.cutout(plump_star(.070), .014, 0, MINT, GLAZE, place=at(x, -.107, .610), glued=True)
        whirl.turned([(.013, 0), (.009, .006), (0, .007)], 10, 0, CREAM, GLAZE, place=at(x, -.113, .610, turn_x=90))
        things.append(whirl.build(f"Whirl{name}", floor=False, pivot=(x, -.107, .610), parent=body))
    return things
