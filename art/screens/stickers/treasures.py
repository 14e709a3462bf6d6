"""Stickers of treasures."""
import numpy as np
from studio.colours import MUSTARD, darker, lighter
from studio.cutout import BLUE, GREEN, ORANGE, PINK, RED, STEEL, TEAL, VIOLET, cut, join
from studio.outlines import ring, star_points, turned
from screens.stickers._patch import SNOW, smile, patch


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
    smile(p, 0, 3, 7, 2.4)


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
    smile(p, 0, 1, 11, 3.2)


@patch
def button(p):
    p.glaze(p.oval(0, 0, 42), TEAL, round=5)
    p.glaze(cut(p.oval(0, 0, 42), p.oval(0, 0, 31)), TEAL, round=5, shadow=0.3)
    for x, y in ((-8, -8), (8, -8), (-8, 8), (8, 8)):
        p.ink(p.oval(x, y, 4.4), darker(TEAL, 0.55))
    p.thread(p.line([(-8, -8), (8, 8)], 4), MUSTARD)
    p.thread(p.line([(8, -8), (-8, 8)], 4), MUSTARD)
