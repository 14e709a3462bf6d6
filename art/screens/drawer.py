"""The drawer at the edge of the screen in which the maker's other games lie."""
from studio.colours import CREAM, HONEY, MUSTARD, WALNUT, darker, lighter
from studio.cutout import common, cut, piece

LINING = "#8474AE"


@piece(860, 190, pixels=1.18, bleeds=True)
def front(p):
    """Lined with felt. Its rail lies at the top; below, the screen ends. Two of them lie side by side."""
    p.felt(p.box(0, 18, 1800, 190, 2), LINING, round=3, fibres=0.1)
    p.ink(p.softened(p.box(0, -66, 1800, 30, 2), 10), darker(LINING, 0.6), 0.55)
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
