"""Boltessa's dream is the moon: a suit in rings, with buttons that do something, and heavy boots."""
from studio.cloth import dyed
from studio.models import garment
from studio.tailor import BOOT, RINGED, SEGMENTED, SIDES, shoes, top, trousers
from studio.trimmings import SMALL, disc, oval, patch, roll, square

WHITE, ORANGE, BLUE, SKY, YELLOW, RED, GREY = ("#F6F3EC", "#F28A45", "#3F6E9E", "#9ED6E6", "#FBD04F", "#E25B55",
                                               "#B9C4CE")


@garment
def space_jacket():
    piece = top("SpaceJacket", dyed(WHITE), ORANGE, sleeves=RINGED)
    roll(piece, "trunk", ORANGE, .215, .042, .020)
    patch(piece, "trunk", square(.160, .100), BLUE, at=(0, .098), thickness=.012)
    for x, colour in ((-.048, RED), (0, YELLOW), (.048, "#7DC77E")):
        patch(piece, "trunk", disc(.018, 8), colour, at=(0, .098), thickness=.021, beside=(x, -.020), rings=SMALL)
    patch(piece, "trunk", square(.118, .028), SKY, at=(0, .098), thickness=.016, beside=(0, .023), rings=SMALL)
    return piece


@garment
def space_trousers():
    piece = trousers("SpaceTrousers", dyed(WHITE), ORANGE, legs=SEGMENTED)
    for part, _ in SIDES:
        roll(piece, f"{part}_leg", ORANGE, .058, .020, .018)
    return piece


@garment
def moon_boots():
    piece = shoes("MoonBoots", dyed(GREY), BLUE, rows=[(d, loose + .004) for d, loose in BOOT], sole_height=.034)
    for part, _ in SIDES:
        roll(piece, f"{part}_shoe", ORANGE, .128, .030, .012)
        patch(piece, f"{part}_shoe", oval(.086, .040, 10), ORANGE, at=(0, .084), thickness=.010)
    return piece
