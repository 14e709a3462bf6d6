"""What Velvetine wears on the first day: a strawberry dress and red shoes."""
from studio import tailor
from studio.cloth import dyed, printed
from studio.models import garment
from studio.pictures import Tile, woven
from studio.trimmings import bow

CREAM, RED = "#FBF1DF", "#D9605A"


def strawberries():
    tile = Tile(256, 256, CREAM)
    tile.berry(.27, .30, .17, 12)
    tile.berry(.77, .80, .17, -14)
    tile.flower(.76, .28, .115, "#F3A9A0", "#E9B44C", degrees=20)
    tile.flower(.26, .80, .115, "#8DB7C4", "#E9B44C")
    tile.leaf(.52, .55, .06, "#8FB07A", 40)
    tile.leaf(.02, .05, .06, "#8FB07A", -35)
    return woven(tile.picture())


@garment
def dress():
    return tailor.dress("Dress", printed(strawberries(), .105), RED)


@garment
def red_shoes():
    piece = tailor.shoes("RedShoes", dyed(RED), CREAM)
    for part, _ in tailor.SIDES:
        bow(piece, f"{part}_shoe", CREAM, (0, .080), .050)
    return piece
