"""Pictograms of dolls and clothes."""
from studio.colours import CREAM, HONEY, MUSTARD
from studio.cutout import BLUE, BROWN, GREEN, INK, PINK, RED, STEEL, VIOLET, common, cut, join, pictogram
from studio.outlines import star_points
from screens.pictograms._colours import SNOW


def _bear(p, x, y, size, colour, muzzle=CREAM):
    """A plain toy head, nobody in particular."""
    for side in (-1, 1):
        p.felt(p.oval(x + side * size * 0.74, y - size * 0.66, size * 0.36), colour)
        p.felt(p.oval(x + side * size * 0.74, y - size * 0.66, size * 0.18), muzzle, round=1.2, shadow=0.2)
    p.felt(p.oval(x, y, size * 1.06, size * 0.92), colour)
    p.felt(p.oval(x, y + size * 0.36, size * 0.42, size * 0.30), muzzle, round=1.5, shadow=0.2)
    for side in (-1, 1):
        p.felt(p.oval(x + side * size * 0.45, y - size * 0.02, size * 0.12, size * 0.15), INK, round=1, shadow=0)
    p.felt(p.oval(x, y + size * 0.24, size * 0.12, size * 0.08), INK, round=1, shadow=0)


@pictogram
def dolls(p):
    """The tray of dolls: two friends."""
    p.felt(p.polygon([(3, 20), (39, 20), (42, 42), (0, 42)], 8), GREEN)
    _bear(p, 19, 2, 17, "#B9845C")
    p.felt(p.polygon([(-41, 22), (-2, 22), (2, 42), (-45, 42)], 8), MUSTARD)
    for side, turn in ((-1, -14), (1, 16)):
        p.felt(p.oval(-21 + side * 8, -27, 6, 17, turn), PINK)
        p.felt(p.oval(-21 + side * 8, -27, 2.6, 11, turn), CREAM, round=1.2, shadow=0.2)
    _face(p, -21, 4, 19, PINK)


def _face(p, x, y, size, colour):
    p.felt(p.oval(x, y, size * 1.08, size * 0.94), colour)
    for side in (-1, 1):
        p.felt(p.oval(x + side * size * 0.44, y, size * 0.13, size * 0.17), INK, round=1, shadow=0)
        p.ink(p.oval(x + side * size * 0.74, y + size * 0.30, size * 0.17, size * 0.11), RED, 0.45)
    p.ink(p.arc(x, y + size * 0.22, size * 0.20, 15, 165, 1.7), INK)


@pictogram
def things(p):
    """The tray of things: a box full of toys."""
    p.felt(p.oval(-18, -17, 16), RED)
    p.ink(common(p.oval(-18, -17, 16), p.box(-18, -17, 7, 40, 1, turn=35)), CREAM)
    p.wood(p.box(14, -20, 24, 24, 3, turn=14), MUSTARD, round=3)
    p.ink(p.polygon(star_points(outer=8, x=14, y=-20, turn=14), 1), SNOW)
    p.felt(p.line([(33, -8), (38, -34)], 7), GREEN)
    p.wood(p.box(0, 17, 80, 44, 5), HONEY)
    p.felt(p.heart(0, 17, 12), RED, round=2)


@pictogram
def dress(p):
    skirt = p.polygon([(-11, -12), (11, -12), (36, 35), (12, 41), (-12, 41), (-36, 35)], [2, 2, 7, 12, 12, 7])
    bodice = p.polygon([(-15, -38), (-8, -40), (0, -28), (8, -40), (15, -38), (13, -10), (-13, -10)],
                       [3, 2, 6, 2, 3, 3, 3])
    sleeves = join(p.oval(-20, -31, 10, 8, -35), p.oval(20, -31, 10, 8, 35))
    p.felt(sleeves, "#E4748F")
    p.felt(join(skirt, bodice), PINK)
    for x, y in ((-10, 8), (8, 2), (-20, 25), (0, 24), (20, 22)):
        p.ink(p.oval(x, y, 3.4), SNOW)
    p.felt(p.box(0, -11, 28, 7, 2), RED, round=2)
    p.sew([(-30, 33), (-11, 37), (11, 37), (30, 33)], CREAM)


@pictogram
def hanger(p):
    p.wood(join(p.arc(0, -25, 9, -200, 70, 6), p.line([(3, -17), (0, -6)], 6)), STEEL, grain=0.3)
    p.wood(cut(p.polygon([(0, -14), (45, 22), (43, 31), (-43, 31), (-45, 22)], [12, 8, 6, 6, 8]),
               p.polygon([(0, 2), (25, 21), (-25, 21)], 5)), HONEY)


@pictogram
def top(p):
    body = p.polygon([(-15, -32), (-7, -32), (0, -25), (7, -32), (15, -32), (44, -10), (33, 9), (22, 2), (23, 37),
                      (-23, 37), (-22, 2), (-33, 9), (-44, -10)], [3, 2, 8, 2, 3, 6, 5, 2, 6, 6, 2, 5, 6])
    p.felt(body, BLUE)
    for y in (-2, 11, 24):
        p.ink(common(body, p.box(0, y, 42, 6, 0.1)), SNOW, 0.9)
    p.sew([(-20, 33), (20, 33)], CREAM)


