"""The kitchen's table: turned legs and a checked cloth."""
from studio.colours import CORAL, CREAM, HONEY
from studio.materials import FELT
from studio.models import prop
from studio.wood import Kit, at

WIDTH, DEPTH, HEIGHT = .92, .56, .42


@prop
def dining_table():
    kit = Kit()
    kit.box((0, 0, HEIGHT - .025), (WIDTH, DEPTH, .05), .022, HONEY, steps=2)
    kit.box((0, 0, HEIGHT - .075), (WIDTH - .14, DEPTH - .14, .06), .012, HONEY)
    for x in (-1, 1):
        for y in (-1, 1):
            kit.turned([(.022, 0), (.034, .03), (.026, .06), (.042, .22), (.034, .30), (.044, .35)], 9, 0, HONEY,
                       place=at(x * (WIDTH / 2 - .09), y * (DEPTH / 2 - .09)))
    size = .13                                                  # the cloth lies across, and hangs down in front and behind
    for row in range(5):
        for column in range(3):
            colour = CORAL if (row + column) % 2 else CREAM
            y = (row - 2) * (DEPTH + .02) / 5
            kit.box(((column - 1) * size, y, HEIGHT + .004), (size, (DEPTH + .02) / 5, .012), .003, colour, FELT,
                    skip="-z")
    for side in (-1, 1):
        for column in range(3):
            colour = CREAM if column % 2 else CORAL
            tip = [(-size / 2, 0), (size / 2, 0), (size / 2, -.10), (0, -.14), (-size / 2, -.10)]
            kit.cutout(tip, .012, 0, colour, FELT,
                       place=at((column - 1) * size, side * (DEPTH / 2 + .008), HEIGHT + .006))
    return [kit.build("DiningTable")]
