"""Small things that fly. Those whose name ends in _white are coloured by the game."""
import numpy as np
from studio.colours import LEAF, MUSTARD, rgb
from studio.cutout import PINK, RED, VIOLET, cut, join, piece
from studio.maths import smooth_step
from studio.outlines import star_points

WHITE = "#F6F6F6"
particle = piece(100, 100, 0.96)


def _soft_white(picture, strength):
    picture.colour[:] = 1
    picture.alpha = np.clip(strength, 0, 1).astype(np.float32)


@particle
def steam_white(p):
    """A puff with a soft rim."""
    cloud = join(p.oval(-12, 8, 24), p.oval(12, 10, 22), p.oval(2, -10, 24), p.oval(-20, -6, 14), p.oval(22, -5, 13))
    _soft_white(p, p.softened(cloud, 7) * 0.85)


@particle
def smoke_white(p):
    """A felt cloud: pops where something appears."""
    p.felt(join(p.oval(-18, 8, 22), p.oval(17, 10, 21), p.oval(0, -9, 25), p.oval(-1, 20, 20)), WHITE, round=14,
           fibres=0.07)


@particle
def cloud_white(p):
    """A felt cloud with a rim of its own, which shows it before pale walls, too: one thing becomes another behind it."""
    cloud = join(p.oval(-18, 7, 21), p.oval(17, 9, 20), p.oval(0, -9, 24), p.oval(-1, 19, 19))
    p.felt(cloud, "#B4C6E4", round=3)
    p.felt(p.grown(cloud, -6), "#FFFFFF", round=4, shadow=0, fibres=0.05)


@particle
def ring_white(p):
    """A ring on water, seen from the side."""
    _soft_white(p, p.softened(cut(p.oval(0, 0, 46, 17), p.oval(0, 0, 40, 13)), 1.5))


@particle
def star(p):
    p.felt(p.polygon(star_points(outer=44, y=4), 9), MUSTARD, round=9)


@particle
def star_white(p):
    p.felt(p.polygon(star_points(outer=44, y=4), 9), WHITE, round=9)


@particle
def heart(p):
    p.felt(p.heart(0, 0, 40), RED, round=11)


@particle
def note(p):
    p.felt(join(p.oval(-12, 28, 19, 14, -18), p.box(3, -6, 9, 68, 3),
                p.polygon([(-1, -42), (8, -42), (32, -18), (26, -4), (8, -18)], 4)),
           VIOLET, round=6)


@particle
def note_white(p):
    p.felt(join(p.oval(-24, 28, 16, 12, -18), p.oval(19, 21, 16, 12, -18), p.box(-12, 0, 8, 58, 3),
                p.box(31, -7, 8, 58, 3), p.polygon([(-16, -38), (35, -46), (35, -28), (-16, -20)], 3)), WHITE, round=5)


@particle
def bubble(p):
    """Soap: clear in the middle."""
    disc = p.oval(0, 0, 42)
    rim = np.clip(disc - p.softened(p.oval(0, 0, 37), 5), 0, 1)
    shine = 0.9 * p.softened(p.oval(-17, -18, 6, 10, 42), 1.2) + 0.5 * p.softened(p.oval(16, 20, 4), 1.5)
    _soft_white(p, 0.10 * disc + 0.75 * rim + shine)
    down = np.linspace(0, 1, p.size[0])[:, None, None]
    p.colour[:] = rgb("#FFDDEC") * (1 - down) + rgb("#D2F3FF") * down


@piece(260, 260, 1.6)
def soap_bubble(p):
    """Large enough for a doll: nothing but its rim, in all colours, and what shines on it."""
    disc = p.oval(0, 0, 122)
    rim = np.clip(disc - p.softened(p.oval(0, 0, 108), 9), 0, 1)
    thin = np.clip(disc - p.oval(0, 0, 118), 0, 1)
    shine = 0.95 * p.softened(p.oval(-58, -66, 13, 34, 44), 2) + 0.7 * p.softened(p.oval(-82, -30, 7, 11, 20), 2) + \
        0.5 * p.softened(p.oval(64, 72, 8, 22, 46), 3)
    _soft_white(p, 0.07 * disc + 0.55 * rim + 0.35 * thin + shine)
    rows, columns = p.size
    turn = np.arctan2(np.linspace(-1, 1, rows)[:, None], np.linspace(-1, 1, columns)[None, :]) + 0.6
    for channel, shift in enumerate((0, 2.1, 4.2)):
        p.colour[..., channel] = 1 - (0.2 - 0.2 * np.cos(2 * turn + shift)) * (1 - np.clip(1.5 * shine, 0, 1))


@particle
def firefly(p):
    """A small body in its own light."""
    body, light = p.softened(p.oval(0, 0, 13), 1.5), p.softened(p.oval(0, 0, 29), 9)
    _soft_white(p, body + 0.7 * light)
    p.colour[:] = rgb("#F2D93B") + (rgb("#FFFCE2") - rgb("#F2D93B")) * body[..., None]


@particle
def popcorn(p):
    """Puffed up on all sides round a bit of its shell."""
    for x, y, radius in ((-19, -8, 21), (15, -16, 22), (20, 13, 20), (-9, 19, 21)):
        p.felt(p.oval(x, y, radius), "#FFF3D2", round=13, fibres=0.05)
    p.felt(p.oval(1, 2, 12, 9), "#F0B04A", round=6, fibres=0.05)


