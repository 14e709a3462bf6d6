"""Pictures of things that stand for a place or a task: a child knows them from home."""
import numpy as np
from studio.colours import CORAL, CREAM, HONEY, LEAF, MUSTARD
from studio.cutout import (BLUE, BROWN, GREEN, INK, PINK, RED, STEEL, TEAL, VIOLET, common, cut, join, mirrored,
                           pictogram)
from studio.outlines import pinked_points, ring, star_points, turned

SNOW = "#FFFBF0"
SKIN = "#F0B58C"


# Places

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


# Dolls and clothes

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


# What lies in the tray of things

@pictogram
def armchair(p):
    p.wood(join(p.line([(-24, 32), (-28, 42)], 7), p.line([(24, 32), (28, 42)], 7)), BROWN)
    p.felt(p.box(0, -8, 58, 62, 18), TEAL)
    p.felt(p.box(0, 17, 50, 22, 8), "#6FB3B4")
    for side in (-1, 1):
        p.felt(p.box(side * 32, 13, 20, 42, 9), TEAL)
    for x, y in ((-12, -20), (12, -20), (0, -6)):
        p.felt(p.oval(x, y, 3.2), MUSTARD, round=1.5)


@pictogram
def mug(p):
    for x in (-18, 0):
        p.felt(p.line([(x, -40), (x - 4, -33), (x + 4, -27), (x, -20)], 5.5, smooth=True), SNOW, round=2)
    p.glaze(p.arc(24, 12, 14, -110, 110, 9), "#F1E7D4")
    p.glaze(p.polygon([(-36, -12), (24, -12), (21, 40), (-33, 40)], [3, 3, 13, 13]), "#F9F1E0", round=7)
    p.ink(p.polygon([(-34.8, 4), (22.8, 4), (21.8, 24), (-33.8, 24)], 1), CORAL)
    for x in (-25, -6, 13):
        p.ink(p.oval(x, 14, 4), SNOW)


@pictogram
def toys(p):
    """Building blocks."""
    for x, y, colour, turn in ((-21, 21, BLUE, 0), (21, 21, MUSTARD, 0), (1, -20, RED, 7)):
        p.wood(p.box(x, y, 39, 39, 4, turn=turn), colour, round=4, grain=0.6)
    p.ink(p.polygon(star_points(outer=12, x=-21, y=22), 2), SNOW)
    p.ink(p.heart(21, 20, 11), SNOW)
    p.ink(p.oval(1, -20, 10), SNOW)


# Making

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


# Kitchen and magic

@pictogram
def food(p):
    """A cupcake."""
    p.felt(p.polygon([(-26, 4), (26, 4), (18, 40), (-18, 40)], [2, 2, 5, 5]), BLUE)
    for x in (-14, -5, 5, 14):
        p.ink(p.line([(x * 1.3, 8), (x, 37)], 2), SNOW, 0.8)
    for x, y, across in ((0, -1, 33), (0, -13, 25), (0, -24, 15)):
        p.felt(p.oval(x, y, across, 10.5), "#F7AFC0", round=5)
    p.glaze(p.oval(1, -35, 7.5), RED)
    for x, y, colour in ((-15, -2, MUSTARD), (12, 1, GREEN), (-6, -14, BLUE), (12, -13, MUSTARD), (1, 3, RED)):
        p.ink(p.line([(x - 2, y - 1), (x + 2, y + 1)], 2.6), colour)


@pictogram
def apple(p):
    body = join(mirrored(p.blob([(0, -18), (14, -25), (31, -17), (35, 5), (25, 29), (9, 38), (0, 34), (-6, 8)])))
    p.felt(p.line([(0, -18), (3, -36)], 5), BROWN, round=2)
    p.felt(p.oval(15, -35, 13, 6.5, -24), LEAF)
    p.felt(body, RED, round=7)
    p.ink(p.oval(-18, -7, 4.5, 8, 22), SNOW, 0.75)


@pictogram
def recipe(p):
    """The menu of the day: a board with steps."""
    p.wood(p.box(0, 2, 66, 80, 5), HONEY, upright=True)
    p.paper(p.box(0, 6, 54, 66, 2), SNOW)
    p.glaze(p.box(0, -36, 26, 11, 4), STEEL, round=3)
    for y, colour in ((-14, RED), (6, MUSTARD), (26, GREEN)):
        p.felt(p.oval(-15, y, 6.5), colour, round=2)
        p.felt(p.line([(-2, y), (19, y)], 4.5), "#C9B9A4", round=1.5, shadow=0.2)


@pictogram
def potion(p):
    p.wood(p.box(0, -35, 15, 14, 3), HONEY)
    flask = join(p.oval(0, 14, 31, 28), p.polygon([(-9, -28), (9, -28), (11, 0), (-11, 0)], 1))
    p.glaze(flask, "#D9E8EE", round=8)
    p.ink(common(p.oval(0, 14, 26.5, 23.5), p.box(0, 28, 70, 40, 1)), VIOLET, 0.92)
    p.ink(p.oval(0, 8.5, 25.8, 4), "#B7A2E6")
    p.felt(p.polygon(star_points(outer=10, x=1, y=22), 1.5), MUSTARD, round=1.6, shadow=0.2)
    p.ink(p.oval(-19, 6, 3.2, 7, 20), SNOW, 0.8)
    p.felt(p.box(0, -25, 22, 6, 3), MUSTARD, round=2)


@pictogram
def cauldron(p):
    for x, y, size in ((-16, -28, 6), (4, -36, 5), (16, -25, 8)):
        p.glaze(p.oval(x, y, size), "#A8DCA0", round=4)
    p.felt(join(p.line([(-20, 30), (-24, 40)], 8), p.line([(20, 30), (24, 40)], 8)), INK)
    p.felt(p.blob([(-34, -8), (34, -8), (39, 12), (24, 34), (0, 38), (-24, 34), (-39, 12)]), "#6A5673", round=8)
    p.glaze(p.oval(0, -9, 37, 9), "#7F6A8A", round=3)
    p.glaze(p.oval(0, -9, 29, 5.5), "#8CCB84", round=3, shadow=0)
    p.felt(cut(p.oval(0, 14, 11), p.oval(6, 11, 9)), MUSTARD, round=1.6, shadow=0.3)


@pictogram
def feather(p):
    """Songs and nights of an owl."""
    vane = p.blob([(-26, 26), (-30, 2), (-14, -22), (16, -40), (36, -38), (34, -14), (16, 12), (-6, 26)])
    vane = cut(vane, p.polygon([(-40, -6), (-18, 2), (-36, 8)], 1), p.polygon([(14, 22), (2, 6), (22, 12)], 1))
    p.felt(vane, VIOLET)
    p.felt(p.line([(-40, 41), (-20, 18), (6, -10), (26, -29)], 4.5, smooth=True), CREAM, round=1.6)


# Helpers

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
