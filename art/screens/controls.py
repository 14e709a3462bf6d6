"""Small parts of screens: tiles, tabs, switches, sliders, marks. Pictures whose name ends in _white are felt without
dye: the game colours them, by a tint or by a colour ramp."""
import numpy as np
from studio.colours import CREAM, HONEY, MUSTARD, darker
from studio.cutout import FELT, GREEN, RED, cut, join, piece
from studio.outlines import arc_points, pinked_points, star_points

WHITE = "#F4F4F4"


# In trays

@piece(160, 160, stretch=(50, 50))
def tile_white(p):
    """Behind each doll, thing or colour in a tray."""
    shape = p.box(0, -1, 148, 146, 32)
    p.felt(shape, WHITE, round=4, fibres=0.06)
    for x in (-1, 1):
        for y in (-1, 1):
            _corner_stitches(p, x * 33, y * 32 - 1, 33, x, y)
    p.ground(0.30, 0.6, 1.8, 1.6)


@piece(160, 160, stretch=(50, 50))
def tile_wood(p):
    shape = p.box(0, -1, 148, 146, 32)
    p.wood(shape, HONEY, round=7)
    p.sunken(p.grown(shape, -12), "#EBC795", fibres=0.03, depth=2.5)
    p.ground(0.30, 0.6, 1.8, 1.6)


@piece(160, 160, stretch=(50, 50))
def tile_paper(p):
    p.paper(p.torn(p.box(0, -1, 146, 144, 10)), "#F1DFC2")
    p.paper(p.torn(p.box(0, -1, 141, 139, 8)), "#FFF8EA", shadow=0.12)
    p.ground(0.30, 0.6, 1.8, 1.6)


def _corner_stitches(p, x, y, radius, right, below):
    start = {(1, 1): 0, (-1, 1): 90, (-1, -1): 180, (1, -1): 270}[right, below]
    p.sew(arc_points(x, y, radius, start, start + 90), "#FFFFFF", 6, 4.6, 1.9)


@piece(112, 112, stretch=(50, 50))
def chosen(p):
    """Lies round the tile that is chosen, and round low rows: a longer middle would be squeezed to a blur there."""
    shape = p.box(0, -1, 102, 100, 33)
    p.felt(cut(shape, p.grown(shape, -9)), MUSTARD, round=4.5, fibres=0.06)
    p.ground(0.30, 0.6, 1.8, 1.6)


@piece(200, 160, stretch=(40, 40), bleeds=True)
def lining_white(p):
    """The cloth on which tiles lie."""
    p.sunken(p.box(0, 0, 200, 160, 20), "#EDEDED", depth=4)


@piece(110, 110, bleeds=True)
def tab_white(p):
    """Its lower edge goes behind the tray."""
    p.felt(p.box(0, 26, 102, 154, 34), WHITE, round=5, fibres=0.06)
    seam = [[(-43, 70)], arc_points(-17, -17, 26, 180, 270), arc_points(17, -17, 26, 270, 360), [(43, 70)]]
    p.sew(np.concatenate(seam), "#FFFFFF", 6, 4.6, 1.9)


@piece(110, 110, bleeds=True)
def tab_corner_white(p):
    """The uppermost of a column that is turned: its right side bends behind the tray's round corner."""
    outside = cut(p.box(46, 50, 16, 18, 0), p.oval(38, 41, 13))
    p.felt(cut(p.box(0, 26, 102, 154, 34), outside), WHITE, round=5, fibres=0.06)
    seam = [[(-43, 70)], arc_points(-17, -17, 26, 180, 270), arc_points(17, -17, 26, 270, 360), [(43, 38)]]
    p.sew(np.concatenate(seam), "#FFFFFF", 6, 4.6, 1.9)


@piece(64, 64)
def mark(p):
    """On a corner of what is worn or chosen."""
    p.felt(p.oval(0, -1, 26), GREEN, round=4, fibres=0.08)
    p.felt(p.line([(-11, 0), (-3, 8), (11, -8)], 7.5), CREAM, round=2)
    p.ground()


@piece(64, 64)
def new(p):
    """On a corner of what has just arrived."""
    p.felt(p.polygon(star_points(8, 27, 0.76, 0, -1), 3), RED, round=3, fibres=0.08)
    p.felt(p.polygon(star_points(outer=14, y=0), 2), MUSTARD, round=2)
    p.ground()


@piece(128, 128)
def paint_white(p):
    """A blob of paint, to be tinted."""
    blob = p.blob([(-6, -50), (26, -44), (38, -18), (52, 2), (40, 30), (16, 38), (2, 52), (-24, 42), (-48, 26),
                   (-42, -4), (-50, -30), (-28, -40)])
    p.glaze(blob, "#DCDCDC", round=17)
    p.ground()


@piece(128, 128)
def paint_shine(p):
    """Lies over the tinted blob."""
    p.paper(join(p.oval(-25, -26, 6, 13, 48), p.oval(-36, -9, 3.5, 4.5), p.line([(20, 30), (30, 24)], 4)), "#FFFFFF")
    p.alpha *= 0.85


@piece(96, 96)
def swatch_white(p):
    """A round piece of felt, to be tinted."""
    shape = p.oval(0, -1, 42)
    p.felt(shape, WHITE, round=4, fibres=0.09)
    p.stitches(shape, "#FFFFFF", 7, 5, 4, 1.9)
    p.ground(0.30, 0.6, 1.8, 1.6)


@piece(160, 160)
def patch_white(p):
    """A piece of cotton cut with pinking shears; a pattern is printed on it."""
    p.felt(p.polygon(pinked_points(140, 140), 1), WHITE, round=1.6, fibres=0.05)
    p.ground(0.30, 0.6, 1.8, 1.6)


