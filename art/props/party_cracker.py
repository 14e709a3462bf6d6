"""A paper cracker with frilled ends; something rattles inside."""
from studio.colours import CREAM, MUSTARD
from studio.materials import GLAZE, PAPER
from studio.models import prop
from studio.wood import Kit, at, star


@prop(lean=-40)
def party_cracker():
    kit, up = Kit(), .052
    along = at(z=up, turn_y=90)
    kit.turned([(0, -.085), (.050, -.085), (.050, .085), (0, .085)], 18, .010, "#E2657E", PAPER, place=along, steps=1)
    for side in (-1, 1):
        kit.turned([(.051, side * .062 - .009), (.053, side * .062), (.051, side * .062 + .009)], 18, 0, MUSTARD, PAPER,
                   place=along)
        profile = [(.040, .084), (.015, .104), (.034, .132), (.048, .160), (.040, .158), (.012, .112)]
        frill = [(r, side * h) for r, h in profile]
        kit.turned(frill if side > 0 else frill[::-1], 14, 0, "#F7B24A", PAPER, place=along)
    kit.cutout(star(.078), .010, 0, CREAM, GLAZE, place=at(0, -.050, up + .004))
    return [kit.build("PartyCracker")]
