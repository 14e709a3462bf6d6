"""Glacia the little penguin: ice blue, a cool head, loves to slide."""
import numpy as np
from studio.dolls import Doll, Part
from studio.maths import vec
from studio.models import model
from studio.paint import inlay
from studio.shapes import ellipsoid, join
from studio.sweep import Strip

ORANGE = "#F49351"


class Glacia(Doll):
    fur, cream = "#7FA9D3", "#FBF6EE"
    blush, blush_at = "#F6A8A4", (.160, -.185, -.118)

    def skull(self, p):
        return join(.075, ellipsoid(p, (0, 0, .004), (.232, .212, .226)),
                    ellipsoid(p, (0, -.02, -.085), (.222, .182, .128)))

    def parts(self):
        crest = []
        for x, top, side in ((-.075, .300, -.105), (.012, .345, .070), (.075, .285, .135)):
            curl = Strip([(x * .3, 0, .195), (x * .8, -.012, .255), (side * .9, -.03, top),
                          (side * 1.35, -.05, top - .012)],
                         [.030, .030, .022, .008], 1.3, 1, 8, 8)
            crest.append(Part(curl, self.fur, "Hair"))
        return crest

    def paint_head(self, p, colours):
        squash = vec(1, .25, 1)
        left, right = (np.linalg.norm((p - vec(x, -.2, -.018)) * squash, axis=1) - .104 for x in (.088, -.088))
        mask = join(.02, left, right, ellipsoid(p, (0, -.2, -.132), (.165, .2, .100)))
        return inlay(colours, mask, self.cream, (p[:, 1] < -.03) * 1.0)

    def paint_body(self, p, colours):
        front = (p[:, 1] < .0) * 1.0
        apron = ellipsoid(p, (0, -.14, .330), (.135, .12, .200))
        colours = inlay(colours, apron, self.cream, front)
        feet = np.maximum(p[:, 2] - .085, p[:, 1] + .012)
        return inlay(colours, feet, ORANGE)

    def face(self, face):
        for side in (1, -1):
            face.eye(side, .100, -.022, .041, .050, "#39639A")
        face.brows(x=.102, z=.056, length=.025, colour="#4B6E99")
        face.button(0, -.082, .038, .026, .042, ORANGE, lambda u, v: (u, v * (1 - .25 * np.abs(u))), rings=4)
        face.mouth(-.124, .040, curve=.012, opening=.048, colour="#56424A")

    def tail(self):
        rump = Strip([(0, .105, .235), (0, .190, .196), (0, .275, .170)], [.062, .054, .014], 1.8, 1, 10, 6)
        return [Part(rump, self.fur, "Tail")]


@model
def glacia():
    return Glacia().build()
