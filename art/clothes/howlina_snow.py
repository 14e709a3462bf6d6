"""What Howlina wears when it snows: a jumper with a hood, padded trousers, and boots of fur."""
from studio.cloth import dyed, printed
from studio.models import garment
from studio.pictures import Tile, woven
from studio.tailor import BOOT, SEGMENTED, SIDES, hooded_jumper, shoes, trousers
from studio.trimmings import SMALL, disc, patch, roll

MINT, SNOW, BERRY, BROWN, PINK = "#7FC4B4", "#FFFBF2", "#D65A72", "#9A6B4C", "#F6A9BC"


def knitted():
    tile = Tile(256, 256, MINT)
    for x in (.125, .375, .625, .875):
        tile.polygon([(x - .125, .10), (x, .22), (x + .125, .10), (x + .125, .18), (x, .30), (x - .125, .18)], SNOW)
        tile.ellipse(x, .62, .045, .045, BERRY)
    return woven(tile.picture(), .08)


@garment
def snow_jumper():
    return hooded_jumper("SnowJumper", printed(knitted(), .085), SNOW, BERRY)


@garment
def snow_trousers():
    return trousers("SnowTrousers", dyed(BERRY), SNOW, legs=SEGMENTED)


@garment
def fur_boots():
    # Short skirts fall over their fur.
    close = BOOT[:7] + [(.086, .018), (.110, .019), (.136, .016), (.150, .013), (.152, .010)]
    piece = shoes("FurBoots", dyed(BROWN), SNOW, rows=close)
    for part, side in SIDES:
        roll(piece, f"{part}_shoe", SNOW, .136, .034, .011, fluffy=.4)
        for pompom in (-1, 1):
            patch(piece, f"{part}_shoe", disc(.024, 8), PINK, at=(0, .098), beside=(pompom * .026, 0), thickness=.028,
                  rings=SMALL)
    return piece
