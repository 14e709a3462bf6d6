"""A deep velvet sofa for two dolls, with loose-looking cushions and brass feet."""
from studio.colours import MUSTARD
from studio.materials import FELT, GLAZE
from studio.models import prop
from studio.wood import Kit, at

TEAL, LIGHT, WIDTH, DEPTH = "#5B9C9E", "#79B7B4", 1.36, .50
SEAT = .325                               # of each doll, from the middle: their heads are half a metre wide


@prop
def sofa():
    kit = Kit()
    kit.box((0, .0, .15), (WIDTH - .08, DEPTH - .04, .16), .05, TEAL, FELT, steps=1)
    kit.box((0, .18, .40), (WIDTH - .05, .15, .50), .07, TEAL, FELT, steps=2, skip="-z")
    for side in (-1, 1):
        kit.box((side * (WIDTH / 2 - .055), -.01, .255), (.12, DEPTH - .02, .31), .055, TEAL, FELT, steps=2, skip="-z")
        kit.box((side * .283, -.045, .265), (.560, .38, .12), .05, LIGHT, FELT, steps=1)
        kit.box((side * .283, .105, .44), (.550, .10, .30), .048, LIGHT, FELT, steps=1)
        kit.turned([(0, 0), (.018, 0), (.014, .010), (0, .012)], 8, 0, MUSTARD, GLAZE,
                   place=at(side * SEAT, .054, .45, turn_x=90))
        for y in (-.17, .17):
            kit.turned([(.020, 0), (.032, .08)], 8, 0, MUSTARD, GLAZE, place=at(side * (WIDTH / 2 - .10), y))
    return [kit.build("Sofa")]
