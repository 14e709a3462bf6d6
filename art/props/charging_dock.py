"""Where the robot rests: a padded niche of tin with a charging plate. Three lights tell how full she is, and a lamp on top
that she is being charged; its levers go down for that."""
from studio.colours import CORAL, CREAM, MUSTARD
from studio.materials import FELT, GLAZE, GLOW
from studio.models import prop
from studio.wood import Kit, arch, at

TEAL, COPPER, GREEN = "#6DB3B6", "#E39A6A", "#7FDD9A"
BOLT = [(-.02, -.13), (.085, .035), (.015, .035), (.05, .13), (-.075, -.025), (-.005, -.025)]


@prop
def charging_dock():
    kit = Kit()
    kit.box((0, -.02, .035), (.94, .66, .07), .030, COPPER, GLAZE, steps=2)
    kit.box((0, -.12, .070), (.62, .34, .020), .008, TEAL, GLAZE)
    kit.cutout(arch(.84, .95, 1.34, 13), .12, .04, TEAL, GLAZE, place=at(y=.23, z=.04))
    kit.cutout(arch(.68, .88, 1.20, 13), .06, .025, "#4F8F98", FELT, place=at(y=.165, z=.07), glued=True)
    kit.cutout(BOLT, .03, .006, MUSTARD, GLAZE, place=at(0, .122, 1.06, scale=(1.25, 1, 1.25)), glued=True)
    kit.box((0, .128, .525), (.46, .04, .60), .018, CREAM, GLAZE)                # a battery
    kit.box((0, .128, .845), (.18, .04, .06), .014, CREAM, GLAZE)
    body = kit.build("ChargingDock")
    things = [body]
    for i in range(3):
        light = Kit()
        light.box((0, .106, .335 + i * .19), (.36, .03, .15), .012, GREEN, GLOW)
        things.append(light.build(f"Light{i + 1}", floor=False, pivot=(0, .106, .335 + i * .19), parent=body))
    levers = Kit()                                                              # they turn where they leave the plate
    for side in (-1, 1):
        levers.tube([(side * .39, .17, .10), (side * .47, .05, .14), (side * .46, -.02, .38), (side * .39, .14, .56)],
                    .026, 7, CORAL, GLAZE, smooth=2, caps=False)
        levers.turned([(0, -.03), (.05, -.03), (.05, .03), (0, .03)], 10, .01, CREAM, GLAZE, steps=1,
                      place=at(side * .385, .15, .58, turn_x=90))
    things.append(levers.build("Levers", floor=False, pivot=(0, .17, .10), parent=body))
    lamp = Kit()
    lamp.turned([(.07, 0), (.07, .04), (0, .04)], 12, .01, COPPER, GLAZE, steps=1, place=at(0, .23, 1.36))
    lamp.turned([(.055, 0), (.062, .05), (.035, .10), (0, .11)], 12, .01, GREEN, GLOW, steps=1, place=at(0, .23, 1.395))
    return [*things, lamp.build("Lamp", floor=False, pivot=(0, .23, 1.37), parent=body)]
