"""Towels, folded or on their hook, and the rail that has the hooks."""
import numpy as np
from studio.colours import CREAM, HONEY, MUSTARD, lighter
from studio.materials import FELT, GLAZE
from studio.models import model, prop
from studio.tile_picture import SLANTED
from studio.wood import Kit, at, heart

GREEN, PURPLE, SKY = "#8CC3A2", "#B79BD6", "#A5D3E4"


def folded(name, colour):
    kit = Kit()
    for i, (width, shade) in enumerate(((.236, colour), (.230, lighter(colour, .12)), (.226, colour))):
        kit.box((0, .003 * i, .014 + i * .024), (width, .170 - i * .004, .027), .013, shade, FELT, steps=1)
    kit.box((-.060, .004, .064), (.030, .166, .026), .012, CREAM, FELT, steps=1)
    kit.cutout(heart(.060), .006, 0, CREAM, FELT, place=at(.042, 0, .077, turn_x=-90), glued=True)
    return [kit.build(name)]


def hanging(name, colour):
    """Its loop is at the origin; the cloth hangs below it."""
    kit, length, width = Kit(), .340, .230

    def gathered(points):
        down = np.clip(-points[:, 2] / length, 0, 1)
        narrow = .16 + .84 * np.sin(np.minimum(down * 1.5, 1) * np.pi / 2)
        folds = .015 * np.sin(points[:, 0] / width * 5 * np.pi) * (.4 + .6 * down)
        return np.stack([points[:, 0] * narrow, points[:, 1] + folds - .012, points[:, 2]], 1)

    kit.box((0, 0, -length / 2 - .012), (width, .020, length), .009, colour, FELT, steps=0, cut_every=.026,
            bend=gathered)
    for z, tall in ((.270, .026), (.305, .010)):
        kit.box((0, 0, -z), (width + .004, .025, tall), .005, CREAM, FELT, cut_every=.026, bend=gathered)
    loop = [(np.sin(t) * .016, -.010, -.006 + np.cos(t) * .018) for t in np.linspace(0, 2 * np.pi, 13)]
    kit.tube(loop, .0045, 6, CREAM, FELT, smooth=0, caps=False)
    return [kit.build(name, floor=False)]


@prop(view=SLANTED)
def green_towel():
    return folded("GreenTowel", GREEN)


@prop(view=SLANTED)
def purple_towel():
    return folded("PurpleTowel", PURPLE)


@model
def green_towel_hanging():
    return hanging("GreenTowelHanging", GREEN)


@model
def purple_towel_hanging():
    return hanging("PurpleTowelHanging", PURPLE)


@model
def vanity_towel():
    return hanging("VanityTowel", SKY)


@prop
def towel_rail():
    """Against a wall: its back is at the origin."""
    kit = Kit()
    kit.box((0, -.012, .045), (.660, .024, .090), .012, HONEY, steps=2, cut_every=.2, grain="x")
    for x in (-.220, 0, .220):
        kit.turned([(.026, 0), (.026, .006), (.011, .010), (.010, .042), (.021, .050), (.020, .062), (0, .066)], 14, 0,
                   MUSTARD, GLAZE, place=at(x, -.023, .045, turn_x=78))
    for x in (-.110, .110):
        kit.cutout(heart(.044), .005, 0, "#E98B6F", GLAZE, place=at(x, -.026, .046), glued=True)
    return [kit.build("TowelRail")]
