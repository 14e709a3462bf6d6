"""What Velvetine wears among flower beds: a blouse with a large collar, a skirt full of flowers, and clogs."""
from studio.cloth import dyed, printed
from studio.models import garment
from studio.pictures import Tile, woven
from studio.tailor import BALLOON, SHOE, SIDES, shoes, skirt, top
from studio.trimmings import SMALL, bow, disc, patch, roll, star

SKY, CREAM, GREEN, PINK, YELLOW, WOOD = "#8FC4DC", "#FFF6E4", "#6FA968", "#F28FA6", "#F8CB57", "#B07C4A"
FLOWER = star(.050, 6, .68)


def gingham():
    tile = Tile(128, 128, CREAM)
    for low, high in ((0, .5), (.5, 1)):
        tile.polygon([(low, low), (high, low), (high, high), (low, high)], SKY)
        tile.polygon([(low, 1 - high), (high, 1 - high), (high, 1 - low), (low, 1 - low)], "#C9E2EA" if low else CREAM)
    return woven(tile.picture())


def flower(piece, part, at, colour, size=1.0):
    patch(piece, part, FLOWER * size, colour, at, thickness=.010, rings=SMALL)
    patch(piece, part, disc(.020 * size, 8), YELLOW, at, thickness=.016, rings=SMALL)


@garment
def blossom_blouse():
    piece = top("BlossomBlouse", printed(gingham(), .030), PINK, sleeves=BALLOON)
    roll(piece, "trunk", CREAM, .192, .080, .012)
    bow(piece, "trunk", PINK, (0, .160), .075)
    return piece


@garment
def flower_skirt():
    piece = skirt("FlowerSkirt", dyed(GREEN), CREAM)
    for index in range(6):
        flower(piece, "skirt", (index * 60, .054), (PINK, CREAM)[index % 2])
    return piece


@garment
def clogs():
    piece = shoes("Clogs", dyed(YELLOW), WOOD, rows=[(d, loose + .003) for d, loose in SHOE[:8]] + [(.094, .010)],
                  sole_height=.030)
    for part, _ in SIDES:
        flower(piece, f"{part}_shoe", (0, .074), PINK, .8)
    return piece
