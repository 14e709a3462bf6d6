"""A deep velvet sofa for two dolls, with loose-looking cushions and brass feet."""
from studio.colours import MUSTARD
from studio.materials import FELT, GLAZE
from studio.models import prop
from studio.wood import Kit, at

TEAL, LIGHT, WIDTH, DEPTH = "#5B9C9E", "#79B7B4", 1.06, .50


@prop
def sofa():
    kit = Kit()
    kit.box((0, .0, .15), (WIDTH - .10, DEPTH - .04, .16), .05, TEAL, FELT, steps=1)
    kit.box((0, .18, .40), (WIDTH - .06, .15, .50), .07, TEAL, FELT, steps=2, skip="-z")
    for side in (-1, 1):
        kit.box((side * (WIDTH / 2 - .07), -.01, .27), (.15, DEPTH - .02, .34), .065, TEAL, FELT, steps=2, skip="-z")
        kit.box((side * .195, -.045, .265), (.385, .38, .12), .05, LIGHT, FELT, steps=1)
        kit.box((side * .195, .105, .44), (.375, .10, .30), .048, LIGHT, FELT, steps=1)
        kit.turned([(0, 0), (.018, 0), (.014, .010), (0, .012)], 8, 0, MUSTARD, GLAZE,
                   place=at(side * .195, .054, .45, turn_x=90))
        for y in (-.17, .17):
            kit.turned([(.020, 0), (.032, .08)], 8, 0, MUSTARD, GLAZE, place=at(side * (WIDTH / 2 - .10), y))
    return [kit.build("Sofa")]
