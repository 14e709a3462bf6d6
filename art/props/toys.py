"""Toys of painted wood. What turns is a node."""
import numpy as np
from studio.colours import BERRY, CORAL, CREAM, DUSTY_BLUE, HONEY, MINT, MUSTARD
from studio.materials import FELT, GLAZE, RUBBER, WOOD
from studio.models import prop
from studio.wood import Kit, at, circle, curve, heart, star


def block(colour, sign):
    """A cube with a sign of felt on each side."""
    kit, size = Kit(), .120
    kit.box((0, 0, size / 2), (size,) * 3, .022, colour, WOOD, steps=2)
    for i in range(4):
        place = at(z=size / 2, turn_z=i * 90) @ at(y=-size / 2 + .001)
        kit.cutout(np.array(sign), .010, 0, CREAM, FELT, place=place, glued=True)
    kit.cutout(np.array(sign), .010, 0, CREAM, FELT, place=at(z=size - .001, turn_x=-90), glued=True)
    return kit


@prop
def heart_block():
    return [block(BERRY, heart(.080, 28)).build("HeartBlock")]


@prop
def star_block():
    return [block("#5FA9B8", star(.095, 5, .55)).build("StarBlock")]


@prop
def dot_block():
    return [block(MUSTARD, circle(.036, 18)).build("DotBlock")]


@prop
def ball():
    """Six stripes."""
    kit, radius = Kit(), .110
    for i in range(6):
        colour = (BERRY, CREAM, DUSTY_BLUE, CREAM, MUSTARD, CREAM)[i]
        turns = np.radians(np.linspace(i * 60, i * 60 + 60, 7))
        heights = np.radians(np.linspace(-90, 90, 19))
        points = np.array([(np.cos(h) * np.cos(t), np.cos(h) * np.sin(t), np.sin(h)) for h in heights for t in turns])
        faces = [(r * 7 + c, r * 7 + c + 1, r * 7 + c + 8, r * 7 + c + 7) for r in range(18) for c in range(6)]
        kit.piece(points * radius, points, points[:, :2], faces, colour, RUBBER,
                  place=at(z=radius, turn_x=46, turn_y=16))
    kit.turned([(.028, 0), (.022, .005), (0, .007)], 14, 0, CREAM, RUBBER,
               place=at(z=radius, turn_x=46, turn_y=16) @ at(z=radius - .003))
    return [kit.build("Ball")]


def wheel(name, body, x, y, radius, colour, sides=12):
    kit = Kit()
    side = np.sign(y)
    with kit.placed(at(x, y, radius, turn_x=-90 * side)):
        kit.turned([(0, -.014), (radius * .9, -.014), (radius, -.006), (radius, .010), (radius * .86, .018), (0, .018)],
                   sides, 0, colour, GLAZE)
        kit.turned([(radius * .42, .017), (radius * .34, .024), (0, .026)], sides - 4, 0, CREAM, GLAZE)
    return kit.build(name, floor=False, pivot=(x, y, radius), parent=body)


@prop
def toy_car():
    kit = Kit()
    kit.box((0, 0, .080), (.300, .130, .080), .036, BERRY, GLAZE, steps=2)
    kit.box((-.012, 0, .142), (.160, .112, .080), .036, CREAM, GLAZE, steps=2, skip="-z")
    for side in (-1, 1):
        for x in (-.046, .024):
            kit.box((x, side * .055, .142), (.056, .010, .044), .004, "#8CCBDA", GLAZE)
        kit.turned([(.017, 0), (.013, .008), (0, .010)], 10, 0, "#FFE28A", GLAZE,
                   place=at(.146, side * .036, .088, turn_y=90))
        kit.cutout(star(.062, 5, .55), .008, 0, CREAM, GLAZE, place=at(.006, side * .0665, .086, turn_z=90 - 90 * -side), glued=True)
    body = kit.build("ToyCar")
    return [body] + [wheel(f"Wheel{i + 1}", body, x, y, .042, DUSTY_BLUE, 15) for i,
                     (x, y) in enumerate(((-.085, -.064), (.085, -.064), (-.085, .064), (.085, .064)))]


@prop
def pull_duck():
    """A duck on wheels, with a string to pull."""
    kit = Kit()
    kit.box((0, 0, .052), (.220, .110, .026), .012, MINT, GLAZE, steps=1)
    kit.turned(curve([(0, -.048), (.040, -.040), (.062, 0), (.040, .042), (0, .052)], 2), 12, 0, "#F9CF4A", GLAZE,
               place=at(-.010, 0, .112, scale=(1.50, 1, 1)))
    kit.tube([(-.070, 0, .120), (-.112, 0, .158)], .026, 8, "#F9CF4A", GLAZE, smooth=0, taper=lambda t: 1 - .55 * t)
    kit.turned(curve([(0, -.050), (.036, -.036), (.050, 0), (.036, .036), (0, .050)], 2), 12, 0, "#F9CF4A", GLAZE,
               place=at(.055, 0, .200))
    kit.turned([(.022, 0), (.018, .024), (0, .040)], 10, 0, CORAL, GLAZE, squash=1.5,
               place=at(.097, 0, .194, turn_y=90, scale=(.62, 1, 1)))
    for side in (-1, 1):
        kit.turned([(.0095, 0), (.007, .004), (0, .005)], 9, 0, "#4A3438", GLAZE,
                   place=at(.074, side * .0445, .213, turn_x=-90 * side))
        kit.cutout(circle(.032, 12), .014, .005, "#F3B534", GLAZE,
                   place=at(-.020, side * .062, .118, scale=(1.3, 1, .85)))
    kit.tube([(.108, 0, .052), (.140, 0, .040), (.175, 0, .016), (.215, 0, .014)], .005, 5, CREAM, FELT, smooth=2)
    kit.turned([(0, -.015), (.015, 0), (0, .015)], 8, 0, BERRY, GLAZE, place=at(.222, 0, .016))
    body = kit.build("PullDuck")
    return [body] + [wheel(f"Wheel{i + 1}", body, x, y, .032, CORAL) for i,
                     (x, y) in enumerate(((-.068, -.064), (.068, -.064), (-.068, .064), (.068, .064)))]


