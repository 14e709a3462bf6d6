"""Tidelle the sea otter: brown, a coral starfish behind one ear, shares everything."""
import numpy as np
from studio.dolls import Doll, Part, pair
from studio.faces import snout
from studio.maths import normalised, vec
from studio.models import model
from studio.paint import inlay, plain
from studio.shapes import cone, ellipsoid, join
from studio.sweep import Strip

CORAL = "#F27D66"


class Tidelle(Doll):
    fur, cream = "#A87B5C", "#F6E6CF"
    inner = "#DDB095"
    skull_cell = .040
    blush, blush_at = "#E9907E", (.198, -.135, -.105)

    def skull(self, p):
        whisker_pads = np.minimum(ellipsoid(p, (.052, -.200, -.104), (.070, .056, .052)),
                                  ellipsoid(p, (-.052, -.200, -.104), (.070, .056, .052)))
        return join(.065, ellipsoid(p, (0, 0, -.012), (.262, .212, .182)), self.cheeks(p, .168, .130, -.084),
                    whisker_pads)

    def parts(self):
        ears = pair([(.205, .015, .075), (.262, .015, .118), (.282, .015, .140)], [.044, .050, .040], self.ear, "Ear",
                    flatness=1.9, sides=10, rings=6)
        return ears + self.starfish(vec(.150, -.095, .140))

    def starfish(self, middle, size=.070):
        """Five stuffed arms lying on the head, in front of the left ear."""
        outwards, up = normalised(vec(.9, .35, -.45)), normalised(vec(.25, .45, .85))
        arms = []
        for i in range(5):
            angle = i * 2 * np.pi / 5 + .2
            arm = outwards * np.sin(angle) + up * np.cos(angle)
            line = [middle - arm * size * .1, middle + arm * size * .5, middle + arm * size]
            arms.append(Part(Strip(line, [.024, .020, .008], 1.2, 1, 7, 4), CORAL))
        return arms

    def ear(self, p, strip):
        return inlay(plain(p, self.fur), strip.inner(p, .019), self.inner, strip.in_front(p))

    def paint_head(self, p, colours):
        pads = np.minimum(ellipsoid(p, (.053, -.22, -.086), (.060, .11, .050)),
                          ellipsoid(p, (-.053, -.22, -.086), (.060, .11, .050)))
        return inlay(colours, join(.03, ellipsoid(p, (0, -.22, -.146), (.165, .14, .080)), pads), self.cream)

    def face(self, face):
        for side in (1, -1):
            face.eye(side, .118, -.018, .040, .050, "#6A3F26")
            for z, slope in ((-.094, .014), (-.111, 0), (-.128, -.014)):
                face.stroke(lambda t: (side * (.134 + .036 * t), z + slope * t), {"rest": {}}, .0021, "#5A3A30", 5)
        face.brows(x=.118, z=.066, colour="#7A543C")
        face.button(0, -.068, .034, .023, .018, "#4A2F2C", snout)
        face.stroke(lambda t: (0 * t, -.098 + .010 * t), {"rest": {}}, .003, "#5A3A30", 4, taper=0)
        face.mouth(-.114, .050, curve=.002, cat=.016, colour="#5A3A30")

    def tail(self):
        def rudder(p):
            root = cone(p, (0, .09, .205), (-.075, .195, .150), .066, .062)
            return join(.03, root, cone(p, (-.075, .195, .150), (-.235, .205, .125), .062, .036))
        return [Part(rudder, self.fur, "Tail", .030, (-.33, .0, .03), (.12, .33, .33))]


@model
def tidelle():
    return Tidelle().build()
