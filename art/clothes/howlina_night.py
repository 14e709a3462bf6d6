"""Howlina is awake all night: a gown with moons above the clouds, a skirt of shooting stars, slippers for company."""
import numpy as np
from studio.cloth import dyed, printed
from studio.models import garment
from studio.night_prints import star as printed_star
from studio.pictures import Tile, woven
from studio.tailor import LONG, SIDES, gown, shoes, skirt
from studio.trimmings import SMALL, disc, oval, patch, roll, star, stuffed

NIGHT, VIOLET, CREAM, GOLD, PINK, GREY, DARK = ("#3B4C8C", "#6B59A8", "#FFF8EA", "#FBD46A", "#F4A6B8", "#D9D3E6",
                                                "#4A4258")


def moons():
    tile = Tile(256, 256, NIGHT)
    tile.ellipse(.27, .28, .17, .17, GOLD)
    tile.ellipse(.35, .32, .14, .14, NIGHT)
    tile.ellipse(.76, .77, .15, .15, CREAM)
    for x, y, size in ((.74, .26, .08), (.25, .76, .08), (.52, .52, .04), (.02, .02, .04)):
        printed_star(tile, x, y, size, GOLD)
    return woven(tile.picture())


@garment
def cloud_gown():
    piece = gown("CloudGown", printed(moons(), .120), CREAM, sleeves=LONG)
    roll(piece, "trunk", CREAM, .026, .066, .022, fluffy=.5)
    roll(piece, "trunk", CREAM, .412, .046, .016, fluffy=.4)
    return piece


@garment
def comet_skirt():
    """Long, and wide enough for boots with fur."""
    piece = skirt("CometSkirt", dyed(VIOLET), GOLD, shape=[.066, .072, .066, .055, .032, .012], length=.215, folds=.010)
    for turn in np.arange(4) * 90:
        for size, colour, right, up in ((.046, GOLD, 0, 0), (.030, PINK, -.070, .026), (.020, CREAM, -.112, .054)):
            patch(piece, "skirt", star(size), colour, at=(turn + 12, .056), beside=(right, up), thickness=.010,
                  rings=SMALL)
    return piece


@garment
def rabbit_slippers():
    piece = shoes("RabbitSlippers", dyed(GREY), PINK)
    for part, side in SIDES:
        shoe = f"{part}_shoe"
        for ear in (-1, 1):
            x = .098 * side + ear * .024
            stuffed(piece, GREY, [(x, -.060, .088), (x + ear * .012, -.052, .130), (x + ear * .022, -.034, .168)],
                    [.015, .021, .014], flatness=1.8, rings=4)
            patch(piece, shoe, disc(.008, 8), DARK, at=(0, .070), beside=(ear * .026, .004), thickness=.012,
                  rings=SMALL)
        patch(piece, shoe, oval(.022, .016, 8), PINK, at=(0, .060), thickness=.016, rings=SMALL)
    return piece
