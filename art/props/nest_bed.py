"""The owl's bed: a nest of wound branches with a feather bed, a pillow and two feathers at its head."""
import numpy as np
from studio.colours import lighter
from studio.materials import FELT
from studio.models import prop
from studio.wood import Kit, at

TWIGS = ("#B98E68", "#D0A880", "#A87C58")
DOWN, VIOLET, GOLD = "#F6EDF9", "#8E7CC6", "#F3C46B"


@prop
def nest_bed():
    kit, random = Kit(seed=3), np.random.default_rng(8)
    kit.turned([(.33, .0), (.41, .10), (.43, .26)], 16, 0, "#8A6448", squash=.66)
    for i in range(7):                                         # each round of branches is a little askew
        t = np.linspace(0, 2 * np.pi, 15) + i * 1.3
        radius = .37 + .030 * i - .0022 * i * i + .014 * np.sin(3 * t + i)
        height = .04 + .043 * i + .016 * np.sin(2 * t + random.random() * 6)
        kit.tube(np.stack([np.cos(t) * radius, np.sin(t) * radius * .66, height], 1), .030, 5, TWIGS[i % 3], smooth=0,
                 caps=False)
    kit.turned([(.42, .27), (.41, .36), (.30, .42), (0, .44)], 16, 0, DOWN, FELT, squash=.64)
    kit.turned([(0, -.06), (.14, -.045), (.18, 0), (.14, .05), (0, .065)], 12, 0, VIOLET, FELT, squash=.66,
               place=at(-.20, .04, .465, turn_y=-10))
    for x, lean, colour in ((-.34, -24, GOLD), (-.24, -8, VIOLET)):
        feather(kit, at(x, .22, .30, turn_y=lean), colour)
    return [kit.build("NestBed")]


def feather(kit, place, colour):
    t = np.linspace(0, 1, 7)
    wide = .075 * np.sin(np.pi * t**.8) + .008
    outline = [(w, s * .42) for s, w in zip(t, wide)] + [(-w, s * .42) for s, w in zip(t[::-1], wide[::-1])]
    with kit.placed(place):
        kit.cutout(outline, .022, 0, colour, FELT)
        kit.box((0, -.014, .19), (.014, .010, .40), .003, lighter(colour, .5), FELT)
