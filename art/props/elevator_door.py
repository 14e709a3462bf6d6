"""The elevator's upper door: two leaves of brass lattice in a low frame, which slide or swing apart."""
import numpy as np
from studio.colours import CORAL
from studio.materials import GLAZE
from studio.models import prop
from studio.wood import Kit, at

BRASS, FRAME = "#EDBB58", "#DE7B4C"
WIDTH, HEIGHT = .98, 1.80


@prop
def elevator_door():
    kit = Kit()
    kit.box((0, 0, .02), (WIDTH, .10, .04), .015, FRAME, steps=1)
    kit.box((0, 0, HEIGHT + .02), (WIDTH, .09, .05), .018, FRAME, steps=1)
    body = kit.build("ElevatorDoor")
    return [body, leaf("LeafLeft", body, -1), leaf("LeafRight", body, 1)]


def leaf(name, body, side):
    kit = Kit()
    outer, inner, low, high = side * (WIDTH / 2 - .01), side * .006, .05, HEIGHT - .01
    middle, width = (outer + inner) / 2, abs(outer - inner)
    for x in (outer - side * .025, inner + side * .025):
        kit.box((x, 0, (low + high) / 2), (.05, .045, high - low), .016, BRASS, GLAZE)
    for z in (low + .025, high - .025):
        kit.box((middle, 0, z), (width, .042, .05), .016, BRASS, GLAZE)
    step = (high - low - .10) / 4
    left, right = middle - width / 2 + .04, middle + width / 2 - .04
    for i in range(4):
        z = low + .05 + i * step
        for a, b, y in ((left, right, -.008), (right, left, .008)):
            kit.tube([(a, y, z), (b, y, z + step)], .011, 5, BRASS, GLAZE, smooth=0, caps=False)
        kit.turned([(.034, 0), (.026, .014), (0, .018)], 9, 0, CORAL, GLAZE, place=at(middle, -.012, z + step / 2, turn_x=90))
    kit.turned([(0, 0), (.014, 0), (.030, .02), (.024, .036), (0, .042)], 9, .004, CORAL, GLAZE, steps=1, place=at(inner + side * .028, -.02, .78, turn_x=90))
    return kit.build(name, floor=False, pivot=(outer, 0, 0), parent=body)
