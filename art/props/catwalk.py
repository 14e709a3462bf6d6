"""A small stage on which clothes are shown: a carpet, two steps and a row of bulbs on each side."""
from studio.colours import CORAL, CREAM
from studio.materials import FELT, GLAZE, GLOW
from studio.models import prop
from studio.wood import Kit, at

WIDTH, LENGTH, HEIGHT = .80, 1.30, .10


@prop
def catwalk():
    kit = Kit()
    kit.box((0, 0, HEIGHT / 2), (WIDTH, LENGTH, HEIGHT), .03, CREAM, GLAZE, steps=2)
    kit.box((0, 0, HEIGHT + .003), (WIDTH - .20, LENGTH - .04, .012), .005, CORAL, FELT)
    kit.box((0, -LENGTH / 2 - .05, HEIGHT / 4), (WIDTH - .26, .14, HEIGHT / 2), .02, CREAM, GLAZE, steps=1)
    body = kit.build("Catwalk")
    bulbs = Kit()
    for side in (-1, 1):
        for i in range(6):
            bulbs.turned([(.030, 0), (.030, .014), (.018, .032), (0, .038)], 8, 0, "#FFE9A0", GLOW,
                         place=at(side * (WIDTH / 2 - .05), -LENGTH / 2 + .09 + i * .224, HEIGHT - .002))
    return [body, bulbs.build("Bulbs", floor=False, parent=body)]
