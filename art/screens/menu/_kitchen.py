"""The kitchen's things, of felt: each as a child finds it there."""
from studio.cutout import common, cut, join
from screens.menu._food import BATTER, DOUGH, RED, SNOW, bowl_of, eyes

CORAL, MINT, WOOD, TEAL, BLUE = "#EC8468", "#8ECBB2", "#E0A25C", "#3E9C98", "#6F9FBE"


def bowl(s):
    bowl_of(s, "#C9604A")


def rolling_pin(s):
    for side in (-1, 1):
        s.glaze(s.line([(side * 30, 0), (side * 44, 0)], 10), RED, round=4)
    s.wood(s.box(0, 0, 60, 25, 7), WOOD, round=8)


def oven(s):
    s.glaze(s.box(0, -40, 84, 14, 4), CORAL, round=3)
    s.glaze(s.box(0, 6, 84, 84, 6), CORAL, round=4)
    s.glaze(s.box(0, -29, 88, 10, 4), SNOW, round=3)
    for x in (-27, -9, 9, 27):
        s.glaze(s.oval(x, -15, 5), SNOW, round=3, shadow=.3)
    s.glaze(s.box(0, 19, 68, 46, 6), "#D96C52", round=3, shadow=.3)
    s.felt(s.box(0, 22, 54, 28, 4), "#FFB347", round=2, shadow=0)
    s.ink(s.box(0, 32, 52, 7, 1), "#FF8A2E")
    s.glaze(s.line([(-26, 1), (26, 1)], 5), "#F7C64E", round=2)


def toaster(s):
    s.felt(s.box(0, 33, 84, 9, 4), SNOW)
    s.glaze(s.oval(44, -8, 5), RED, round=4)
    s.glaze(s.box(0, 2, 84, 62, 18), MINT, round=9)
    s.felt(s.box(0, -25, 60, 7, 3), "#5A3A34", round=1, shadow=0)
    eyes(s, 0, 0, 14, 4.5)
    s.ink(s.arc(0, 7, 9, 25, 155, 3.4), "#4A2F28")
    for side in (-1, 1):
        s.ink(s.oval(side * 25, 10, 5), "#F29A82")


def pan(s):
    s.wood(s.line([(20, 4), (45, -9)], 10), WOOD, round=4)
    s.glaze(s.oval(-9, 8, 39, 26), CORAL, round=5)
    s.felt(s.oval(-9, 6, 31, 18), "#54393A", round=2, shadow=0)


def tin(s, inside="#5B89A8"):
    s.glaze(s.polygon([(-44, -4), (44, -4), (37, 28), (-37, 28)], [2, 2, 12, 12]), BLUE, round=6)
    s.glaze(s.oval(0, -4, 45, 16), "#8FBBD6", round=3, shadow=.2)
    s.felt(s.oval(0, -3, 38, 11.5), inside, round=2, shadow=0)


def tin_with_dough(s):
    tin(s, DOUGH)


def tin_with_strawberry(s):
    tin(s, "#F08CA6")


def cup(s, filled=None):
    """Striped, with a straw when it is full."""
    if filled:
        s.felt(s.line([(4, -20), (9, -42), (22, -46)], 5), MINT, round=2)
        s.felt(join(s.oval(0, -18, 23, 14), s.oval(-8, -24, 12), s.oval(9, -22, 12)), filled, round=6)
    s.felt(s.polygon([(-26, -18), (26, -18), (19, 42), (-19, 42)], [3, 3, 6, 6]), SNOW, round=5)
    for y in (-2, 24):
        s.ink(common(s.polygon([(-26, -18), (26, -18), (19, 42), (-19, 42)], 3), s.box(0, y, 80, 12, 1)), RED)
    s.felt(s.box(0, -17, 56, 7, 3), SNOW, round=2)


def slush_cup(s):
    cup(s, "#F7942C")


def slush_machine(s, tubs=("#E2506A", "#9A6BB8")):
    """Two tubs, a tap below each."""
    s.glaze(s.box(0, -40, 88, 12, 5), CORAL, round=3)
    s.glaze(s.box(0, 14, 80, 54, 4), "#E2755A", round=3)
    s.glaze(s.box(0, 42, 92, 10, 4), CORAL, round=3)
    for side, colour in zip((-1, 1), tubs):
        x = side * 21
        s.glaze(s.box(x, -17, 37, 37, 6), "#EAF4F6", round=4, shadow=.3)
        s.felt(s.box(x, -12, 30, 25, 5), colour, round=4, shadow=0)
        s.glaze(s.line([(x, 5), (x, 12)], 9), "#F7C64E", round=3)


