"""Signs on buttons: what a button does. Felt on felt; each differs from the others in shape, not only in colour."""
import numpy as np
from studio.colours import CREAM, MUSTARD
from studio.cutout import BLUE, GREEN, INK, ORANGE, PINK, RED, STEEL, VIOLET, common, cut, join, pictogram
from studio.outlines import arrow_points, ring, star_points


@pictogram
def back(p):
    p.felt(p.polygon(arrow_points(turn=180), 7), ORANGE, seam=CREAM)


@pictogram
def forward(p):
    p.felt(p.polygon(arrow_points(), 7), GREEN, seam=CREAM)


@pictogram
def up(p):
    p.felt(p.polygon(arrow_points(turn=-90), 7), BLUE, seam=CREAM)


@pictogram
def down(p):
    p.felt(p.polygon(arrow_points(turn=90), 7), BLUE, seam=CREAM)


@pictogram
def close(p):
    p.felt(join(p.line([(-25, -25), (25, 25)], 21), p.line([(25, -25), (-25, 25)], 21)), RED, seam=CREAM)


@pictogram
def check(p):
    p.felt(p.line([(-28, 3), (-9, 22), (28, -20)], 21), GREEN, seam=CREAM)


@pictogram
def plus(p):
    p.felt(join(p.box(0, 0, 74, 25, 8), p.box(0, 0, 25, 74, 8)), GREEN, seam=CREAM)


@pictogram
def minus(p):
    p.felt(p.box(0, 0, 74, 27, 9), ORANGE, seam=CREAM)


@pictogram
def play(p):
    p.felt(p.polygon([(-25, -36), (38, 0), (-25, 36)], 13), GREEN, seam=CREAM)


@pictogram
def pause(p):
    for x in (-18, 18):
        p.felt(p.box(x, 0, 25, 68, 8), ORANGE, seam=CREAM)


@pictogram
def stop(p):
    p.felt(p.box(0, 0, 62, 62, 11), RED, seam=CREAM)


@pictogram
def repeat(p):
    _round_arrow(p, 0, BLUE)
    _round_arrow(p, 180, BLUE)


def _round_arrow(p, turn, colour):
    """Almost half a circle with a head."""
    tip = ring(1, 27, turn + 152)[0]
    head = arrow_points(length=34, head=36, shaft=1, turn=turn + 152 + 90, x=tip[0], y=tip[1])[[0, 1, 6]]
    p.felt(join(p.arc(0, 0, 27, turn + 15, turn + 136, 14), p.polygon(head, 4)), colour)


@pictogram
def undo(p):
    bow = p.arc(0, 6, 25, -95, 150, 16)
    head = p.polygon([(-38, -18), (0, -42), (0, 5)], 6)
    p.felt(join(bow, head), VIOLET)


@pictogram
def turn(p):
    """A doll that turns: an arrow runs right round it."""
    def ring_of(first, last):
        return [(38 * np.cos(angle), 12 + 15 * np.sin(angle)) for angle in np.radians(np.linspace(first, last, 14))]

    p.felt(p.line(ring_of(170, 375), 7), BLUE)
    for side in (-1, 1):
        p.felt(p.line([(7 * side, 14), (7 * side, 41)], 9), PINK)
    p.felt(join(p.oval(-7, -36, 5, 11), p.line([(6, -27), (11, -39), (19, -40), (23, -32)], 8, smooth=True)), PINK)
    p.felt(p.polygon([(-8, -8), (8, -8), (18, 17), (-18, 17)], 4), MUSTARD)
    p.felt(p.oval(0, -17, 16, 14), PINK)
    for x in (-6, 6):
        p.felt(p.oval(x, -19, 2.2, 2.8), INK, shadow=0, round=1)
    p.felt(p.arc(0, -14, 4.5, 25, 155, 2), INK, shadow=0, round=1)
    p.felt(join(p.line(ring_of(175, 75), 8), p.polygon([(8, 13), (33, 23), (13, 40)], 3)), BLUE)


@pictogram
def question(p):
    hook = join(p.arc(0, -16, 18, -180, 45, 17), p.line([(12.7, -3.3), (1, 7), (0, 13)], 17, smooth=True))
    p.felt(join(hook, p.oval(0, 34, 10)), VIOLET)


@pictogram
def attention(p):
    p.felt(p.polygon([(0, -40), (42, 34), (-42, 34)], 16), MUSTARD, seam=CREAM)
    p.felt(join(p.polygon([(-6, -14), (6, -14), (4, 9), (-4, 9)], 3), p.oval(0, 18, 5)), INK, shadow=0.3, round=1.5)


