"""Velvetine the hare: rose, one ear bent, a little vain."""
from studio.colours import MUSTARD
from studio.dolls import Doll, Part
from studio.faces import snout
from studio.models import model
from studio.paint import dots, inlay, plain
from studio.shapes import ellipsoid, join
from studio.sweep import Strip, mirrored

LINING = "#F8D3C6"


class Velvetine(Doll):
    fur, cream = "#D4849B", "#FBEBDA"
    brow, thread, nose = "#9A5468", "#7A3B48", "#C24D5E"

    def skull(self, p):
        muzzle = ellipsoid(p, (0, -.190, -.108), (.082, .060, .055))
        return join(.075, ellipsoid(p, (0, 0, 0), (.238, .212, .208)), self.cheeks(p), muzzle)

    def parts(self):
        bent = [(.068, .01, .150), (.104, .02, .285), (.166, .01, .390), (.252, -.015, .410), (.312, -.035, .345),
                (.326, -.04, .262)]
        upright = mirrored([(.070, .01, .150), (.108, .02, .300), (.136, .015, .440), (.142, 0, .545)])
        left = Strip(bent, [.037, .057, .066, .066, .057, .034], 2.2, sides=10, rings=18)
        right = Strip(upright, [.039, .066, .064, .034], 2.2, sides=10, rings=12)
        ears = [Part(strip, lambda p, strip=strip: self.ear(p, strip), bone)
                for strip, bone in ((left, "Ear_L"), (right, "Ear_R"))]
        return ears + self.bow(-.088, -.052, .196)

    def bow(self, x, y, z):
        """Before the upright ear."""
        loops = [Strip([(x, y, z), (x + side * .032, y - .006, z + .004 + side * .010),
                        (x + side * .060, y - .002, z + .004 + side * .020)],
                       [.010, .026, .043], 2.2, 1, 8, 4) for side in (1, -1)]
        knot = Strip([(x, y - .016, z - .016), (x, y - .018, z), (x, y - .016, z + .016)], [.013, .018, .013], 1.2, 1,
                     7, 3)
        return [Part(loop, MUSTARD) for loop in loops] + [Part(knot, "#D9982F")]

    def ear(self, p, strip):
        return inlay(plain(p, self.fur), strip.inner(p, .019), dots(p, LINING, "#FFFFFF"), strip.in_front(p))

    def paint_head(self, p, colours):
        return inlay(colours, ellipsoid(p, (0, -.228, -.134), (.122, .11, .074)), self.cream)

    def face(self, face):
        for side in (1, -1):
            face.eye(side, .108, -.028, .043, .054, "#8A4B32")
        face.lashes(.108, -.028, .043, .054)
        face.brows(z=.062, colour=self.brow)
        face.button(0, -.082, .022, .016, .014, self.nose, snout)
        face.stroke(lambda t: (0 * t, -.104 + .008 * t), {"rest": {}}, .003, self.thread, 4, taper=0)
        face.mouth(-.116, .044, curve=.002, cat=.015, colour=self.thread)

    def tail(self):
        return [Part(lambda p: ellipsoid(p, (0, .172, .240), (.070, .066, .068)), self.cream, "Tail", .030,
                     (-.12, .06, .12), (.12, .30, .36))]


@model
def velvetine():
    return Velvetine().build()
