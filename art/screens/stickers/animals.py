"""Stickers of animals."""
import numpy as np
from studio.colours import darker
from studio.cutout import BLUE, INK, ORANGE, PINK, RED, TEAL, common, join
from screens.stickers._patch import NIGHT, SNOW, smile, patch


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
    smile(p, 0, -4, 7, 2.4)
    for side in (-1, 1):
        p.ink(p.polygon(np.array([(1.5, 5), (5, 4), (3.5, 9)]) * (side, 1), 0.5), SNOW)


@patch
def paw(p):
    for x, y, turn in ((-30, -6, -28), (-11, -27, -8), (11, -27, 8), (30, -6, 28)):
        p.felt(p.oval(x, y, 10.5, 13, turn), PINK, round=5)
    p.felt(p.blob([(0, -4), (18, 8), (27, 26), (14, 37), (0, 33), (-14, 37), (-27, 26), (-18, 8)]), PINK, round=6)
