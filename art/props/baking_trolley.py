"""A table on wheels, with a shelf below for pots and tins."""
from studio.colours import CORAL, CREAM, HONEY, MINT, MUSTARD
from studio.materials import GLAZE, WOOD
from studio.models import prop
from studio.wood import Kit, at

WIDTH, DEPTH, TOP, SHELF = .86, .38, .50, .16


@prop
def baking_trolley():
    kit = Kit()
    kit.box((0, 0, TOP - .020), (WIDTH, DEPTH, .040), .016, HONEY, WOOD, steps=1, grain="x")
    kit.box((0, 0, SHELF - .012), (WIDTH - .08, DEPTH - .05, .024), .010, MINT, GLAZE)
    for x in (-1, 1):
        for y in (-1, 1):
            place = at(x * (WIDTH / 2 - .055), y * (DEPTH / 2 - .045))
            kit.turned([(0, .062), (.020, .062), (.022, .300), (.026, TOP - .035), (0, TOP - .035)], 10, 0, MINT,
                       GLAZE, place=place)
            kit.turned([(0, -.012), (.030, -.012), (.034, 0), (.030, .012), (0, .012)], 14, 0, CORAL, GLAZE,
                       place=place @ at(z=.034, turn_x=90))
            kit.turned([(.012, 0), (0, .004)], 8, 0, CREAM, GLAZE, place=place @ at(y=-.012, z=.034, turn_x=90))
    kit.box((0, -DEPTH / 2 + .018, TOP - .068), (WIDTH - .13, .016, .050), .007, MINT, GLAZE)
    for x in (-.24, -.08, .08, .24):
        kit.turned([(.014, 0), (0, .004)], 12, 0, CREAM, GLAZE, place=at(x, -DEPTH / 2 + .010, TOP - .068, turn_x=90))
    kit.tube([(WIDTH / 2 - .02, -.13, TOP - .03), (WIDTH / 2 + .065, -.13, TOP + .010),
              (WIDTH / 2 + .065, .13, TOP + .010),
              (WIDTH / 2 - .02, .13, TOP - .03)], .013, 8, MUSTARD, GLAZE, smooth=3, caps=False)
    return [kit.build("BakingTrolley")]
