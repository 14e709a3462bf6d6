"""Tidelle's dream is a ship: a captain's coat with golden shoulders, white trousers, and boots with buckles."""
from studio.cloth import dyed
from studio.models import garment
from studio.tailor import BOOT, LONG, SIDES, shoes, top, trousers
from studio.trimmings import SMALL, buttons, oval, patch, roll, square, strap

NAVY, GOLD, WHITE, RED, BROWN = "#34558B", "#F8C94E", "#FFF9EC", "#DB5750", "#6E4C3E"


@garment
def captains_coat():
    piece = top("CaptainsCoat", dyed(NAVY), GOLD, sleeves=LONG)
    for name, side in SIDES:
        lapel = [(.054 * side, .050), (.008 * side, .050), (-.010 * side, -.060), (.020 * side, -.034)]
        patch(piece, "trunk", lapel, WHITE, at=(0, .176), beside=(side * .020, 0), thickness=.011, rings=SMALL)
        buttons(piece, "trunk", GOLD, [(side * 20, .096), (side * 20, .050)], radius=.020)
        patch(piece, f"{name}_sleeve", oval(.084, .104), GOLD, at=(82 * side, .046), thickness=.026)
        for fringe in range(-2, 3):
            patch(piece, f"{name}_sleeve", oval(.020, .044, 6), GOLD, at=((82 + fringe * 15) * side, .096),
                  thickness=.016,
                  rings=SMALL)
        roll(piece, f"{name}_sleeve", GOLD, .168, .014, .006)
    return piece


@garment
def captains_trousers():
    piece = trousers("CaptainsTrousers", dyed(WHITE), NAVY)
    for part, side in SIDES:
        strap(piece, f"{part}_leg", GOLD, [(90 * side, .006), (90 * side, .110)], .022, .005, steps=5)
    return piece


@garment
def buckle_boots():
    piece = shoes("BuckleBoots", dyed(BROWN), "#4E3A36", rows=BOOT)
    for part, _ in SIDES:
        roll(piece, f"{part}_shoe", RED, .134, .040, .013)
        patch(piece, f"{part}_shoe", square(.074, .054), GOLD, at=(0, .086), thickness=.010, rings=SMALL)
        patch(piece, f"{part}_shoe", square(.042, .026), BROWN, at=(0, .086), thickness=.016, rings=SMALL)
    return piece
