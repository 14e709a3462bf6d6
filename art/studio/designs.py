"""Cuts for the clothing designer. A child dyes them, lays a print over them and puts stickers on; the game puts all that
together from the parts that are written here.

    @design(shown=[CORAL, CREAM])
    def jumper():
        return top("Jumper", dyed(DYES[0]), DYES[1])           # two dyes: trunk with sleeves, and the bands

assets/clothes/designs/jumper.cut.json then says what it is; the build puts both together."""
import functools
import numpy as np
from .blender import empty_scene
from .colours import rgb
from .cutout import Picture
from .export import export
from .maths import mix
from .paths import BUILD
from .pictures import save_png
from .recipe import files
from .tile_picture import HANGING, tile_picture

DYES = "#000000", "#FF0000", "#00FF00", "#0000FF"        # how the map tells them apart; the shader `garment` reads it
STICKERS = "#000000", "#FF0000", "#00FF00", "#0000FF", "#FFFF00"        # no place for one, the first, the second...
LINEN = "#EADCC3", "#F3E8D4", "#F3E8D4", "#D9C5A5"       # what nobody has dyed yet
PRINT = .16                                              # metres that it covers before it repeats, as in the game
SHOWN = .48                                              # metres from side to side of a tray picture: all are equally large
THREAD = "#DCD3C8"                                       # takes the dye a little deeper


def design(recipe=None, shown=LINEN, printed=None):
    """The function returns a Garment in DYES. Makes NAME.glb in linen, and what lies on its texture, each as a picture of its
    own: NAME_cloth.png, white with creases and stitches, which the dyes are multiplied by; NAME_dyes.png, which dye lies
    where; NAME_stickers.png, their places.
    Its tray picture shows what could become of it. shown: its dyes there; printed: a pattern of screens/patterns.py."""
    if recipe is None:
        return functools.partial(design, shown=shown, printed=printed)

    @functools.wraps(recipe)
    def write(folder):
        garment, path = recipe(), folder / recipe.__name__
        dyes, places = garment.layer("dye"), garment.layer("stickers").astype(int)
        cloth = np.where(garment.layer("stitched")[:, None], rgb(THREAD), 1)
        save_png(f"{path}_cloth.png", garment.picture(cloth * garment.creases()), small=True)
        save_png(f"{path}_dyes.png", garment.picture(dyes))
        path.with_name(f"{path.name}_cloth.png.import.json").write_text('{"Mips": false}\n')
        path.with_name(f"{path.name}_dyes.png.import.json").write_text('{"Mips": false, "Readable": true}\n')
        save_png(f"{path}_stickers.png", garment.picture(np.array([rgb(key) for key in STICKERS])[places]))
        ink = garment.ink(printed(Picture(100, 100, 2.56, endless=True)), PRINT) if printed else 0
        for dyed_in, ink, model in (shown, ink, BUILD / path.with_suffix(".glb").name), (LINEN, 0, path.with_suffix(".glb")):
            colours = rgb(dyed_in[0])
            for channel, colour in enumerate(dyed_in[1:]):
                colours = mix(colours, rgb(colour), dyes[:, channel])
            empty_scene()
            skeleton, thing = garment.sewn(mix(colours, rgb("#FFFFFF"), ink) * cloth)
            thing["metres"] = garment.metres                   # prints are equally large on all cuts
            export(model, [skeleton, thing])
        tile_picture(BUILD / path.with_suffix(".glb").name, path.with_suffix(".png"), HANGING, reshaped=garment.pictured,
                     metres=SHOWN)
    files(write)
    return recipe
