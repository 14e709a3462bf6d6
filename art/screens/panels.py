"""Panels, trays and frames of felt, wood and paper. All can be stretched."""
import numpy as np
from studio.colours import CREAM, HONEY, darker, rgb
from studio.cutout import FELT, common, cut, piece, wood_tile
from studio.outlines import arc_points


# Felt

def _cushion(picture, colour, patch):
    """Piped, with patches sewn on the corners."""
    width, height = picture.width, picture.height
    outside = picture.box(0, -1, width - 12, height - 14, 40)
    picture.felt(outside, colour, round=6, fibres=0.05)
    inside = picture.grown(outside, -9)
    for x in (-1, 1):
        for y in (-1, 1):
            corner = (x * (width / 2 - 15), y * (height / 2 - 16) - 1)
            felt = common(inside, picture.oval(*corner, 46))
            picture.felt(felt, patch, round=2.4, fibres=0.09, shadow=0.35)
            start = {(-1, -1): 0, (1, -1): 90, (1, 1): 180, (-1, 1): 270}[x, y]
            picture.sew(arc_points(*corner, 39, start + 7, start + 83), CREAM, 6.5, 4.5, 2)
    picture.felt(cut(outside, inside), patch, round=4.6, fibres=0.06, shadow=0.35)
    _stand(picture)


def _stand(picture):
    picture.ground(0.36, 1, 3, 2.4)


@piece(400, 300, stretch=(66, 66))
def felt_cream(picture):
    _cushion(picture, "#FDF3E0", FELT["coral"])


@piece(400, 300, stretch=(66, 66))
def felt_mint(picture):
    _cushion(picture, "#CDE8DA", "#6FB598")


@piece(400, 300, stretch=(66, 66))
def felt_lilac(picture):
    _cushion(picture, "#DFD5F0", "#9A86C8")


@piece(400, 300, stretch=(66, 66))
def felt_blue(picture):
    _cushion(picture, "#CFE4F0", "#6FA6CA")


# Paper

@piece(360, 260, stretch=(44, 44))
def paper(picture):
    picture.paper(picture.torn(picture.box(0, -1, 346, 244, 14)), "#F1DFC2")
    picture.paper(picture.torn(picture.box(0, -1, 341, 239, 12)), "#FFF8EA", shadow=0.12)
    _stand(picture)


@piece(440, 320, stretch=(78, 78))
def dialog(picture):
    """Paper on a felt mat, held at the corners."""
    width, height = picture.width, picture.height
    mat = picture.box(0, -1, width - 12, height - 14, 44)
    picture.felt(mat, FELT["mint"], round=6, fibres=0.08)
    sheet = picture.box(0, -1, width - 52, height - 54, 10)
    picture.paper(picture.torn(sheet), "#FFF8EA", shadow=0.5)
    for x in (-1, 1):
        for y in (-1, 1):
            corner = np.array([x * (width / 2 - 18), y * (height / 2 - 19) - 1])
            triangle = corner + np.array([(0, 0), (-x * 56, 0), (0, -y * 56)])
            felt = common(picture.grown(mat, -9), picture.polygon(triangle, [1, 5, 5]))
            picture.felt(felt, FELT["coral"], round=3, fibres=0.09, shadow=0.5)
            picture.sew([corner + (-x * 40, -y * 7), corner + (-x * 7, -y * 40)], CREAM, 6, 4.4, 2)
    _stand(picture)


# Wood

def _timber(picture, colour, width, height, rail):
    """Boards with mitred corners: the grain runs along each side."""
    rows, columns = picture.size
    y, x = np.mgrid[0:rows, 0:columns]
    from_side = np.minimum(x, columns - 1 - x) / picture.scale - (picture.width - width) / 2
    from_above = np.minimum(y, rows - 1 - y) / picture.scale - (picture.height - height) / 2
    tile = wood_tile()
    lying = tile[np.ix_(np.arange(rows) % 512, np.arange(columns) % 512)]
    upright = tile.T[np.ix_(np.arange(rows) % 512, np.arange(columns) % 512)]
    figure = np.where(from_side < from_above, upright, lying)
    joint = np.exp(-((from_side - from_above) / 0.7) ** 2) * (np.minimum(from_side, from_above) < rail)
    return rgb(colour) * (1 + 0.10 * figure)[..., None] * (1 - 0.35 * joint[..., None])


def _wooden_frame(picture, colour, width, height, rail, corner):
    outside = picture.box(0, -1, width, height, corner)
    inside = picture.box(0, -1, width - 2 * rail, height - 2 * rail, max(corner - rail * 0.8, 6))
    picture.lay(cut(outside, inside), _timber(picture, colour, width, height, rail), round=6, height=1, shadow=0.6,
                gloss=0.2)
    for x in (-1, 1):
        for y in (-1, 1):
            spot = (x * (width / 2 - rail * 0.8), y * (height / 2 - rail * 0.8) - 1)
            picture.glaze(picture.oval(*spot, rail * 0.19), darker(colour, 0.25), round=2, shadow=0.2)
    return inside


@piece(360, 260, stretch=(52, 52))
def tray(picture):
    """Holds dolls, things and paints at the edge of the screen."""
    picture.sunken(picture.box(0, -1, 320, 220, 14), "#F6E7CE", depth=4)
    _wooden_frame(picture, HONEY, 348, 246, 22, 40)
    _stand(picture)


@piece(360, 260, stretch=(52, 52))
def frame(picture):
    """Open in the middle: for films and mirrors."""
    _wooden_frame(picture, "#C98552", 348, 246, 24, 40)
    _stand(picture)
