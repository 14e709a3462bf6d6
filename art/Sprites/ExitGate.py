"""What is printed on the T-shirts (screens/gate/shirt) of the gate for grown-ups, who find the one that is named in words.
The game loads the pictures by these names."""
import numpy as np
from studio.colours import LEAF, MUSTARD
from studio.cutout import BLUE, BROWN, ORANGE, PINK, RED, join, mirrored, piece
from studio.outlines import ring, star_points, turned

printed = piece(100, 100, 1.28)


def _print(p, shape, colour):
    p.lay(shape, colour, round=1, height=0, shadow=0)


@printed
def Apple(p):
    _print(p, p.line([(0, -18), (4, -40)], 6), BROWN)
    _print(p, p.oval(17, -35, 14, 7, -24), LEAF)
    _print(p, mirrored(p.blob([(0, -18), (14, -25), (33, -17), (37, 5), (26, 31), (9, 40), (0, 36), (-6, 8)])), RED)


@printed
def Cloud(p):
    _print(p, join(p.oval(-23, 8, 19), p.oval(23, 8, 19), p.oval(0, -8, 25), p.box(0, 15, 60, 24, 11)), BLUE)


@printed
def Flower(p):
    _print(p, join(*(p.oval(*spot, 17) for spot in ring(5, 25))), PINK)
    _print(p, p.oval(0, 0, 13), MUSTARD)


@printed
def Heart(p):
    _print(p, p.heart(0, 0, 41), RED)


@printed
def House(p):
    _print(p, p.box(0, 17, 56, 46, 3), MUSTARD)
    _print(p, p.polygon([(0, -42), (44, -2), (-44, -2)], 5), RED)
    _print(p, p.box(0, 26, 16, 28, 3), BROWN)


@printed
def Leaf(p):
    _print(p, p.polygon([(30, -40), (24, 22), (-26, 32), (-20, -26)], [3, 40, 4, 40]), LEAF)
    _print(p, p.line([(22, -30), (-6, 8), (-34, 40)], 4, smooth=True), "#4F7A42")


@printed
def Airplane(p):
    side = np.array([(0, -47), (8, -34), (9, -14), (46, 10), (46, 20), (9, 10), (7, 26), (20, 36), (20, 43), (0, 38)])
    outline = np.concatenate([side, side[-2:0:-1] * (-1, 1)])
    _print(p, p.polygon(turned(outline, 45), 3), BLUE)


@printed
def Star(p):
    _print(p, p.polygon(star_points(outer=45, y=4), 5), MUSTARD)


@printed
def Sun(p):
    for angle in range(0, 360, 45):
        _print(p, p.line(ring(1, 30, angle)[0] * np.array([[1.0], [1.4]]), 8), ORANGE)
    _print(p, p.oval(0, 0, 22), MUSTARD)
