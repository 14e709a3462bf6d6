"""The shop window in which the maker's other games stand, at dusk: a painted wall, the lit window, and what hangs there."""
import numpy as np
from studio.colours import CORAL, CREAM, HONEY, MUSTARD, WALNUT, darker, lighter, rgb
from studio.cutout import common, cut, join, piece
from studio.outlines import star_points

PAINT = "#4F7F8C"
WALL = "#564C86"
GLOW = "#FFD98C"


@piece(1720, 780, pixels=0.59, bleeds=True)
def wall(p):
    """Boards in the last light, which comes from the window."""
    p.lay(np.ones(p.size, np.float32), darker(WALL, 0.45) * np.ones(p.size + (1,)), round=1, height=0, shadow=0)
    for row in range(10):
        y = -351 + row * 78
        p.wood(p.box(0, y, 1760, 76, 5), lighter(WALL, 0.03 * (row % 3)), round=5)
    p.ink(p.softened(p.oval(0, 40, 620, 330), 150), "#F2A488", 0.55)
    p.ink(p.softened(p.box(0, -380, 1800, 200, 10), 90), "#2E2C5E", 0.5)


@piece(420, 420, bleeds=True, stretch=(110, 110))
def window(p):
    """Behind the glass somebody has lit a lamp."""
    inside = p.box(0, 0, 340, 340, 3)
    down = np.linspace(0, 1, p.size[0])[:, None, None]
    light = rgb("#FFEFC6") + (rgb("#FFCF94") - rgb("#FFEFC6")) * down
    p.lay(p.box(0, 0, 360, 360, 16), light * np.ones(p.size + (1,)), round=1, height=0, shadow=0)
    rail = cut(p.box(0, 0, 412, 412, 26), inside)
    for shape, upright in ((join(p.box(-188, 0, 40, 440, 2), p.box(188, 0, 40, 440, 2)), True),
                           (join(p.box(0, -188, 440, 40, 2), p.box(0, 188, 440, 40, 2)), False)):
        p.wood(common(rail, shape), PAINT, upright=upright)
    p.ink(common(rail, cut(p.box(0, 0, 396, 396, 20), p.box(0, 0, 388, 388, 18))), lighter(PAINT, 0.4), 0.6)
    for x in (-1, 1):
        for y in (-1, 1):
            p.felt(p.polygon(star_points(5, 15, 0.5, x * 188, y * 188), 2), MUSTARD, round=3)


@piece(1010, 150, pixels=1, bleeds=True)
def awning(p):
    """Of striped felt, with a board to hang it on."""
    for stripe in range(12):
        x = -462 + stripe * 84
        cloth = join(p.box(x, 4, 84.6, 92, 2), p.oval(x, 48, 42, 24))
        p.felt(cloth, CREAM if stripe % 2 else CORAL, round=8, fibres=0.07)
    p.wood(p.box(0, -50, 1004, 30, 12), WALNUT)
    for x in (-470, 470):
        p.felt(p.polygon(star_points(5, 13, 0.5, x, -50), 2), MUSTARD, round=3)


@piece(900, 46, pixels=1.1, bleeds=True)
def shelf(p):
    p.wood(p.box(0, -4, 888, 26, 9), HONEY)
    p.ink(p.box(0, 4, 872, 4, 2), darker(HONEY, 0.25), 0.45)


@piece(110, 190, bleeds=True)
def lamp(p):
    """On the wall beside the window, where there is room."""
    p.ink(p.softened(p.oval(0, 24, 44), 12), GLOW, 0.5)
    p.felt(p.line([(0, -88), (0, -46)], 6), darker(WALNUT, 0.4), round=2)
    p.glaze(p.polygon([(-22, 0), (22, 0), (28, 52), (-28, 52)], 8), "#FFE7A6", round=10)
    p.wood(p.polygon([(0, -48), (34, -4), (-34, -4)], 6), CORAL)
    p.wood(p.box(0, 58, 62, 12, 5), WALNUT)


@piece(620, 372, bleeds=True, stretch=(40, 40))
def frame(p):
    """Around the picture or the film of one game."""
    p.wood(cut(p.box(0, 0, 612, 364, 26), p.box(0, 0, 556, 308, 10)), HONEY)
    p.ink(cut(p.box(0, 0, 572, 324, 14), p.box(0, 0, 566, 318, 12)), darker(HONEY, 0.35), 0.6)


@piece(48, 36, stretch=(12, 12))
def plate(p):
    """A paper label in its holder. Its middle is narrow: drawn much smaller than it is, it would smear its edges."""
    holder = p.box(0, 0, 44, 30, 6)
    p.paper(p.grown(holder, -2), "#FFF6E2")
    p.glaze(cut(holder, p.grown(holder, -4)), "#D9A550", round=2)
