"""What dolls talk about. A dress and a potion stand with the others."""
import numpy as np
from studio.colours import CREAM, HONEY, MUSTARD
from studio.cutout import BLUE, BROWN, GREEN, INK, PINK, RED, TEAL, VIOLET, cut, join, pictogram
from screens.pictograms._colours import SNOW


@pictogram
def cupcake(p):
    p.felt(p.polygon([(-27, 4), (27, 4), (19, 41), (-19, 41)], [2, 2, 6, 6]), TEAL)
    for x in (-15, -5, 5, 15):
        p.ink(p.line([(x * 1.15, 10), (x * .85, 37)], 2.6), SNOW, 0.6)
    p.felt(join(p.oval(-18, 1, 15, 12), p.oval(18, 1, 15, 12), p.oval(0, 2, 17, 13)), PINK)
    p.felt(join(p.oval(-9, -13, 14, 11), p.oval(9, -13, 14, 11)), "#F2A9B5")
    p.felt(p.oval(0, -24, 11, 10), "#F6C3CB")
    p.glaze(p.oval(1, -37, 7.5), RED, round=4)


@pictogram
def friends(p):
    """Two mittens, hand in hand."""
    for side, colour, cuff in ((-1, BLUE, SNOW), (1, "#E9875F", MUSTARD)):
        p.felt(p.box(side * 30, 18, 20, 34, 5, turn=side * -52), cuff)
        p.felt(join(p.oval(side * 11, 2, 21, 15, side * 38), p.oval(side * 13, -15, 7, 12, side * -16)), colour)
    p.felt(p.heart(0, -33, 11), RED, round=3)


@pictogram
def pizza(p):
    """A slice."""
    p.felt(p.polygon([(-35, -24), (35, -24), (0, 42)], [6, 6, 3]), "#F7CF72")
    p.felt(p.box(0, -27, 82, 17, 8), "#C98A4B", round=6)
    for x, y, size in ((-13, -6, 8), (13, -4, 8), (1, 15, 7)):
        p.felt(p.oval(x, y, size), RED, round=2.4)
    for x, y, turn in ((0, -9, 30), (-7, 9, -40), (10, 10, 10)):
        p.felt(p.oval(x, y, 4.6, 2.2, turn), GREEN, round=1.2, shadow=0.2)


@pictogram
def gala(p):
    """The moon has put on its bow tie."""
    p.felt(cut(p.oval(-2, -6, 36), p.oval(17, -17, 29)), MUSTARD, round=5)
    p.ink(p.oval(-20, -8, 3.2, 4), INK)
    p.ink(p.arc(-15, 3, 7, 20, 130, 2.4), INK)
    for side in (-1, 1):
        p.felt(p.polygon(np.array([(0, 31), (21, 20), (21, 42)]) * (side, 1) + (2, 0), 4), VIOLET)
    p.felt(p.oval(2, 31, 6.5), "#6F5CA8", round=2.4)


@pictogram
def note(p):
    p.felt(join(p.line([(-14, 25), (-14, -32)], 7), p.line([(26, 15), (26, -38)], 7),
                p.polygon([(-17, -36), (29, -44), (29, -26), (-17, -18)], 3)), VIOLET)
    p.felt(join(p.oval(-24, 27, 15, 11, -18), p.oval(16, 18, 15, 11, -18)), VIOLET, round=5)


@pictogram
def satchel(p):
    p.felt(p.arc(0, -22, 15, -180, 0, 6), BROWN, round=2)
    p.felt(p.box(0, 9, 76, 62, 11), "#C9834F")
    p.felt(p.polygon([(-38, -22), (38, -22), (34, 12), (-34, 12)], [10, 10, 14, 14]), BROWN)
    p.sew([(-30, 6), (30, 6)], CREAM)
    for x in (-19, 19):
        p.felt(p.box(x, 10, 9, 26, 3), HONEY, round=2)
        p.glaze(p.box(x, 17, 13, 9, 2.5), MUSTARD, round=2.4)


@pictogram
def slushie(p):
    """A cup with a straw."""
    p.felt(join(p.line([(4, -14), (13, -44)], 6.5), p.line([(13, -44), (27, -41)], 6.5)), RED, round=2)
    p.felt(join(p.oval(-11, -12, 14, 11), p.oval(11, -12, 14, 11), p.oval(0, -18, 14, 11)), "#8FD6E0")
    p.glaze(p.polygon([(-28, -9), (28, -9), (20, 42), (-20, 42)], [3, 3, 7, 7]), "#66B9CF", round=5)
    p.felt(p.box(0, -7, 64, 10, 5), SNOW, round=2.4)
    p.felt(p.heart(0, 17, 11), SNOW, round=2.4, shadow=0.2)
