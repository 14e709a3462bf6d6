"""Crates of cogs, bolts and sparks for the workshop's shelf."""
import numpy as np
from studio.colours import CORAL, MUSTARD
from studio.materials import GLAZE, PAPER
from studio.models import prop
from studio.wood import Kit, at, circle

IVORY = "#FBF3E2"
BOLT = [(.010, .045), (-.026, -.004), (-.004, -.002), (-.010, -.045), (.026, .006), (.004, .004)]


def cog(radius=.040, teeth=7):
    t = np.linspace(0, 2 * np.pi, teeth * 4, endpoint=False)
    r = radius * np.tile((1, 1, .78, .78), teeth)
    return np.stack([r * np.cos(t), r * np.sin(t)], 1)


def crate(name, colour, height, sign):
    kit, width, depth = Kit(), .230, .180
    kit.box((0, 0, height / 2), (width, depth, height), .022, colour, GLAZE, steps=1)
    kit.box((0, 0, height - .030), (width + .010, depth + .010, .014), .006, IVORY, GLAZE)
    kit.cutout(sign, .008, 0, IVORY, PAPER, place=at(0, -depth / 2 - .002, height * .42), glued=True)
    kit.tube([(-.040, 0, height - .004), (-.036, 0, height + .026), (.036, 0, height + .026), (.040, 0, height - .004)],
             .009, 8, IVORY, GLAZE, smooth=3)
    return [kit.build(name)]


@prop
def cog_crate():
    return crate("CogCrate", CORAL, .165, cog())


@prop
def bolt_crate():
    return crate("BoltCrate", MUSTARD, .140, circle(.036, 6))


@prop
def spark_crate():
    return crate("SparkCrate", "#8CCFC0", .165, BOLT)
