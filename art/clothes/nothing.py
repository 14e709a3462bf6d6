"""Tiles that take something off: the place where a hat would be, marked with stitches on pale felt."""
import functools
from studio.cutout import Picture, join
from studio.outlines import star_points
from studio.recipe import files

PALE, THREAD = "#EFE3CF", "#B79E83"


def empty_place(shape):
    """shape(picture): what is not there."""
    @functools.wraps(shape)
    def write(folder):
        picture = Picture(108, 108, 256 / 108)
        picture.felt(shape(picture), PALE, seam=THREAD, inset=4.5, round=1.6)
        picture.ground(0.2)
        picture.save(folder / f"{shape.__name__}.png")
    files(write)
    return shape


@empty_place
def no_hat(p):
    return join(p.oval(0, 24, 46, 14), p.polygon([(-27, 24), (-24, -26), (0, -36), (24, -26), (27, 24)],
                                                 [2, 14, 12, 14, 2]))


@empty_place
def plain_face(p):
    return join(p.box(0, -2, 24, 13, 3),
                *(p.polygon(star_points(outer=29, x=side * 23, y=0, turn=side * 8), 7) for side in (-1, 1)))


@empty_place
def no_cape(p):
    return p.polygon([(-16, -38), (16, -38), (38, 34), (13, 40), (-13, 40), (-38, 34)], [7, 7, 9, 14, 14, 9])
