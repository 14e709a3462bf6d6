"""Patches that a child sews on the clothes it designs: felt with a white rim, no shadow outside."""
import functools
import numpy as np
from studio.colours import CORAL, CREAM, HONEY, LEAF, MUSTARD, darker, lighter
from studio.cutout import (BLUE, BROWN, GREEN, INK, ORANGE, PICTOGRAM, PINK, RED, STEEL, TEAL, VIOLET, Picture, common,
                           cut, join, mirrored)
from studio.outlines import ring, star_points, turned
from studio.recipe import files

SNOW = "#FFFBF0"
NIGHT = "#5C5590"


def patch(draw):
    """A recipe: draw(picture) lays pieces between -45 and 45 each way."""
    @functools.wraps(draw)
    def write(folder):
        picture = Picture(104, 104, PICTOGRAM / 104)
        draw(picture)
        picture.sticker(3.4, "#FFFDF7", shadow=0)
        picture.save(folder / f"{draw.__name__}.png")
    files(write)
    return draw


def _smile(p, x, y, apart, size=2.6):
    """Two eyes, a mouth and rosy cheeks."""
    for side in (-1, 1):
        p.ink(p.oval(x + side * apart, y, size, size * 1.25), INK)
        p.ink(p.oval(x + side * apart * 1.6, y + size * 2.2, size * 1.4, size), RED, 0.4)
    p.ink(p.arc(x, y + size * 0.8, apart * 0.5, 20, 160, size * 0.75), INK)


# Sky

@patch
def sun(p):
    for number, spot in enumerate(ring(10, 34)):
        p.felt(p.polygon(turned([(0, -11), (7, 4), (-7, 4)], number * 36) + spot, 3), ORANGE, round=2.5)
    p.felt(p.oval(0, 0, 28), MUSTARD, round=5)
    _smile(p, 0, -3, 9)


@patch
def moon(p):
    p.felt(cut(p.oval(-3, 0, 41), p.oval(19, -6, 32)), MUSTARD, seam=SNOW, round=5)
    p.ink(p.arc(-24, 6, 4.5, 20, 160, 2.4), INK)
    p.ink(p.oval(-27, 16, 4, 3), RED, 0.4)
    p.felt(p.polygon(star_points(outer=14, x=22, y=-4), 3), SNOW, round=2.5)


@patch
def cloud(p):
    p.felt(join(p.oval(-22, 8, 20), p.oval(22, 8, 20), p.oval(0, -8, 26), p.box(0, 16, 60, 24, 11)), "#B9DCEC", round=7)
    _smile(p, 0, 3, 10)


@patch
def rainbow(p):
    for radius, colour in ((40, RED), (32.5, ORANGE), (25, MUSTARD), (17.5, GREEN), (10, BLUE)):
        p.felt(p.arc(0, 14, radius, 180, 360, 8.4), colour, round=2.6, shadow=0.2)
    for side in (-1, 1):
        p.felt(join(p.oval(side * 34, 21, 10), p.oval(side * 22, 22, 9), p.oval(side * 28, 15, 9)), SNOW, round=4)


@patch
def star(p):
    p.felt(p.polygon(star_points(outer=45, y=4), 8), MUSTARD, seam=SNOW, round=5)
    _smile(p, 0, 1, 8)


@patch
def planet(p):
    p.felt(cut(p.oval(0, 0, 45, 13, -20), p.oval(0, 0, 33, 6.5, -20)), MUSTARD)
    p.felt(p.oval(0, 0, 27), VIOLET, round=7)
    p.ink(common(p.oval(0, 0, 26), join(p.line([(-30, -8), (30, -22)], 6), p.line([(-30, 20), (30, 6)], 5))), "#B5A3DD")
    front = common(cut(p.oval(0, 0, 45, 13, -20), p.oval(0, 0, 33, 6.5, -20)),
                   p.polygon(turned([(-60, 0), (60, 0), (60, 40), (-60, 40)], -20), 0.1))
    p.felt(front, MUSTARD, shadow=0.3)


