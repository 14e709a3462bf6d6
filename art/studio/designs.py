"""Cuts for the clothing designer. A child dyes them, lays a print over them and puts stickers on; the game puts all that
together from the parts that are written here.

    @design
    def jumper():
        return top("Jumper", dyed(DYES[0]), DYES[1])           # two dyes: trunk with sleeves, and the bands"""
import functools
import numpy as np
from .blender import empty_scene
from .colours import rgb
from .export import export
from .maths import mix
from .pictures import save_png
from .recipe import files

DYES = "#000000", "#FF0000", "#00FF00", "#0000FF"        # how the map tells them apart; the shader `garment` reads it
STICKERS = "#000000", "#FF0000", "#00FF00", "#0000FF", "#FFFF00"        # no place for one, the first, the second...
LINEN = "#EADCC3", "#F3E8D4", "#F3E8D4", "#D9C5A5"       # what nobody has dyed yet
THREAD = "#DCD3C8"                                       # takes the dye a little deeper


def design(recipe):
    """The function returns a Garment in DYES. Makes NAME.glb in linen, and what lies on its texture, each as a picture of
    its own: NAME_cloth.png, white with creases and stitches, which the dyes are multiplied by; NAME_dyes.png, which dye
    lies where; NAME_stickers.png, their places."""
    @functools.wraps(recipe)
    def write(folder):
        empty_scene()
        garment, path = recipe(), folder / recipe.__name__
        dyes, places = garment.layer("dye"), garment.layer("stickers").astype(int)
        cloth = np.where(garment.layer("stitched")[:, None], rgb(THREAD), 1)
        linen = rgb(LINEN[0])
        for channel, colour in enumerate(LINEN[1:]):
            linen = mix(linen, rgb(colour), dyes[:, channel])
        save_png(f"{path}_cloth.png", garment.picture(cloth * garment.creases()), small=True)
        save_png(f"{path}_dyes.png", garment.picture(dyes))
        save_png(f"{path}_stickers.png", garment.picture(np.array([rgb(key) for key in STICKERS])[places]))
        export(path.with_suffix(".glb"), garment.sewn(linen * cloth))
    files(write)
    return recipe
