"""What a child paints walls with."""
from studio.colours import CORAL, HONEY, MUSTARD
from studio.materials import FELT, GLAZE, WOOD
from studio.models import model
from studio.wood import Kit, curve


@model
def brush():
    """It stands on its tip, 30 cm long. The game gives the bristles their colour."""
    kit = Kit()
    kit.turned([(.034, .092), (.041, .096), (.041, .122), (.033, .130)], 20, .004, MUSTARD, GLAZE, steps=1, squash=.6)
    kit.turned(curve([(.030, .124), (.020, .160), (.027, .215), (.033, .262), (.022, .294), (0, .300)], 3), 18, 0, HONEY,
               WOOD, squash=.72)
    kit.turned([(.0335, .236), (.0355, .240), (.0360, .258), (.0335, .262)], 18, 0, CORAL, GLAZE, squash=.72)
    handle = kit.build("Brush", floor=False)
    hair = Kit()
    hair.turned(curve([(0, 0), (.020, .004), (.040, .030), (.049, .064), (.040, .098), (.030, .104)], 3), 20, 0, "#FFFFFF",
                FELT, squash=.6)
    return [handle, hair.build("Bristles", floor=False, parent=handle)]
