"""Jars of paint, as they stand in the tray. One jar serves all colours: its paint is a picture of its own, as large as the
jar's, which the game lays over it and tints."""
from studio.cutout import PICTOGRAM, common, join, pictogram, piece

GLASS, RIM = "#E4F0F3", "#C9DCE2"


def _body(p, grown=0):
    w, top, low = 40 + grown, -19 - grown, 43 + grown
    return p.polygon([(-w + 8, top), (w - 8, top), (w, top + 11), (w, low), (-w, low), (-w, top + 11)],
                     [5, 5, 9, 13, 13, 9])


@pictogram
def jar(p):
    p.lay(_body(p), GLASS, round=5, height=0.35, shadow=0, gloss=0.3)
    p.lay(p.oval(0, -27, 36, 13), RIM, round=4, height=0.4, shadow=0.15, gloss=0.3)


@piece(108, 108, PICTOGRAM / 108)
def paint_white(p):
    """It stands up to the rim, and runs over it."""
    inside = p.grown(_body(p), -4.5)
    surface = p.oval(0, -28, 29, 8)
    runs = join(p.line([(-20, -25), (-20, 2)], 12), p.line([(-7, -22), (-7, -10)], 11), p.line([(17, -24), (17, -6)], 13))
    p.lay(inside, "#FFFFFF", round=4, height=0.5, shadow=0)
    p.lay(join(surface, common(runs, p.box(0, 10, 90, 76, 1))), "#FFFFFF", round=4, height=0.8, shadow=0.35)
    # Where glass and paint shine, the jar is seen.
    shine = join(p.line([(-30, 8), (-30, 27)], 5), p.oval(-30, 35, 2.5), p.line([(-21.5, -2), (-21.5, -13)], 2.6),
                 p.line([(15, -10), (15, -17)], 2.8))
    p.alpha *= 1 - 0.75 * shine
