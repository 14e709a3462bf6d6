"""Boltessa the robot: tin and felt, pale turquoise, always has an idea."""
import numpy as np
from studio.dolls import Doll, Part, pair
from studio.models import model
from studio.paint import inlay
from studio.shapes import ellipsoid, rounded_box
from studio.sweep import Strip

TIN, BRASS, CORAL = "#C9CFCF", "#E2B24E", "#EE7E62"


class Boltessa(Doll):
    fur, cream = "#8FC3CB", "#F8EEDB"
    blush, blush_at, crown_seam = "#F08D78", (.158, -.20, -.098), False
    skull_cell = .040

    def skull(self, p):
        return rounded_box(p, (0, -.005, -.005), (.160, .125, .115), .090)

    def parts(self):
        caps = pair([(.235, 0, -.005), (.272, 0, -.005), (.305, 0, -.005)], [.074, .074, .046], CORAL,
                    flatness=1, cup=1, sides=12, rings=4)
        mast = Strip([(0, 0, .185), (.004, 0, .245), (0, 0, .300)], [.013, .012, .014], 1, 1, 8, 3)
        lamp = Part(lambda p: ellipsoid(p, (0, 0, .330), (.046, .046, .046)), CORAL, "Hair", .024,
                    (-.07, -.07, .26), (.07, .07, .40))
        return caps + [Part(mast, TIN, "Hair"), lamp]

    def paint_head(self, p, colours):
        screen = rounded_box(p, (0, -.2, -.020), (.135, .3, .090), .045)
        colours = inlay(colours, screen, self.cream, (p[:, 1] < -.13) * 1.0)
        for x in (-.200, .200):
            for z in (-.165, .155):
                colours = inlay(colours, np.linalg.norm((p - [x, -.205, z]) * [1, .4, 1], axis=1) - .015, BRASS,
                                edge=.002)
        return colours

    def paint_body(self, p, colours):
        front = (p[:, 1] < 0) * 1.0
        colours = inlay(colours, rounded_box(p, (0, -.135, .300), (.062, .09, .052), .026), self.cream, front)
        for x, colour in ((-.046, CORAL), (0, BRASS), (.046, "#6DA86E")):
            colours = inlay(colours, np.hypot(p[:, 0] - x, p[:, 2] - .322) - .015, colour, front, .002)
        dial = np.hypot(p[:, 0], p[:, 2] - .268)
        colours = inlay(colours, np.where(p[:, 2] > .262, dial - .030, .01), "#BFE0E0", front, .002)
        side = np.abs(p[:, 0])
        for ring in (.205, .235):                                  # tin sleeves
            colours = inlay(colours, np.abs(side - ring) - .006, TIN, (p[:, 2] > .29) * 1.0, .002)
        return inlay(colours, np.abs(p[:, 2] - .100) - .008, TIN, edge=.002)

    def face(self, face):
        for side in (1, -1):
            face.eye(side, .106, -.010, .041, .048, "#2F7F8C")
        face.brows(x=.106, z=.074, arch=.005, width=.0052, colour="#4F7F8B")
        face.mouth(-.098, .046, curve=.016, colour="#4A5560")

    def tail(self):
        cable = Strip([(0, .10, .225), (.03, .19, .200), (.14, .235, .185), (.225, .215, .235), (.215, .190, .300)],
                      [.016, .016, .016, .016, .018], 1, 1, 8, 18)
        plug = Strip([(.216, .190, .295), (.210, .182, .330), (.206, .178, .352)], [.034, .036, .026], 1, 1, 10, 4)
        return [Part(cable, "#5E8C95", "Tail"), Part(plug, CORAL, "Tail")]


@model
def boltessa():
    return Boltessa().build()
