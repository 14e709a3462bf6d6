"""Howlina the night owl: violet, sings, sleeps late."""
import numpy as np
from studio.dolls import Doll, Part, pair
from studio.maths import smooth_step, vec
from studio.models import model
from studio.paint import inlay
from studio.shapes import ellipsoid, join
from studio.sweep import Strip

AMBER = "#EBA63E"


def feathers(p, colours, size=.055, strength=.16):
    """Rows of scalloped edges."""
    row = np.floor(p[:, 2] / (size * .7))
    x = (p[:, 0] / size + .5 * (row % 2)) % 1 - .5
    z = p[:, 2] / (size * .7) % 1 - .5
    edge = np.abs(np.hypot(x * size, (z - .3) * size * .7) - size * .40)
    line = smooth_step(.0030, .0016, edge) * (z < .3)
    return colours * (1 - strength * line)[:, None]


class Howlina(Doll):
    fur, cream = "#8580BA", "#F7E9D5"
    blush, blush_at = "#E99AA0", (.184, -.145, -.120)

    def skull(self, p):
        return join(.075, ellipsoid(p, (0, 0, -.005), (.255, .214, .215)),
                    ellipsoid(p, (0, -.03, -.090), (.228, .182, .128)))

    def parts(self):
        """A tuft of three feathers over each eye."""
        tufts = []
        for middle, tip, y, width, colour in (((.172, .205), (.235, .305), -.050, .064, self.fur),
                                              ((.205, .175), (.283, .238), -.030, .052, "#7670AD"),
                                              ((.220, .130), (.295, .165), -.015, .046, "#6A649F")):
            tufts += pair([(.085, y, .125), (middle[0], y, middle[1]), (tip[0], y, tip[1])], [.052, width, .010],
                          colour, "Ear",
                          flatness=2.0, sides=8, rings=6)
        return tufts

    def paint_head(self, p, colours):
        crown = ((p[:, 2] > .085) | (p[:, 1] > -.04))[:, None]
        colours = np.where(crown, feathers(p, colours), colours)
        squash = vec(1, .25, 1)
        discs = [np.linalg.norm((p - vec(x, -.215, -.022)) * squash, axis=1) - .110 for x in (-.096, .096)]
        colours = inlay(colours, ellipsoid(p, (0, -.2, -.140), (.125, .12, .078)), "#FBDDB4", groove=.15)
        return inlay(colours, np.minimum(*discs), self.cream, (p[:, 1] < -.05) * 1.0)

    def paint_body(self, p, colours):
        tummy = ellipsoid(p, (0, -.135, .300), (.110, .09, .122))
        front = (p[:, 1] < 0) * 1.0
        patched = inlay(feathers(p, colours), tummy, self.cream, front)
        chest = ((tummy < -.008) & (front > 0))[:, None]
        return np.where(chest, feathers(p, patched, .042, .22), patched)

    def face(self, face):
        for side in (1, -1):
            face.eye(side, .098, -.016, .050, .057, "#D08A1E")
        face.brows(x=.108, z=.068, length=.034, arch=.009, width=.0060, colour="#4A4278")
        face.button(0, -.078, .024, .034, .036, AMBER, lambda u, v: (u * (1 + .45 * v) * .9, v), rings=4)
        face.mouth(-.128, .038, curve=.011, opening=.046, colour="#43304F")

    def tail(self):
        """One fan, also where it comes out of a wide skirt."""
        fan = []
        for lean, colour in ((-.080, "#6E69A2"), (.080, "#6E69A2"), (0, self.fur)):
            feather = Strip([(lean * .3, .115, .215), (lean * .7, .195, .172), (lean * 1.3, .265, .128)],
                            [.036, .058, .034], 2.6, 1, 8, 6)
            fan.append(Part(feather, colour, "Tail"))
        return fan


@model
def howlina():
    return Howlina().build()
