"""Stonar the pebble tortoise: moss green, a sprout on his head, slow, kind and strong."""
import numpy as np
from studio.dolls import Doll, Part
from studio.maths import vec
from studio.models import model
from studio.paint import inlay, plain
from studio.shapes import ellipsoid, join
from studio.sweep import Strip

PEBBLES = ("#8A9A86", "#C3B891", "#9AA7A0")
LEAF = "#6FA652"


class Stonar(Doll):
    fur, cream = "#A8B58A", "#F3E7C6"
    blush, blush_at = "#E99A78", (.205, -.130, -.078)

    def skull(self, p):
        mouth = ellipsoid(p, (0, -.160, -.092), (.130, .095, .078))
        return join(.065, ellipsoid(p, (0, 0, -.022), (.268, .214, .165)), self.cheeks(p, .172, .122, -.082), mouth)

    def parts(self):
        stem = Strip([(0, 0, .125), (.008, -.004, .200), (0, -.006, .250)], [.015, .012, .011], 1, 1, 8, 4)
        leaves = [Strip([(0, -.006, .238), (side * .075, -.014, .298), (side * .165, -.02, .290)], [.012, .050, .010], 2.6, 1,
                        10, 9) for side in (1, -1)]
        return [Part(stem, LEAF, "Hair")] + [Part(leaf, self.leaf, "Hair") for leaf in leaves]

    def leaf(self, p):
        vein = np.abs(p[:, 2] - (.240 + .62 * np.abs(p[:, 0]) - 1.9 * p[:, 0]**2)) - .002
        return inlay(plain(p, LEAF), vein, "#8DC06C", edge=.001)

    def paint_head(self, p, colours):
        colours = inlay(colours, ellipsoid(p, (0, -.205, -.172), (.195, .175, .074)), self.cream)
        pebbles = ((0, -.115, .030), (.085, -.08, .030), (-.088, -.085, .032), (.150, -.05, .024), (-.155, -.04, .026),
                   (.045, -.150, .017), (-.050, -.155, .016), (0, .02, .047), (.11, .05, .041), (-.11, .05, .041))
        for i, (x, y, size) in enumerate(pebbles):
            height = .143 * np.sqrt(max(0.05, 1 - (x / .268)**2 - (y / .214)**2)) - .005
            distance = np.linalg.norm((p - vec(x, y, height)) * vec(1, .85, .8), axis=1)
            colours = inlay(colours, distance - size, PEBBLES[i % 3], edge=.0025)
        return colours

    def paint_body(self, p, colours):
        """A tummy in bands, and the plates of a shell on the back."""
        front = (p[:, 1] < 0) * 1.0
        tummy = ellipsoid(p, (0, -.135, .300), (.108, .09, .122))
        colours = inlay(colours, tummy, self.cream, front)
        for z in (.245, .300, .355):
            colours = inlay(colours, np.abs(p[:, 2] - z) - .0012, "#D9C79C", front * (tummy < -.006), .001)
        shell = ellipsoid(p, (0, .150, .325), (.125, .10, .150))
        colours = inlay(colours, shell, "#8F7F5E", 1 - front)
        for i, (x, z, size) in enumerate(((0, .325, .045), (.062, .385, .028), (-.062, .385, .028), (.068, .275, .030),
                                          (-.068, .275, .030), (0, .415, .026), (0, .235, .026))):
            plate = np.hypot(p[:, 0] - x, p[:, 2] - z) - size
            colours = inlay(colours, plate, PEBBLES[i % 3], 1 - front, .0025)
        return colours

    def face(self, face):
        for side in (1, -1):
            face.eye(side, .128, -.004, .040, .047, "#5F6E2E", self.fur)
            face.button(.020 * side, -.060, .005, .004, .0035, "#56503C", rings=2, sides=8)
        face.brows(x=.128, z=.068, arch=.007, width=.0075, colour="#75815E")
        face.mouth(-.104, .080, curve=.017, colour="#56503C")

    def tail(self):
        return [Part(Strip([(0, .10, .225), (0, .175, .205), (0, .225, .185)], [.050, .030, .010], 1, 1, 10, 6), self.fur, "Tail")]


@model
def stonar():
    return Stonar().build()
