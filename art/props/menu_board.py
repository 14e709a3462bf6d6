"""The menu of the day: a slate on the wall, with its chalk. What it shows is made in screens/menu."""
from studio.colours import HONEY, ROSE
from studio.materials import FELT, PAPER, WOOD
from studio.models import prop
from studio.wood import Kit, at

WIDTH, HEIGHT, RIM = .600, .500, .042


@prop
def menu_board():
    kit = Kit()
    kit.box((0, .008, 0), (WIDTH - .03, .014, HEIGHT - .03), .004, "#5B5876", FELT)
    for side in (-1, 1):
        kit.box((side * (WIDTH - RIM) / 2, 0, 0), (RIM, .034, HEIGHT), .014, HONEY, WOOD)
        kit.box((0, 0, side * (HEIGHT - RIM) / 2), (WIDTH, .034, RIM), .014, HONEY, WOOD, grain="x")
    kit.box((0, -.022, -HEIGHT / 2 + .008), (.300, .052, .016), .007, "#B98048", WOOD, grain="x")      # a ledge
    for x, colour in ((-.095, "#FFF6E4"), (-.040, "#F7C64E")):
        kit.turned([(.0085, 0), (.0085, .044)], 8, .003, colour, PAPER, place=at(x, -.030, -HEIGHT / 2 + .025, turn_y=90))
    kit.box((.075, -.026, -HEIGHT / 2 + .028), (.080, .034, .026), .009, ROSE, FELT)                    # what wipes it
    return [kit.build("MenuBoard")]
