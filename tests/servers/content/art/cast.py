"""Who plays in the maker's other games: figures cut from felt and paper, each on a picture of its own, so that films
can move them. Units as in studio/cutout.py."""
import numpy as np
from studio.colours import CORAL, CREAM, HONEY, LEAF, MINT, MUSTARD, ROSE, darker, lighter
from studio.cutout import BLUE, BROWN, GREEN, INK, ORANGE, PINK, RED, STEEL, TEAL, VIOLET, Picture, common, cut, join
from studio.outlines import star_points

PIXELS = 2          # of a figure for each unit
CAST = {}


def figure(width, height):
    """A recipe: draw(picture); becomes an image that is made once."""
    def declare(draw):
        def make():
            if draw.__name__ not in CAST:
                picture = Picture(width, height, PIXELS)
                draw(picture)
                picture.ground(0.26, 1, 3, 2.4)
                CAST[draw.__name__] = picture.image().convert("RGBA")
            return CAST[draw.__name__]
        make.draw = draw
        return make
    return declare


def face(p, x, y, size=1.0, smile=1.0, cheeks=CORAL, apart=11):
    """Two eyes with a light in them, cheeks and a mouth."""
    for side in (-1, 1):
        p.ink(p.oval(x + side * apart * size, y, 4.6 * size, 5.8 * size), INK)
        p.ink(p.oval(x + side * apart * size - 1.5 * size, y - 2 * size, 1.6 * size), "#FFFFFF")
        p.ink(p.softened(p.oval(x + side * (apart + 8) * size, y + 8 * size, 4.6 * size, 3.2 * size), 0.8), cheeks, 0.7)
    p.ink(p.arc(x, y + 5 * size, 5.2 * size * smile, 25, 155, 2.2 * size), INK)


# Puddle Post

@figure(190, 170)
def snail(p):
    """Brings letters, with a cap and a bag."""
    body = p.blob([(-76, 62), (-70, 30), (-62, -2), (-44, -10), (-30, 4), (-26, 34), (10, 44), (56, 48), (82, 66),
                   (40, 70), (-40, 70)])
    for x, y in ((-64, -44), (-38, -46)):
        p.felt(p.line([(x + (4 if x < -50 else -4), 0), (x, y)], 6), lighter(MUSTARD, 0.1), round=3)
        p.felt(p.oval(x, y, 6.5), lighter(MUSTARD, 0.25), round=4)
    p.felt(body, "#F4CE86", round=9)
    p.felt(p.oval(20, 10, 48, 46), "#D98A6A", round=12)
    spiral = [(20 + r * np.cos(a), 12 + r * np.sin(a))
              for a, r in zip(np.linspace(0.4, 13.2, 60), np.linspace(3, 38, 60))]
    p.felt(p.line(spiral, 7, smooth=True), "#F3C0A0", round=3, shadow=0.25)
    face(p, -51, 16, 0.95, apart=9)
    cap = join(p.box(-51, -14, 40, 15, 7), p.oval(-51, -17, 17, 12))
    p.felt(cap, BLUE, round=5)
    p.felt(p.box(-60, -7, 34, 7, 3), darker(BLUE, 0.25), round=3)
    letter(p, -20, 52, 0.52, -9)


def letter(p, x, y, size=1.0, turn=0):
    """An envelope that a heart closes."""
    def at(points):
        a = np.radians(turn)
        points = np.asarray(points, float) * size
        return np.stack([points[:, 0] * np.cos(a) - points[:, 1] * np.sin(a) + x,
                         points[:, 0] * np.sin(a) + points[:, 1] * np.cos(a) + y], 1)
    p.paper(p.polygon(at([(-38, -25), (38, -25), (38, 25), (-38, 25)]), 4 * size), "#FFF7E6", shadow=0.6)
    p.ink(p.line(at([(-36, 23), (-9, 2)]), 1.5 * size), "#D9BFA2")
    p.ink(p.line(at([(36, 23), (9, 2)]), 1.5 * size), "#D9BFA2")
    p.paper(p.polygon(at([(-38, -25), (38, -25), (0, 8)]), 4 * size), "#FFEFD2", shadow=0.5)
    p.felt(p.heart(*at([(0, 3)])[0], 11 * size), RED, round=3 * size)


