"""What Osiria wears in the garden: a denim jacket with a sunflower, a skirt like a ladybird, and trainers."""
from studio.cloth import banded, dyed, printed
from studio.models import garment
from studio.pictures import Tile, woven
from studio.tailor import BUBBLE, SIDES, jacket, shoes, skirt
from studio.trimmings import SMALL, buttons, disc, patch, square, star, strap

DENIM, CREAM, SUN, BROWN, RED, DARK, GREEN = ("#5A86B4", "#FFF6E4", "#F9C440", "#8A5A3C", "#DE5148", "#45404C",
                                              "#7DB36A")


def stripes():
    tile = Tile(128, 128, CREAM)
    tile.polygon([(0, .3), (1, .3), (1, .7), (0, .7)], GREEN)
    return woven(tile.picture())


@garment
def sunflower_jacket():
    piece = jacket("SunflowerJacket", dyed(DENIM), CREAM, printed(stripes(), .034))
    patch(piece, "trunk", star(.046, 10, .74), SUN, at=(50, .146), thickness=.010)
    patch(piece, "trunk", disc(.024, 10), BROWN, at=(50, .146), thickness=.017, rings=SMALL)
    for _, side in SIDES:
        patch(piece, "trunk", square(.090, .060), "#8DB3D4", at=(side * 62, .050), thickness=.006)
        buttons(piece, "trunk", SUN, [(side * 62, .064)], radius=.013)
    return piece


@garment
def ladybird_skirt():
    piece = skirt("LadybirdSkirt", dyed(RED), DARK, shape=BUBBLE, folds=.004, length=.172)
    for index in range(9):
        patch(piece, "skirt", disc(.034, 12), DARK, at=(index * 40, (.042, .078)[index % 2]), thickness=.013,
              rings=SMALL)
    return piece


@garment
def star_trainers():
    cloth = banded(dyed(RED), .017, .040, CREAM, stitched=False)
    piece = shoes("StarTrainers", cloth, CREAM)
    for part, side in SIDES:
        for height in (.078, .090, .102):
            strap(piece, f"{part}_shoe", CREAM, [(-24, height), (24, height)], .009, .007, steps=3)
        patch(piece, f"{part}_shoe", disc(.027, 12), CREAM, at=(side * 90, .070), thickness=.005, rings=SMALL)
        patch(piece, f"{part}_shoe", star(.021), RED, at=(side * 90, .070), thickness=.010, rings=SMALL)
    return piece