@pictogram
def trousers(p):
    legs = p.polygon([(-24, -38), (24, -38), (32, 38), (7, 39), (0, -4), (-7, 39), (-32, 38)], [4, 4, 5, 5, 4, 5, 5])
    p.felt(legs, "#5B79B0")
    p.felt(p.box(0, -34, 50, 9, 3), "#48639A")
    p.sew([(-26, 33), (-10, 34)], MUSTARD)
    p.sew([(10, 34), (26, 33)], MUSTARD)
    p.felt(p.box(-15, -16, 13, 12, 3), MUSTARD, round=1.5)
    p.glaze(p.oval(0, -34, 3.2), MUSTARD, round=2)


@pictogram
def shoes(p):
    for x, y in ((6, -16), (-8, 14)):
        sole = p.box(x, y + 16, 70, 8, 4)
        upper = p.polygon([(x - 32, y - 16), (x - 12, y - 16), (x - 4, y - 4), (x + 22, y), (x + 34, y + 14),
                           (x - 34, y + 14)],
                          [4, 5, 8, 9, 5, 3])
        p.felt(upper, RED)
        p.felt(sole, SNOW, round=2.4)
        for k in range(3):
            p.felt(p.line([(x - 9 + 8 * k, y - 7 + 2.6 * k), (x - 14 + 8 * k, y + 2 + 2 * k)], 3.2), SNOW, round=1.2,
                   shadow=0.3)


@pictogram
def hat(p):
    p.felt(p.oval(0, 24, 44, 13), VIOLET)
    p.felt(p.polygon([(-25, 24), (-22, -22), (0, -32), (22, -22), (25, 24)], [2, 14, 12, 14, 2]), VIOLET)
    p.felt(p.polygon([(-25, 9), (25, 9), (25.5, 21), (-25.5, 21)], 2), MUSTARD, round=2)
    p.felt(p.heart(13, 10, 10), RED, round=2)


@pictogram
def glasses(p):
    """Two stars to look through."""
    p.felt(p.arc(0, 4, 11, -150, -30, 6), MUSTARD, round=2)
    for side in (-1, 1):
        p.felt(p.line([(side * 36, -8), (side * 44, -14)], 6), MUSTARD, round=2)
        p.felt(p.polygon(star_points(outer=25, x=side * 21, y=2, turn=side * 8), 4), MUSTARD)
        p.glaze(p.polygon(star_points(outer=14, x=side * 21, y=2, turn=side * 8), 3), VIOLET, round=3)
        p.ink(p.oval(side * 21 - 4, -2, 2.2, 3.6, 30), SNOW, 0.8)


@pictogram
def wings(p):
    """A butterfly's, to be worn."""
    for side in (-1, 1):
        p.felt(p.blob([(side * 4, 4), (side * 20, 6), (side * 33, 20), (side * 26, 36), (side * 12, 32)]), VIOLET)
        p.felt(p.blob([(side * 3, 2), (side * 10, -24), (side * 32, -38), (side * 43, -22), (side * 32, 2),
                       (side * 14, 9)]), PINK)
        p.felt(p.oval(side * 28, -20, 7.5), MUSTARD, round=2, shadow=0.3)
        p.felt(p.oval(side * 22, 21, 5), CREAM, round=1.6, shadow=0.3)
    p.felt(p.line([(0, -16), (0, 24)], 8), BROWN, round=3)


@pictogram
def pyjamas(p):
    """A nightcap on the moon."""
    moon = cut(p.oval(-4, 4, 37), p.oval(17, -2, 29))
    p.felt(moon, "#F4CE6B", seam=SNOW, inset=3)
    p.ink(p.arc(-26, 8, 4.5, 20, 160, 2), INK)
    p.felt(p.polygon([(-36, -16), (-8, -34), (20, -40), (41, -14), (33, -10), (17, -24), (-8, -12), (-29, 0)],
                     [4, 14, 14, 5, 5, 10, 10, 4]), BLUE)
    p.felt(p.line([(-36, -8), (-6, -26)], 9), SNOW, round=3)
    p.felt(p.oval(37, -9, 7.5), SNOW)


@pictogram
def wardrobe(p):
    p.wood(p.box(0, -3, 68, 78, 5), "#B98552", upright=True)
    p.wood(p.box(0, -38, 78, 9, 4), BROWN)
    p.wood(join(p.box(-25, 39, 9, 9, 2), p.box(25, 39, 9, 9, 2)), BROWN)
    for side in (-1, 1):
        p.wood(p.box(side * 15, 1, 27, 62, 3), "#E2AE74", upright=True, round=3)
        p.felt(p.heart(side * 15, -14, 7), RED, round=1.5, shadow=0.3)
        p.glaze(p.oval(side * 5.5, 6, 3), MUSTARD, round=2)
