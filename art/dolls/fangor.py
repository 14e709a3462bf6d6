"""Fangor the small dragon: sea green with orange fins, eats everything, burps sparks."""
import numpy as np
from studio.dolls import Doll, Part, pair
from studio.maths import vec
from studio.models import model
from studio.paint import inlay
from studio.shapes import cone, ellipsoid, join
from studio.sweep import Strip

ORANGE, HORN, DARK = "#EC8049", "#F9E9C4", "#456F5B"


class Fangor(Doll):
    fur, cream = "#7DBB98", "#F9E6B8"
    blush, blush_at = "#EE8A5E", (.180, -.160, -.100)
    skull_cell = .0425

    def skull(self, p):
        muzzle = ellipsoid(p, (0, -.185, -.105), (.104, .082, .063))
        nostrils = np.minimum(ellipsoid(p, (.037, -.244, -.060), (.022, .020, .016)),
                              ellipsoid(p, (-.037, -.244, -.060), (.022, .020, .016)))
        return join(.060, ellipsoid(p, (0, .005, 0), (.240, .215, .204)), self.cheeks(p, .148, .114, -.092), muzzle,
                    nostrils)

    def parts(self):
        fins = []
        for tip, out in ((.110, .075), (.030, .125), (-.050, .090)):
            fins += pair([(.200, .03, .005), (.215 + out * .5, .05, .005 + tip * .55), (.215 + out, .065, .005 + tip)],
                         [.026, .046, .022], ORANGE, "Ear", flatness=2.4, cup=1, sides=7, rings=4)
        horns = pair([(.086, .02, .150), (.118, .03, .245), (.100, .012, .315)], [.040, .034, .013], HORN, "Head",
                     flatness=1,
                     cup=1, sides=8, rings=6)
        crest = []
        for (y, z), lean, height, radius in (((-.095, .165), -.020, .070, .036), ((.005, .190), .005, .095, .046),
                                             ((.112, .160), .045, .075, .040)):
            spike = Strip([(0, y, z), (0, y + lean * .5, z + height * .5), (0, y + lean, z + height)],
                          [radius, radius * .75, radius * .22], .75, 1, 8, 4)
            crest.append(Part(spike, ORANGE))
        return fins + horns + crest

    def paint_head(self, p, colours):
        for x, y, z, size in ((.141, -.098, .146, .022), (.187, -.054, .117, .013), (.103, -.092, .182, .010),
                              (-.163, -.065, .133, .016), (-.114, -.098, .164, .011), (-.201, -.022, .112, .010)):
            colours = inlay(colours, np.linalg.norm(p - vec(x, y, z), axis=1) - size, "#A9D8B0", edge=.002)
        lifted = p - vec(0, 0, 1) * (1.9 * p[:, :1]**2)                # its ends rise like a smile's, seen from afar, too
        colours = inlay(colours, ellipsoid(lifted, (0, -.24, -.180), (.152, .15, .064)), self.cream)
        for side in (1, -1):
            hole = np.linalg.norm((p - vec(.037 * side, -.269, -.055)) * vec(1, .3, 1), axis=1) - .008
            colours = inlay(colours, hole, DARK, edge=.001)
        return colours

    def paint_body(self, p, colours):
        """Bands like a plated tummy."""
        front = (p[:, 1] < 0) * 1.0
        tummy = ellipsoid(p, (0, -.135, .300), (.100, .09, .135))
        colours = inlay(colours, tummy, self.cream, front)
        for z in (.205, .250, .295, .340, .385):
            arch = np.abs(p[:, 2] - z + 1.6 * p[:, 0]**2) - .0014
            colours = inlay(colours, arch, "#E3C68A", front * (tummy < -.005), .0012)
        for x, z, size in ((.055, .40, .012), (-.06, .37, .016), (.075, .33, .018), (-.02, .44, .013),
                           (-.085, .29, .012)):
            colours = inlay(colours, np.hypot(p[:, 0] - x, p[:, 2] - z) - size, "#A9D8B0", 1 - front, .002)
        return colours

    def face(self, face):
        for side in (1, -1):
            face.eye(side, .113, .002, .043, .053, "#C27A1C")
        face.brows(x=.113, z=.094, length=.031, arch=.009, width=.0065, colour=DARK)
        face.mouth(-.118, .074, curve=.026, lip=.0060, colour="#4C3A34")
        tooth = {"smile": (.042, -.161, 1), "open": (.034, -.130, 1), "surprised": (0, -.13, 0),
                 "sad": (.030, -.146, 1)}
        face.button(.040, -.145, .012, .014, .014, "#FFFDF8", lambda u, v: (u * (1 + .5 * v), v), moods=tooth)

    def tail(self):
        def trunk(p):
            first = cone(p, (0, .09, .215), (.075, .195, .175), .078, .058)
            return join(.03, first, cone(p, (.075, .195, .175), (.215, .225, .215), .058, .030))
        tip = Strip([(.205, .225, .205), (.262, .222, .262), (.275, .220, .335)], [.020, .058, .010], 2.6, 1, 10, 7)
        return [Part(trunk, self.fur, "Tail", .032, (-.12, .0, .06), (.30, .33, .33)), Part(tip, ORANGE, "Tail")]


@model
def fangor():
    return Fangor().build()