@piece(56, 56)
def step_done(p):
    p.felt(p.polygon(star_points(outer=24, y=1), 4), MUSTARD, round=3, fibres=0.08)
    p.ground()


@piece(56, 56)
def step_open(p):
    p.sunken(p.polygon(star_points(outer=24, y=1), 4), "#D9C7AE", depth=1.6)


@piece(214, 560, bleeds=True)
def dye_wheel(p):
    """The left part of a turntable with a groove for sixteen swatches; the rest of it is behind a tray."""
    middle, size = 209, 310
    disc = p.oval(middle, 0, size)
    p.wood(disc, HONEY, upright=True, round=8)
    p.sunken(cut(p.oval(middle, 0, size - 14), p.oval(middle, 0, size - 108)), "#F3DDB8", fibres=0.03, depth=3)


@piece(132, 132)
def dye_mark(p):
    """Frames the swatch that counts."""
    p.felt(cut(p.oval(0, -1, 61), p.oval(0, -1, 47)), MUSTARD, round=4.5, fibres=0.06)
    p.sew(arc_points(0, -1, 54, 0, 360), "#FFF3CF", 6, 4.6, 1.9)
    p.ground(0.30, 0.6, 1.8, 1.6)


# Switches, sliders, fields

def _slot(p, colour):
    track = p.box(0, -1, 136, 66, 32)
    p.felt(track, colour, round=4, fibres=0.07)
    p.sunken(p.grown(track, -7), darker(colour, 0.10), depth=2.4)


@piece(148, 80)
def switch_on(p):
    _slot(p, FELT["mint"])
    p.felt(p.line([(-42, -1), (-34, 7), (-20, -9)], 7), CREAM, round=2)
    p.ground()


@piece(148, 80)
def switch_off(p):
    _slot(p, "#C9C0B8")
    p.felt(cut(p.oval(32, -1, 13), p.oval(32, -1, 6.5)), CREAM, round=2)
    p.ground()


@piece(72, 72)
def switch_knob(p):
    """A wooden button that is sewn on."""
    _wooden_button(p, 28, HONEY)
    p.ground()


def _wooden_button(p, size, colour):
    p.wood(p.oval(0, -1, size), colour, round=size * 0.18)
    p.wood(cut(p.oval(0, -1, size), p.oval(0, -1, size * 0.72)), colour, round=size * 0.14, shadow=0.35)
    for x, y in ((-1, -1), (1, -1), (-1, 1), (1, 1)):
        p.ink(p.oval(x * size * 0.2, y * size * 0.2 - 1, size * 0.10), darker(colour, 0.55))
    for way in (-1, 1):
        p.thread(p.line([(-size * 0.2, way * size * 0.2 - 1), (size * 0.2, -way * size * 0.2 - 1)], size * 0.10), RED)


@piece(120, 40, stretch=(20, 20))
def slider_track(p):
    p.wood(p.box(0, -1, 112, 28, 13), HONEY, round=3)
    p.sunken(p.box(0, -1, 100, 15, 7), "#A9744A", depth=1.6)
    p.ground()


@piece(60, 24, stretch=(12, 11))
def slider_fill(p):
    p.felt(p.box(0, 0, 56, 16, 8), GREEN, round=4, fibres=0.05)


@piece(80, 80)
def slider_knob(p):
    _wooden_button(p, 32, "#E88C72")
    p.ground()


@piece(160, 80, stretch=(30, 30))
def field(p):
    """For digits and words of grown-ups."""
    outside = p.box(0, -1, 150, 68, 20)
    p.felt(outside, "#E6CFA9", round=3, fibres=0.05)
    p.sunken(p.grown(outside, -6), "#FFFBF1", fibres=0.02, depth=2.2)
    p.ground(0.25)


@piece(72, 72)
def tick_box(p):
    """The sign "check" goes into it."""
    outside = p.box(0, -1, 62, 62, 17)
    p.felt(outside, "#E6CFA9", round=3, fibres=0.05)
    p.sunken(p.grown(outside, -6), "#FFFBF1", fibres=0.02, depth=2.2)
    p.ground(0.25)


@piece(40, 96, stretch=(18, 18))
def scroll_bar(p):
    p.wood(p.box(0, -1, 24, 84, 12), HONEY, upright=True, round=5)
    p.ground(0.25)


# Words

@piece(260, 96, stretch=(74, 40))
def banner(p):
    """A ribbon for a heading."""
    for side in (-1, 1):
        tail = np.array([(62, -16), (124, -16), (110, 10), (124, 36), (62, 36)]) * (side, 1)
        p.felt(p.polygon(tail, 3), darker(FELT["coral"], 0.16), round=3, fibres=0.07)
        p.felt(p.polygon(np.array([(62, 24), (96, 24), (74, 36), (62, 36)]) * (side, 1), 1),
               darker(FELT["coral"], 0.45), round=2, fibres=0)
    front = p.box(0, -7, 192, 62, 10)
    p.felt(front, FELT["coral"], round=4, fibres=0.07, shadow=0.6)
    p.ground()


@piece(200, 150, stretch=(60, 50))
def bubble(p):
    """Speech; the tail is a picture of its own."""
    shape = p.box(0, -1, 188, 136, 52)
    p.felt(shape, "#FFFBF1", round=5, fibres=0.05)
    p.ground()


@piece(64, 56, bleeds=True)
def bubble_tail(p):
    """Lies over the lower edge of the bubble."""
    p.felt(p.polygon([(-26, -40), (26, -40), (8, 4), (-22, 23)], [1, 1, 10, 5]), "#FFFBF1", round=4, fibres=0.05)
    p.ground()
