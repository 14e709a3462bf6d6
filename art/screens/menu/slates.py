"""The slate itself: wiped clean, and in the cloud of chalk between two pictures."""
import numpy as np
from scipy import ndimage
from studio.cutout import piece, spread
from screens.menu._slate import CHALK, HEIGHT, SLATE, WIDTH


def smears(picture, shapes, strength):
    """Chalk that a sponge has drawn out."""
    grain = spread(ndimage.gaussian_filter(picture.chance.random(picture.size), (1.2 * picture.scale, 6 * picture.scale)))
    for shape in shapes:
        picture.ink(picture.softened(shape, 4) * np.clip(.8 + .35 * grain, .1, 1), CHALK, strength)


@piece(WIDTH, HEIGHT, 1, bleeds=True)
def clean(p):
    p.felt(p.box(0, 0, WIDTH + 40, HEIGHT + 40, 1), SLATE, round=1, shadow=0, fibres=.08)
    smears(p, [p.line([(-90, 40), (-20, 22), (50, 44), (96, 26)], 40, smooth=True)], .045)
    smears(p, [p.line([(-80, -46), (0, -30), (84, -52)], 30, smooth=True)], .04)


@piece(WIDTH, HEIGHT, 1, bleeds=True)
def wiped(p):
    p.felt(p.box(0, 0, WIDTH + 40, HEIGHT + 40, 1), SLATE, round=1, shadow=0, fibres=.08)
    swing = [(-92, 50), (-50, -50), (-20, 46), (14, -48), (46, 44), (90, -46)]
    smears(p, [p.line(swing, 44, smooth=True)], .42)
    smears(p, [p.line([(-70, -8), (0, 10), (70, -6)], 60, smooth=True)], .3)
