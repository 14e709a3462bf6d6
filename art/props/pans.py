"""What one cooks with."""
import numpy as np
from studio.colours import BERRY, CORAL, CREAM, HONEY, MUSTARD
from studio.materials import GLAZE, METAL, RUBBER, WOOD
from studio.models import prop
from studio.tile_picture import ABOVE
from studio.wood import Kit, at, curve, heart

TEAL = "#5FA9A4"


@prop(view=ABOVE, lean=45)
def frying_pan():
    kit = Kit()
    kit.turned([(0, 0), (.105, 0), (.132, .045), (.138, .052), (.128, .052), (.102, .014), (0, .012)], 24, .006, CORAL,
               GLAZE, steps=1)
    kit.turned([(.100, .0135), (.096, .0155), (0, .0155)], 20, 0, "#5F4A4C", GLAZE)
    kit.tube([(.120, 0, .040), (.185, 0, .060), (.320, 0, .066)], .019, 8, HONEY, WOOD, smooth=2,
             taper=lambda t: .75 + .35 * t)
    kit.turned([(.021, -.012), (.024, 0), (.021, .012)], 10, 0, MUSTARD, GLAZE, place=at(.150, 0, .052, turn_y=80))
    return [kit.build("FryingPan")]


@prop
def pot():
    """A soup pot with a lid."""
    kit = Kit()
    kit.turned([(0, 0), (.112, 0), (.126, .016), (.126, .135), (.132, .142), (.122, .146), (.114, .135), (.112, .030),
                (0, .024)], 24, .006, TEAL, GLAZE, steps=1)
    for side in (-1, 1):
        kit.tube([(side * .120, -.040, .105), (side * .172, -.034, .112), (side * .172, .034, .112),
                  (side * .120, .040, .105)], .0135, 7, CREAM, GLAZE, smooth=2, caps=False)
    kit.cutout(heart(.074, 16), .018, 0, CREAM, GLAZE, place=at(0, -.1270, .078), glued=True)
    body = kit.build("Pot")
    stew, lid = Kit(), Kit()
    stew.turned([(.115, .104), (.060, .106), (0, .106)], 22, 0, "#FFFFFF",
                RUBBER)          # the game gives it its colour
    lid.turned([(0, .146), (.130, .146), (.134, .154), (.100, .178), (.030, .190), (0, .191)], 22, .004, TEAL, GLAZE,
               steps=1)
    lid.turned([(.014, .186), (.014, .200), (.032, .212), (.026, .232), (0, .236)], 12, .004, BERRY, GLAZE, steps=1)
    return [body, stew.build("Liquid", floor=False, pivot=(0, 0, .105), parent=body),
            lid.build("Lid", floor=False, pivot=(0, 0, .146), parent=body)]


@prop
def kettle():
    kit = Kit()
    kit.turned(curve([(.100, 0), (.128, .030), (.122, .090), (.070, .142), (.048, .150)], 3) + [(0, .150)], 20, 0,
               BERRY, GLAZE)
    kit.turned([(.124, .018), (.1315, .024), (.1325, .038), (.126, .046)], 20, 0, CREAM, GLAZE)
    kit.tube([(-.095, 0, .075), (-.150, 0, .110), (-.178, 0, .160)], .028, 9, BERRY, GLAZE, smooth=3,
             taper=lambda t: 1 - .42 * t)
    kit.tube([(-.085, 0, .118), (-.088, 0, .210), (0, 0, .250), (.088, 0, .210), (.085, 0, .118)], .010, 7, CREAM,
             GLAZE, smooth=3, caps=False)
    kit.tube([(-.055, 0, .243), (0, 0, .253), (.055, 0, .243)], .020, 8, HONEY, WOOD, smooth=2)
    body = kit.build("Kettle")
    lid = Kit()
    lid.turned([(.052, .148), (.048, .160), (.014, .168), (.012, .174), (.024, .184), (.016, .198), (0, .200)], 14, 0,
               MUSTARD, GLAZE)
    return [body, lid.build("Lid", floor=False, pivot=(0, 0, .148), parent=body)]


@prop(lean=45)
def whisk():
    """Stands on its thick handle."""
    kit = Kit()
    kit.turned([(0, 0), (.022, 0), (.027, .020), (.020, .075), (.026, .125), (0, .130)], 12, .005, HONEY, WOOD, steps=1)
    kit.turned([(.024, .120), (.030, .128), (.028, .146), (.016, .154), (0, .154)], 12, 0, CORAL, GLAZE)
    for i in range(4):
        loop = [(-.010, 0, .150), (-.054, 0, .225), (-.040, 0, .292), (0, 0, .315), (.040, 0, .292), (.054, 0, .225),
                (.010, 0, .150)]
        kit.tube(loop, .0052, 5, "#DDE3E6", METAL, smooth=2, caps=False, place=at(turn_z=i * 45 + 10))
    return [kit.build("Whisk")]


@prop(view=ABOVE, lean=-45)
def rolling_pin():
    kit = Kit()
    with kit.placed(at(z=.038, turn_y=90)):
        kit.turned([(0, -.110), (.032, -.110), (.038, -.100), (.038, .100), (.032, .110), (0, .110)], 18, .004, HONEY,
                   WOOD, steps=1)
        for side in (-1, 1):
            kit.turned([(.012, 0), (.012, .020), (.022, .034), (.022, .070), (.014, .086), (0, .088)], 12, .004, BERRY,
                       GLAZE, steps=1,
                       place=at(z=side * .108, turn_x=0 if side > 0 else 180))
    return [kit.build("RollingPin")]


@prop(view=ABOVE, lean=45)
def wooden_spoon():
    """Lies on its back."""
    kit = Kit()
    kit.turned(curve([(0, 0), (.034, .008), (.058, .034), (.054, .040), (.036, .022), (0, .014)], 2), 18, 0, HONEY,
               WOOD, place=at(x=-.115, scale=(1.30, 1, 1)))
    kit.tube([(-.075, 0, .030), (.020, 0, .034), (.165, 0, .028)], .018, 8, HONEY, WOOD, smooth=3,
             taper=lambda t: .8 + .35 * t)
    kit.tube([(.115, 0, .0305), (.168, 0, .028)], .0225, 9, CORAL, GLAZE, smooth=0)
    return [kit.build("WoodenSpoon")]
