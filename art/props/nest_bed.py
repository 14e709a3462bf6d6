"""The owl's bed: a nest of wound branches with a pillow, a starry blanket turned down, and two feathers at its head."""
import numpy as np
from studio.colours import lighter
from studio.materials import FELT
from studio.models import model, prop
from studio.wood import Kit, at, star

TWIGS = ("#B98E68", "#D0A880", "#A87C58")
DOWN, VIOLET, GOLD = "#F6EDF9", "#8E7CC6", "#F3C46B"


@prop
def nest_bed():
    kit, random = Kit(seed=3), np.random.default_rng(8)
    kit.turned([(.33, .0), (.41, .10), (.43, .26)], 11, 0, "#8A6448", squash=.66)
    t = np.concatenate([np.linspace(-np.pi, 0, 9), np.linspace(0, np.pi, 4)[1:]])      # round where it is seen
    for i in range(7):                                         # each round of branches is a little askew
        radius = .37 + .030 * i - .0022 * i * i + .014 * np.sin(3 * t + i * 4.9)
        height = .04 + .043 * i + .016 * np.sin(2 * t + random.random() * 6)
        kit.tube(np.stack([np.cos(t) * radius, np.sin(t) * radius * .66, height], 1), .030, 5, TWIGS[i % 3], smooth=0,
                 caps=False)
    kit.turned([(.42, .27), (.41, .36), (.30, .42), (0, .44)], 18, 0, DOWN, FELT, squash=.64)
    blanket(kit, -.06)
    kit.turned([(.16 * np.cos(t)**.7, .065 * np.sin(t)) for t in np.linspace(-1.57, 1.57, 6)],
               11, 0, "#FFF8EC", FELT, squash=1.3,
               place=at(-.21, 0, .455, turn_y=-14))
    for x, lean, colour in ((-.34, -24, GOLD), (-.24, -8, VIOLET)):
        feather(kit, at(x, .22, .30, turn_y=lean), colour)
    return [kit.build("NestBed")]


@model
def cover():
    """The blanket over whoever sleeps there: from the belly to over the toes, with both arms out."""
    kit = Kit()
    along, part = np.meshgrid(.04 + .48 * np.sin(np.linspace(0, np.pi / 2, 20)), np.linspace(-1, 1, 23))
    foot = np.clip((along - .30) / .22, 0, 1)                  # where its end is rounded off
    across = part * .270 * np.sqrt(1 - foot**3)
    rim = np.maximum(np.interp(np.hypot(along, across / .64), *BLANKET), .36)
    body = rim + (np.interp(along, (.04, .14, .26, .52), (.62, .665, .700, .700)) - rim) * np.sqrt(1 - foot**5)
    height = rim + np.maximum(body - rim, 0) * (1 - np.abs(part)**4)
    kit.sheet(np.stack([along, across, height], 2), VIOLET, FELT)
    kit.tube(np.stack([along[:, 0], across[:, 0], height[:, 0] + .004], 1), .026, 6, GOLD, FELT, smooth=0)
    kit.cutout(star(.11, 5, .55), .012, 0, "#FFF3C4", FELT, place=at(.22, -.250, .53, turn_x=-14, turn_z=4), glued=True)
    return [kit.build("Cover", floor=False)]


BLANKET = (.0, .24, .365, .42, .435), (.458, .448, .418, .365, .28)  # radii and heights


def blanket(kit, edge):
    """Covers the bed to the right of `edge`."""
    radii, heights = BLANKET

    def cut_off(points):
        return np.column_stack([np.maximum(points[:, 0], edge), points[:, 1:]])

    kit.turned(list(zip(radii, heights))[::-1], 18, 0, VIOLET, FELT, squash=.64, bend=cut_off)
    y = np.linspace(-.27, .27, 6)
    kit.tube(np.stack([np.full(6, edge), y, np.interp(np.hypot(edge, y / .64), radii, heights) + .004], 1), .026, 6,
             GOLD, FELT, smooth=0)
    kit.cutout(star(.15, 5, .55), .012, 0, "#FFF3C4", FELT, place=at(.13, -.205, .428, turn_x=-48, turn_z=10),
               glued=True)


def feather(kit, place, colour):
    t = np.linspace(0, 1, 7)
    wide = .075 * np.sin(np.pi * t**.8) + .008
    outline = [(w, s * .42) for s, w in zip(t, wide)] + [(-w, s * .42) for s, w in zip(t[::-1], wide[::-1])]
    with kit.placed(place):
        kit.cutout(outline, .022, 0, colour, FELT)
        kit.box((0, -.014, .19), (.014, .010, .40), .003, lighter(colour, .5), FELT)
