"""A low chair whose back is a flower."""
from studio.colours import CORAL, HONEY, MUSTARD, lighter
from studio.materials import FELT
from studio.models import prop
from studio.wood import Kit, at, circle


@prop
def flower_chair():
    kit = Kit()
    for x, y in ((-.17, -.13), (.17, -.13), (-.17, .13), (.17, .13)):
        kit.turned([(.020, 0), (.036, .12)], 8, 0, HONEY, place=at(x, y))
    kit.turned([(.22, .10), (.275, .14), (.28, .22), (.24, .265), (0, .28)], 22, .03, MUSTARD, FELT, steps=1)
    with kit.placed(at(0, .185, .50, turn_x=-10)):
        kit.cutout(circle(.235, 70, 7, .38), .12, .045, CORAL, FELT)
        kit.cutout(circle(.115, 18), .09, .035, lighter(MUSTARD, .2), FELT, place=at(y=-.04), glued=True)
    return [kit.build("FlowerChair")]
