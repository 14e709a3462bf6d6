"""Balloons on their strings. The string hangs down to the origin, where a hand holds it; its end lies on the floor."""
from studio.colours import BERRY, CREAM, MUSTARD
from studio.materials import GLAZE, RUBBER
from studio.models import prop
from studio.wood import Kit, at, curve, heart, plump_star

STRING = [(-.030, .018, .006), (-.078, .010, .006), (-.082, -.040, .006), (-.030, -.052, .008), (.012, -.022, .030),
          (.024, 0, .095), (-.018, 0, .195), (.014, 0, .295), (0, 0, .385)]


def knotted_string(kit, colour):
    kit.tube(STRING, .0055, 5, CREAM, GLAZE, smooth=4)
    kit.turned([(.022, -.020), (.010, 0), (.012, .012)], 10, 0, colour, RUBBER, place=at(z=.390))


@prop(lean=40)
def balloon():
    kit = Kit()
    knotted_string(kit, BERRY)
    kit.turned(curve([(.006, .392), (.070, .475), (.136, .590), (.118, .700), (.060, .745), (0, .755)], 4), 28, 0,
               BERRY, RUBBER)
    return [kit.build("Balloon", floor=False)]


@prop(lean=40)
def heart_balloon():
    kit, colour = Kit(), "#F08FB0"
    knotted_string(kit, colour)
    kit.stuffed(heart(.320, 64), .130, colour, RUBBER, place=at(z=.565))
    return [kit.build("HeartBalloon", floor=False)]


@prop(lean=40)
def star_balloon():
    kit = Kit()
    knotted_string(kit, MUSTARD)
    kit.stuffed(plump_star(.340), .120, MUSTARD, RUBBER, place=at(z=.520))
    return [kit.build("StarBalloon", floor=False)]
