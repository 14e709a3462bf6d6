"""Pictograms of what helps, and of what is for grown-ups."""
import numpy as np
from studio.colours import MUSTARD
from studio.cutout import BLUE, BROWN, GREEN, INK, PINK, RED, STEEL, TEAL, common, cut, join, pictogram
from studio.outlines import ring, star_points, turned
from screens.pictograms._colours import SKIN, SNOW


@pictogram
def camera(p):
    p.felt(p.polygon([(-16, -22), (-10, -36), (10, -36), (16, -22)], 5), INK)
    p.felt(p.box(0, 5, 82, 56, 10), TEAL)
    p.felt(p.box(0, 5, 82, 15, 1), "#3F8087", shadow=0, round=0.6)
    p.glaze(p.oval(0, 6, 22), SNOW, round=4)
    p.glaze(p.oval(0, 6, 15), "#3C4A66", round=5, shadow=0)
    p.ink(p.oval(-5, 0, 4.6), SNOW, 0.9)
    p.glaze(p.oval(30, -14, 5), MUSTARD, round=3)


@pictogram
def bin_(p):
    p.felt(p.polygon([(-28, -18), (28, -18), (22, 41), (-22, 41)], [2, 2, 6, 6]), STEEL)
    for x in (-11, 0, 11):
        p.ink(p.line([(x * 1.15, -8), (x * 0.9, 32)], 4.5), "#6F7C86")
    p.felt(p.box(0, -23, 70, 11, 5), "#7C8993")
    p.felt(p.arc(0, -29, 9, -180, 0, 6), "#7C8993", round=2)


@pictogram
def gift(p):
    p.felt(p.box(0, 19, 66, 44, 4), BLUE)
    p.felt(p.box(0, -6, 78, 17, 4), "#6FA6CF")
    p.felt(p.box(0, 13, 14, 56, 1), RED, round=2)
    for side in (-1, 1):
        loop = cut(p.oval(side * 17, -27, 18, 10.5, side * -22), p.oval(side * 18, -27, 9, 4, side * -22))
        p.felt(loop, RED)
    p.felt(p.oval(0, -20, 8, 7), "#C94848")


@pictogram
def grown_ups(p):
    """A big one and a small one."""
    p.felt(p.polygon([(-41, 42), (-36, 10), (-4, 10), (1, 42)], [4, 12, 12, 4]), BLUE)
    p.felt(p.oval(-20, -14, 19), SKIN)
    p.felt(cut(p.oval(-20, -18, 21, 19), p.oval(-15, -5, 19, 15)), BROWN)
    p.felt(p.polygon([(8, 42), (11, 22), (35, 22), (38, 42)], [3, 9, 9, 3]), RED)
    p.felt(p.oval(23, 7, 14.5), SKIN)
    p.felt(cut(p.oval(23, 3, 15.5, 13), p.oval(23, 12, 15, 11)), MUSTARD)
    _dots(p, -20, -11, 7, 2.6)
    _dots(p, 23, 9, 5.5, 2.3)


def _dots(p, x, y, apart, size):
    for side in (-1, 1):
        p.ink(p.oval(x + side * apart, y, size, size * 1.2), INK)
    p.ink(p.arc(x, y + 3, apart * 0.6, 20, 160, 1.8), INK)


@pictogram
def microphone(p):
    p.felt(join(p.arc(0, -6, 25, 10, 170, 6), p.box(0, 27, 6, 16, 1), p.box(0, 37, 34, 8, 4)), INK)
    p.glaze(p.box(0, -16, 31, 54, 15), RED, round=8)
    for y in (-27, -18, -9):
        p.ink(p.line([(-9, y), (9, y)], 3), SNOW, 0.75)


@pictogram
def language(p):
    """The world speaks."""
    p.felt(p.oval(-5, 5, 36), BLUE)
    land = join(p.blob([(-34, -8), (-18, -22), (-6, -12), (-14, 2), (-26, 8)]),
                p.blob([(2, 6), (20, -4), (26, 12), (12, 28), (4, 22)]),
                p.blob([(-22, 22), (-10, 18), (-8, 30), (-16, 34)]))
    p.felt(common(land, p.oval(-5, 5, 34)), "#7DBB7A", round=2)
    bubble = join(p.oval(22, -23, 21, 16), p.polygon([(8, -16), (22, -8), (4, 2)], 1))
    p.felt(bubble, SNOW, round=2.4)
    for x, colour in ((12, RED), (22, MUSTARD), (32, GREEN)):
        p.felt(p.oval(x, -23, 3.6), colour, round=1.4, shadow=0.2)


@pictogram
def letter(p):
    p.paper(p.box(0, 0, 82, 58, 4), "#FFF1D6")
    p.ink(join(p.line([(-39, 26), (-10, 2)], 1.8), p.line([(39, 26), (10, 2)], 1.8)), "#CDA983")
    p.paper(p.polygon([(-41, -28), (41, -28), (0, 11)], [3, 3, 12]), "#F9DFB6", shadow=0.7)
    p.felt(p.heart(0, 3, 12), RED, round=3)


