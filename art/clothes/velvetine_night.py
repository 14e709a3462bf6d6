"""Velvetine dances in the night sky: a bodice of stars, a tutu like the dusk, and ballet slippers."""
import numpy as np
from studio.cloth import dyed, printed
from studio.models import garment
from studio.night_prints import star as printed_star
from studio.pictures import Tile, woven
from studio.tailor import PUFFED, SIDES, SLIPPER, add_sleeves, shoes, top, tutu
from studio.trimmings import bow, patch, star

NIGHT, DUSK, LILAC, ROSE, GOLD = "#34467F", "#6E6BB5", "#B49BDB", "#F2A9C8", "#FBD46A"


def starry():
    tile = Tile(256, 256, NIGHT)
    for x, y, size in ((.25, .25, .11), (.75, .75, .11), (.75, .25, .05), (.25, .75, .05), (.5, .5, .035),
                       (0, 0, .035)):
        printed_star(tile, x, y, size, GOLD)
    return woven(tile.picture())


@garment
def star_bodice():
    piece = top("StarBodice", printed(starry(), .085), LILAC, sleeves=None)
    add_sleeves(piece, dyed(LILAC), ROSE, PUFFED)
    bow(piece, "trunk", ROSE, (0, .165), .080)
    return piece


@garment
def dusk_tutu():
    piece = tutu("DuskTutu", dyed(NIGHT), LILAC, [NIGHT, DUSK, LILAC])
    for turn in np.arange(6) * 60:
        patch(piece, "tulle_2", star(.030), GOLD, at=(turn, .022), thickness=.007)
    return piece


@garment
def ballet_slippers():
    piece = shoes("BalletSlippers", dyed(ROSE), "#D98AAE", rows=SLIPPER, sole_height=.006)
    for part, _ in SIDES:
        bow(piece, f"{part}_shoe", LILAC, (0, .056), .046)
    return piece
