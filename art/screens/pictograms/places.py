"""Pictograms of places: a child knows them from home."""
import numpy as np
from studio.colours import CREAM, HONEY, MUSTARD
from studio.cutout import BROWN, GREEN, INK, RED, TEAL, VIOLET, common, cut, join, pictogram
from studio.outlines import ring, star_points
from screens.pictograms._colours import SNOW


@pictogram
def home(p):
    p.wood(p.box(17, -27, 10, 20, 2), BROWN)
    p.felt(p.box(0, 14, 60, 50, 5), MUSTARD)
    p.felt(p.polygon([(0, -43), (43, -6), (38, 2), (-38, 2), (-43, -6)], 6), RED, seam=CREAM)
    p.felt(join(p.box(0, 26, 18, 26, 3), p.oval(0, 14, 9)), TEAL, shadow=0.3)
    for x in (-20, 20):
        p.felt(p.box(x, 17, 12, 12, 3), SNOW, round=1.5)


@pictogram
def map_(p):
    """A folded map with a way to a cross."""
    for x, slope, colour in ((-28, 7, "#A9CFA0"), (0, -7, "#C4DEB2"), (28, 7, "#A9CFA0")):
        p.paper(p.polygon([(x - 14.5, -28 - slope), (x + 14.5, -28 + slope), (x + 14.5, 28 + slope),
                           (x - 14.5, 28 - slope)], 1),
                colour, shadow=0.3)
    p.ink(p.blob([(14, -34), (42, -24), (42, -2), (26, -6), (20, -18)]), "#7FB7D6")
    p.sew([(-32, 20), (-24, 2), (-8, 8), (2, -4), (14, 4)], BROWN, 5, 4, 3.4)
    p.felt(join(p.line([(18, 5), (32, 19)], 6.5), p.line([(32, 5), (18, 19)], 6.5)), RED, round=1.8)
    pin = join(p.oval(-32, -8, 10), p.polygon([(-41, -4), (-23, -4), (-32, 17)], 1))
    p.felt(pin, RED)
    p.felt(p.oval(-32, -8, 4), SNOW, shadow=0, round=1)


@pictogram
def kitchen(p):
    """A steaming pot."""
    for x in (-14, 2, 18):
        p.felt(p.line([(x, -38), (x - 5, -32), (x + 3, -25), (x - 1, -18)], 5.5, smooth=True), SNOW, round=2)
    p.felt(join(p.line([(-42, 4), (-34, 4)], 9), p.line([(42, 4), (34, 4)], 9)), INK)
    p.glaze(p.polygon([(-34, -6), (34, -6), (31, 38), (-31, 38)], [3, 3, 14, 14]), RED)
    p.glaze(p.box(0, -8, 76, 9, 4), "#F1776E", round=4)
    p.felt(p.heart(0, 17, 11), CREAM, shadow=0.3, round=2)


@pictogram
def cafe(p):
    """A glass with a straw and a slice of orange."""
    p.felt(p.line([(4, 10), (14, -34), (26, -40)], 6.5), RED, round=2.5)
    p.glaze(p.polygon([(-27, -20), (27, -20), (19, 41), (-19, 41)], [3, 3, 8, 8]), "#CBE6EA", round=5)
    p.ink(p.polygon([(-23, -8), (23, -8), (17, 37), (-17, 37)], [2, 2, 6, 6]), VIOLET, 0.9)
    p.ink(p.polygon([(-23, -8), (23, -8), (21, 10), (-21, 10)], 2), "#E98BB5", 0.9)
    for x, y in ((-9, 3), (7, 17), (-4, 26)):
        p.ink(p.oval(x, y, 3), SNOW, 0.6)
    p.felt(p.oval(-25, -19, 16), "#F39B3F", round=2)
    p.felt(p.oval(-25, -19, 11.5), "#FFD079", shadow=0, round=1.5)
    for angle in (0, 60, 120):
        p.ink(p.line(ring(2, 11, angle, (-25, -19)), 1.6), "#F39B3F")


@pictogram
def elevator(p):
    p.wood(p.box(0, 0, 68, 84, 6), HONEY, upright=True)
    p.felt(p.box(0, 5, 52, 68, 3), INK, shadow=0)
    for side in (-1, 1):
        p.glaze(p.box(side * 13.5, 5, 23.5, 66, 2), "#A8C4D0", round=3)
    p.felt(p.polygon([(-13.5, -11), (-5, 1), (-22, 1)], 2), SNOW, round=1.5, shadow=0.3)
    p.felt(p.polygon([(13.5, 21), (5, 9), (22, 9)], 2), SNOW, round=1.5, shadow=0.3)
    for x, colour in ((-11, RED), (0, MUSTARD), (11, GREEN)):
        p.glaze(p.oval(x, -35.5, 3.3), colour, round=2)


@pictogram
def catwalk(p):
    """A stage between curtains, in a spotlight."""
    p.felt(p.box(0, -2, 80, 70, 5), "#5B4A78")
    p.ink(p.polygon([(-7, -37), (7, -37), (27, 30), (-27, 30)], 1), "#FFE9A8", 0.75)
    p.felt(p.polygon(star_points(outer=14, y=4), 2.5), MUSTARD, round=2)
    p.wood(p.polygon([(-26, 22), (26, 22), (37, 39), (-37, 39)], 3), HONEY)
    for side in (-1, 1):
        drape = np.array([(42, -38), (16, -38), (20, -14), (33, 0), (29, 8), (32, 33), (42, 33)])
        p.felt(p.polygon(drape * (side, 1), 5), RED)
        p.felt(p.line([(side * 25, 0), (side * 40, 3)], 5), MUSTARD, round=2)
    p.felt(p.box(0, -37, 86, 11, 4), "#C94848")


@pictogram
def dance(p):
    """A mirror ball."""
    p.felt(p.box(0, -38, 4, 16, 1), INK, round=1)
    ball = p.oval(0, 4, 33)
    p.glaze(ball, "#A9B7DD", round=14)
    colours = ["#E98BB5", "#F6D27A", "#8FD0C0", "#C7D3F2", "#B79BE0"]
    for row, y in enumerate(range(-24, 33, 9)):
        half = np.sqrt(max(33**2 - (y + 0) ** 2, 0))
        for column in range(-3, 4):
            x = np.sin(column * 0.43) * half
            wide = max(np.cos(column * 0.43) * half * 0.36, 1)
            p.ink(common(ball, p.box(x, y + 4, wide, 7, 1)), colours[(row * 2 + column) % 5], 0.75)
    p.felt(p.polygon(star_points(4, 13, 0.3, 22, -20), 1), SNOW, round=1, shadow=0.2)
    p.felt(p.polygon(star_points(4, 9, 0.3, -26, 28), 1), SNOW, round=1, shadow=0.2)


@pictogram
def workshop(p):
    """Spanner and cog."""
    _cog(p, 10, 10, 31, TEAL)
    spanner = cut(join(p.line([(-25, -25), (22, 22)], 13), p.oval(-27, -27, 16)), p.line([(-46, -46), (-29, -29)], 13))
    p.glaze(join(spanner, p.oval(24, 24, 9)), "#E6B24E", round=4)


def _cog(p, x, y, size, colour):
    spots = ring(8, size * 0.86, 0, (x, y))
    teeth = join(*(p.box(*spot, size * 0.42, size * 0.42, 3, turn=45 * k) for k, spot in enumerate(spots)))
    p.felt(cut(join(teeth, p.oval(x, y, size * 0.80)), p.oval(x, y, size * 0.30)), colour)


@pictogram
def settings(p):
    _cog(p, 0, 0, 40, "#7C93A6")
