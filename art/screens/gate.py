"""Pictures of the gate for grown-ups, who find the one that is named in words. The four shapes are white: the game
colours them. The others are printed on a T-shirt."""
import numpy as np
from studio.colours import LEAF, MUSTARD
from studio.cutout import BLUE, BROWN, FELT, ORANGE, PINK, RED, join, mirrored, piece
from studio.outlines import ring, star_points, turned

part = piece(100, 100, 1.6)


def _white(p, shape):
    p.colour[:], p.alpha = 1, shape


@part
def triangle(p):
    _white(p, p.polygon([(0, -40), (44, 36), (-44, 36)], 8))


@part
def square(p):
    _white(p, p.box(0, 0, 76, 76, 8))


@part
def circle(p):
    _white(p, p.oval(0, 0, 42))


@part
def heart(p):
    _white(p, p.heart(0, 0, 43))


@part
def shirt(p):
    """Empty."""
    body = p.polygon([(-17, -42), (-9, -42), (0, -35), (9, -42), (17, -42), (46, -22), (36, -1), (27, -7), (28, 42),
                      (-28, 42), (-27, -7), (-36, -1), (-46, -22)], [3, 2, 9, 2, 3, 6, 5, 2, 6, 6, 2, 5, 6])
    p.felt(body, "#FFFBF0", seam=None, round=4, fibres=0.06)
    p.sew([(-24, 37), (24, 37)], FELT["coral"])
    p.ground()


printed = piece(100, 100, 1.28)


def _print(p, shape, colour):
    p.lay(shape, colour, round=1, height=0, shadow=0)


@printed
def shirt_apple(p):
    _print(p, p.line([(0, -18), (4, -40)], 6), BROWN)
    _print(p, p.oval(17, -35, 14, 7, -24), LEAF)
    _print(p, mirrored(p.blob([(0, -18), (14, -25), (33, -17), (37, 5), (26, 31), (9, 40), (0, 36), (-6, 8)])), RED)


@printed
def shirt_cloud(p):
    _print(p, join(p.oval(-23, 8, 19), p.oval(23, 8, 19), p.oval(0, -8, 25), p.box(0, 15, 60, 24, 11)), BLUE)


@printed
def shirt_flower(p):
    _print(p, join(*(p.oval(*spot, 17) for spot in ring(5, 25))), PINK)
    _print(p, p.oval(0, 0, 13), MUSTARD)


@printed
def shirt_heart(p):
    _print(p, p.heart(0, 0, 41), RED)


@printed
def shirt_house(p):
    _print(p, p.box(0, 17, 56, 46, 3), MUSTARD)
    _print(p, p.polygon([(0, -42), (44, -2), (-44, -2)], 5), RED)
    _print(p, p.box(0, 26, 16, 28, 3), BROWN)


@printed
def shirt_leaf(p):
    _print(p, p.polygon([(30, -40), (24, 22), (-26, 32), (-20, -26)], [3, 40, 4, 40]), LEAF)
    _print(p, p.line([(22, -30), (-6, 8), (-34, 40)], 4, smooth=True), "#4F7A42")


@printed
def shirt_airplane(p):
    side = np.array([(0, -47), (8, -34), (9, -14), (46, 10), (46, 20), (9, 10), (7, 26), (20, 36), (20, 43), (0, 38)])
    outline = np.concatenate([side, side[-2:0:-1] * (-1, 1)])
    _print(p, p.polygon(turned(outline, 45), 3), BLUE)


@printed
def shirt_star(p):
    _print(p, p.polygon(star_points(outer=45, y=4), 5), MUSTARD)


@printed
def shirt_sun(p):
    for angle in range(0, 360, 45):
        _print(p, p.line(ring(1, 30, angle)[0] * np.array([[1.0], [1.4]]), 8), ORANGE)
    _print(p, p.oval(0, 0, 22), MUSTARD)