@prop
def toy_robot():
    """Of tin, with a key in its back. Arms and key turn."""
    kit, tin = Kit(), "#7FB9C9"
    for side in (-1, 1):
        kit.box((side * .042, -.010, .018), (.064, .090, .036), .014, CORAL, GLAZE, steps=1)
        kit.box((side * .042, 0, .056), (.036, .040, .050), .010, CREAM, GLAZE)
        kit.turned([(0, 0), (.016, 0), (.016, .012), (0, .014)], 8, 0, CORAL, GLAZE,
                   place=at(side * .073, 0, .240, turn_y=side * 90))
    kit.box((0, 0, .125), (.150, .100, .110), .022, tin, GLAZE, steps=1)
    kit.cutout(heart(.058, 14), .012, 0, BERRY, GLAZE, place=at(0, -.050, .128), glued=True)
    kit.box((0, 0, .236), (.150, .110, .100), .026, tin, GLAZE, steps=1)
    kit.box((0, -.053, .238), (.116, .012, .064), .005, CREAM, GLAZE)
    for side in (-1, 1):
        kit.turned([(.015, 0), (.012, .005), (0, .006)], 10, 0, "#4A3B4A", GLAZE,
                   place=at(side * .028, -.058, .246, turn_x=90))
    kit.tube([(-.016, -.060, .220), (0, -.060, .214), (.016, -.060, .220)], .0032, 4, "#4A3B4A", GLAZE, smooth=2)
    kit.tube([(0, 0, .284), (0, 0, .318)], .006, 5, CREAM, GLAZE, smooth=0, caps=False)
    kit.turned([(0, -.018), (.017, -.005), (.013, .014), (0, .018)], 9, 0, MUSTARD, GLAZE, place=at(z=.326))
    body = kit.build("ToyRobot")
    things = [body]
    for name, side in (("ArmLeft", -1), ("ArmRight", 1)):
        arm = Kit()
        arm.tube([(side * .078, 0, .158), (side * .104, -.004, .140), (side * .106, -.022, .096)], .014, 7, CREAM,
                 GLAZE, smooth=1)
        arm.turned([(0, -.018), (.020, -.008), (.020, .010), (0, .018)], 9, 0, CORAL, GLAZE,
                   place=at(side * .106, -.026, .084))
        things.append(arm.build(name, floor=False, pivot=(side * .076, 0, .158), parent=body))
    key = Kit()
    key.tube([(0, .045, .128), (0, .080, .128)], .006, 5, MUSTARD, GLAZE, smooth=0)
    key.box((0, .090, .128), (.070, .010, .030), .004, MUSTARD, GLAZE)
    things.append(key.build("Key", floor=False, pivot=(0, .05, .128), parent=body))
    return things


@prop
def spinning_top():
    kit = Kit()
    kit.turned([(0, 0), (.010, .006), (.030, .034), (.090, .074)], 22, 0, DUSTY_BLUE, GLAZE)
    kit.turned([(.090, .073), (.102, .082), (.102, .094), (.092, .102)], 22, 0, MUSTARD, GLAZE)
    kit.turned([(.092, .101), (.060, .116)], 22, 0, BERRY, GLAZE)
    kit.turned([(.061, .1155), (.030, .126), (.014, .134), (.012, .170), (.022, .178), (.022, .196), (.010, .206),
                (0, .207)], 22, 0, CREAM, GLAZE)
    for turn in np.arange(5) * 2 * np.pi / 5:  # by them one sees that it turns
        place = at(np.cos(turn) * .077, np.sin(turn) * .077, .107)
        kit.turned([(.017, -.006), (.015, .004), (0, .008)], 10, 0, CREAM, GLAZE, place=place)
    return [kit.build("SpinningTop")]


@prop
def drum():
    """With two sticks that can be taken."""
    kit = Kit()
    kit.turned([(0, .004)] + [(.112, z) for z in (.004, .030, .045, .075, .090, .116)] + [(0, .118)], 24, 0, CORAL,
               GLAZE)
    for z in (.012, .108):
        kit.turned([(.110, z - .012), (.120, z - .010), (.120, z + .010), (.110, z + .014)], 24, 0, MUSTARD, GLAZE)
    kit.turned([(.109, .1185), (.106, .123), (0, .124)], 24, 0, "#FFF6E4", FELT)
    zigzag = [(np.cos(t) * .1145, np.sin(t) * .1145, .024 if i % 2 else .096) for i,
              t in enumerate(np.linspace(0, 2 * np.pi, 17))]
    kit.tube(zigzag, .0045, 5, CREAM, GLAZE, smooth=0, caps=False)
    body = kit.build("Drum")
    things = [body]
    for name, side in (("StickLeft", -1), ("StickRight", 1)):
        stick = Kit()
        tip, end = (side * -.018, -.020, .138), (side * .125, -.070, .165)
        stick.tube([tip, end], .009, 7, HONEY, WOOD, smooth=0)
        stick.turned([(0, -.017), (.017, -.004), (.013, .012), (0, .017)], 9, 0, DUSTY_BLUE, GLAZE, place=at(*tip))
        things.append(stick.build(name, floor=False, pivot=tip, parent=body))
    return things
