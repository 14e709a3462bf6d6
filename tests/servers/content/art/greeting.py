"""The greeting that comes in the family's language."""
import sys
from pathlib import Path

sys.path[:0] = [str(Path(__file__).parents[4] / "art")]
import numpy as np
from PIL import Image, ImageDraw, ImageFont
from studio.colours import CORAL, CREAM, HONEY, LEAF, MINT, MUSTARD
from studio.cutout import RED, Picture

CONTENT = Path(__file__).parents[1]
LATIN = "/usr/share/fonts/truetype/quicksand/Quicksand-Bold.ttf"


def greeting(language, text):
    p = Picture(280, 210, 2)
    p.felt(p.box(0, 0, 262, 192, 26), MINT, round=8)
    p.felt(p.box(0, 0, 236, 166, 18), CREAM, round=5)
    letters = Image.new("L", p.size[::-1])
    drawn = ImageFont.truetype(LATIN, round(66 * p.scale))
    ImageDraw.Draw(letters).text((letters.width / 2, letters.height * 0.42), text, 255, drawn, "mm")
    p.felt(p.grown(np.asarray(letters, np.float32) / 255, 0.8), RED, round=4)
    for x, colour in ((-74, CORAL), (0, MUSTARD), (74, HONEY)):
        p.felt(p.line([(x, 76), (x, 48)], 6), LEAF, round=2)
        for a in np.linspace(0, 2 * np.pi, 6)[:-1]:
            p.felt(p.oval(x + 11 * np.sin(a), 42 - 11 * np.cos(a), 8), colour, round=4)
        p.felt(p.oval(x, 42, 7), CREAM, round=4)
    p.save(CONTENT / f"greeting_{language}.png")


greeting("en", "Hello!")
greeting("de", "Hallo!")