@patch
def rocket(p):
    p.felt(p.polygon(turned([(-8, 22), (8, 22), (0, 48)], 40), 3), ORANGE)
    for side in (-1, 1):
        p.felt(p.polygon(turned(np.array([(9, 2), (23, 18), (21, 29), (8, 22)]) * (side, 1), 40), 4), RED)
    p.felt(p.polygon(turned([(0, -46), (17, -16), (13, 25), (-13, 25), (-17, -16)], 40), [4, 14, 5, 5, 14]), SNOW,
           round=6)
    p.felt(p.polygon(turned([(0, -46), (13.5, -22), (-13.5, -22)], 40), [4, 3, 3]), RED, round=4, shadow=0.2)
    p.felt(p.oval(*turned([(0, -6)], 40)[0], 8), BLUE, round=3, shadow=0.2)


@patch
def lightning(p):
    p.felt(p.polygon([(8, -45), (-27, 6), (-5, 6), (-12, 45), (27, -11), (5, -11), (22, -45)], 4), MUSTARD, seam=None,
           round=4.5)


# Garden

@patch
def flower(p):
    for spot in ring(5, 25):
        p.felt(p.oval(*spot, 18), PINK, round=6)
    p.felt(p.oval(0, 0, 14), MUSTARD, round=5)
    _smile(p, 0, -1, 5, 1.8)


@patch
def tulip(p):
    p.felt(p.line([(0, 6), (0, 42)], 6), LEAF, round=2.5)
    for side in (-1, 1):
        p.felt(p.polygon(np.array([(0, 42), (30, 8), (18, 36)]) * (side, 1), [4, 4, 12]), LEAF)
    p.felt(mirrored(p.polygon([(0, 12), (22, 6), (25, -36), (10, -20), (0, -42), (-4, 0)], [8, 14, 3, 4, 3, 2])), RED,
           round=5)


@patch
def mushroom(p):
    p.felt(p.polygon([(-11, 2), (11, 2), (16, 40), (-16, 40)], [3, 3, 9, 9]), SNOW, round=5)
    p.felt(p.polygon([(-43, 8), (-30, -34), (0, -44), (30, -34), (43, 8)], [9, 22, 16, 22, 9]), RED, round=6)
    for x, y, size in ((-19, -14, 7.5), (8, -24, 8.5), (24, -4, 6), (-1, -3, 4.5)):
        p.felt(p.oval(x, y, size), SNOW, round=2, shadow=0.2)


@patch
def clover(p):
    p.felt(p.line([(0, 0), (4, 24), (14, 42)], 6, smooth=True), darker(LEAF, 0.2), round=2.5)
    for turn in (0, 90, 180, 270):
        p.felt(p.blob(turned(np.array([(0, 2), (17, -14), (14, -32), (0, -24), (-14, -32), (-17, -14)]), turn + 45)),
               GREEN, round=5)


@patch
def butterfly(p):
    for side in (-1, 1):
        p.felt(p.oval(side * 19, 19, 16, 19, -side * 30), VIOLET, round=5)
        p.felt(p.oval(side * 23, -14, 20, 24, side * 35), BLUE, round=5)
        p.felt(p.oval(side * 24, -15, 8), MUSTARD, round=2.5, shadow=0.2)
        p.felt(p.oval(side * 19, 20, 5.5), PINK, round=2, shadow=0.2)
        p.felt(p.line([(0, -22), (side * 7, -36), (side * 13, -40)], 3, smooth=True), INK, round=1)
    p.felt(p.box(0, 2, 10, 52, 5), INK, round=4)


@patch
def bee(p):
    for side in (-1, 1):
        p.felt(p.oval(side * 13 + 2, -24, 12, 18, side * 28), "#D3E9F1", round=5)
    body = p.oval(0, 9, 38, 26)
    p.felt(body, MUSTARD, round=8)
    for x in (8, 24):
        p.ink(common(body, p.box(x, 9, 8, 70, 0.1)), INK)
    p.ink(p.oval(-22, 4, 3, 4), INK)
    p.ink(p.arc(-20, 13, 5, 30, 140, 2.2), INK)
    p.ink(p.oval(-13, 15, 4, 3), RED, 0.5)


@patch
def ladybird(p):
    p.felt(p.oval(0, -24, 17), INK, round=5)
    for side in (-1, 1):
        p.ink(p.oval(side * 7, -29, 3.6), SNOW)
        p.felt(p.line([(side * 5, -38), (side * 12, -45)], 3), INK, round=1)
    shell = p.oval(0, 8, 35, 33)
    p.felt(shell, RED, round=8)
    p.ink(p.line([(0, -24), (0, 41)], 3), INK)
    for x, y in ((-17, -4), (17, -4), (-20, 18), (20, 18), (-9, 31), (9, 31)):
        p.ink(p.oval(x, y, 5.4), INK)