@figure(110, 86)
def post(p):
    letter(p, 0, 0, 1.15, -6)


@figure(60, 70)
def drop(p):
    shape = p.blob([(0, -28), (12, -4), (17, 10), (0, 24), (-17, 10), (-12, -4)])
    p.glaze(shape, "#7FB9DA", round=8)


@figure(90, 130)
def letterbox(p):
    """A mushroom with a slot."""
    p.felt(p.polygon([(-16, -14), (16, -14), (21, 56), (-21, 56)], 8), "#FBEBD0", round=7)
    cap = common(p.oval(0, 0, 41, 52), p.box(0, -29, 100, 58, 5))
    p.felt(cap, RED, round=9)
    for x, y, size in ((-20, -18, 7), (4, -34, 8), (24, -14, 6)):
        p.felt(p.oval(x, y, size), CREAM, round=3, shadow=0.2)
    p.sunken(p.box(0, 20, 25, 7, 3), INK)


# Beetle Garage

@figure(180, 130)
def car(p):
    """A ladybird with a windscreen; its wheels are buttons of their own."""
    shell = common(p.oval(4, 30, 76, 72), p.box(0, -10, 180, 82, 4))
    p.felt(shell, RED, seam="#F6B3A4", inset=5, round=12)
    p.glaze(common(p.grown(shell, -12), p.box(-26, -14, 40, 34, 10)), "#CDE9EF", round=5)
    for x, y, size in ((16, -16, 10), (44, 0, 11), (18, 14, 8)):
        p.felt(p.oval(x, y, size), "#5A4650", round=4, shadow=0.2)
    p.felt(p.box(2, 34, 138, 13, 6), "#F2C263", round=5)
    for x, y in ((-58, -30), (-76, -28)):
        p.felt(p.line([(-64, -4), (x, y)], 3.4), "#6E5A66", round=2)
        p.felt(p.oval(x, y, 4.6), MUSTARD, round=3)
    p.felt(p.oval(-62, 10, 23, 22), "#6E5A66", round=8)
    for x in (-71, -55):
        p.ink(p.oval(x, 6, 5.6, 6.4), CREAM)
    face(p, -63, 7, 0.72, cheeks=ROSE, apart=11)


@figure(64, 64)
def wheel(p):
    p.felt(p.oval(0, 0, 27), "#4C5E70", round=6)
    p.glaze(p.oval(0, 0, 18), MUSTARD, round=5)
    for x in (-5, 5):
        for y in (-5, 5):
            p.sunken(p.oval(x, y, 2.6), "#8C5C2A")


@figure(130, 150)
def mechanic(p):
    """A small green beetle with a spanner."""
    for side in (-1, 1):
        p.felt(p.line([(side * 9, -40), (side * 20, -64)], 4, smooth=True), "#4B6B57", round=2)
        p.felt(p.oval(side * 20, -64, 5), MUSTARD, round=3)
        p.felt(p.line([(side * 14, 46), (side * 16, 64)], 9), "#4B6B57", round=4)
    spanner = join(p.line([(46, 26), (46, -28)], 8), cut(p.oval(46, -34, 13), p.box(46, -45, 9, 22, 1)))
    p.felt(spanner, STEEL, round=4)
    p.felt(p.line([(24, 10), (46, 8)], 10), "#4B6B57", round=4)
    p.felt(p.line([(-24, 10), (-42, 24)], 10), "#4B6B57", round=4)
    p.felt(p.oval(0, 16, 34, 38), "#7DB99A", round=11)
    p.felt(join(p.box(0, 28, 44, 34, 9), p.box(-14, 6, 7, 20, 2), p.box(14, 6, 7, 20, 2)), BLUE, seam=CREAM, inset=3)
    p.felt(p.oval(0, -26, 31, 26), "#8CC8A8", round=9)
    face(p, 0, -26, 1.05)


# Moon Laundry

@figure(190, 190)
def moon(p):
    p.felt(p.oval(0, 0, 80), "#F6D27C", seam=CREAM, inset=8, round=16)
    for x, y, size in ((-42, -38, 11), (46, -30, 8), (36, 46, 12)):
        p.ink(p.softened(p.oval(x, y, size), 1), "#E9BB5E", 0.8)
    face(p, 0, 2, 2.0)
    p.felt(join(p.box(0, -64, 96, 17, 8), p.oval(0, -74, 36, 18)), "#F2A9B5", round=6)
    for x in (-27, 0, 27):
        p.felt(p.oval(x, -65, 4), CREAM, round=2, shadow=0.2)


