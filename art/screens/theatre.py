"""The puppet theatre of the pattern page: a painted wooden stage in the evening, and what hangs and stands around it."""
import functools
import numpy as np
from studio.colours import CORAL, CREAM, HONEY, MUSTARD, WALNUT, darker, lighter, rgb
from studio.cutout import BLUE, INK, ORANGE, PINK, RED, TEAL, Picture, common, cut, join
from studio.outlines import star_points
from studio.recipe import files

PIXELS = 1.5  # for a unit before the GUI camera
NIGHT = "#4A4680"


def stage_picture(width, height, bleeds=False):
    """A recipe: draw(picture) on so many units."""
    def declare(draw):
        @functools.wraps(draw)
        def write(folder):
            picture = Picture(width, height, PIXELS, bleeds=bleeds)
            draw(picture)
            picture.save(folder / f"{draw.__name__}.png")
        files(write)
        return draw
    return declare


@stage_picture(680, 460, bleeds=True)
def stage(p):
    """Its opening is 560 wide and 336 high; the curtain comes from behind the board at its top."""
    opening = p.box(0, 22, 560, 336, 4)
    posts = cut(join(p.box(-306, 10, 60, 440, 12), p.box(306, 10, 60, 440, 12)), opening)
    p.wood(posts, HONEY, upright=True)
    for side in (-1, 1):
        p.ink(p.box(side * 306, 20, 22, 300, 11), lighter(HONEY, 0.28), 0.7)
        for y in (-90, 20, 130):
            p.felt(p.polygon(star_points(5, 13, 0.5, side * 306, y), 2), MUSTARD, round=3)
    p.wood(p.box(0, 208, 674, 40, 10), WALNUT)
    top = [(-336, -222), (336, -222), (336, -158)]
    for bow in range(8):
        x = 336 - bow * 84
        top += [(x - 12, -138), (x - 42, -128), (x - 72, -138), (x - 84, -158)]
    board = p.polygon(top, 12)
    p.felt(board, CORAL, seam=CREAM, inset=7, round=6)
    for x in np.linspace(-255, 255, 4):
        p.felt(p.polygon(star_points(5, 20, 0.5, x, -184), 3), MUSTARD, round=4)
    p.sunken(p.polygon(star_points(5, 34, 0.5, 0, -182), 5), darker(CORAL, 0.35))      # where a star may shine


@stage_picture(570, 346, bleeds=True)
def scenery(p):
    """What is seen when the curtain is open."""
    down = np.linspace(0, 1, p.size[0])[:, None, None]
    paint = rgb("#2F3166") + (rgb("#8A6BA0") - rgb("#2F3166")) * down
    p.lay(p.box(0, 0, 568, 344, 2), paint * np.ones(p.size + (1,)), round=1, height=0, shadow=0)
    chance = np.random.default_rng(5)
    for x, y, size in chance.random((26, 3)) * (540, 200, 1) - (270, 165, 0):
        p.ink(p.polygon(star_points(4, 3 + 6 * size, 0.36, x, y), 1), "#FFF1C9", 0.5 + 0.4 * size)
    all_of_it = p.box(0, 0, 568, 344, 2)
    for ridge, colour in (([(-290, 60), (-180, 20), (-40, 70), (90, 30), (290, 80), (290, 180), (-290, 180)], "#5A5A94"),
                          ([(-290, 110), (-120, 80), (60, 120), (200, 90), (290, 110), (290, 180), (-290, 180)], NIGHT)):
        p.felt(common(p.polygon(ridge, 50), all_of_it), colour, round=8)
    p.wood(p.box(0, 155, 568, 36, 2), HONEY)


@stage_picture(150, 160)
def bell(p):
    p.felt(p.box(0, -60, 22, 30, 9), CORAL, round=5)
    p.glaze(p.oval(0, 56, 17), darker(MUSTARD, 0.25))
    body = [(-14, -52), (14, -52), (36, -30), (42, 14), (62, 44), (62, 54), (-62, 54), (-62, 44), (-42, 14), (-36, -30)]
    p.glaze(p.polygon(body, 12), MUSTARD, round=16)
    p.ink(p.box(0, 38, 96, 5, 2), darker(MUSTARD, 0.25), 0.6)
    for side in (-1, 1):
        p.ink(p.oval(side * 14, 2, 4, 5.5), INK)
        p.ink(p.oval(side * 24, 12, 6, 4), RED, 0.4)
    p.ink(p.arc(0, 8, 8, 20, 160, 3), INK)


