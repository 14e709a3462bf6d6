"""Pictograms of cooking and magic."""
from studio.colours import CREAM, HONEY, LEAF, MUSTARD
from studio.cutout import BLUE, BROWN, GREEN, INK, RED, STEEL, VIOLET, common, cut, join, mirrored, pictogram
from studio.outlines import star_points
from screens.pictograms._colours import SNOW


@pictogram
def food(p):
    """A cupcake."""
    p.felt(p.polygon([(-26, 4), (26, 4), (18, 40), (-18, 40)], [2, 2, 5, 5]), BLUE)
    for x in (-14, -5, 5, 14):
        p.ink(p.line([(x * 1.3, 8), (x, 37)], 2), SNOW, 0.8)
    for x, y, across in ((0, -1, 33), (0, -13, 25), (0, -24, 15)):
        p.felt(p.oval(x, y, across, 10.5), "#F7AFC0", round=5)
    p.glaze(p.oval(1, -35, 7.5), RED)
    for x, y, colour in ((-15, -2, MUSTARD), (12, 1, GREEN), (-6, -14, BLUE), (12, -13, MUSTARD), (1, 3, RED)):
        p.ink(p.line([(x - 2, y - 1), (x + 2, y + 1)], 2.6), colour)


@pictogram
def apple(p):
    body = join(mirrored(p.blob([(0, -18), (14, -25), (31, -17), (35, 5), (25, 29), (9, 38), (0, 34), (-6, 8)])))
    p.felt(p.line([(0, -18), (3, -36)], 5), BROWN, round=2)
    p.felt(p.oval(15, -35, 13, 6.5, -24), LEAF)
    p.felt(body, RED, round=7)
    p.ink(p.oval(-18, -7, 4.5, 8, 22), SNOW, 0.75)


@pictogram
def recipe(p):
    """The menu of the day: a board with steps."""
    p.wood(p.box(0, 2, 66, 80, 5), HONEY, upright=True)
    p.paper(p.box(0, 6, 54, 66, 2), SNOW)
    p.glaze(p.box(0, -36, 26, 11, 4), STEEL, round=3)
    for y, colour in ((-14, RED), (6, MUSTARD), (26, GREEN)):
        p.felt(p.oval(-15, y, 6.5), colour, round=2)
        p.felt(p.line([(-2, y), (19, y)], 4.5), "#C9B9A4", round=1.5, shadow=0.2)


@pictogram
def potion(p):
    p.wood(p.box(0, -35, 15, 14, 3), HONEY)
    flask = join(p.oval(0, 14, 31, 28), p.polygon([(-9, -28), (9, -28), (11, 0), (-11, 0)], 1))
    p.glaze(flask, "#D9E8EE", round=8)
    p.ink(common(p.oval(0, 14, 26.5, 23.5), p.box(0, 28, 70, 40, 1)), VIOLET, 0.92)
    p.ink(p.oval(0, 8.5, 25.8, 4), "#B7A2E6")
    p.felt(p.polygon(star_points(outer=10, x=1, y=22), 1.5), MUSTARD, round=1.6, shadow=0.2)
    p.ink(p.oval(-19, 6, 3.2, 7, 20), SNOW, 0.8)
    p.felt(p.box(0, -25, 22, 6, 3), MUSTARD, round=2)


@pictogram
def cauldron(p):
    for x, y, size in ((-16, -28, 6), (4, -36, 5), (16, -25, 8)):
        p.glaze(p.oval(x, y, size), "#A8DCA0", round=4)
    p.felt(join(p.line([(-20, 30), (-24, 40)], 8), p.line([(20, 30), (24, 40)], 8)), INK)
    p.felt(p.blob([(-34, -8), (34, -8), (39, 12), (24, 34), (0, 38), (-24, 34), (-39, 12)]), "#6A5673", round=8)
    p.glaze(p.oval(0, -9, 37, 9), "#7F6A8A", round=3)
    p.glaze(p.oval(0, -9, 29, 5.5), "#8CCB84", round=3, shadow=0)
    p.felt(cut(p.oval(0, 14, 11), p.oval(6, 11, 9)), MUSTARD, round=1.6, shadow=0.3)


@pictogram
def feather(p):
    """Songs and nights of an owl."""
    vane = p.blob([(-26, 26), (-30, 2), (-14, -22), (16, -40), (36, -38), (34, -14), (16, 12), (-6, 26)])
    vane = cut(vane, p.polygon([(-40, -6), (-18, 2), (-36, 8)], 1), p.polygon([(14, 22), (2, 6), (22, 12)], 1))
    p.felt(vane, VIOLET)
    p.felt(p.line([(-40, 41), (-20, 18), (6, -10), (26, -29)], 4.5, smooth=True), CREAM, round=1.6)