def slush_machine_with_orange(s):
    slush_machine(s, ("#F7942C", "#9A6BB8"))


def cocoa_machine(s):
    s.glaze(s.box(0, 42, 62, 10, 5), MINT, round=3)
    s.glaze(s.box(0, 16, 30, 50, 3), "#79B79D", round=3)
    s.glaze(cut(s.oval(34, -25, 14, 14), s.oval(34, -25, 6.5, 6.5)), SNOW, round=4)
    s.glaze(s.box(0, -22, 66, 42, 10), SNOW, round=6)
    s.felt(s.box(0, -20, 66, 17, 1), CORAL, round=1, shadow=0)
    s.ink(s.picture.heart(*s.at((0, -20))[0], 7 * s.size), SNOW)
    for x in (-18, 0, 18):
        s.felt(s.oval(x, -43, 9, 6), SNOW, round=4)
    s.glaze(s.polygon([(-10, 0), (10, 0), (4, 11), (-4, 11)], 2), "#F7C64E", round=3)


def mug(s, filled=None):
    s.glaze(cut(s.oval(34, 8, 17, 19), s.oval(34, 8, 8.5, 10)), SNOW, round=4)
    s.glaze(s.box(-4, 8, 66, 62, 12), SNOW, round=8)
    s.felt(s.box(-4, 14, 66, 20, 1), CORAL, round=1, shadow=0)
    for x in (-24, -4, 16):
        s.ink(s.oval(x, 14, 4), SNOW)
    s.felt(s.oval(-4, -20, 29, 8), filled or "#8F7A78", round=2, shadow=0)


def cocoa(s):
    for x in (-18, -4, 10):
        s.felt(s.line([(x, -32), (x + 4, -37), (x - 3, -43), (x + 2, -49)], 4, smooth=True), SNOW, round=1.5)
    mug(s, "#7A4632")
    for x, y in ((-14, -21), (-2, -18), (7, -22)):
        s.felt(s.oval(x, y, 6, 4), SNOW, round=2, shadow=.3)


def pot(s, inside="#A7CFD7"):
    """Open, as it stands on the stove."""
    for side in (-1, 1):
        s.glaze(cut(s.oval(side * 40, 2, 11, 9), s.oval(side * 40, 2, 5, 4)), SNOW, round=3)
    s.glaze(s.polygon([(-36, -14), (36, -14), (34, 36), (-34, 36)], [2, 2, 12, 12]), TEAL, round=7)
    s.glaze(s.oval(0, -14, 37, 13), "#5DB8B2", round=3, shadow=.2)
    s.felt(s.oval(0, -13, 31, 9.5), inside, round=2, shadow=0)


def ladle(s):
    """Full of stew."""
    s.wood(s.line([(-12, 8), (14, -16), (40, -38)], 8, smooth=True), WOOD, round=3)
    s.glaze(s.line([(34, -33), (43, -41)], 11), RED, round=4)
    s.glaze(s.blob([(-44, 8), (0, 8), (-4, 28), (-22, 37), (-40, 28)]), "#F7C64E", round=6)
    s.felt(s.oval(-22, 9, 22, 7), "#E4863A", round=2, shadow=.1)
    s.felt(s.oval(-24, 7, 8, 5), "#F58220", round=3, shadow=.3)


def salad_bar(s):
    """Six small bowls below a rail."""
    for x in (-38, 38):
        s.wood(s.line([(x, 14), (x, -34)], 6), WOOD, round=2)
    s.glaze(s.line([(-43, -35), (43, -35)], 9), CORAL, round=4)
    s.wood(s.box(0, 16, 94, 32, 5), WOOD, round=4)
    s.felt(s.box(0, 31, 94, 13, 4), MINT, round=3)
    for x in (-28, 0, 28):
        for y in (2, 15):
            s.glaze(s.oval(x, y, 12.5, 6.5), SNOW, round=3, shadow=.4)
            s.ink(s.oval(x, y, 8, 3.6), "#DCCFC0")


def tongs(s):
    """With a leaf of lettuce."""
    s.felt(s.oval(-32, 10, 16, 12), "#86BE5A", round=5)
    s.ink(s.line([(-44, 10), (-22, 10)], 2.4), "#D9EDAE")
    for side in (-1, 1):
        s.wood(s.line([(38, -8), (8, -4 + side * 16), (-18, 8 + side * 13)], 8, smooth=True), WOOD, round=3)
        s.glaze(s.oval(-24, 9 + side * 13, 11, 7, side * -14), CORAL, round=4)
    s.glaze(s.oval(40, -9, 8), RED, round=5)
