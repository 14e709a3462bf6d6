"""Furniture that a child carries from room to room."""
import numpy as np
from studio.colours import BERRY, CORAL, CREAM, HONEY, MINT, MUSTARD
from studio.materials import FELT, GLAZE, WOOD
from studio.models import prop
from studio.wood import Kit, at, circle, heart


def legs(kit, reach, height, thick, count, colour=HONEY, lean=1.25):
    for i in range(count):
        t = np.radians(i * 360 / count + 45)
        x, y = np.cos(t) * reach, np.sin(t) * reach
        kit.tube([(x * lean, y * lean, thick), (x, y, height)], thick, 8, colour, WOOD, smooth=0,
                 taper=lambda s: .8 + .4 * s)


@prop
def side_table():
    """With a doily."""
    kit = Kit()
    legs(kit, .125, .330, .022, 3)
    kit.turned([(0, .325), (.205, .325), (.220, .345), (.205, .365), (0, .365)], 36, .010, HONEY, WOOD, steps=1)
    kit.cutout(circle(.160, 48, 12, .10), .010, 0, CREAM, FELT, place=at(z=.368, turn_x=-90), glued=True)
    kit.cutout(circle(.120, 28), .010, 0, MINT, FELT, place=at(z=.371, turn_x=-90), glued=True)
    return [kit.build("SideTable")]


def asleep(kit, place, size=1.0):
    """Two shut eyes, a smile and red cheeks, on whatever looks at the viewer there."""
    with kit.placed(place):
        for x, z, wide, deep in ((-.028, .010, .013, .013), (.028, .010, .013, .013), (0, -.012, .013, .014)):
            line = [((x + np.cos(t) * wide) * size, 0, (z - np.sin(t) * deep) * size) for t in np.linspace(0, np.pi, 6)]
            kit.tube(line, .0040 * size, 4, "#6A4A44", GLAZE, smooth=0, caps=False)
        for side in (-1, 1):
            kit.turned([(.0095 * size, 0), (0, .003)], 8, 0, "#F2A08C", GLAZE, place=at(side * .045 * size, .004, -.012 * size, turn_x=90))


@prop
def stool():
    """A toadstool to sit on. It sleeps."""
    kit = Kit()
    kit.turned([(0, 0), (.095, 0), (.100, .020), (.070, .120), (.076, .200), (0, .200)], 18, .01, CREAM, GLAZE, steps=1)
    kit.turned([(.070, .185), (.165, .180), (.185, .205), (.160, .262), (.090, .290), (0, .296)], 32, .03, BERRY, FELT,
               steps=2)
    for turn, radius, z, lean, size in ((-90, .167, .240, 62, .030), (-40, .150, .262, 45, .022),
                                        (-140, .152, .260, 45, .024), (-75, .085, .289, 14, .026),
                                        (30, .160, .250, 55, .028), (100, .150, .262, 45, .026),
                                        (170, .160, .250, 55, .028), (60, .070, .291, 10, .022)):
        kit.turned([(size, 0), (size * .8, .007), (0, .009)], 10, 0, "#FFF8EA", FELT,
                   place=at(turn_z=turn) @ at(x=radius, z=z, turn_y=lean))
    asleep(kit, at(0, -.0835, .092, turn_x=-6), 1.05)
    return [kit.build("Stool")]


@prop
def chair():
    kit = Kit()
    for x in (-.125, .125):
        kit.tube([(x * 1.12, -.125, .022), (x, -.105, .250)], .020, 8, HONEY, WOOD, smooth=0)
        kit.tube([(x * 1.12, .145, .022), (x, .110, .260), (x * .96, .150, .540)], .020, 8, HONEY, WOOD, smooth=0)
    kit.box((0, 0, .262), (.320, .300, .036), .017, HONEY, WOOD, steps=1)
    kit.box((0, -.008, .296), (.280, .250, .046), .021, CORAL, FELT, steps=1)
    kit.box((0, .140, .500), (.330, .036, .130), .017, MINT, GLAZE, steps=2, cut_every=.08,
            bend=lambda p: p + np.stack([0 * p[:, 0], -1.1 * p[:, 0]**2, 0 * p[:, 0]], 1))
    kit.cutout(heart(.070), .014, 0, CREAM, FELT, place=at(0, .118, .500), glued=True)
    return [kit.build("Chair")]


@prop
def alarm_clock():
    """Two bells; the hands are nodes."""
    kit, z, front = Kit(), .125, -.046
    kit.turned([(0, -.046), (.092, -.046), (.100, -.030), (.100, .036), (.086, .046), (0, .046)], 36, .008, MINT, GLAZE,
               steps=1, place=at(z=z, turn_x=90))
    kit.turned([(.086, .044), (.084, .050), (0, .050)], 36, 0, "#FFFAEC", GLAZE, place=at(z=z, turn_x=90))
    for i in range(4):
        kit.turned([(.009, 0), (.006, .004), (0, .005)], 8, 0, CORAL, GLAZE,
                   place=at(np.cos(i * np.pi / 2) * .068, front - .003, z + np.sin(i * np.pi / 2) * .068, turn_x=90))
    for side in (-1, 1):
        kit.tube([(side * .050, 0, z - .070), (side * .080, 0, .014)], .014, 7, CORAL, GLAZE, smooth=0)
        kit.turned([(.050, 0), (.044, .026), (.020, .042), (0, .045)], 14, 0, MUSTARD, GLAZE,
                   place=at(side * .058, 0, z + .088, turn_y=side * 34))
    kit.tube([(-.020, 0, z + .095), (-.018, 0, z + .150), (.018, 0, z + .150), (.020, 0, z + .095)], .008, 6, CORAL,
             GLAZE, smooth=2, caps=False)
    body = kit.build("AlarmClock")
    things = [body]
    for name, length, turn, thick, depth in (("HourHand", .040, -60, .012, .005), ("MinuteHand", .062, 35, .009, .009)):
        hand = Kit()
        hand.box((0, 0, length / 2), (thick, .004, length), .0018, "#6A4A55", GLAZE,
                 place=at(0, front - depth, z, turn_y=turn))
        things.append(hand.build(name, floor=False, pivot=(0, front - depth, z), parent=body))
    return things