@patch
def snail(p):
    p.felt(p.polygon([(-42, 38), (-40, 4), (-28, 4), (-24, 22), (40, 28), (43, 38)], [8, 6, 6, 8, 6, 4]), "#E9C08F",
           round=5)
    for x in (-39, -29):
        p.felt(p.line([(x, 8), (x - 2, -8)], 3.5), "#E9C08F", round=1.2)
        p.felt(p.oval(x - 2, -9, 3.6), INK, round=1, shadow=0)
    p.felt(p.oval(8, 4, 31), CORAL, round=8)
    angle, radius = np.linspace(0, 12, 50), np.linspace(2, 24, 50)
    swirl = np.stack([8 + radius * np.cos(angle), 4 + radius * np.sin(angle)], 1)
    p.sew(swirl, CREAM, 5, 3, 2.4)


# Animals

@patch
def cat(p):
    for side in (-1, 1):
        p.felt(p.polygon(np.array([(6, -20), (35, -44), (40, -4)]) * (side, 1), [4, 6, 6]), ORANGE, round=4)
        p.felt(p.polygon(np.array([(17, -20), (31, -33), (34, -12)]) * (side, 1), 4), PINK, round=2, shadow=0.1)
    p.felt(p.oval(0, 8, 42, 33), ORANGE, round=7)
    p.felt(join(p.oval(-7, 20, 9, 7), p.oval(7, 20, 9, 7)), SNOW, round=2, shadow=0.15)
    p.ink(p.polygon([(-4, 13), (4, 13), (0, 18)], 1), RED)
    for side in (-1, 1):
        p.ink(p.oval(side * 17, 5, 4, 5.5), INK)
        p.ink(join(p.line([(side * 24, 17), (side * 38, 14)], 1.8), p.line([(side * 24, 22), (side * 37, 23)], 1.8)),
              INK)


@patch
def fish(p):
    p.felt(p.polygon([(18, 0), (43, -24), (38, 0), (43, 24)], 6), ORANGE)
    p.felt(p.polygon([(-12, -18), (10, -38), (14, -14)], 6), ORANGE)
    body = p.oval(-10, 2, 34, 25)
    p.felt(body, TEAL, round=7)
    for x in (-4, 10):
        p.ink(common(body, p.arc(x - 14, 2, 18, -75, 75, 3.4)), SNOW, 0.8)
    p.felt(p.oval(-27, -5, 6.5), SNOW, round=1.5, shadow=0.1)
    p.ink(p.oval(-28, -5, 3.4), INK)
    p.ink(p.arc(-36, 6, 6, 0, 90, 2.2), INK)


@patch
def bird(p):
    p.felt(p.polygon([(20, 4), (45, -14), (42, 12), (24, 20)], 5), darker(BLUE, 0.15))
    p.felt(p.oval(-2, 4, 33, 31), BLUE, round=8)
    p.felt(p.oval(-10, 16, 20, 17), SNOW, round=4, shadow=0.15)
    p.felt(p.polygon([(-45, 0), (-30, -9), (-29, 6)], 3), ORANGE, round=2.5)
    p.ink(p.oval(-18, -8, 3.6, 4.6), INK)
    p.ink(p.oval(-12, 1, 4.6, 3.4), RED, 0.45)
    p.felt(p.polygon([(2, -2), (30, 0), (14, 22)], 9), darker(BLUE, 0.15), round=4)


@patch
def bat(p):
    """Of paper, and friendly."""
    wing = np.array([(8, -6), (20, -26), (45, -22), (42, 14), (33, 4), (24, 16), (14, 6), (6, 18)])
    for side in (-1, 1):
        p.felt(p.polygon(wing * (side, 1), 3), NIGHT, round=3.5)
        p.felt(p.polygon(np.array([(3, -18), (14, -36), (16, -14)]) * (side, 1), 3), "#7A71B5", round=3)
    p.felt(p.oval(0, 0, 19, 22), "#7A71B5", round=6)
    _smile(p, 0, -4, 7, 2.4)
    for side in (-1, 1):
        p.ink(p.polygon(np.array([(1.5, 5), (5, 4), (3.5, 9)]) * (side, 1), 0.5), SNOW)


