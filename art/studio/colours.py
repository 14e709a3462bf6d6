"""The palette, and conversions. Colours are written as '#RRGGBB' and painted in sRGB, 0..1."""
import numpy as np

HONEY = "#D69B60"       # plain wood
WALNUT = "#B07C4A"      # darker wood
CREAM = "#FBF0DC"
MINT = "#9CC9B6"
CORAL = "#E98B6F"
MUSTARD = "#EDB652"
DUSTY_BLUE = "#8DB6CA"
ROSE = "#E9AFA8"
LILAC = "#B9A9D0"
LEAF = "#6FA05C"
BERRY = "#DB4A4A"


def rgb(colour):
    """'#RRGGBB' (or something that already is an array) -> sRGB array 0..1."""
    if not isinstance(colour, str):
        return np.asarray(colour, float)
    digits = colour.lstrip("#")
    return np.array([int(digits[i:i + 2], 16) for i in (0, 2, 4)]) / 255.0


def linear(srgb):
    """sRGB -> the linear values that Blender and vertex colours in glTF hold."""
    srgb = np.asarray(srgb, float)
    return np.where(srgb <= 0.04045, srgb / 12.92, ((srgb + 0.055) / 1.055) ** 2.4)


def lighter(colour, amount=0.15):
    return rgb(colour) * (1 - amount) + amount


def darker(colour, amount=0.15):
    return rgb(colour) * (1 - amount)
