"""A round little television on legs, with two knobs and an aerial. Its picture is a sheet of its own."""
from studio.colours import CORAL, CREAM, MUSTARD
from studio.materials import GLAZE, METAL, WOOD
from studio.models import prop
from studio.wood import Kit, at

WIDTH, HEIGHT, DEPTH, LEG = .46, .34, .20, .05


@prop
def television():
    kit, front, middle = Kit(), -DEPTH / 2, LEG + HEIGHT / 2
    kit.box((0, 0, middle), (WIDTH, DEPTH, HEIGHT), .05, CORAL, GLAZE, steps=2)
    kit.box((-.045, front - .004, middle), (.345, .022, .275), .010, CREAM, GLAZE, steps=1)
    kit.box((-.045, front - .012, middle), (.305, .012, .235), .005, "#4A3F52", GLAZE)
    for up, colour in ((.07, MUSTARD), (-.01, CREAM)):
        kit.turned([(.026, 0), (.026, .016), (.018, .024), (0, .024)], 14, 0, colour, GLAZE,
                   place=at(.175, front + .002, middle + up, turn_x=90))
    for up in (-.070, -.090, -.110):
        kit.box((.175, front - .001, middle + up), (.046, .006, .007), .003, "#B9574A", GLAZE)
    for x in (-.16, .16):
        for y in (-.05, .05):
            kit.turned([(.012, 0), (.018, LEG + .02)], 8, 0, "#B57A48", WOOD, place=at(x, y, 0))
    for side in (-1, 1):
        tip = (side * .13, 0, LEG + HEIGHT + .15)
        kit.tube([(side * .015, 0, LEG + HEIGHT - .01), tip], .005, 5, "#C9CFD6", METAL, smooth=0)
        kit.turned([(0, -.013), (.011, -.006), (.011, .006), (0, .013)], 8, 0, MUSTARD, GLAZE, place=at(*tip))
    return [kit.build("Television")]