@patch
def paw(p):
    for x, y, turn in ((-30, -6, -28), (-11, -27, -8), (11, -27, 8), (30, -6, 28)):
        p.felt(p.oval(x, y, 10.5, 13, turn), PINK, round=5)
    p.felt(p.blob([(0, -4), (18, 8), (27, 26), (14, 37), (0, 33), (-14, 37), (-27, 26), (-18, 8)]), PINK, round=6)


# Sweet things

@patch
def strawberry(p):
    p.felt(p.blob([(0, -20), (22, -25), (37, -8), (24, 24), (0, 44), (-24, 24), (-37, -8), (-22, -25)]), RED, round=7)
    for x, y in ((-18, -4), (0, -7), (18, -4), (-10, 11), (10, 11), (0, 26)):
        p.ink(p.oval(x, y, 2.2, 3.4), "#FBDDA0")
    for turn in (-66, -33, 0, 33, 66):
        p.felt(p.oval(*turned([(0, -11)], turn)[0] + np.array([0, -20]), 5.5, 11, turn), LEAF, round=2.5)


@patch
def cherries(p):
    for way in ([(-18, 12), (-6, -16), (12, -38)], [(20, 16), (20, -14), (12, -38)]):
        p.felt(p.line(way, 4, smooth=True), BROWN, round=1.5)
    p.felt(p.oval(-6, -33, 17, 8.5, 18), LEAF)
    for x, y in ((-20, 24), (21, 27)):
        p.glaze(p.oval(x, y, 17), RED, round=8)


@patch
def melon(p):
    slice_ = common(p.oval(0, -20, 45), p.box(0, 20, 100, 80, 0.1))
    p.felt(slice_, GREEN, round=3)
    p.felt(common(p.oval(0, -20, 38), p.box(0, 18.5, 100, 77, 0.1)), SNOW, round=1.5, shadow=0.1)
    p.felt(common(p.oval(0, -20, 34), p.box(0, 17.5, 100, 75, 0.1)), RED, round=1.5, shadow=0.1)
    for x, y in ((-18, -9), (0, -6), (18, -9), (-9, 3), (9, 3)):
        p.ink(p.oval(x, y, 2, 3.2), INK)


@patch
def ice_cream(p):
    cone = p.polygon([(-19, 2), (19, 2), (0, 45)], [3, 3, 5])
    p.felt(cone, HONEY, round=3)
    for at in (-14, -2, 10, 22, 34):
        for side in (-1, 1):
            p.ink(common(cone, p.line([(side * (30 - at), 44), (side * (-10 - at), -6)], 1.5)), BROWN, 0.55)
    for x, y, colour in ((-13, -8, PINK), (13, -8, "#A9D8C6"), (0, -26, "#FBE7BE")):
        p.felt(p.oval(x, y, 16), colour, round=6)
    p.glaze(p.oval(3, -41, 4.6), RED, round=3)


@patch
def doughnut(p):
    p.felt(cut(p.oval(0, 0, 43), p.oval(0, 0, 12)), HONEY, round=8)
    icing = p.blob(ring(14, np.tile([38, 33], 7)))
    p.felt(cut(icing, p.oval(0, 0, 16)), PINK, round=5, shadow=0.2)
    colours = (MUSTARD, BLUE, SNOW, GREEN)
    for number, (x, y) in enumerate(ring(11, np.tile([29, 22], 6)[:11])):
        p.felt(p.line(turned([(-2.5, 0), (2.5, 0)], 50 * number) + (x, y), 3.6), colours[number % 4], round=1.2,
               shadow=0.2)


@patch
def sweet(p):
    for side in (-1, 1):
        p.felt(p.polygon(np.array([(18, 0), (44, -20), (38, 0), (44, 20)]) * (side, 1), 4), MUSTARD)
    ball = p.oval(0, 0, 25)
    p.felt(ball, RED, round=7)
    for turn in (0, 60, 120, 180, 240, 300):
        p.ink(common(ball, p.polygon(turned([(0, 0), (12, -26), (24, -14)], turn), 0.1)), SNOW, 0.85)


