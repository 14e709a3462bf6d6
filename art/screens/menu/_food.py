"""Food of felt, as it looks in the kitchen."""
import numpy as np
from studio.cutout import common, cut, join
from studio.outlines import ring

RED, GREEN, LEAF, SNOW = "#DC3B3B", "#5C9E4A", "#86BE5A", "#FFFBF0"
CRUST, CRUMB, DOUGH, BATTER, PLATE = "#CF8A3E", "#FFF0CB", "#FBEBCB", "#F7D488", "#7FA9C4"


def eyes(s, x, y, apart, size=3.4):
    for side in (-1, 1):
        s.ink(s.oval(x + side * apart, y, size, size * 1.25), "#4A2F28")
        s.ink(s.oval(x + side * apart - size * .3, y - size * .4, size * .35), SNOW)


def strawberry(s):
    s.felt(s.blob([(0, 44), (-22, 26), (-37, -4), (-28, -25), (0, -28), (28, -25), (37, -4), (22, 26)]), RED, round=9)
    for x, y in ((-18, 0), (0, 8), (18, 0), (-10, 22), (11, 22), (-24, -14), (24, -14)):
        s.ink(s.oval(x, y, 2.6, 4), "#FFD98A")
    s.felt(s.line([(0, -28), (6, -44)], 7), GREEN, round=2)
    s.felt(s.polygon(ring(12, np.tile([34, 15], 6), -90, (0, -24)) * (1, .62) + (0, -9), 3), GREEN)


def apple(s):
    body = [(0, -20), (16, -27), (37, -14), (37, 12), (22, 36), (8, 38), (0, 34), (-8, 38), (-22, 36), (-37, 12), (-37, -14),
            (-16, -27)]
    s.felt(s.line([(0, -18), (5, -40)], 6), "#7A4A2A", round=2)
    s.felt(s.blob(body), "#E5383B", round=10)
    s.ink(common(s.blob(np.array(body) * .9), s.oval(20, 14, 20, 26, 20)), "#F7A63C", .45)
    s.ink(s.oval(0, -20, 13, 4.5), "#A82428", .8)
    s.felt(s.oval(20, -35, 15, 8, -22), GREEN)
    s.ink(s.oval(-19, -4, 5, 9, 25), "#FFC9BC", .9)


def banana(s):
    s.felt(s.blob([(-44, -20), (-30, 6), (0, 16), (30, 4), (42, -20), (46, -8), (38, 20), (4, 38), (-32, 24),
                   (-48, -10)]), "#F9C832", round=7)
    s.felt(s.line([(-45, -17), (-47, -25)], 8), "#8A6A2C", round=2)
    s.felt(s.oval(44, -19, 4), "#8A6A2C", round=2)


def orange(s):
    s.felt(s.oval(0, 6, 37), "#F7942C", round=10)
    for x, turn in ((-13, 28), (15, -28)):
        s.felt(s.oval(x, -35, 16, 8.5, turn), GREEN)
    s.ink(s.oval(-14, -8, 6, 9, 35), "#FFD49A", .8)


def tomato(s):
    s.felt(s.blob([(0, -24), (24, -28), (43, -6), (36, 26), (0, 38), (-36, 26), (-43, -6), (-24, -28)]), "#E8402F", round=10)
    s.felt(s.polygon(ring(10, np.tile([22, 8], 5), -90, (0, -24)) * (1, .7) + (0, -7), 2), GREEN)
    s.felt(s.line([(0, -26), (3, -42)], 7), GREEN, round=2)


def carrot(s):
    for turn, reach in ((-34, 22), (0, 26), (34, 22)):
        way = np.radians(-90 + turn)
        s.felt(s.line([(0, -18), (np.cos(way) * reach, -18 + np.sin(way) * reach)], 11), GREEN, round=4)
    s.felt(s.blob([(0, 46), (-9, 26), (-18, -2), (-16, -18), (0, -23), (16, -18), (18, -2), (9, 26)]), "#F58220", round=7)
    for x, y, length in ((-12, -6, 12), (10, 6, -11), (-8, 17, 9)):
        s.ink(s.line([(x, y), (x + length, y + 1)], 2.6), "#B4541A")


