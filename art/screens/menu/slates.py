"""The slate itself: wiped clean, and in the cloud of chalk between two pictures."""
import numpy as np
from scipy import ndimage
from studio.cutout import piece, spread
from screens.menu._slate import CHALK, HEIGHT, SLATE, WIDTH

SIZE = 256                                     # square, as most pictures in rooms: the device needs no program of its own


def stretched(points):
    """From the slate's own shape into the square."""
    return [(x * SIZE / WIDTH, y * SIZE / HEIGHT) for x, y in points]


def smears(picture, shapes, strength):
    """Chalk that a sponge has drawn out."""
    grain = spread(ndimage.gaussian_filter(picture.chance.random(picture.size), (1.2 * picture.scale, 6 * picture.scale)))
    for shape in shapes:
        picture.ink(picture.softened(shape, 4) * np.clip(.8 + .35 * grain, .1, 1), CHALK, strength)


@piece(SIZE, SIZE, 1, endless=True)
def clean(p):
    p.felt(p.box(0, 0, SIZE + 40, SIZE + 40, 1), SLATE, round=1, shadow=0, fibres=.08)
    smears(p, [p.line(stretched([(-90, 40), (-20, 22), (50, 44), (96, 26)]), 40, smooth=True)], .045)
    smears(p, [p.line(stretched([(-80, -46), (0, -30), (84, -52)]), 30, smooth=True)], .04)


@piece(SIZE, SIZE, 1, endless=True)
def wiped(p):
    p.felt(p.box(0, 0, SIZE + 40, SIZE + 40, 1), SLATE, round=1, shadow=0, fibres=.08)
    swing = [(-92, 50), (-50, -50), (-20, 46), (14, -48), (46, 44), (90, -46)]
    smears(p, [p.line(stretched(swing), 44, smooth=True)], .42)
    smears(p, [p.line(stretched([(-70, -8), (0, 10), (70, -6)]), 60, smooth=True)], .3)
