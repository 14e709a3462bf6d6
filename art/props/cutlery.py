"""Fork and spoon on their napkin, for whoever comes to dinner."""
from studio.colours import CORAL, CREAM, MINT
from studio.materials import FELT, GLAZE
from studio.models import prop
from studio.tile_picture import ABOVE
from studio.wood import Kit, at


@prop(view=ABOVE)
def cutlery():
    kit, steel = Kit(), "#E9EEF0"
    kit.box((0, 0, .007), (.150, .240, .012), .005, MINT, FELT, steps=1)
    for x in (-.052, .052):
        kit.box((x, 0, .0135), (.010, .236, .003), .001, CREAM, FELT)
    for x in (-.028, .030):                                    # thick handles for small hands
        kit.tube([(x, -.104, .024), (x, -.020, .024)], .0115, 8, CORAL, GLAZE, smooth=0)
        kit.tube([(x, -.022, .024), (x, .050, .022)], .0065, 7, steel, GLAZE, smooth=0)
    kit.turned([(0, -.006), (.024, -.002), (.027, .006), (.018, .003), (0, 0)], 16, 0, steel, GLAZE,
               place=at(.030, .072, .022, scale=(1, 1.35, 1)))
    kit.box((-.028, .056, .022), (.046, .020, .009), .004, steel, GLAZE, steps=1)
    for x in (-.0465, -.028, -.0095):
        kit.tube([(x, .058, .022), (x, .098, .022)], .0052, 6, steel, GLAZE, smooth=0)
    return [kit.build("Cutlery")]
