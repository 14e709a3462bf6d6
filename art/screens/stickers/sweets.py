"""Stickers of sweet things."""
import numpy as np
from studio.colours import HONEY, LEAF, MUSTARD
from studio.cutout import BLUE, BROWN, GREEN, INK, PINK, RED, common, cut
from studio.outlines import ring, turned
from screens.stickers._patch import SNOW, patch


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
