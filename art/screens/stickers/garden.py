"""Stickers of what grows in the garden."""
import numpy as np
from studio.colours import CORAL, CREAM, LEAF, MUSTARD, darker
from studio.cutout import BLUE, GREEN, INK, PINK, RED, VIOLET, common, mirrored
from studio.outlines import ring, turned
from screens.stickers._patch import SNOW, smile, patch


@patch
def flower(p):
    for spot in ring(5, 25):
        p.felt(p.oval(*spot, 18), PINK, round=6)
    p.felt(p.oval(0, 0, 14), MUSTARD, round=5)
    smile(p, 0, -1, 5, 1.8)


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
        p.felt(p.blob(turned(np.array([(0, 1), (9, -9), (18, -20), (17, -32), (7, -35), (0, -28), (-7, -35), (-17, -32),
                                       (-18, -20), (-9, -9)]), turn + 45)), GREEN, round=5)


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
