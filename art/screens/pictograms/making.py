"""Pictograms for painting, cutting and sticking."""
import numpy as np
from studio.colours import HONEY, MUSTARD
from studio.cutout import BLUE, BROWN, GREEN, INK, PINK, RED, STEEL, TEAL, VIOLET, common, cut, join, pictogram
from studio.outlines import pinked_points, ring, turned
from screens.pictograms._colours import SNOW


@pictogram
def paint(p):
    """A pot of paint that runs over."""
    p.wood(p.arc(0, -8, 32, -180, 0, 4), STEEL, grain=0.2)
    p.glaze(p.polygon([(-33, -10), (33, -10), (30, 40), (-30, 40)], [2, 2, 5, 5]), "#D9E0E2", round=6)
    p.glaze(p.oval(0, -11, 34, 10), "#C3CDD1", round=3)
    run = join(p.oval(0, -11, 29, 7.5), p.line([(-22, -6), (-22, 10)], 12), p.line([(-9, -4), (-9, 23)], 13),
               p.line([(6, -4), (6, 5)], 14), p.line([(20, -6), (20, 15)], 11))
    p.glaze(run, PINK, round=4)


@pictogram
def brush(p):
    handle = turned([(-4, 4), (4, 4), (5, 44), (0, 50), (-5, 44)], 45)
    p.wood(p.polygon(handle - (6, -6) + (4, -4), [2, 2, 4, 4, 4]), MUSTARD)
    p.glaze(p.polygon(turned([(-9, -9), (9, -9), (7, 9), (-7, 9)], 45, (0, 0)), 2), STEEL, round=3)
    hair = turned([(-9, -8), (9, -8), (15, -24), (3, -50), (-12, -26)], 45)
    p.felt(p.blob(hair), RED)


@pictogram
def palette(p):
    board = cut(p.blob([(-40, 4), (-28, -26), (4, -36), (36, -22), (42, 6), (26, 14), (16, 22), (18, 36), (-8, 37),
                        (-32, 26)]),
                p.oval(22, 6, 0.1))
    p.wood(cut(board, p.oval(2, 21, 7.5)), HONEY)
    for x, y, colour in ((-26, 4, RED), (-16, -15, MUSTARD), (5, -22, GREEN), (25, -11, BLUE), (-17, 22, VIOLET)):
        p.glaze(p.oval(x, y, 7.8), colour, round=5)


@pictogram
def pattern(p):
    """A patch of printed cloth, cut with pinking shears."""
    cloth = p.polygon(pinked_points(72, 72, 8, 4), 0.8)
    p.felt(cloth, TEAL, round=1.6)
    for row in range(-2, 3):
        for column in range(-2, 3):
            if (row + column) % 2 == 0:
                p.ink(common(cloth, p.heart(column * 14.5, row * 14.5, 7)), SNOW)
            else:
                p.ink(p.oval(column * 14.5, row * 14.5, 3), "#F7C46A")


@pictogram
def sticker(p):
    """A round sticker that comes off its sheet."""
    disc = cut(p.oval(0, 0, 40), p.polygon([(8, 48), (48, 8), (60, 60)], 0.1))
    p.felt(disc, MUSTARD, seam=None)
    p.felt(_smile(p), INK, round=1.2, shadow=0)
    flap = p.polygon([(8, 39), (39, 8), (12, 12)], [3, 3, 12])
    p.paper(flap, SNOW, shadow=0.9)


def _smile(p):
    return join(p.oval(-13, -9, 4, 5), p.oval(11, -9, 4, 5), p.arc(-1, 0, 14, 25, 150, 4.5))


@pictogram
def scissors(p):
    for side in (-1, 1):
        blade = np.array([(-3, 6), (10, -42), (14, -40), (8, 8)])
        p.glaze(p.polygon(blade * (side, 1), [3, 2, 6, 3]), "#B9C6CD", round=3)
    for side in (-1, 1):
        ring_ = cut(p.oval(side * 17, 24, 14, 17, side * -24), p.oval(side * 17, 24, 7, 10, side * -24))
        p.felt(join(ring_, p.line([(side * 2, 2), (side * 9, 12)], 9)), RED)
    p.glaze(p.oval(0, 2, 4), MUSTARD, round=2)


@pictogram
def eraser(p):
    left = turned([(-34, -15), (-2, -15), (-2, 15), (-34, 15)], -32)
    right = turned([(-2, -15), (34, -15), (34, 15), (-2, 15)], -32)
    p.felt(p.line([(-30, 38), (4, 38)], 4), STEEL, round=1.5)
    p.felt(p.polygon(right, [1, 7, 7, 1]), BLUE)
    p.felt(p.polygon(left, [8, 1, 1, 8]), PINK)
    p.felt(p.polygon(turned([(-5, -15.5), (3, -15.5), (3, 15.5), (-5, 15.5)], -32), 0.5), SNOW, round=1, shadow=0.2)


@pictogram
def wallpaper(p):
    """A roll of wallpaper."""
    sheet = p.polygon([(-34, -22), (26, -22), (26, 41), (-34, 41)], 2)
    p.paper(sheet, "#F7E3C8")
    for x in (-25, -4, 17):
        p.ink(common(sheet, p.box(x, 10, 9, 70, 0.1)), "#F2C2AE", 0.8)
    for x, y in ((-14.5, 0), (6.5, 14), (-14.5, 29)):
        for petal in ring(5, 4.5, -90, (x, y)):
            p.ink(p.oval(*petal, 3.2), RED)
        p.ink(p.oval(x, y, 2.6), MUSTARD)
    p.paper(p.box(-2, -27, 72, 24, 11), "#F7E3C8", shadow=0.8)
    p.lay(p.box(-2, -27, 72, 24, 11), np.ones(p.size + (1,)) * np.array([0.95, 0.80, 0.70]), 11, 0.9, 0)
    p.felt(p.oval(33, -27, 7, 11.5), "#FFF3DF", round=1.5)
    p.ink(p.oval(33, -27, 2.5, 5), BROWN)
