"""Shapes for the gate for grown-ups, who find the one that is named in words. They are white: the game colours them, and
loads them by these names."""
from studio.cutout import piece

part = piece(100, 100, 1.6)


def _white(p, shape):
    p.colour[:], p.alpha = 1, shape


@part
def Triangle(p):
    _white(p, p.polygon([(0, -40), (44, 36), (-44, 36)], 8))


@part
def Square(p):
    _white(p, p.box(0, 0, 76, 76, 8))


@part
def Circle(p):
    _white(p, p.oval(0, 0, 42))


@part
def Heart(p):
    _white(p, p.heart(0, 0, 43))
