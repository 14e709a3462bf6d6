"""Osiria the desert fennec: sand, ears lined with teal cotton, hears all."""
import numpy as np
from studio.dolls import Doll, Part, pair
from studio.faces import snout
from studio.models import model
from studio.paint import dots, inlay, plain
from studio.shapes import ellipsoid, join
from studio.sweep import Strip

TEAL = "#63B3AC"


class Osiria(Doll):
    fur, cream = "#EBB984", "#FDF1DF"
    blush, blush_at = "#F0907A", (.176, -.155, -.130)

    def skull(self, p):
        muzzle = ellipsoid(p, (0, -.215, -.114), (.062, .074, .050))
        return join(.065, ellipsoid(p, (0, 0, -.008), (.238, .208, .196)), self.cheeks(p, .150, .122, -.096), muzzle)

    def parts(self):
        ears = pair([(.120, .01, .070), (.238, .02, .225), (.325, .01, .365), (.362, 0, .440)],
                    [.086, .108, .066, .014],
                    self.ear, "Ear", flatness=2.6)
        ruffs = pair([(.170, -.03, -.105), (.262, -.03, -.140), (.325, -.025, -.128)], [.070, .044, .010], self.cream,
                     flatness=1.5, cup=1, sides=8, rings=6)
        return ears + ruffs

    def ear(self, p, strip):
        return inlay(plain(p, self.fur), strip.inner(p, .024), dots(p, TEAL, self.cream, .028, .006), strip.in_front(p))

    def paint_head(self, p, colours):
        side = np.abs(p[:, 0])
        height = -.140 + .26 * side + np.maximum(0, .060 - side) * .95 - 7 * np.maximum(0, p[:, 1] + .04)**2
        mask = (p[:, 2] - height) * .9
        return inlay(colours, mask, self.cream, groove=.08)

    def paint_body(self, p, colours):
        """Dark socks and mittens."""
        colours = super().paint_body(p, colours)
        colours = inlay(colours, p[:, 2] - .112 - .006 * np.sin(p[:, 0] * 90), "#C08A5E")
        mitten = .262 - np.abs(p[:, 0]) + .35 * (p[:, 2] - .33)
        return inlay(colours, mitten, "#C08A5E", (p[:, 2] > .2) * 1.0)

    def face(self, face):
        for side in (1, -1):
            face.eye(side, .108, -.024, .042, .050, "#9A5A20")
        face.brows(z=.060, colour="#BE8450")
        face.button(0, -.093, .021, .015, .015, "#5A3A34", snout)
        face.stroke(lambda t: (0 * t, -.115 + .008 * t), {"rest": {}}, .003, "#7A4A34", 4, taper=0)
        face.mouth(-.127, .036, curve=.002, cat=.014, colour="#7A4A34")

    def tail(self):
        brush = Strip([(0, .10, .235), (-.07, .20, .215), (-.205, .235, .265), (-.262, .215, .390),
                       (-.225, .200, .490)],
                      [.034, .062, .088, .074, .012], 1.25, 1, 12, 15)
        return [Part(brush, lambda p: inlay(plain(p, self.fur), .385 - p[:, 2] + .25 * np.abs(p[:, 0] + .25),
                                            self.cream), "Tail")]


@model
def osiria():
    return Osiria().build()
