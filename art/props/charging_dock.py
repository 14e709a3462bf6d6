"""Where the robot rests: a padded niche of tin with a charging plate, and a lamp on top that tells how full she is."""
from studio.colours import CORAL, CREAM, MUSTARD
from studio.materials import FELT, GLAZE, GLOW
from studio.models import prop
from studio.wood import Kit, arch, at

TEAL, COPPER = "#6DB3B6", "#E39A6A"


@prop
def charging_dock():
    kit = Kit()
    kit.turned([(0, 0), (.43, 0), (.46, .03), (.43, .07), (0, .07)], 24, .02, COPPER, GLAZE, steps=1, squash=.72)
    kit.turned([(.30, .068), (.27, .078), (0, .078)], 22, 0, "#FFE9A8", GLOW, squash=.70, place=at(y=-.05))
    kit.cutout(arch(.84, .95, 1.34, 13), .12, .04, TEAL, GLAZE, place=at(y=.23, z=.04))
    kit.cutout(arch(.66, .88, 1.18, 13), .06, .025, CREAM, FELT, place=at(y=.165, z=.07), glued=True)
    for i in range(3):
        kit.box((0, .128, .30 + i * .22), (.52, .03, .016), .006, "#E4D7BF", FELT)
    bolt = [(-.02, -.13), (.085, .035), (.015, .035), (.05, .13), (-.075, -.025), (-.005, -.025)]
    kit.cutout(bolt, .02, .006, MUSTARD, FELT, place=at(0, .128, 1.06), glued=True)
    for side in (-1, 1):
        kit.tube([(side * .36, .16, .16), (side * .46, .05, .20), (side * .45, -.02, .40), (side * .39, .14, .56)], .026, 7,
                 CORAL, GLAZE, smooth=2, caps=False)
        kit.turned([(0, -.03), (.05, -.03), (.05, .03), (0, .03)], 10, .01, CREAM, GLAZE, steps=1,
                   place=at(side * .385, .15, .58, turn_x=90))
    body = kit.build("ChargingDock")
    lamp = Kit()
    lamp.turned([(.07, 0), (.07, .04), (0, .04)], 12, .01, COPPER, GLAZE, steps=1, place=at(0, .23, 1.36))
    lamp.turned([(.055, 0), (.062, .05), (.035, .10), (0, .11)], 12, .01, "#8FE8B8", GLOW, steps=1, place=at(0, .23, 1.395))
    return [body, lamp.build("Lamp", floor=False, pivot=(0, .23, 1.37), parent=body)]
