"""Sweet things from the oven."""
import numpy as np
from studio.colours import BERRY, CREAM, LEAF, MUSTARD
from studio.food import dish
from studio.materials import FELT, GLAZE, RUBBER
from studio.models import model, prop
from studio.tile_picture import ABOVE, FRONT
from studio.wood import Kit, at, circle, curve

SPONGE, ICING, CHOCOLATE = "#E6B36E", "#F7C6CF", "#8A5844"


def cherry(kit, x, y, z, size=.020):
    kit.turned([(0, 0), (size * .70, size * .22), (size, size * .95), (size * .68, size * 1.65), (0, size * 1.85)], 8,
               0, BERRY, GLAZE, place=at(x, y, z))


@prop
def cake():
    """Six pieces on a stand."""
    stand = cake_stand()[0]
    stand.name = stand.data.name = "Cake"
    return [stand] + [slice_of_cake(i, stand) for i in range(6)]


@model
def cake_stand():
    kit = Kit()
    kit.turned([(0, 0), (.085, 0), (.080, .014), (.034, .030), (.034, .052), (.175, .062), (.186, .072), (.178, .080),
                (0, .076)], 18, 0, CREAM, GLAZE)
    return [kit.build("CakeStand")]


@model
def cake_piece():
    kit = Kit()
    with kit.placed(at(0, -.08)):
        piece_of_cake(kit)
    return [kit.build("CakePiece")]


def slice_of_cake(index, stand):
    kit, turn = Kit(), index * 60 + 30
    with kit.placed(at(z=.078, turn_z=turn)):
        piece_of_cake(kit)
    middle = np.radians(turn + 90)
    return kit.build(f"Slice{index + 1}", floor=False, pivot=(np.cos(middle) * .08, np.sin(middle) * .08, .078),
                     parent=stand)


def piece_of_cake(kit):
    def wedge(radius):
        return [(0, .006)] + [(np.sin(t) * radius, np.cos(t) * radius) for t in np.radians(np.linspace(-28.5, 28.5, 4))]
    for z, radius, thickness, colour in ((.022, .138, .044, SPONGE), (.050, .142, .012, BERRY),
                                         (.077, .138, .042, SPONGE), (.108, .146, .030, ICING)):
        kit.cutout(wedge(radius), thickness, .005 if colour == ICING else 0, colour, GLAZE, place=at(z=z, turn_x=-90))
    kit.turned([(.028, 0), (.030, .012), (.012, .030), (0, .042)], 8, 0, "#FFF8EC", GLAZE, place=at(0, .100, .121))
    cherry(kit, 0, .100, .150, .016)


@dish(tray=FRONT)
def cupcake(kit):
    """A cap of the colour of what went in."""
    kit.turned([(0, 0), (.048, 0), (.068, .072), (0, .072)], 24, 0, "#6FB7C4", GLAZE)
    for i in range(12):
        kit.tube([(.0495, 0, .004), (.0680, 0, .070)], .007, 4, CREAM,
                 GLAZE, smooth=0, caps=False, place=at(turn_z=i * 30))
    cap = curve([(.062, .066), (.086, .086), (.066, .124), (.030, .142), (0, .146)], 3)
    kit.part("Flavour").turned(cap, 22, 0, SPONGE, FELT)
    kit.part("Icing").coat(cap, .090, "#F7A9BC", 5, .4, .007)
    kit.cherry(0, 0, .146, .020)


@prop(view=ABOVE)
def doughnut():
    kit, ring = Kit(), [(np.cos(t) * .072, np.sin(t) * .072, 0) for t in np.linspace(0, 2 * np.pi, 25)]
    kit.tube(ring, .046, 9, SPONGE, FELT, smooth=0, caps=False, place=at(z=.040, scale=(1, 1, .88)))
    kit.tube(ring, .0475, 10, "#EE8FA6", RUBBER, smooth=0, caps=False, place=at(z=.049, scale=(1, 1, .80)))
    colours = (CREAM, MUSTARD, "#7FCDC4", "#FFFFFF")
    for i in range(16):
        t, lean = i * 2.4, (i % 4 - 1.5) * 20
        place = at(turn_z=np.degrees(t)) @ at(x=.072 + np.sin(np.radians(lean)) * .048,
                                              z=.049 + np.cos(np.radians(lean)) * .0385, turn_y=lean, turn_z=i * 67)
        kit.box((0, 0, 0), (.026, .011, .009), .004, colours[i % 4], GLAZE, skip="-z", place=place)
    return [kit.build("Doughnut")]


@prop(view=ABOVE)
def cookie():
    kit = Kit()
    kit.turned([(0, 0), (.078, 0), (.092, .014), (.082, .030), (.040, .038), (0, .039)], 40, .008, "#DDA25E", FELT,
               steps=1)
    for x, y, size in ((0, .010, .018), (.046, .020, .015), (-.046, .028, .017), (-.030, -.040, .016),
                       (.030, -.042, .018), (.010, .058, .014), (.066, -.014, .012)):
        kit.turned([(size, 0), (size * .8, size * .5), (0, size * .65)], 12, 0, CHOCOLATE, GLAZE, place=at(x, y, .0325))
    return [kit.build("Cookie")]