def lettuce(s):
    """A light head in a ruff of dark leaves."""
    for x, y, turn in ((-33, 4, -38), (33, 4, 38), (-21, 20, -18), (21, 20, 18), (0, 26, 0)):
        s.felt(s.spot(x, y, turn=turn).blob(ring(12, np.tile([21, 17], 6)) * (.86, 1.15)), GREEN, round=5)
    s.felt(s.oval(0, -8, 31, 30), "#A9D06B", round=9)
    for side in (-1, 1):
        s.felt(s.blob([(side * 31, -8), (side * 14, -22), (side * 2, 2), (side * 6, 24), (side * 24, 20)]), LEAF, round=5)
    s.ink(s.line([(0, -6), (0, -30)], 3), "#DDF0B2")
    for side in (-1, 1):
        s.ink(s.line([(side * 10, 18), (side * 19, -8)], 2.4), "#C9E59A")


def cheese(s):
    s.felt(s.polygon([(-44, 4), (34, -26), (44, -4), (44, 28), (-44, 28)], [4, 5, 4, 5, 5]), "#F6BE2C", round=6)
    s.felt(s.polygon([(-44, 4), (34, -26), (44, -2)], [3, 4, 3]), "#FFDB66", round=2, shadow=0)
    for x, y, size in ((-18, 15, 7), (12, 12, 8.5), (31, 20, 5), (20, -9, 4.5)):
        s.ink(s.oval(x, y, size, size * .9), "#D58F16")


def slice_of(s, crust, crumb):
    outline = [(-40, -26), (-30, -40), (0, -36), (30, -40), (40, -26), (34, -8), (36, 36), (0, 38), (-36, 36), (-34, -8)]
    s.felt(s.blob(outline), crust, round=6)
    s.felt(s.blob(np.array(outline) * (.80, .80)), crumb, round=2, shadow=.2)


def bread_slice(s):
    slice_of(s, CRUST, CRUMB)


def toast(s):
    slice_of(s, "#A9642A", "#E2A552")
    for x in (-14, 0, 14):
        s.ink(s.line([(x, -18), (x, 20)], 4.5), "#B26E2C")


def jam_bread(s):
    bread_slice(s)
    s.glaze(s.blob([(0, -27), (12, -18), (26, -16), (22, 2), (20, 22), (2, 20), (-18, 25), (-22, 4), (-27, -10), (-12, -17)]),
            "#D6224F", round=6)
    for x, y in ((-10, -5), (9, -7), (0, 10)):
        s.glaze(s.oval(x, y, 4.5), "#EC5577", round=4, shadow=.3)


def cheese_toast(s):
    toast(s)
    s.felt(s.polygon([(-34, -32), (34, -32), (36, 6), (24, 24), (14, 8), (2, 28), (-10, 10), (-24, 20), (-35, 4)],
                     [9, 9, 4, 6, 4, 6, 4, 6, 4]), "#FFCF33", round=5)
    for x, y, size in ((-16, -14, 5.5), (12, -17, 5), (2, 2, 4), (21, -1, 3.6)):
        s.ink(s.oval(x, y, size), "#D58F16")


def dough(s):
    s.felt(s.blob([(-36, 30), (-42, 6), (-26, -20), (4, -28), (32, -16), (42, 8), (34, 30), (0, 35)]), DOUGH, round=12)
    s.ink(s.arc(-4, 14, 25, 215, 285, 3), "#E2C595")


def flat_dough(s):
    s.felt(s.oval(0, 10, 46, 24), DOUGH, round=9)
    for x, y in ((-24, 6), (-6, 0), (14, 3), (28, 10), (-14, 16), (6, 19)):
        s.ink(s.oval(x, y, 2.6, 1.7), "#E2C595")


def ice_cream(s):
    s.glaze(join(s.oval(0, 43, 20, 5), s.line([(0, 22), (0, 42)], 9)), "#5FB4CB", round=3)
    for x, y, colour in ((-17, -7, "#F2A0B8"), (17, -7, "#FFF1CF"), (0, -24, "#7A4632")):
        s.felt(s.oval(x, y, 20), colour, round=9)
    s.glaze(s.polygon([(-38, -3), (38, -3), (22, 25), (-22, 25)], [3, 3, 12, 12]), "#7CC9DC", round=6)
    s.glaze(s.oval(0, -44, 7), RED, round=5)


def banana_boat(s):
    s.wood(s.line([(0, 6), (0, -46)], 5), "#C98A4A", round=2)
    s.felt(s.polygon([(4, -44), (34, -6), (4, -6)], 2), RED)
    s.felt(s.polygon([(-4, -36), (-4, -6), (-26, -6)], 2), SNOW)
    for x, colour in ((-23, "#F2A0B8"), (23, "#7A4632"), (0, "#FFF1CF")):
        s.felt(s.oval(x, 5, 15), colour, round=7)
    s.felt(s.blob([(-48, -8), (-32, 10), (0, 17), (32, 10), (48, -8), (51, 2), (34, 30), (0, 38), (-34, 30), (-51, 2)]),
           "#F9C832", round=7)


