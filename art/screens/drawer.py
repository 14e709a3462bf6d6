"""The drawer at the edge of the screen in which the maker's other games lie."""
from studio.colours import CREAM, HONEY, MUSTARD, WALNUT, lighter
from studio.cutout import common, cut, piece


@piece(860, 190, pixels=1.18, bleeds=True)
def lining(p):
    """Of felt, in white: the game dyes it. Below, the screen ends. Two of them lie side by side, as of the next two."""
    p.felt(p.box(0, 18, 1800, 190, 2), "#FFFFFF", round=3, fibres=0.1)


@piece(860, 190, pixels=1.18, bleeds=True)
def shadow(p):
    """That the rail throws on it. In white, too."""
    p.ink(p.softened(p.box(0, -66, 1800, 30, 2), 10), "#FFFFFF", 0.55)


@piece(860, 190, pixels=1.18, bleeds=True)
def rail(p):
    p.wood(p.box(0, -74, 1760, 32, 8), HONEY)
    p.ink(p.box(0, -84, 1760, 3, 1), lighter(HONEY, 0.35), 0.6)


def _knob(p, points):
    tab = cut(p.box(0, 20, 132, 92, 34), p.box(0, 62, 200, 60, 1))
    p.wood(tab, WALNUT)
    p.felt(common(p.grown(tab, -8), p.box(0, -4, 200, 60, 1)), MUSTARD, round=5)
    p.felt(p.line(points, 9), CREAM, round=3)


@piece(150, 72, bleeds=True)
def up(p):
    _knob(p, [(-20, 9), (0, -9), (20, 9)])


@piece(150, 72, bleeds=True)
def down(p):
    _knob(p, [(-20, -9), (0, 9), (20, -9)])


@piece(132, 36)
def tag(p):
    """A paper label in its holder."""
    plate = p.box(0, 0, 128, 30, 6)
    p.paper(p.grown(plate, -2), "#FFF6E2")
    p.glaze(cut(plate, p.grown(plate, -4)), "#D9A550", round=2)
