"""Boltessa flies through the night sky: a rocket on the jumper, shorts full of planets, and shoes with fins."""
from studio.cloth import dyed, printed
from studio.models import garment
from studio.night_prints import star as printed_star
from studio.pictures import Tile, woven
from studio.tailor import KNEE, LONG, ROOMY, SIDES, shoes, top, trousers
from studio.trimmings import SMALL, disc, oval, patch, roll, stuffed

TEAL, NIGHT, CREAM, RED, GOLD, SKY, ORANGE = ("#2F6F86", "#2F4278", "#FFF3DC", "#E8604F", "#FBCF58", "#9ED6E6",
                                                   "#F58F46")


def planets():
    tile = Tile(256, 256, NIGHT)
    for x, y, colour, ring in ((.25, .27, RED, GOLD), (.75, .77, SKY, CREAM)):
        tile.ellipse(x, y, .170, .050, ring, 20)
        tile.ellipse(x, y, .100, .100, colour)
    for x, y in ((.76, .27), (.26, .77)):
        printed_star(tile, x, y, .060)
    return woven(tile.picture())


@garment
def rocket_jumper():
    piece = top("RocketJumper", dyed(TEAL), GOLD, sleeves=LONG)
    at = 0, .100
    patch(piece, "trunk", [(.018, -.020), (.026, -.048), (0, -.084), (-.026, -.048), (-.018, -.020), (0, -.010)], GOLD,
          at,
          thickness=.008, rings=SMALL)
    patch(piece, "trunk", [(0, .014), (.064, -.034), (.056, -.058), (0, -.036), (-.056, -.058), (-.064, -.034)], RED,
          at,
          thickness=.011, rings=SMALL)
    patch(piece, "trunk", oval(.072, .144, 12), CREAM, at, thickness=.015, beside=(0, .022))
    patch(piece, "trunk", disc(.021, 10), SKY, at, thickness=.023, beside=(0, .036), rings=SMALL)
    roll(piece, "trunk", GOLD, .224, .032, .012)
    return piece


@garment
def planet_shorts():
    return trousers("PlanetShorts", printed(planets(), .105), GOLD, hem=KNEE, legs=ROOMY)


@garment
def rocket_shoes():
    piece = shoes("RocketShoes", dyed(RED), CREAM)
    for part, side in SIDES:
        for flame, (aside, reach, colour) in enumerate(((0, .145, GOLD), (-.032, .118, ORANGE), (.032, .118, ORANGE))):
            x = .094 * side + aside
            flame_points = [(x, .068 - abs(aside) * .4, .050), (x, reach * .68, .048), (x, reach, .058 + .006 * flame)]
            stuffed(piece, colour, flame_points, [.034, .028, .008], faces="z", rings=4)
        patch(piece, f"{part}_shoe", disc(.032, 12), SKY, at=(0, .082), thickness=.012)
    return piece