@stage_picture(180, 150)
def drum(p):
    p.wood(p.polygon([(-72, -32), (72, -32), (72, 36), (60, 54), (-60, 54), (-72, 36)], 8), CORAL)
    for x in range(-66, 40, 33):
        p.felt(p.line([(x, -24), (x + 16, 40), (x + 33, -24)], 3.4), CREAM, round=1.4, shadow=0.3)
    p.wood(p.box(0, 48, 150, 16, 8), MUSTARD)
    p.felt(p.oval(0, -34, 76, 22), MUSTARD, round=5)
    p.felt(p.oval(0, -37, 66, 16), CREAM, round=3, shadow=0.2)


@files
def tassel(folder):
    """A cord that hangs from above the picture, in five moments of its swing."""
    for moment in range(5):
        p = Picture(140, 300, PIXELS, bleeds=True)
        swing = (moment - 2) * 16
        across = lambda y, x=0: x + swing * ((y + 150) / 290) ** 2
        cord = [(across(y), y) for y in range(-160, 71, 23)]
        p.felt(p.line(cord, 9, smooth=True), MUSTARD, round=3)
        for y in range(-150, 60, 16):
            p.ink(p.line([(across(y) - 4, y + 6), (across(y) + 4, y)], 2), darker(MUSTARD, 0.25), 0.6)
        lag = swing * 0.12
        fringe = p.polygon([(across(84, -13), 84), (across(84, 13), 84), (across(138, 26) + lag, 138),
                            (across(138, -26) + lag, 138)], 5)
        p.felt(fringe, CORAL, round=7)
        for x in range(-18, 19, 9):
            p.ink(common(fringe, p.line([(across(92, x * 0.6), 92), (across(138, x) + lag, 138)], 1.8)),
                  darker(CORAL, 0.25), 0.7)
        p.felt(p.oval(across(74), 74, 18), MUSTARD, round=7)
        p.save(folder / f"tassel_{moment}.png")


@stage_picture(460, 24)
def line(p):
    """For the moon to wander on."""
    p.felt(p.line([(-212, 0), (212, 0)], 7), CREAM, round=2.5)
    for side in (-1, 1):
        p.wood(p.oval(side * 216, 0, 10), HONEY)


def hat(draw):
    """Two recipes in one: as it hangs there, and with a border while it is worn."""
    @functools.wraps(draw)
    def write(folder):
        for ending in ("", "_on"):
            picture = Picture(130, 130, PIXELS)
            draw(picture)
            if ending:
                picture.sticker(5)
            picture.save(folder / f"{draw.__name__}{ending}.png")
    files(write)
    return draw


@hat
def hat_witch(p):
    p.felt(p.oval(0, 38, 56, 15), "#6F63AE", round=5)
    p.felt(p.polygon([(-34, 36), (-14, -20), (20, -54), (16, -12), (34, 36)], [6, 12, 5, 12, 6]), "#7F73BF", round=9)
    p.felt(p.polygon([(-34, 34), (-28, 16), (29, 16), (34, 34)], 4), MUSTARD, round=3)


@hat
def hat_tall(p):
    p.felt(p.oval(0, 40, 56, 13), darker(TEAL, 0.15), round=5)
    p.felt(p.polygon([(-32, 38), (-36, -44), (36, -44), (32, 38)], 10), TEAL, round=8)
    p.felt(p.polygon([(-32.5, 36), (-33.5, 14), (33.5, 14), (32.5, 36)], 3), RED, round=3)


@hat
def hat_party(p):
    p.felt(p.polygon([(-38, 46), (0, -34), (38, 46)], 6), PINK, round=9)
    for x, y in ((-14, 24), (10, 4), (16, 32), (-4, -10)):
        p.felt(p.oval(x, y, 6), CREAM, round=2, shadow=0.2)
    p.felt(p.oval(0, -36, 13), BLUE, round=6)


@stage_picture(130, 130)
def keypad(p):
    p.wood(p.box(0, 0, 100, 112, 16), ORANGE)
    for row in range(3):
        for column in range(3):
            p.glaze(p.box((column - 1) * 29, (row - 1) * 32, 22, 24, 7), CREAM, round=4)


@stage_picture(640, 540)
def sheet(p):
    """Of the programme, with a border of felt."""
    p.felt(p.box(0, 0, 620, 520, 34), CORAL, seam=CREAM, inset=9, round=7)
    p.paper(p.torn(p.box(0, 0, 564, 464, 16)), "#FFF8E8")