def _cloud(p, colour):
    puffs = join(p.oval(-38, 12, 25), p.oval(-12, -6, 31), p.oval(24, 0, 28), p.oval(46, 16, 19),
                 p.box(2, 22, 104, 28, 14))
    p.felt(puffs, colour, round=12, fibres=0.08)


@figure(150, 100)
def clean_cloud(p):
    _cloud(p, "#FFFFFF")
    face(p, 4, 6, 1.0)


@figure(150, 100)
def pink_cloud(p):
    _cloud(p, "#F7CCD4")
    face(p, 4, 6, 1.0)


@figure(150, 100)
def blue_cloud(p):
    _cloud(p, "#C6DFF1")
    face(p, 4, 6, 1.0, smile=0.8)


@figure(26, 50)
def peg(p):
    p.wood(join(p.box(-3.4, 2, 6, 36, 2), p.box(3.4, 2, 6, 36, 2), p.oval(0, -14, 7)), HONEY, upright=True, round=3)


@figure(50, 50)
def bubble(p):
    p.glaze(p.oval(0, 0, 17), "#E3F2FA", round=13)
    p.ink(p.arc(0, 0, 11, 190, 260, 3), "#FFFFFF")


@figure(150, 110)
def tub(p):
    p.felt(join(*(p.oval(x, -26 + 5 * abs(x) / 40, 17) for x in range(-45, 46, 18))), "#FFFFFF", round=8)
    p.wood(p.polygon([(-62, -20), (62, -20), (52, 42), (-52, 42)], 7), "#B98AA0", upright=True, round=5)
    for y in (-8, 28):
        p.felt(p.box(0, y, 119 - (y + 8) * 0.33, 7, 2), MUSTARD, round=2.5)


# Sock Library

def _sock(p, colour, stripes, smile=1.0):
    leg = p.polygon([(-24, -58), (20, -58), (20, 10), (46, 30), (44, 56), (-8, 56), (-26, 32)], 17)
    p.felt(leg, colour, round=9)
    for y in (-38, -26):
        p.felt(common(leg, p.box(-2, y, 80, 6.5, 1)), stripes, round=2, shadow=0.15)
    p.felt(common(leg, p.oval(46, 46, 24)), stripes, round=6, shadow=0.2)
    p.felt(p.box(-2, -57, 52, 15, 6), stripes, round=5)
    face(p, -3, -4, 1.0, smile)


@figure(120, 140)
def red_sock(p):
    _sock(p, "#E58775", "#FFF1D8")


@figure(120, 140)
def blue_sock(p):
    _sock(p, "#7FAED0", "#F6CB73")


@figure(120, 140)
def green_sock(p):
    _sock(p, "#8DC0A0", "#F2A9B5")


@figure(110, 90)
def book(p):
    """Open, with a picture in it."""
    p.felt(p.box(0, 6, 96, 60, 6), VIOLET, round=4)
    for side in (-1, 1):
        p.paper(p.polygon([(0, -24), (side * 42, -28), (side * 42, 27), (0, 31)], 3), "#FFF7E6", shadow=0.3)
    for y in (-12, -2, 8, 18):
        p.ink(p.line([(10, y), (34, y - 1)], 2.2), "#C9B29A")
    p.felt(p.polygon(star_points(5, 12, 0.5, -21, 0), 2), MUSTARD, round=2)


# Button Band

def _button(p, colour, holes, size=46):
    p.glaze(p.oval(0, 0, size), colour, round=9)
    p.sunken(p.oval(0, 0, size - 11), lighter(colour, 0.18), fibres=0, depth=1.6)
    for x in (-7, 7):
        p.sunken(p.oval(x * 1.5, -13, 4.4, 5.4), holes)
    for side in (-1, 1):
        p.ink(p.softened(p.oval(side * 21, 2, 5, 3.6), 0.8), CORAL, 0.65)
    p.ink(p.arc(0, 1, 9, 20, 160, 3), holes)


@figure(110, 110)
def red_button(p):
    _button(p, "#E2706A", "#6A2F36")


