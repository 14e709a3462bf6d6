"""Three cogs that mesh, on the workshop's wall. The origin lies on the wall behind the largest."""
from rooms.workshop import COPPER, IVORY, gear
from studio.colours import CORAL, MUSTARD, lighter
from studio.materials import GLAZE
from studio.models import prop
from studio.wood import Kit, at, circle


@prop
def wall_cogs():
    arms = Kit()
    for x, z in ((.44, -.22), (-.18, -.48)):
        arms.tube([(0, -.012, 0), (x, -.012, z)], .014, 4, COPPER, GLAZE, smooth=0, caps=False)
    things = [arms.build("WallCogs", floor=False)]
    for name, x, z, radius, teeth, colour, turn in (("Wheel", 0, 0, .30, 12, MUSTARD, 0), ("Right", .44, -.22, .21, 8, COPPER, 12),
                                                    ("Left", -.18, -.48, .20, 8, "#8CCFC0", 5)):
        sides = 10 + round(40 * radius)
        kit = Kit()
        with kit.placed(at(x, -.04, z)):
            kit.cutout(gear(radius, teeth), .06, .014, colour, GLAZE, place=at(turn_y=turn), glued=True)
            kit.cutout(circle(radius * .62, sides), .07, .012, lighter(colour, .25), GLAZE, glued=True)
            kit.turned([(radius * .24, 0), (radius * .20, .03), (0, .035)], sides - 6, .006, IVORY, GLAZE, steps=1,
                       place=at(0, -.035, 0, turn_x=90))
            kit.turned([(radius * .09, 0), (radius * .07, .012), (0, .014)], 9, 0, CORAL, GLAZE,
                       place=at(0, -.034, radius * .42, turn_x=90))
        things.append(kit.build(name, floor=False, pivot=(x, -.04, z), parent=things[0]))
    return things
