"""Prints for the clothing designer: white ink on nothing, because the child chooses the colour. Each tile repeats
without a seam; NAME_swatch is its picture in the tray."""
import functools
import numpy as np
from PIL import Image
from studio import prints
from studio.cutout import Picture, join
from studio.outlines import pinked_points
from studio.prints import half_drop, stamped, strewn
from studio.recipe import files

QUARTERS = (-37.5, -12.5, 12.5, 37.5)


def pattern(draw):
    """A recipe: draw(tile) returns the shape of the ink on 100 x 100 units."""
    @functools.wraps(draw)
    def write(folder):
        tile = Picture(100, 100, 2.56, endless=True)
        tile.alpha[:] = draw(tile)
        tile.colour[:] = 1
        _save_white(tile.image(), folder / f"{draw.__name__}.png")
        _save_white(_swatch(tile), folder / f"{draw.__name__}_swatch.png")
    files(write)
    return draw


def _swatch(tile):
    """Lies over the control patch_white."""
    cloth = Picture(100, 100, 1.28)
    cloth.alpha[:] = cloth.polygon(pinked_points(86, 86), 1)
    ink = np.asarray(tile.image().resize((160, 160), Image.LANCZOS))[:128, :128]
    return Image.fromarray((ink * (np.asarray(cloth.image())[..., 3:] / 255)).astype(np.uint8))


def _save_white(image, path):
    """White everywhere, also where it is clear: else the print gets dark rims when it is scaled."""
    alpha = np.asarray(image)[..., 3]
    Image.fromarray(np.stack([np.full_like(alpha, 255), alpha], -1), "LA").save(path, optimize=True)


@pattern
def dots(tile):
    return stamped(tile, prints.dot, half_drop(4, 4, 6))


@pattern
def stripes(tile):
    return join(*(join(tile.box(x, 0, 11, 140, 0.1), tile.box(x + 11, 0, 2, 140, 0.1)) for x in QUARTERS))


@pattern
def gingham(tile):
    across = join(*(tile.box(x, 0, 12.5, 140, 0.1) for x in QUARTERS))
    down = join(*(tile.box(0, y, 140, 12.5, 0.1) for y in QUARTERS))
    return 0.5 * (across + down)


@pattern
def zigzag(tile):
    x = np.arange(-5, 6) * 12.5
    return join(*(tile.line(np.stack([x, y + 6 * (np.arange(11) % 2)], 1), 5.5) for y in (-47, -22, 3, 28)))


@pattern
def scales(tile):
    """Rows of round tiles, each with a rim."""
    places = [(x + 12.5 * (row % 2), row * 12.5 - 50) for row in range(8) for x in QUARTERS]
    return join(*(join(tile.arc(x, y, 12.5, 8, 172, 2.4), tile.oval(x, y + 5, 2.6)) for x, y in places))


@pattern
def stars(tile):
    places = strewn(9, 9, seed=3, wobble=30)
    return join(stamped(tile, prints.star, places), stamped(tile, prints.dot, strewn(12, 1.6, beside=places)))


@pattern
def hearts(tile):
    return stamped(tile, prints.heart, half_drop(4, 3, 7.5, turns=(-12, 12)))


@pattern
def flowers(tile):
    big, small = half_drop(2, 2, 15), half_drop(2, 2, 7.5, start=(0, 25))
    eyes = join(stamped(tile, prints.middle, big), stamped(tile, prints.middle, small))
    return join(stamped(tile, prints.petals, big), stamped(tile, prints.petals, small)) * (1 - eyes)


@pattern
def leaves(tile):
    return stamped(tile, prints.leaf, half_drop(4, 3, 11, turns=(35, -35)))


@pattern
def moons(tile):
    return join(stamped(tile, prints.moon, half_drop(2, 2, 12, turn=-25)),
                stamped(tile, prints.spark, half_drop(2, 2, 7.5, start=(0, 25))),
                stamped(tile, prints.dot, half_drop(2, 4, 1.4, start=(25, 0))))


@pattern
def strawberries(tile):
    places = half_drop(4, 3, 9, turns=(-14, 14))
    berries = stamped(tile, prints.strawberry, places) * (1 - stamped(tile, prints.strawberry_seeds, places))
    leaves_ = stamped(tile, prints.strawberry_leaves, places)
    return join(berries * (1 - tile.grown(leaves_, 1)), leaves_)


@pattern
def notes(tile):
    return stamped(tile, prints.note, half_drop(4, 3, 10, turns=(-10, 12)))