def pizza_raw(s):
    """With tomato, as it goes into the oven."""
    s.felt(s.oval(0, 8, 47, 30), DOUGH, round=6)
    s.felt(s.oval(0, 6, 38, 22), "#F5D27A", round=2, shadow=.2)
    for x, y in ((-22, 2), (0, -6), (22, 3), (-8, 16), (13, 17)):
        s.felt(s.oval(x, y, 7.5, 5.2), "#E8402F", round=2, shadow=.2)


def pizza(s):
    s.felt(s.oval(0, 0, 45), "#D98E3C", round=7)
    s.felt(s.oval(0, 0, 36), "#FFD85E", round=2, shadow=.2)
    for x, y in ring(5, 23):
        s.felt(s.oval(x, y, 8.5), "#E8402F", round=3, shadow=.3)
    for x, y in ((0, 0), (-11, -16), (12, 13), (-13, 14), (14, -13)):
        s.ink(s.oval(x, y, 4.5, 2.4, 40), GREEN)


def pancakes(s):
    s.glaze(s.oval(0, 31, 47, 11), PLATE, round=4)
    for y in (24, 13, 2):
        s.felt(s.oval(0, y, 36, 13), "#E5A552", round=6)
    s.felt(s.oval(0, -1, 29, 8.5), "#B8671F", round=3, shadow=.1)
    s.felt(s.polygon([(-9, -12), (9, -12), (11, 1), (-11, 1)], 3), "#FFE486", round=3)


def rabbit_pancakes(s):
    s.glaze(s.oval(0, 42, 34, 6), PLATE, round=3)
    for side in (-1, 1):
        s.felt(s.oval(side * 14, -31, 9, 21, side * 12), "#E0A04E", round=5)
        s.felt(s.oval(side * 14, -30, 4.4, 14, side * 12), "#FFB7A6", round=2, shadow=0)
    s.felt(s.oval(0, 12, 32, 29), "#E0A04E", round=7)
    eyes(s, 0, 6, 12, 4)
    s.felt(join(s.oval(-6, 20, 8, 6.5), s.oval(6, 20, 8, 6.5)), SNOW, round=3, shadow=.2)
    s.felt(s.oval(0, 14, 5.5, 4.5), "#F58220", round=3, shadow=.2)
    s.ink(s.box(0, 29, 9, 8, 1.5), SNOW)


def cake(s):
    s.felt(s.polygon([(-42, -8), (42, -8), (42, 30), (-42, 30)], [2, 2, 14, 14]), "#F7D77E", round=6)
    s.ink(s.box(0, 12, 83, 5, 1), SNOW)
    icing = join(s.oval(0, -10, 43, 15), *(s.line([(x, -8), (x, y)], 14) for x, y in
                                           ((-35, 4), (-21, 11), (-7, 5), (7, 12), (21, 5), (35, 9))))
    s.felt(icing, "#F5A0B9", round=6)
    strawberry(s.spot(0, -32, .44))


def stew(s):
    """In its bowl."""
    bowl_of(s, "#E4863A")
    for x, y, colour in ((-16, -9, "#F58220"), (6, -12, "#F58220"), (20, -6, "#F9B04A"), (-2, -4, "#F9B04A")):
        s.felt(s.oval(x, y, 8, 5), colour, round=3, shadow=.3)
    for x in (-15, 0, 15):
        s.felt(s.line([(x, -24), (x + 5, -31), (x - 3, -38), (x + 3, -45)], 4, smooth=True), SNOW, round=1.5)


def salad(s):
    bowl_of(s, "#F6C5B2")
    for x, y, colour, turn in ((-21, -14, GREEN, 30), (20, -14, GREEN, -30), (-8, -22, LEAF, 12), (9, -21, "#C5E08A", -14),
                               (0, -10, LEAF, 0)):
        s.felt(s.oval(x, y, 17, 13, turn), colour, round=5)
        s.ink(s.line([(x, y + 7), (x, y - 6)], 2), "#D9EDAE")


def bowl_of(s, inside):
    for side in (-1, 1):
        s.glaze(cut(s.oval(side * 43, 2, 9), s.oval(side * 43, 2, 4)), SNOW, round=3)
    s.glaze(s.blob([(-42, -6), (42, -6), (35, 24), (16, 36), (-16, 36), (-35, 24)]), "#F0856B", round=8)
    s.glaze(s.oval(0, -7, 42, 13), SNOW, round=3, shadow=.2)
    s.felt(s.oval(0, -7, 36, 9.5), inside, round=2, shadow=0)