@figure(110, 110)
def blue_button(p):
    _button(p, "#79AED2", "#2F4C66")


@figure(110, 110)
def yellow_button(p):
    _button(p, "#F2C263", "#7A5220")


@figure(130, 100)
def drum(p):
    p.felt(p.box(0, 10, 94, 52, 10), TEAL, round=6)
    p.sew([(-46 + 92 * i / 10, -10 if i % 2 else 30) for i in range(11)], CREAM, 60, 0.1, 2.4)
    for y in (-14, 33):
        p.felt(p.box(0, y, 104, 10, 5), MUSTARD, round=4)
    p.felt(p.oval(0, -19, 50, 11), CREAM, round=4)


@figure(120, 150)
def guitar(p):
    """A needle case with strings."""
    p.wood(p.box(0, -32, 12, 66, 3), "#8F5E3C", upright=True, round=3)
    p.felt(p.box(0, -58, 20, 13, 4), MUSTARD, round=4)
    p.wood(join(p.oval(0, 30, 33, 28), p.oval(0, 4, 24, 20)), "#E2A365", round=6)
    p.sunken(p.oval(0, 16, 9), "#6B4428")
    for x in (-3, 0, 3):
        p.ink(p.line([(x, -56), (x, 40)], 1), CREAM)


@figure(60, 80)
def note(p):
    flag = p.line([(3, -24), (17, -12), (15, 2)], 5, True)
    p.felt(join(p.oval(-8, 22, 12, 9, -18), p.line([(3, 20), (3, -24)], 5), flag), VIOLET, round=4)


# Acorn Balloon

@figure(240, 250)
def balloon(p):
    """A leaf-green balloon of felt stripes."""
    shape = p.blob([(0, -112), (66, -90), (92, -36), (72, 26), (26, 84), (-26, 84), (-72, 26), (-92, -36), (-66, -90)])
    p.felt(shape, "#F2C263", round=18)
    for x, width, colour in ((0, 34, RED), (-58, 22, "#8FCBB0"), (58, 22, "#8FCBB0")):
        low, narrow = x * 0.3, width * 0.35
        gore = p.blob([(0, -114), (x + width, -36), (low + narrow, 88), (low - narrow, 88), (x - width, -36)])
        p.felt(common(shape, gore), colour, round=7, shadow=0.2)
    p.stitches(shape, CREAM, 6)
    p.felt(p.box(0, 86, 60, 12, 5), BROWN, round=4)


@figure(150, 190)
def squirrel(p):
    """Sits in half an acorn."""
    p.felt(p.blob([(34, 50), (24, 10), (34, -30), (60, -44), (66, -16), (52, -4), (58, 30)]), "#C9744A", round=10)
    p.felt(p.oval(0, 18, 28, 36), "#DB8A58", round=9)
    p.felt(p.oval(0, 24, 17, 26), "#FBE6C8", round=7, shadow=0.15)
    for side in (-1, 1):
        p.felt(p.polygon([(side * 12, -50), (side * 26, -78), (side * 33, -44)], 5), "#C9744A", round=5)
    p.felt(p.oval(0, -32, 36, 29), "#DB8A58", round=10)
    p.felt(p.oval(0, -22, 20, 14), "#FBE6C8", round=6, shadow=0.1)
    face(p, 0, -36, 1.2, apart=13)
    p.felt(p.oval(0, -28, 4, 3), INK, round=2, shadow=0)
    acorn = common(p.oval(0, 36, 52, 48), p.box(0, 62, 130, 56, 4))
    p.wood(acorn, "#C68E55", round=9)
    p.felt(p.box(0, 36, 112, 18, 8), "#8F5E3C", seam="#D9AE7C", inset=4, round=6)


# For all places

@figure(130, 70)
def far_cloud(p):
    p.felt(join(p.oval(-30, 8, 18), p.oval(-4, -4, 22), p.oval(28, 6, 18), p.box(0, 16, 84, 18, 9)), "#FFFFFF", round=9,
           fibres=0.05)


@figure(60, 110)
def blade(p):
    for x, turn in ((-9, -14), (0, 2), (10, 16)):
        p.felt(p.oval(x, 16, 5, 32, turn), LEAF if x else GREEN, round=3)
