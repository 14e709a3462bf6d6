"""What hangs in the sky of the start screen, on threads."""
import numpy as np
from studio.colours import CORAL
from studio.cutout import cut, piece
from studio.outlines import star_points
from studio.recipe import picture


@piece(300, 300)
def moon(p):
    """Cut from two sheets of paper; it smiles in its sleep."""
    p.paper(cut(p.oval(-8, 0, 138), p.oval(66, -30, 104)), "#FFF3D6", shadow=0.45)
    p.paper(cut(p.oval(-8, 0, 126), p.oval(66, -30, 116)), "#F8D47C", shadow=0.3)
    p.ink(p.arc(-78, 14, 15, 20, 160, 6.4), "#6B4A3E")
    p.ink(p.oval(-88, 46, 15, 10), CORAL, 0.5)
    p.ink(p.arc(-50, 50, 15, 55, 165, 6), "#6B4A3E")


@piece(60, 60)
def moon_eye(p):
    """For a moment it looks who has touched it: lies over its closed eye."""
    p.paper(p.oval(0, 0, 25, 22), "#F8D47C", shadow=0)
    p.ink(p.oval(0, 1, 13, 16), "#4A3534")
    p.ink(p.oval(-4, -5, 4.5, 5), "#FFFFFF")
    p.ink(p.oval(4, 7, 2.2), "#FFFFFF", 0.7)


@piece(90, 90)
def star(p):
    p.paper(p.polygon(star_points(outer=42, y=3), 9), "#FFF3D6", shadow=0.45)
    p.paper(p.polygon(star_points(outer=33, y=3), 7), "#FBE2A0", shadow=0.25)


@picture
def thread():
    """Soft at its sides: a long one that leans would show steps."""
    return np.stack([np.ones((8, 8))] * 3 + [np.tile([0, .25, .75, 1, 1, .75, .25, 0], (8, 1))], 2)
