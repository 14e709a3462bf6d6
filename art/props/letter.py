"""A letter, sealed with a heart."""
from studio.colours import BERRY, CREAM, DUSTY_BLUE, darker
from studio.materials import FELT, PAPER
from studio.models import prop
from studio.tile_picture import ABOVE
from studio.wood import Kit, at, heart


@prop(view=ABOVE)
def letter():
    kit, width, depth = Kit(), .210, .150
    kit.box((0, 0, .008), (width, depth, .014), .005, "#FFF7E6", FELT, steps=1)
    flap = [(-width / 2 + .004, depth / 2 - .004), (0, -.016), (width / 2 - .004, depth / 2 - .004)]
    kit.cutout(flap, .005, 0, CREAM, FELT, place=at(z=.0165, turn_x=-90), glued=True)
    for side in (-1, 1):
        kit.tube([(side * (width / 2 - .006), depth / 2 - .006, .0185), (0, -.018, .0185)], .0026, 5, darker(CREAM, .16), FELT,
                 smooth=0)
    kit.box((-.072, -.048, .0155), (.040, .030, .003), .001, DUSTY_BLUE, PAPER)
    kit.cutout(heart(.058), .012, .004, BERRY, FELT, place=at(0, -.010, .022, turn_x=-90), glued=True)
    return [kit.build("Letter")]