@pictogram
def film(p):
    """A television."""
    p.felt(join(p.line([(0, -26), (-18, -43)], 4.5), p.line([(0, -26), (18, -43)], 4.5)), INK, round=1.6)
    p.wood(join(p.line([(-20, 34), (-26, 41)], 7), p.line([(20, 34), (26, 41)], 7)), BROWN)
    p.wood(p.box(0, 6, 84, 60, 10), "#D58B54")
    p.glaze(p.box(-8, 6, 56, 46, 10), "#8FCBD6", round=5, shadow=0)
    p.felt(p.polygon([(-16, -7), (8, 6), (-16, 19)], 4), SNOW, round=2)
    for y, colour in ((-8, MUSTARD), (5, RED)):
        p.glaze(p.oval(32, y, 5), colour, round=3)


@pictogram
def dice(p):
    p.felt(p.box(0, 0, 66, 66, 12, turn=10), SNOW, round=5)
    for x, y in turned([(-17, -17), (17, -17), (0, 0), (-17, 17), (17, 17)], 10):
        p.felt(p.oval(x, y, 6.8), RED, round=2, shadow=0)


@pictogram
def book(p):
    for side in (-1, 1):
        p.felt(p.polygon(np.array([(0, -24), (43, -30), (43, 30), (0, 38)]) * (side, 1), 3), RED)
        p.paper(p.polygon(np.array([(0, -24), (18, -32), (38, -29), (38, 24), (18, 24), (0, 32)]) * (side, 1),
                          [1, 9, 3, 3, 9, 1]), SNOW)
    p.ink(p.line([(0, -23), (0, 32)], 1.6), "#BFA78C")
    p.felt(p.polygon(star_points(outer=11, x=-20, y=-4), 2), MUSTARD, round=2)
    for y in (-14, -4, 6):
        p.ink(p.line([(10, y), (31, y - 2)], 3), "#CDBBA5")


@pictogram
def door(p):
    """The way out."""
    p.wood(p.box(0, 0, 62, 84, 4), BROWN, upright=True)
    p.felt(p.box(0, 3, 48, 76, 2), "#FFE39B", shadow=0, round=1)
    p.wood(p.polygon([(-24, -35), (8, -27), (8, 39), (-24, 41)], 2), RED, upright=True, round=3)
    p.glaze(p.oval(2, 6, 3.6), MUSTARD, round=2)


@pictogram
def clock(p):
    p.felt(join(p.oval(-22, -30, 12), p.oval(22, -30, 12), p.line([(-24, 32), (-30, 40)], 7),
                p.line([(24, 32), (30, 40)], 7)), RED)
    p.felt(p.oval(0, 3, 37), BLUE)
    p.felt(p.oval(0, 3, 28), SNOW, round=2)
    for spot in ring(4, 22, -90, (0, 3)):
        p.ink(p.oval(*spot, 2.4), INK)
    p.felt(join(p.line([(0, 3), (0, -14)], 5), p.line([(0, 3), (12, 9)], 5)), INK, round=1.5, shadow=0.2)


@pictogram
def mirror(p):
    p.wood(join(p.box(0, 34, 10, 16, 3), p.box(0, 40, 36, 7, 3)), BROWN)
    p.glaze(p.oval(0, -6, 30, 37), MUSTARD, round=5)
    glass = p.oval(0, -6, 22.5, 29.5)
    p.glaze(glass, "#BFE0E8", round=3, shadow=0)
    p.ink(common(glass, join(p.line([(-20, 2), (10, -32)], 6), p.line([(-12, 14), (20, -22)], 3))), SNOW, 0.75)


@pictogram
def wand(p):
    p.wood(p.line([(-34, 36), (8, -6)], 9), "#7A5C8E", grain=0.4)
    p.felt(p.polygon(star_points(outer=24, x=15, y=-14, turn=12), 4), MUSTARD, seam=None)
    for x, y, size in ((-19, -24, 8), (-30, -2, 5), (33, 18, 7), (14, 28, 5)):
        p.felt(p.polygon(star_points(4, size, 0.38, x, y), 0.8), PINK, round=1.2)


@pictogram
def balloon(p):
    p.felt(p.line([(0, 24), (-4, 30), (4, 36), (0, 43)], 3, smooth=True), SNOW, round=1)
    p.felt(join(p.blob([(0, -42), (22, -33), (28, -12), (16, 10), (0, 20), (-16, 10), (-28, -12), (-22, -33)]),
                p.polygon([(0, 16), (7, 25), (-7, 25)], 2)), RED, round=9)
    p.ink(p.oval(-12, -22, 4.5, 8, 25), SNOW, 0.75)
