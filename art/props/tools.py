"""Tools of the kitchen. Nothing is sharp: the knife is a wooden toy."""
import numpy as np
from studio.colours import BERRY, CORAL, CREAM, HONEY, MINT, MUSTARD, WALNUT
from studio.materials import GLAZE, WOOD
from studio.models import prop
from studio.tile_picture import ABOVE
from studio.wood import Kit, at, curve, heart


@prop(view=ABOVE)
def knife():
    """Lies on its side, the blade to the left."""
    kit = Kit()
    blade = [(.024, -.034), (-.070, -.046), (-.140, -.034), (-.176, .006), (-.158, .034), (-.070, .036), (.024, .036)]
    kit.cutout(np.array(curve([*blade, blade[0]], 3))[:-1], .032, .012, "#EDC28C", WOOD, place=at(z=.020, turn_x=-90))
    kit.cutout(heart(.040), .006, .002, BERRY, GLAZE, place=at(-.070, -.004, .037, turn_x=-90), glued=True)
    kit.tube([(.020, .004, .020), (.080, .006, .022), (.160, 0, .020)], .021, 9, CORAL, GLAZE, smooth=2,
             taper=lambda t: .88 + .30 * t)
    kit.turned([(.0215, -.012), (.0245, 0), (.0215, .012)], 12, 0, CREAM, GLAZE, place=at(.034, .004, .0205, turn_y=90))
    return [kit.build("Knife")]
