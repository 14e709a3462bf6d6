"""The name of the game, cut from felt. One o is a doll, the other a lit window. The doll is also the program's icon."""
from studio.colours import CREAM, MUSTARD
from studio.cutout import BLUE, BROWN, GREEN, INK, ORANGE, PINK, RED, TEAL, VIOLET, Picture, common, join
from studio.recipe import files

SIZE = 82


@files
def title(folder):
    picture = Picture(316, 160, 3.2)
    for letter, x, turn, colour in (("D", -41, -6, RED), ("l", 54, -4, GREEN), ("l", 81, 6, VIOLET)):
        _letter(picture, letter, x, -29, turn, colour)
    _doll(picture, 14, -20, 27)
    for letter, x, turn, colour in (("H", -113, 4, TEAL), ("u", 8, 4, BLUE), ("s", 60, -5, PINK),
                                    ("e", 111, 6, ORANGE)):
        _letter(picture, letter, x, 33 if letter == "H" else 41, turn, colour)
    _window(picture, -50, 41, 27)
    picture.sticker(6, holes=False)
    picture.save(folder / "title.png")


@files
def icon(folder):
    picture = Picture(64, 64, 4)
    _doll(picture, 0, 1, 22)
    picture.sticker(3, holes=False)
    picture.save(folder / "icon.png")


def _letter(picture, letter, x, y, turn, colour):
    shape = picture.grown(picture.letters(letter, SIZE, x, y, turn), 3.6)
    picture.felt(shape, colour, round=5.5)
    picture.stitches(shape, CREAM, 4.6, 4.4, 3, 1.4)


def _doll(picture, x, y, size):
    for side in (-1, 1):
        picture.felt(picture.oval(x + side * size * 0.72, y - size * 0.80, size * 0.34), MUSTARD, round=4)
        picture.felt(picture.oval(x + side * size * 0.72, y - size * 0.80, size * 0.16), CREAM, round=1.5, shadow=0.2)
    picture.felt(picture.oval(x, y, size * 1.04, size), MUSTARD, round=6)
    for side in (-1, 1):
        picture.ink(picture.oval(x + side * size * 0.40, y - size * 0.05, size * 0.12, size * 0.16), INK)
        picture.ink(picture.oval(x + side * size * 0.36, y - size * 0.11, size * 0.04), "#FFFFFF")
        picture.ink(picture.oval(x + side * size * 0.64, y + size * 0.25, size * 0.16, size * 0.11), RED, 0.45)
    picture.ink(picture.arc(x, y + size * 0.16, size * 0.24, 15, 165, size * 0.08), INK)


def _window(picture, x, y, size):
    picture.wood(picture.oval(x, y, size), BROWN, round=4)
    glass = picture.oval(x, y, size * 0.74)
    picture.sunken(glass, "#F9C55F", fibres=0.02, depth=1.5)
    picture.ink(picture.softened(picture.oval(x, y, size * 0.5), 4), "#FFF3BE")
    bars = join(picture.box(x, y, size * 1.5, 4.6, 1), picture.box(x, y, 4.6, size * 1.5, 1))
    picture.wood(common(bars, glass), BROWN, round=1.8, shadow=0.3)
