"""What a screwdriver makes of toys: they can be put together again."""
import numpy as np
from studio.colours import BERRY, CORAL, CREAM, MINT, MUSTARD
from studio.materials import GLAZE, METAL
from studio.models import model
from studio.wood import Kit, at, heart


def cog(kit, x, y, z, radius, colour, lean=0):
    teeth = 9
    t = np.linspace(0, 2 * np.pi, teeth * 4, endpoint=False)
    r = radius * np.where(np.arange(teeth * 4) % 4 < 2, 1, .78)
    place = at(x, y, z, turn_x=-90 + lean)
    kit.cutout(np.stack([r * np.cos(t), r * np.sin(t)], 1), .016, 0, colour, GLAZE, place=place)
    kit.turned([(radius * .34, 0), (radius * .30, .004), (0, .004)], 12, 0, CREAM, GLAZE,
               place=at(x, y, z + .008, turn_x=lean))


def spring(kit, x, y, z, height, lean):
    t = np.linspace(0, 6 * np.pi, 25)
    kit.tube(np.stack([np.cos(t) * .016, np.sin(t) * .016, t / t[-1] * height], 1), .0042, 4, "#C9D2D6", METAL,
             smooth=0,
             place=at(x, y, z, turn_y=lean))


def screw(kit, x, y, turn):
    with kit.placed(at(x, y, .010, turn_z=turn) @ at(turn_y=84)):
        kit.turned([(0, -.034), (.005, -.028), (.006, 0), (.012, .002), (.010, .010), (0, .011)], 9, 0, "#C9D2D6",
                   METAL)


@model
def alarm_clock_scraps():
    """Face, bells, a cog and a spring."""
    kit = Kit()
    with kit.placed(at(0, .030, .066, turn_x=52)):
        kit.turned([(0, -.012), (.078, -.012), (.086, -.004), (.086, .010), (.076, .014), (.074, .009), (0, .009)], 26,
                   0, BERRY, GLAZE)
        kit.turned([(.073, .0095), (0, .0105)], 22, 0, CREAM, GLAZE)
        for turn, length in ((20, .050), (-80, .036)):
            kit.box((0, length / 2, .014), (.009, length, .005), .002, "#4A3B4A", GLAZE, place=at(turn_z=turn))
    for x, y, lean in ((-.110, -.030, 20), (.108, .010, -34)):
        kit.turned([(0, 0), (.038, 0), (.036, .020), (.016, .036), (0, .038)], 16, .003, MUSTARD, GLAZE, steps=1,
                   place=at(x, y, .004, turn_y=lean * .3))
    cog(kit, -.070, -.078, .012, .036, MINT)
    cog(kit, .036, -.090, .010, .026, CORAL)
    spring(kit, .090, -.062, .006, .060, 16)
    screw(kit, -.020, -.098, 30)
    screw(kit, .128, -.046, -50)
    return [kit.build("AlarmClockScraps")]


@model
def toy_robot_scraps():
    """The head looks forward to being put on again."""
    kit, tin = Kit(), "#7FB9C9"
    with kit.placed(at(-.058, -.010, .052, turn_y=-10, turn_z=12)):
        kit.box((0, 0, 0), (.150, .110, .100), .026, tin, GLAZE, steps=1)
        kit.box((0, -.053, .002), (.116, .012, .064), .005, CREAM, GLAZE)
        for side in (-1, 1):
            kit.turned([(.015, 0), (.012, .005), (0, .006)], 10, 0, "#4A3B4A", GLAZE,
                       place=at(side * .028, -.058, .010, turn_x=90))
        kit.tube([(-.016, -.060, -.014), (0, -.060, -.020), (.016, -.060, -.014)], .0032, 4, "#4A3B4A", GLAZE, smooth=2)
        kit.tube([(0, 0, .048), (0, 0, .082)], .006, 5, CREAM, GLAZE, smooth=0, caps=False)
        kit.turned([(0, -.018), (.017, -.005), (.013, .014), (0, .018)], 9, 0, MUSTARD, GLAZE, place=at(z=.090))
    with kit.placed(at(.085, .040, .054, turn_z=-24)):
        kit.box((0, 0, 0), (.150, .100, .108), .022, tin, GLAZE, steps=1)
        kit.cutout(heart(.058, 14), .012, 0, BERRY, GLAZE, place=at(0, -.050, .004), glued=True)
    for x, turn in ((.040, 20), (.128, -30)):
        kit.box((x, -.088, .018), (.064, .070, .036), .014, CORAL, GLAZE, place=at(turn_z=0))
    cog(kit, -.100, -.098, .010, .030, MUSTARD)
    spring(kit, .012, -.060, .004, .050, -14)
    screw(kit, -.040, -.100, 60)
    return [kit.build("ToyRobotScraps")]
