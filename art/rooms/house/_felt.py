"""Grass and leaves as the title's letters are: of thick felt, sewn with cream thread."""
import numpy as np
from studio.materials import GLOW, define
from studio.maths import normalised, vec
from studio.wood import at, circle

LEAVES, SEAM, THREAD = "leaves", "seam", "#FFF3DC"
define(LEAVES, roughness=.92, sheen=.7, relief="felt_n.png", relief_repeats=.9, specular=.2)     # fibres seen from afar
define(SEAM, roughness=.9, specular=.1, is_lit=True)


def flower(kit, x, y, z, which, size=.046, has_middle=True):
    """Cut from felt, with another colour in its middle. which: of the three kinds, and how it is turned."""
    petals, middle = (("#F3A0B0", "#FFE0A0"), ("#FFE0A0", "#F0915A"), ("#FFF3E6", "#F3C46B"))[which % 3]
    kit.cutout(circle(size, 20, 5, .5), 0, 0, petals, GLOW, place=at(x, y - .010, z, turn_y=which * 25), glued=True)
    if has_middle:
        kit.cutout(circle(size * .4, 7), 0, 0, middle, GLOW, place=at(x, y - .013, z), glued=True)


def stitches(kit, line, out, dash=.085, gap=.065, thick=.0125):
    """A running stitch along a line of points, which lies on the cloth: strips of thread, flat and so cheap. out: where
    the cloth looks, for all points or for each."""
    line = np.asarray(line, float)
    out = np.broadcast_to(out, line.shape)
    length = np.concatenate([[0], np.cumsum(np.linalg.norm(np.diff(line, axis=0), axis=1))])

    def along(s, rows):
        return vec(*(np.interp(s, length, rows[:, axis]) for axis in range(3)))

    count = max(1, int(length[-1] / (dash + gap)))
    for start in (np.arange(count) + .2) * length[-1] / count:
        up = normalised(along(start + dash / 2, out))
        begin, end = (along(s, line) + up * thick * .6 for s in (start, start + dash))
        aside = normalised(np.cross(up, end - begin)) * thick
        kit.piece([begin - aside, end - aside, end + aside, begin + aside], [up] * 4, np.zeros((4, 2)), [(0, 1, 2, 3)],
                  THREAD, SEAM)


def ball(kit, x, y, z, size, colour, squash=.9, sides=11, rows=5, seam=False):
    """A stuffed ball. seam: stitches round what the viewer sees of it."""
    profile = [(np.cos(t) * size, np.sin(t) * size * squash) for t in np.linspace(-1.15, 1.2, rows)]
    kit.turned([*profile, (0, size * squash)], sides, 0, colour, LEAVES, place=at(x, y, z))
    if seam:
        t, lean = np.linspace(0, 2 * np.pi, 49), np.radians(50)
        out = np.stack([np.sin(lean) * np.cos(t), 0 * t - np.cos(lean), np.sin(lean) * np.sin(t)], 1)
        stitches(kit, vec(x, y, z) + out * size * 1.005 * vec(1, 1, squash), out)
