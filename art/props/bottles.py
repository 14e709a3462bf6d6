"""Bottles that glow behind the bar, in three shapes."""
import numpy as np
from studio.colours import darker, lighter
from studio.materials import GLAZE, GLOW, PAPER
from studio.maths import mix
from studio.models import prop
from studio.wood import Kit, at, heart, rounded, star

CORK = "#C98B62"
TALL = [(0, 0), (.050, 0), (.056, .040), (.054, .145), (.020, .200), (.020, .245), (0, .245)]
ROUND = [(0, 0), (.060, .008), (.070, .064), (.050, .120), (.020, .155), (.020, .205), (0, .205)]
SLIM = [(0, 0), (.042, 0), (.049, .022), (.046, .195), (.020, .232), (.020, .275), (0, .275)]


def bottle(name, colour, outline, sign):
    kit, top = Kit(), outline[-1][1]
    shining_glass(kit, colour, outline)
    kit.turned([(0, top - .010), (.024, top - .005), (.022, top + .028), (0, top + .034)], 12, .004, CORK, steps=1)
    kit.turned([(.023, top - .040), (.027, top - .036), (.027, top - .024), (.023, top - .020)], 14, 0, "#FFF1C9", GLAZE)
    deepest = max(r for r, _ in outline)
    kit.cutout(sign, .006, 0, "#FFFAF0", PAPER, place=at(0, -deepest - .001, .075), glued=True)
    return [kit.build(name)]


def shining_glass(kit, colour, outline):
    """No light falls on what shines, so it would look flat: its roundness is painted on, and the window that it mirrors."""
    wall, sides = np.array(rounded(outline, .022)), 18
    to_viewer = np.tile(np.clip(-np.sin(np.linspace(0, 2 * np.pi, sides + 1)), 0, 1), len(wall))
    kit.turned(wall, sides, 0, mix(darker(colour, .30), lighter(colour, .06), to_viewer), GLOW)
    height, turn = wall[-1][1], np.radians(-128)
    streak = [(np.cos(turn) * r, np.sin(turn) * r, z) for z in np.linspace(.24, .58, 9) * height
              for r in [np.interp(z, wall[:, 1], wall[:, 0])]]
    kit.tube(streak, .0050, 6, lighter(colour, .75), GLOW, smooth=0, taper=lambda t: .35 + np.sin(np.pi * t)**.5)


@prop
def mint_bottle():
    return bottle("MintBottle", "#7FE3D0", TALL, star(.050))


@prop
def honey_bottle():
    return bottle("HoneyBottle", "#FFC36B", ROUND, heart(.050))


@prop
def rose_bottle():
    return bottle("RoseBottle", "#FF8FA8", SLIM, heart(.044))


@prop
def violet_bottle():
    return bottle("VioletBottle", "#B79BFF", ROUND, star(.056))


@prop
def lime_bottle():
    return bottle("LimeBottle", "#9BE07F", SLIM, star(.046))


@prop
def sky_bottle():
    return bottle("SkyBottle", "#6FC7FF", TALL, heart(.046))
