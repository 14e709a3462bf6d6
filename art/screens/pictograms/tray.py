"""Pictograms of what lies in the tray of things."""
from studio.colours import CORAL, MUSTARD
from studio.cutout import BLUE, BROWN, RED, TEAL, join, pictogram
from studio.outlines import star_points
from screens.pictograms._colours import SNOW


@pictogram
def armchair(p):
    p.wood(join(p.line([(-24, 32), (-28, 42)], 7), p.line([(24, 32), (28, 42)], 7)), BROWN)
    p.felt(p.box(0, -8, 58, 62, 18), TEAL)
    p.felt(p.box(0, 17, 50, 22, 8), "#6FB3B4")
    for side in (-1, 1):
        p.felt(p.box(side * 32, 13, 20, 42, 9), TEAL)
    for x, y in ((-12, -20), (12, -20), (0, -6)):
        p.felt(p.oval(x, y, 3.2), MUSTARD, round=1.5)


@pictogram
def mug(p):
    for x in (-18, 0):
        p.felt(p.line([(x, -40), (x - 4, -33), (x + 4, -27), (x, -20)], 5.5, smooth=True), SNOW, round=2)
    p.glaze(p.arc(24, 12, 14, -110, 110, 9), "#F1E7D4")
    p.glaze(p.polygon([(-36, -12), (24, -12), (21, 40), (-33, 40)], [3, 3, 13, 13]), "#F9F1E0", round=7)
    p.ink(p.polygon([(-34.8, 4), (22.8, 4), (21.8, 24), (-33.8, 24)], 1), CORAL)
    for x in (-25, -6, 13):
        p.ink(p.oval(x, 14, 4), SNOW)


@pictogram
def toys(p):
    """Building blocks."""
    for x, y, colour, turn in ((-21, 21, BLUE, 0), (21, 21, MUSTARD, 0), (1, -20, RED, 7)):
        p.wood(p.box(x, y, 39, 39, 4, turn=turn), colour, round=4, grain=0.6)
    p.ink(p.polygon(star_points(outer=12, x=-21, y=22), 2), SNOW)
    p.ink(p.heart(21, 20, 11), SNOW)
    p.ink(p.oval(1, -20, 10), SNOW)
