"""A small stage on which clothes are shown: a carpet with stars, a step and a row of bulbs on each side."""
from studio.colours import BERRY, CREAM, MUSTARD
from studio.materials import FELT, GLAZE, GLOW
from studio.models import prop
from studio.tile_picture import ABOVE
from studio.wood import Kit, at, star

WIDTH, LENGTH, HEIGHT = .80, 1.30, .10


@prop(view=ABOVE)
def catwalk():
    kit = Kit()
    kit.box((0, 0, HEIGHT / 2), (WIDTH, LENGTH, HEIGHT), .03, CREAM, GLAZE, steps=2)
    kit.box((0, 0, HEIGHT + .003), (WIDTH - .20, LENGTH - .04, .012), .005, BERRY, FELT)
    for i, size in enumerate((.30, .24, .18)):
        kit.cutout(star(size, 5, .55), .012, .003, MUSTARD, FELT,
                   place=at(0, -.40 + i * .39, HEIGHT + .012, turn_x=-90), glued=True)
    kit.box((0, -LENGTH / 2 - .05, HEIGHT / 4), (WIDTH - .26, .14, HEIGHT / 2), .02, CREAM, GLAZE, steps=1)
    body = kit.build("Catwalk")
    bulbs = Kit()
    for side in (-1, 1):
        for i in range(6):
            bulbs.turned([(.036, 0), (.038, .016), (.024, .038), (0, .046)], 8, 0, "#FFD45E", GLOW,
                         place=at(side * (WIDTH / 2 - .05), -LENGTH / 2 + .09 + i * .224, HEIGHT - .002))
    return [body, bulbs.build("Bulbs", floor=False, parent=body)]
