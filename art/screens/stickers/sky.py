"""Stickers of what is in the sky."""
import numpy as np
from studio.colours import MUSTARD
from studio.cutout import BLUE, GREEN, INK, ORANGE, RED, VIOLET, common, cut, join
from studio.outlines import ring, star_points, turned
from screens.stickers._patch import SNOW, smile, patch


@patch
def sun(p):
    for number, spot in enumerate(ring(10, 34)):
        p.felt(p.polygon(turned([(0, -11), (7, 4), (-7, 4)], number * 36) + spot, 3), ORANGE, round=2.5)
    p.felt(p.oval(0, 0, 28), MUSTARD, round=5)
    smile(p, 0, -3, 9)


@patch
def moon(p):
    p.felt(cut(p.oval(-3, 0, 41), p.oval(19, -6, 32)), MUSTARD, seam=SNOW, round=5)
    p.ink(p.arc(-24, 6, 4.5, 20, 160, 2.4), INK)
    p.ink(p.oval(-27, 16, 4, 3), RED, 0.4)
    p.felt(p.polygon(star_points(outer=14, x=22, y=-4), 3), SNOW, round=2.5)


@patch
def cloud(p):
    p.felt(join(p.oval(-22, 8, 20), p.oval(22, 8, 20), p.oval(0, -8, 26), p.box(0, 16, 60, 24, 11)), "#B9DCEC", round=7)
    smile(p, 0, 3, 10)


@patch
def rainbow(p):
    for radius, colour in ((40, RED), (32.5, ORANGE), (25, MUSTARD), (17.5, GREEN), (10, BLUE)):
        p.felt(p.arc(0, 14, radius, 180, 360, 8.4), colour, round=2.6, shadow=0.2)
    for side in (-1, 1):
        p.felt(join(p.oval(side * 34, 21, 10), p.oval(side * 22, 22, 9), p.oval(side * 28, 15, 9)), SNOW, round=4)


@patch
def star(p):
    p.felt(p.polygon(star_points(outer=45, y=4), 8), MUSTARD, seam=SNOW, round=5)
    smile(p, 0, 1, 8)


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