@prop
def ice_cream():
    """Two scoops in a glass with a foot."""
    kit = Kit()
    kit.turned([(0, 0), (.054, 0), (.056, .010), (.016, .022), (.016, .050), (.060, .080), (.078, .130), (.070, .130),
                (0, .110)], 24, .004, "#8FCFD8", GLAZE, steps=1)
    for x, y, z, colour in ((-.034, 0, .145, "#F5A3B5"), (.034, .004, .145, "#FFEFC4"), (0, -.004, .196, CHOCOLATE)):
        kit.turned(curve([(.050, -.020), (.052, .004), (.038, .036), (0, .050)], 2), 16, 0, colour, FELT,
                   place=at(x, y, z))
    cherry(kit, 0, -.004, .240, .022)
    kit.tube([(.045, .010, .160), (.085, .016, .270)], .011, 7, MUSTARD, GLAZE, smooth=0)
    return [kit.build("IceCream")]


@prop
def bread():
    """A loaf with three cuts."""
    kit = Kit()
    line = curve([(0, -.145), (.048, -.130), (.074, -.070), (.078, 0), (.074, .070), (.048, .130), (0, .145)], 4)
    kit.turned(line, 20, 0, "#CF8E4C", FELT, place=at(z=.060, turn_y=90, scale=(.82, 1, 1)))
    for x in (-.075, 0, .075):
        kit.tube([(x - .025, -.050, .104), (x, 0, .119 - abs(x) * .05), (x + .025, .050, .104)], .012, 6, "#F8DDA6",
                 FELT, smooth=3, taper=lambda t: .35 + .65 * np.sin(np.pi * t))
    return [kit.build("Bread")]


@prop
def pancakes():
    """A pile with butter, and syrup that runs down."""
    kit = Kit()
    kit.turned([(0, .006), (.090, 0), (.150, .014), (.146, .022), (0, .014)], 22, 0, "#8DB6CA", GLAZE)
    for i, (x, y) in enumerate(((0, 0), (.008, -.004), (-.006, .003), (.002, 0))):
        kit.turned([(0, 0), (.100, 0), (.110, .012), (.100, .024), (0, .025)], 18, 0, "#E9B468" if i % 2 else "#DD9F55",
                   FELT, place=at(x, y, .015 + i * .024))
    kit.cutout(circle(.074, 20, 5, .30), .008, .003, "#A9602E", RUBBER, place=at(0, 0, .113, turn_x=-90), glued=True)
    for degrees, length in ((-60, .055), (-105, .036), (-150, .060), (-20, .040)):
        kit.tube([(.070, 0, .113), (.103, 0, .112), (.113, 0, .100), (.114, 0, .108 - length)], .011, 6, "#A9602E",
                 RUBBER, smooth=2, place=at(turn_z=degrees))
    kit.box((0, 0, .129), (.052, .052, .026), .008, "#FFE784", GLAZE, steps=1, skip="-z", place=at(turn_z=20))
    return [kit.build("Pancakes")]


@dish(raw=True, tray=ABOVE)
def pizza(kit):
    kit.turned([(0, 0), (.150, 0), (.172, .014), (.164, .034), (.146, .024), (0, .022)], 40, 0, kit.dough, FELT)
    kit.cutout(circle(.146, 45, 9, .05), .008, .003, "#FFDC82", GLAZE, place=at(z=.025, turn_x=-90), glued=True)
    for i in range(6):
        x, y = np.cos(i * 1.05 + .3) * .095, np.sin(i * 1.05 + .3) * .095
        kit.part("Topping").turned([(.029, 0), (.027, .006), (0, .007)], 16, 0, "#D9533F", GLAZE, place=at(x, y, .028))
        kit.cutout([(-.016, 0), (0, -.009), (.016, 0), (0, .009)], .006, 0, LEAF, FELT,
                   place=at(x * .48, y * .48 + .01, .032, turn_x=-90, turn_z=0), glued=True)


@dish
def pizza_slice(kit):
    """A quarter, its tip towards the viewer."""
    t = np.radians(np.linspace(-44, 44, 9))

    def wedge(size):
        return np.array([(0, 0), *np.stack([np.sin(t), np.cos(t)], 1) * size])
    kit.quarter([(0, 0), (.146, 0), (.150, .004), (.150, .022), (0, .022)], kit.dough, kit.dough, 32)
    kit.tube([(x * .155, y * .155, .020) for x, y in wedge(1)[1:]], .019, 9, kit.dough, FELT, smooth=0)
    kit.cutout(wedge(.140) + (0, .006), .010, .003, "#FFDC82", GLAZE, place=at(z=.024, turn_x=-90), glued=True)
    for x, y in ((-.040, .098), (.044, .092), (.002, .052)):
        kit.part("Topping").turned([(.026, 0), (.024, .006), (0, .007)], 16, 0, "#D9533F", GLAZE, place=at(x, y, .028))
    for x, y, turn in ((.004, .120, 30), (-.022, .062, -40), (.026, .062, 60)):
        kit.cutout([(-.014, 0), (0, -.008), (.014, 0), (0, .008)], .006, 0, LEAF, FELT,
                   place=at(x, y, .033, turn_z=turn) @ at(turn_x=-90), glued=True)
