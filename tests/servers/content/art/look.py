"""Draws all figures on one sheet, to look at:  look.py SHEET.png"""
import sys
from pathlib import Path

sys.path[:0] = [str(Path(__file__).parent), str(Path(__file__).parents[4] / "art")]
import cast
from PIL import Image

figures = [value() for value in vars(cast).values() if hasattr(value, "draw")]
sheet = Image.new("RGB", (2000, 1900), "#BFD8C8")
x = y = row = 0
for figure in figures:
    if x + figure.width > sheet.width:
        x, y, row = 0, y + row, 0
    sheet.paste(figure, (x, y), figure)
    x, row = x + figure.width, max(row, figure.height)
sheet.save(sys.argv[1])
