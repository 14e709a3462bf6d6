"""Osiria's dream is what nobody has found yet: a shirt with pockets and a red scarf, shorts, and boots for any path."""
from studio.cloth import dyed
from studio.models import garment
from studio.tailor import BOOT, KNEE, ROOMY, SIDES, shoes, top, trousers
from studio.trimmings import SMALL, buttons, patch, roll, square, strap

SAND, KHAKI, RED, BROWN, CREAM, GOLD, GREEN = ("#E8C98F", "#B99A62", "#E0554C", "#8A5A3C", "#FFF3DA", "#F6C64A",
                                               "#7A9A5A")


@garment
def explorer_shirt():
    piece = top("ExplorerShirt", dyed(SAND), KHAKI)
    roll(piece, "trunk", BROWN, .036, .030, .007)
    patch(piece, "trunk", square(.060, .046), GOLD, at=(0, .036), thickness=.013, rings=SMALL)
    for _, side in SIDES:
        patch(piece, "trunk", square(.084, .068, .15), KHAKI, at=(side * 40, .104), thickness=.009)
        buttons(piece, "trunk", BROWN, [(side * 40, .118)], radius=.014)
    roll(piece, "trunk", RED, .212, .040, .014)
    patch(piece, "trunk", [(.068, .026), (-.068, .026), (-.008, -.070), (.008, -.070)], RED, at=(0, .184),
          thickness=.014)
    return piece


@garment
def explorer_shorts():
    piece = trousers("ExplorerShorts", dyed(GREEN), BROWN, hem=KNEE, legs=ROOMY)
    for part, side in SIDES:
        patch(piece, f"{part}_leg", square(.080, .060, .15), "#A3BF80", at=(48 * side, .034), thickness=.014)
        buttons(piece, f"{part}_leg", GOLD, [(48 * side, .050)], radius=.014)
    return piece


@garment
def explorer_boots():
    piece = shoes("ExplorerBoots", dyed(KHAKI), BROWN, rows=BOOT, sole_height=.028)
    for part, _ in SIDES:
        roll(piece, f"{part}_shoe", RED, .138, .026, .010)
        for height in (.082, .098, .114):
            strap(piece, f"{part}_shoe", CREAM, [(-30, height), (30, height)], .009, .007, steps=3)
    return piece
