"""Colour ramps: dye for felt that is drawn without colour. Left is the colour of black, right that of white."""
import numpy as np
from PIL import Image
from studio.colours import rgb
from studio.cutout import FELT, SHADE
from studio.recipe import files

PLAIN = 0.92            # the grey of undyed felt where it lies flat


@files
def ramps(folder):
    for name, colour in FELT.items():
        grey = np.linspace(0, 1, 256)[:, None]
        dark = rgb(colour) * SHADE * 0.8
        ramp = dark + (rgb(colour) - dark) * np.minimum(grey / PLAIN, 1) ** 1.25
        ramp += (1 - ramp) * 0.6 * np.clip((grey - PLAIN) / (1 - PLAIN), 0, 1)
        row = (ramp * 255 + 0.5).astype(np.uint8)
        Image.fromarray(np.repeat(row[None], 4, 0)).save(folder / f"{name}.png", optimize=True)
        # Each colour stands for itself: neither its neighbours nor the other end may mix in.
        (folder / f"{name}.png.import.json").write_text('{"Wrap": "Clamp", "Mips": false}\n')
