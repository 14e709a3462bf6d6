"""For whoever did something well."""
from studio.colours import BERRY, CREAM, MINT
from studio.materials import GLAZE
from studio.models import prop
from studio.wood import Kit, at, curve, star

GOLD, SHADE = "#F2C14E", "#DD9F35"


@prop
def trophy():
    """A cup with two fat ears and a star."""
    kit = Kit()
    kit.turned([(0, 0), (.056, 0), (.060, .008), (.060, .034), (.052, .040), (0, .040)], 16, .006, BERRY, GLAZE, steps=1)
    kit.turned([(.040, .038), (.020, .054), (.015, .070), (.026, .084)], 16, 0, SHADE, GLAZE)
    kit.turned(curve([(0, .078), (.040, .084), (.068, .118), (.078, .196)], 2) + [(.084, .202), (.078, .208),
                                                                               (.068, .200), (.056, .128), (0, .100)],
               18, .003, GOLD, GLAZE, steps=1)
    for side in (-1, 1):
        kit.tube([(side * .070, 0, .186), (side * .116, 0, .184), (side * .112, 0, .132), (side * .052, 0, .112)], .0105, 6,
                 SHADE, GLAZE, smooth=3, caps=False)
    kit.cutout(star(.058), .012, .003, CREAM, GLAZE, place=at(0, -.070, .150, turn_x=-10), glued=True)
    kit.turned([(.0605, .014), (.0640, .018), (.0640, .026), (.0605, .030)], 14, 0, MINT, GLAZE)
    return [kit.build("Trophy")]
