"""Tiles for walls and floors that a child lays anew."""
import functools
import numpy as np
from PIL import Image
from .colours import CREAM
from .cutout import BROWN, PICTOGRAM, Picture, save
from .recipe import files


def surface(draw):
    """A recipe: draw(tile) on 100 x 100 units, a square metre. NAME.png has 512 pixels; NAME_roll.png is its picture in
    the tray and in the child's hand."""
    @functools.wraps(draw)
    def write(folder):
        tile = Picture(100, 100, 5.12, endless=True)
        draw(tile)
        save(tile.image(), folder / f"{draw.__name__}.png")
        _roll(tile.image()).save(folder / f"{draw.__name__}_roll.png")
    files(write)
    return draw


def _roll(image):
    """The tile as a roll that hangs open."""
    picture = Picture(108, 108, PICTOGRAM / 108)
    rows, columns = picture.size
    print_ = np.asarray(image.convert("RGB").resize((rows * 2 // 3,) * 2, Image.LANCZOS), np.float32) / 255
    print_ = np.tile(print_, (2, 2, 1))[:rows, :columns]
    picture.lay(picture.box(-3, 6, 66, 74, 2), print_, round=0.8, height=0.3, shadow=0)
    picture.lay(picture.box(-3, -27, 78, 27, 12), print_, round=13, height=0.9, shadow=0.9)
    picture.felt(picture.oval(36, -27, 7.5, 13), CREAM, round=1.5)
    picture.ink(picture.oval(36, -27, 2.8, 5.5), BROWN)
    picture.sticker()
    return picture
