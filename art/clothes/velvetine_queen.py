"""Velvetine's dream is to be a queen: a gown with a collar of ermine, striped breeches, and golden shoes that curl."""
from studio.cloth import dyed, printed
from studio.models import garment
from studio.pictures import Tile, woven
from studio.tailor import KNEE, PUMPKIN, SIDES, WIDE, gown, shoes, trousers
from studio.trimmings import heart, patch, roll, strap, stuffed

RUBY, GOLD, ERMINE, DARK, MINT = "#C23B58", "#F6C64A", "#FFFAF0", "#4A3E48", "#8FD3C4"


def stripes():
    tile = Tile(128, 128, RUBY)
    tile.polygon([(0, 0), (.45, 0), (.45, 1), (0, 1)], GOLD)
    return woven(tile.picture())


def ermine():
    tile = Tile(128, 128, ERMINE)
    for x, y in ((.25, .25), (.75, .75)):
        tile.polygon([(x, y + .14), (x + .08, y - .12), (x - .08, y - .12)], DARK)
    return woven(tile.picture())


@garment
def royal_gown():
    piece = gown("RoyalGown", dyed(RUBY), GOLD, sleeves=WIDE)
    roll(piece, "trunk", printed(ermine(), .052), .395, .085, .020)
    strap(piece, "trunk", GOLD, [(0, .010), (0, .330)], .034, .006, steps=6)
    patch(piece, "trunk", heart(.042), MINT, at=(0, .330), thickness=.022)
    return piece


@garment
def royal_breeches():
    return trousers("RoyalBreeches", printed(stripes(), .058), RUBY, hem=KNEE, legs=PUMPKIN)


@garment
def curly_shoes():
    piece = shoes("CurlyShoes", dyed(GOLD), RUBY)
    for part, side in SIDES:
        toe = [(.100, -.095, .044), (.107, -.145, .042), (.109, -.176, .064), (.108, -.166, .098), (.107, -.142, .098)]
        stuffed(piece, GOLD, [(x * side, y, z) for x, y, z in toe], [.046, .032, .021, .014, .009], faces="x", rings=8)
        stuffed(piece, RUBY, [(.107 * side, -.138, .090), (.107 * side, -.138, .098)], [.015, .017], rings=2)
    return piece
