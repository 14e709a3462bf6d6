"""A soda fountain: three buttons in the colours of their drinks, one spout, and a cup with a straw as its sign."""
from studio.colours import CREAM
from studio.materials import GLAZE, GLOW
from studio.models import prop
from studio.wood import Kit, at

from props.soda_cup import cup, lid

TEAL, STEEL, WIDTH, DEPTH = "#5FA9A4", "#DDE3E3", .48, .32
BUTTONS = (("#A85546", -.150), ("#F7A541", 0), ("#F2708C", .150))      # cola, orange, strawberry


@prop
def soda_machine():
    kit = Kit()
    kit.box((0, 0, .025), (WIDTH + .03, DEPTH + .02, .05), .022, TEAL, GLAZE, steps=1)
    kit.box((0, -.06, .052), (WIDTH - .08, .17, .010), .004, "#CFC3B2", GLAZE)
    kit.box((0, .10, .20), (WIDTH - .02, .10, .32), .02, CREAM, GLAZE)
    kit.box((0, .02, .425), (WIDTH, .26, .19), .045, TEAL, GLAZE, steps=1)
    kit.turned([(0, .272), (.018, .272), (.020, .298), (.036, .314), (.036, .340)], 12, 0, STEEL, GLAZE,
               place=at(0, -.070))
    with kit.placed(at(0, .02, .518, turn_z=-25, scale=1.2)):
        cup(kit)
        lid(kit)
    body = kit.build("SodaMachine")
    things = [body]
    for i, (colour, x) in enumerate(BUTTONS):
        tap = Kit()
        tap.turned([(.062, 0), (.062, .010), (.056, .020), (.034, .027), (0, .029)], 18, 0, colour, GLAZE,
                   place=at(x, -.108, .430, turn_x=90))
        tap.cutout(drop(.050), .006, 0, "#FFF6E6", GLOW, place=at(x, -.138, .422), glued=True)
        things.append(tap.build(f"Tap{i + 1}", floor=False, pivot=(x, -.105, .430), parent=body))
    return things


def drop(size):
    """An outline with its tip above."""
    return [(x * size / 2, z * size / 2) for x, z in (
        (0, 1.25), (.32, .62), (.62, .12), (.66, -.28), (.42, -.66), (0, -.80), (-.42, -.66), (-.66, -.28), (-.62, .12),
        (-.32, .62))]
