"""What a finger presses: felt on a thicker piece of felt. A pictogram goes in the middle; a pressed button is tinted
and moved by the game."""
from studio.colours import CREAM, darker
from studio.cutout import FELT, Picture
from studio.recipe import files


@files
def buttons(folder):
    for name, colour in FELT.items():
        _round(colour).save(folder / f"round_{name}.png")
        _square(colour).save(folder / f"square_{name}.png")
        _long(colour).save(folder / f"long_{name}.png")


def _round(colour):
    picture = Picture(128, 128, 1.5)
    top = picture.oval(0, -3, 56)
    _thick_felt(picture, top, picture.oval(0, 4, 56), colour)
    picture.stitches(top, _thread(colour), 8, 6, 4.4, 2)
    return picture


def _square(colour):
    picture = Picture(128, 128, 1.5)
    top = picture.box(0, -3, 112, 110, 30)
    _thick_felt(picture, top, picture.box(0, 4, 112, 110, 30), colour)
    picture.stitches(top, _thread(colour), 8, 6, 4.4, 2)
    return picture


def _long(colour):
    """For words. Stitches only at both ends, where nothing stretches."""
    picture = Picture(160, 88, 1.5, stretch=(62, 40))
    top = picture.box(0, -3, 148, 74, 34)
    _thick_felt(picture, top, picture.box(0, 3, 148, 74, 34), colour)
    seam = picture.contours(top, 8)[0]
    for side in (-1, 1):
        end = seam[seam[:, 0] * side > 38]
        picture.sew(end[end[:, 1].argsort()], _thread(colour), 6, 4.4, 2)
    return picture


def _thick_felt(picture, top, base, colour):
    picture.felt(base, darker(colour, 0.30), round=4)
    picture.felt(top, colour, round=5, shadow=0.35, fibres=0.09)
    picture.ground(0.36, 0.8, 2.2, 1.8)


def _thread(colour):
    return "#E9A98B" if colour == CREAM else CREAM