@particle
def petal(p):
    p.felt(p.blob([(0, 42), (-24, 14), (-24, -18), (-8, -38), (0, -30), (10, -38), (25, -17), (23, 14)]), PINK,
           round=12)


@particle
def leaf(p):
    p.felt(p.polygon([(-2, -44), (30, -4), (2, 40), (-30, -2)], [4, 34, 4, 34]), LEAF, round=9)
    p.ink(p.line([(0, -32), (-2, 0), (2, 44)], 3.5, smooth=True), "#4F7A42")


@particle
def drop_white(p):
    p.glaze(join(p.oval(0, 14, 26), p.polygon([(0, -44), (25, 8), (-25, 8)], [5, 12, 12])), "#E6E6E6", round=13)


@particle
def paint_white(p):
    """A drop of paint, thick and round: it keeps the strength of its colour."""
    drop = join(p.oval(0, 10, 30), p.polygon([(0, -40), (27, 4), (-27, 4)], [9, 14, 14]))
    p.lay(drop, "#FFFFFF", round=10, height=0.35, shadow=0)


@particle
def crumb_white(p):
    p.felt(p.polygon([(-26, -14), (-4, -28), (24, -16), (28, 14), (4, 27), (-24, 18)], 12), WHITE, round=10, fibres=0.2)


@particle
def confetti_white(p):
    p.paper(p.polygon([(-34, -12), (30, -24), (35, 10), (-30, 23)], 4), WHITE)


@particle
def feather_white(p):
    vane = cut(p.blob([(2, -44), (20, -20), (18, 12), (2, 30), (-14, 12), (-16, -18)]),
               p.polygon([(28, 2), (5, -2), (26, 10)], 1))
    p.felt(vane, WHITE, round=6)
    p.ink(p.line([(2, -36), (0, 0), (-4, 44)], 3, smooth=True), "#C9C9C9")
    p.felt(p.line([(1, 26), (-4, 43)], 3.5), "#DDDDDD", round=1)


@particle
def mushroom_white(p):
    p.felt(p.polygon([(-11, 0), (11, 0), (14, 42), (-14, 42)], 6), "#DDDDDD", round=6)
    p.felt(p.blob([(-42, 6), (-30, -28), (0, -42), (30, -28), (42, 6), (0, 10)]), WHITE, round=9)


@particle
def root_white(p):
    p.felt(join(*(p.line([(0, -12), (x, -36)], 9) for x in (-16, 0, 16))), "#DDDDDD", round=4)
    p.felt(join(p.oval(0, 6, 26, 27), p.line([(-12, 22), (-18, 36)], 12), p.line([(12, 22), (18, 36)], 12)), WHITE, round=9)


@particle
def artichoke_white(p):
    p.felt(p.line([(0, 22), (0, 38)], 9), "#DDDDDD", round=4)
    for x, y, tall in ((-22, 6, 24), (22, 6, 24), (0, -14, 28), (-12, 12, 22), (12, 12, 22)):
        p.felt(p.polygon([(x, y - tall), (x + 17, y + 4), (x, y + 20), (x - 17, y + 4)], [3, 9, 9, 9]), WHITE, round=6)


@particle
def crystal_white(p):
    p.glaze(p.polygon([(0, -44), (22, -18), (16, 40), (-16, 40), (-22, -18)], 3), WHITE, round=8)


@particle
def lavender_white(p):
    p.felt(p.line([(0, 0), (0, 41)], 5), "#DDDDDD", round=2)
    p.felt(join(*(p.oval(x, y, 11) for x, y in ((0, -33), (-10, -22), (10, -22), (-12, -6), (12, -6), (-9, 10), (9, 10)))),
           WHITE, round=6)


@particle
def flake_white(p):
    arms = join(*(p.line(star_points(3, 40, 1.0, turn=60 * k)[[0, 3]], 8) for k in range(3)))
    tips = join(*(p.oval(x, y, 8) for x, y in star_points(3, 28, 1.0)))
    p.felt(join(arms, tips, p.oval(0, 0, 12)), WHITE, round=4)


@particle
def spot_white(p):
    """Where light falls on a wall or a floor: round, with a rim."""
    _soft_white(p, 0.75 * p.softened(p.oval(0, 0, 41), 2) + 0.25 * p.softened(p.oval(0, 0, 27), 8))


def _cone(p, lamp, ground):
    """Light with an edge, as wide at its lamp and on the ground as these shares of the picture; and how far down it is."""
    rows, columns = p.size
    down, across = np.linspace(0, 1, rows)[:, None], np.linspace(-1, 1, columns)[None, :]
    return smooth_step(0, 0.22, 1 - np.abs(across) / (lamp + (ground - lamp) * down)), down


@piece(160, 320, 0.8)
def light_white(p):
    """Light that falls in from above, and fades before it reaches the ground."""
    cone, down = _cone(p, 0.16, 0.94)
    _soft_white(p, 0.8 * cone * np.clip(down / 0.03, 0, 1) * np.clip((1 - down) / 0.75, 0, 1))


@piece(160, 320, 0.8)
def spotlight_white(p):
    """The same, with the tip of the cone, which upright screens show: light comes out of nothing there."""
    cone, down = _cone(p, 0.02, 0.95)
    _soft_white(p, 0.8 * cone * smooth_step(0, 0.24, down) * np.clip((1 - down) / 0.62, 0, 1))
