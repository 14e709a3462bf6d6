"""Shows a child what it can do: a felt glove that taps and drags, arrows, rings, glow. The finger tip of each hand lies
in the middle of its picture, so that a hint stands where the finger does."""
import numpy as np
from studio.colours import CREAM
from studio.cutout import BLUE, GREEN, ORANGE, join, piece
from studio.outlines import arrow_points, star_points, turned

GLOVE = "#F3C45C"
CUFF = "#E27F66"


# The hand. It comes from below right; (0, 0) is the tip of the finger.

LEAN = -28


def _hand(picture, forefinger, thumb, fist=(0, 0), curl=1.0):
    """forefinger, thumb: points along them; fist: where the curled fingers are moved; curl: how long they look."""
    def place(points):
        return turned(points, LEAN)

    x, y = fist
    picture.felt(picture.polygon(place(np.array([(4, 112), (62, 112), (65, 142), (1, 142)]) + fist), 8), CUFF, round=7)
    for rib in (12, 26, 40, 54):
        picture.sew(place([(rib + x, 119 + y), (rib + x, 137 + y)]), "#F9C9B6", 30, 1, 3)
    palm = picture.blob(place(np.array([(-8, 76), (20, 62), (58, 66), (74, 84), (70, 110), (40, 122), (8, 118),
                                        (-8, 100)]) + fist))
    picture.felt(join(palm, picture.line(place(forefinger), 29, smooth=True)), GLOVE, round=9)
    for left, top in ((59, 69), (31, 60)):
        finger = picture.line(place([(left + x, top + y), (left + x - 1, top + y + 22 * curl)]), 29)
        picture.felt(finger, GLOVE, round=8, shadow=0.4)
    picture.felt(picture.line(place(thumb), 27, smooth=True), GLOVE, round=8, shadow=0.4)
    picture.sticker(5)


@piece(312, 312)
def hand_point(picture):
    _hand(picture, [(0, 13), (0, 50), (2, 88)], [(18, 104), (-6, 98), (-25, 80)])


@piece(312, 312)
def hand_tap(picture):
    """Pressed down: all a little shorter, the thumb spread."""
    _hand(picture, [(0, 11), (5, 32), (4, 74)], [(18, 94), (-8, 91), (-30, 80)], fist=(1, -10), curl=0.85)


# Arrows

@piece(120, 120)
def arrow(picture):
    """Points down at a thing; it may bob."""
    picture.felt(picture.polygon(arrow_points(92, 88, 40, turn=90), 9), ORANGE, seam=CREAM, inset=7, round=5)
    picture.sticker(4.5)


@piece(200, 110)
def arrow_drag(picture):
    """A bow from left to right: from here to there."""
    bow = np.array([(-80, 28), (-50, -8), (-8, -22), (38, -6)])
    head = np.array([(82, 26), (24, 26), (62, -34)])
    picture.felt(join(picture.line(bow, 24, smooth=True), picture.polygon(head, 8)), GREEN, round=5)
    picture.sticker(4.5)


@piece(120, 120)
def arrow_turn(picture):
    head = picture.polygon([(48, -8), (2, -6), (32, 28)], 6)
    picture.felt(join(picture.arc(0, 0, 34, 100, 330, 19), head), BLUE, round=5)
    picture.sticker(4.5)


@piece(150, 150)
def here(picture):
    """A place that takes what the finger holds: a ring of stitches round a peg."""
    for turn in range(0, 360, 36):
        picture.felt(picture.arc(0, 0, 54, turn, turn + 21, 14), ORANGE, round=4)
    picture.sticker(4)


@piece(150, 150)
def mix(picture):
    """What the finger holds becomes something new here: a bowl with a spoon, and a star above."""
    picture.wood(picture.line([(12, 8), (44, -48)], 11), "#D69B60")
    picture.felt(picture.polygon(star_points(outer=24, x=-14, y=-34, turn=-10), 5), "#F2C263", round=5)
    picture.felt(picture.polygon([(-54, 0), (54, 0), (30, 54), (-30, 54)], [3, 3, 30, 30]), BLUE, round=10)
    picture.felt(picture.box(0, 0, 120, 16, 8), "#8DBEDB", round=6)
    picture.felt(picture.heart(0, 28, 13), CREAM, round=3, shadow=0.3)
    picture.sticker(4.5)


# Light. White with soft edges, for the game to tint; no felt.

def _light(picture, strength):
    picture.colour[:] = 1
    picture.alpha = np.clip(strength, 0, 1).astype(np.float32)


def _distance(picture):
    rows, columns = picture.size
    y, x = np.mgrid[0:rows, 0:columns]
    return np.hypot(x + 0.5 - columns / 2, y + 0.5 - rows / 2) / picture.scale


def _soft(distance, width):
    return np.exp(-(distance / width) ** 2)


@piece(128, 128, 1)
def ring_light(picture):
    """Grows from a tap."""
    away = _distance(picture) - 50
    _light(picture, 0.95 * _soft(away, 4) + 0.35 * _soft(away, 9) * (away < 0) + 0.35 * _soft(away, 5) * (away >= 0))


@piece(128, 128, 1)
def glow(picture):
    """Behind what matters."""
    _light(picture, np.clip(1 - _distance(picture) / 62, 0, 1) ** 1.7)


@piece(256, 256, 1)
def rays(picture):
    """Turns slowly behind a reward."""
    rows, columns = picture.size
    y, x = np.mgrid[0:rows, 0:columns]
    angle = np.arctan2(y - rows / 2, x - columns / 2)
    beam = np.clip(np.cos(angle * 12) * 3 + 0.5, 0, 1)
    fading = np.clip(1 - _distance(picture) / 124, 0, 1) ** 1.2 * np.clip(_distance(picture) / 20, 0, 1)
    _light(picture, 0.8 * beam * fading)


@piece(128, 64, 1)
def shadow(picture):
    """Below dolls and things that are held: multiplied or blended, already dark."""
    rows, columns = picture.size
    y, x = np.mgrid[0:rows, 0:columns]
    away = np.hypot((x + 0.5) / columns * 2 - 1, (y + 0.5) / rows * 2 - 1)
    picture.colour[:] = (0.27, 0.14, 0.12)
    picture.alpha = (np.clip(1 - away, 0, 1) ** 1.25 * 0.62).astype(np.float32)


@piece(64, 64, 1)
def sparkle(picture):
    rows, columns = picture.size
    y, x = np.mgrid[0:rows, 0:columns]
    u, v = (np.abs((field + 0.5) / length * 2 - 1) for field, length in ((x, columns), (y, rows)))
    star = np.clip(1 - (u ** 0.5 + v ** 0.5), 0, 1) * 3.2
    _light(picture, star + 0.8 * _soft(_distance(picture), 7))
