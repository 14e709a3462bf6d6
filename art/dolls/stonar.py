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
SHELL = vec(0, .150, .325)                   # its middle


class Stonar(Doll):
    fur, cream = "#A8B58A", "#F3E7C6"
    blush, blush_at = "#E99A78", (.205, -.130, -.078)

    def skull(self, p):
        mouth = ellipsoid(p, (0, -.160, -.092), (.130, .095, .078))
        return join(.065, ellipsoid(p, (0, 0, -.022), (.268, .214, .165)), self.cheeks(p, .172, .122, -.082), mouth)

    def parts(self):
        stem = Strip([(0, 0, .125), (.008, -.004, .200), (0, -.006, .250)], [.015, .012, .011], 1, 1, 8, 4)
        leaves = [Strip([(0, -.006, .238), (side * .075, -.014, .298), (side * .165, -.02, .290)], [.012, .050, .010],
                        2.6, 1,
                        10, 9) for side in (1, -1)]
        return [Part(stem, LEAF, "Hair")] + [Part(leaf, self.leaf, "Hair") for leaf in leaves]

    def leaf(self, p):
        vein = np.abs(p[:, 2] - (.240 + .62 * np.abs(p[:, 0]) - 1.9 * p[:, 0]**2)) - .002
        return inlay(plain(p, LEAF), vein, "#8DC06C", edge=.001)

    def paint_head(self, p, colours):
        lifted = p - vec(0, 0, 1) * (1.3 * p[:, :1]**2)                # its ends rise like a smile's, seen from afar, too
        colours = inlay(colours, ellipsoid(lifted, (0, -.205, -.178), (.195, .175, .070)), self.cream)
        pebbles = ((0, -.115, .030), (.085, -.08, .030), (-.088, -.085, .032), (.150, -.05, .024), (-.155, -.04, .026),
                   (.045, -.150, .017), (-.050, -.155, .016), (0, .02, .047), (.11, .05, .041), (-.11, .05, .041))
        for i, (x, y, size) in enumerate(pebbles):
            height = .143 * np.sqrt(max(0.05, 1 - (x / .268)**2 - (y / .214)**2)) - .005
            distance = np.linalg.norm((p - vec(x, y, height)) * vec(1, .85, .8), axis=1)
            colours = inlay(colours, distance - size, PEBBLES[i % 3], edge=.0025)
        return colours

    def paint_body(self, p, colours):
        """A tummy in bands."""
        front = (p[:, 1] < 0) * 1.0
        tummy = ellipsoid(p, (0, -.135, .300), (.108, .09, .122))
        colours = inlay(colours, tummy, self.cream, front)
        for z in (.245, .300, .355):
            colours = inlay(colours, np.abs(p[:, 2] - z) - .0012, "#D9C79C", front * (tummy < -.006), .001)
        return colours

    def face(self, face):
        for side in (1, -1):
            face.eye(side, .128, -.004, .040, .047, "#5F6E2E")
            face.button(.020 * side, -.060, .005, .004, .0035, "#56503C", rings=2, sides=8)
        face.brows(x=.128, z=.068, arch=.007, width=.0075, colour="#5F6B48")
        face.mouth(-.104, .084, curve=.024, lip=.0058, colour="#56503C")

    def tail(self):
        """The shell is worn like a rucksack, over any clothes, and shows from the front."""
        def shell(p):
            return join(.02, ellipsoid(p, SHELL, (.235, .105, .180)),
                        ellipsoid(p, SHELL - vec(0, .025, 0), (.292, .040, .220)))
        stub = Strip([(0, .10, .190), (0, .190, .160), (0, .265, .150)], [.040, .028, .010], 1, 1, 8, 4)
        return [Part(shell, self.plates, "Back", .044, (-.36, .0, .05), (.36, .33, .62)), Part(stub, self.fur, "Tail")]

    def plates(self, p):
        """Pebbles on the dome, notches round the rim."""
        x, z = p[:, 0] / .235, (p[:, 2] - SHELL[2]) / .180
        behind = (p[:, 1] > SHELL[1] - .02) * 1.0
        colours = inlay(plain(p, "#7C6A48"), (1.0 - np.hypot(x, z)) * .17, "#B99A5E")
        notches = np.abs(np.sin(np.arctan2(z, x) * 7)) * .03 - .002
        colours = inlay(colours, notches, "#7C6A48", (np.hypot(x, z) > 1) * 1.0, .001)
        ring = [(.63 * np.cos(angle), .63 * np.sin(angle), .26) for angle in np.radians(np.arange(30, 390, 60))]
        for i, (middle_x, middle_z, size) in enumerate([(0, 0, .31)] + ring):
            colours = inlay(colours, (np.hypot(x - middle_x, z - middle_z) - size) * .17, PEBBLES[i % 3], behind, .0025)
        return colours


@model
def stonar():
    return Stonar().build()