@pictogram
def more(p):
    for x, colour in ((-29, RED), (0, MUSTARD), (29, BLUE)):
        p.felt(p.oval(x, 0, 12.5), colour)


@pictogram
def heart(p):
    p.felt(p.heart(0, 0, 39), RED, seam=CREAM)


@pictogram
def star(p):
    p.felt(p.polygon(star_points(outer=43, y=3), 7), MUSTARD, seam="#FFF7DF")


@pictogram
def lock(p):
    p.wood(join(p.arc(0, -14, 18, -180, 0, 10), p.line([(-18, -14), (-18, 6)], 10), p.line([(18, -14), (18, 6)], 10)),
           STEEL, grain=0.3)
    p.felt(p.box(0, 17, 62, 46, 9), MUSTARD, seam=CREAM)
    p.felt(join(p.oval(0, 12, 6.5), p.polygon([(-3, 12), (3, 12), (5, 28), (-5, 28)], 1)), INK, shadow=0.2, round=1.5)


def _loudspeaker(p, colour):
    p.felt(p.polygon([(-40, -13), (-26, -13), (-3, -34), (-3, 34), (-26, 13), (-40, 13)], 6), colour, seam=CREAM,
           inset=3.2)


@pictogram
def sound(p):
    _loudspeaker(p, BLUE)
    p.felt(p.arc(-6, 0, 20, -42, 42, 8), MUSTARD)
    p.felt(p.arc(-6, 0, 38, -42, 42, 8), ORANGE)


@pictogram
def silence(p):
    _loudspeaker(p, STEEL)
    p.felt(join(p.line([(14, -12), (37, 12)], 9), p.line([(37, -12), (14, 12)], 9)), RED)


@pictogram
def music(p):
    beam = p.polygon([(-17, -37), (29, -44), (29, -28), (-17, -21)], 3)
    stems = join(p.box(-14, 1, 8, 54, 3), p.box(26, -6, 8, 54, 3))
    heads = join(p.oval(-22, 28, 15, 11.5, -18), p.oval(18, 21, 15, 11.5, -18))
    p.felt(join(beam, stems, heads), VIOLET)


@pictogram
def voice(p):
    """A speech bubble with a singing mouth."""
    bubble = join(p.oval(0, -6, 42, 32), p.polygon([(-26, 10), (-2, 22), (-30, 41)], 4))
    p.felt(bubble, BLUE, seam=CREAM)
    mouth = common(p.oval(0, -14, 20, 26), p.box(0, 8, 60, 38, 5))
    p.felt(mouth, "#7A3440", shadow=0.3, round=1.6)
    p.felt(common(mouth, p.oval(0, 13, 12, 9)), "#EE8B8B", shadow=0.1, round=1.6)


@pictogram
def crossed(p):
    """To be laid over another pictogram: not this."""
    p.felt(cut(p.oval(0, 0, 42), cut(p.oval(0, 0, 31), p.line([(-25, -25), (25, 25)], 11))), RED)


@pictogram
def look(p):
    white = p.polygon([(-43, 0), (0, -33), (43, 0), (0, 33)], 26)
    p.felt(white, "#FFFDF4", round=2)
    p.felt(p.oval(0, 0, 19), "#4E8FA8", shadow=0.2)
    p.felt(p.oval(0, 0, 10), INK, shadow=0, round=2)
    p.felt(p.oval(-5, -7, 4.5), "#FFFFFF", shadow=0, round=1)


@pictogram
def drag(p):
    """Can be moved: arrows to all sides."""
    for quarter in (0, 90, 180, 270):
        tip = ring(1, 26, quarter)[0]
        p.felt(p.polygon(arrow_points(length=32, head=38, shaft=13, turn=quarter, x=tip[0], y=tip[1]), 3), BLUE)
    p.felt(p.oval(0, 0, 11), MUSTARD)


@pictogram
def seal(p):
    """Somebody has looked at the game and says for whom it is."""
    p.felt(join(p.polygon([(-20, 8), (-4, 14), (-12, 46), (-20, 37), (-30, 40)], 2),
                p.polygon([(20, 8), (4, 14), (12, 46), (20, 37), (30, 40)], 2)), BLUE)
    p.felt(join(p.oval(0, -8, 31), *(p.oval(*(ring(1, 31, turn)[0] + [0, -8]), 7.5) for turn in range(0, 360, 30))), STEEL)
    p.felt(p.oval(0, -8, 26), CREAM, seam=STEEL)
    p.felt(common(join(p.oval(0, -15, 8.5), p.oval(0, 11, 15, 14)), p.box(0, -10, 50, 36, 4)), INK, shadow=0.2)
