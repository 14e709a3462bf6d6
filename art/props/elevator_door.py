"""The elevator's upper door: two leaves that swing open, barred down to the knees, so that whoever is in the cage is
seen."""
from studio.materials import GLAZE
from studio.models import prop
from studio.wood import Kit, at

BRASS, TEAL, FRAME = "#EDBB58", "#6FB3AC", "#DE7B4C"
WIDTH, HEIGHT = .98, 1.82


@prop
def elevator_door():
    kit = Kit()
    kit.box((0, 0, .02), (WIDTH, .10, .04), .015, FRAME, GLAZE, steps=1)
    kit.box((0, 0, HEIGHT + .02), (WIDTH, .09, .05), .018, FRAME, GLAZE, steps=1)
    body = kit.build("ElevatorDoor")
    return [body, leaf("LeafLeft", body, -1), leaf("LeafRight", body, 1)]


def leaf(name, body, side):
    kit = Kit()
    outer, inner, low, high, split = side * (WIDTH / 2 - .01), side * .006, .05, HEIGHT - .01, .30
    middle, width = (outer + inner) / 2, abs(outer - inner)
    kit.box((middle, 0, (low + split) / 2), (width - .01, .04, split - low), .016, TEAL, GLAZE, cut_every=.16)
    for x in (outer - side * .028, inner + side * .028):
        kit.box((x, 0, (low + high) / 2), (.055, .055, high - low), .020, BRASS, GLAZE)
    for z in (low + .03, split, high - .03):
        kit.box((middle, 0, z), (width, .050, .06), .020, BRASS, GLAZE)
    for i in (-.5, .5):
        kit.tube([(middle + i * .125, 0, split), (middle + i * .095, 0, high - .04)], .014, 6, BRASS, GLAZE, smooth=0,
                 caps=False)
    kit.turned([(.014, 0), (.032, .018), (.026, .036), (0, .042)], 10, 0, FRAME, GLAZE,
               place=at(inner + side * .03, -.024, .80, turn_x=90))
    return kit.build(name, floor=False, pivot=(outer, 0, 0), parent=body)