# Treasures

@patch
def heart(p):
    p.felt(p.heart(0, 0, 42), RED, seam=SNOW, round=5)


@patch
def crown(p):
    p.felt(p.polygon([(-36, 32), (-43, -20), (-20, 0), (0, -34), (20, 0), (43, -20), (36, 32)], [6, 3, 4, 3, 4, 3, 6]),
           MUSTARD, round=5)
    for x, y, colour in ((-42, -22, RED), (0, -37, BLUE), (42, -22, RED)):
        p.glaze(p.oval(x * 0.95, y, 6), colour, round=4)
    for x, colour in ((-18, GREEN), (0, RED), (18, GREEN)):
        p.glaze(p.oval(x, 20, 5), colour, round=3)


@patch
def ribbon(p):
    for side in (-1, 1):
        p.felt(p.polygon(np.array([(2, 4), (16, 2), (30, 40), (17, 34), (9, 42)]) * (side, 1), 3), darker(PINK, 0.12))
        p.felt(p.polygon(np.array([(0, 0), (43, -30), (43, 18)]) * (side, 1), [3, 13, 13]), PINK, round=6)
    p.felt(p.box(0, -3, 19, 22, 8), RED, round=5)


@patch
def gem(p):
    p.glaze(p.polygon([(-24, -32), (24, -32), (44, -8), (0, 42), (-44, -8)], 4), "#66BFD0", round=3)
    for corners, tone in (([(-24, -32), (-12, -8), (-44, -8)], 0.25),
                          ([(-24, -32), (24, -32), (12, -8), (-12, -8)], 0.55),
                          ([(-12, -8), (12, -8), (0, 42)], 0.22)):
        p.ink(p.polygon(corners, 1), lighter("#66BFD0", tone))


@patch
def shell(p):
    """A cockle: ribs that fan out to a wavy rim."""
    for turn in (-68, 68, -34, 34, 0):
        rib = turned([(-4, 0), (4, 0), (17, -46), (0, -66), (-17, -46)], turn) * (0.78, 0.92) + (0, 25)
        p.felt(p.polygon(rib, [2, 2, 14, 14, 14]), VIOLET if abs(turn) == 34 else "#B9A4DE", round=5, shadow=0.25)
    p.felt(p.oval(0, 28, 15, 9), MUSTARD, round=4)


@patch
def starfish(p):
    p.felt(p.polygon(star_points(outer=46, inner=0.44, y=4), 14), ORANGE, round=7)
    for spot in ring(5, 26, middle=(0, 4)):
        p.ink(p.oval(*spot, 2.6), SNOW)
    _smile(p, 0, 3, 7, 2.4)


@patch
def snowflake(p):
    arms = []
    for turn in range(0, 360, 60):
        arms += [p.line(turned([(0, 0), (0, -40)], turn), 8),
                 p.line(turned([(-12, -35), (0, -23), (12, -35)], turn), 6.5)]
    p.felt(join(*arms), "#86C3E0", round=3.4)
    p.felt(p.oval(0, 0, 8), SNOW, round=3, shadow=0.2)


@patch
def robot(p):
    p.felt(p.line([(0, -26), (0, -38)], 4), STEEL, round=1.5)
    p.felt(p.oval(0, -39, 6), RED, round=3)
    p.felt(join(p.box(-38, 4, 10, 20, 4), p.box(38, 4, 10, 20, 4)), ORANGE)
    p.felt(p.box(0, 5, 70, 60, 13), "#8CC7CB", round=5)
    p.felt(p.box(0, 5, 52, 42, 9), SNOW, round=2, shadow=0.15)
    _smile(p, 0, 1, 11, 3.2)


@patch
def button(p):
    p.glaze(p.oval(0, 0, 42), TEAL, round=5)
    p.glaze(cut(p.oval(0, 0, 42), p.oval(0, 0, 31)), TEAL, round=5, shadow=0.3)
    for x, y in ((-8, -8), (8, -8), (-8, 8), (8, 8)):
        p.ink(p.oval(x, y, 4.4), darker(TEAL, 0.55))
    p.thread(p.line([(-8, -8), (8, 8)], 4), MUSTARD)
    p.thread(p.line([(8, -8), (-8, 8)], 4), MUSTARD)
