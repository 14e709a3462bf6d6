"""Patches that a child sews on the clothes it designs: felt with a white rim, no shadow outside."""
import functools
from studio.cutout import INK, PICTOGRAM, RED, Picture
from studio.recipe import files

SNOW = "#FFFBF0"
NIGHT = "#5C5590"


def patch(draw):
    """A recipe: draw(picture) lays pieces between -45 and 45 each way."""
    @functools.wraps(draw)
    def write(folder):
        picture = Picture(104, 104, PICTOGRAM / 104)
        draw(picture)
        picture.sticker(3.4, "#FFFDF7", shadow=0)
        picture.save(folder / f"{draw.__name__}.png")
    files(write)
    return draw


def smile(p, x, y, apart, size=2.6):
    """Two eyes, a mouth and rosy cheeks."""
    for side in (-1, 1):
        p.ink(p.oval(x + side * apart, y, size, size * 1.25), INK)
        p.ink(p.oval(x + side * apart * 1.6, y + size * 2.2, size * 1.4, size), RED, 0.4)
    p.ink(p.arc(x, y + size * 0.8, apart * 0.5, 20, 160, size * 0.75), INK)
