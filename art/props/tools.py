"""Tools of the kitchen. Nothing is sharp: the knife is a wooden toy."""
import numpy as np
from studio.colours import BERRY, CORAL, CREAM, HONEY, MINT, MUSTARD
from studio.materials import FELT, GLAZE, METAL, RUBBER, WOOD
from studio.models import prop
from studio.tile_picture import ABOVE, SLANTED
from studio.wood import Kit, at, circle, curve, heart


@prop(view=ABOVE, lean=45)
def knife():
    """Lies on its side, the blade to the left."""
    kit = Kit()
    blade = [(.024, -.034), (-.070, -.046), (-.140, -.034), (-.176, .006), (-.158, .034), (-.070, .036), (.024, .036)]
    kit.cutout(np.array(curve([*blade, blade[0]], 3))[:-1], .032, .012, "#D5E4EA", GLAZE, place=at(z=.020, turn_x=-90))
    kit.cutout(heart(.040), .006, .002, BERRY, GLAZE, place=at(-.070, -.004, .037, turn_x=-90), glued=True)
    kit.tube([(.020, .004, .020), (.080, .006, .022), (.160, 0, .020)], .021, 9, BERRY, GLAZE, smooth=2,
             taper=lambda t: .88 + .30 * t)
    kit.turned([(.0215, -.012), (.0245, 0), (.0215, .012)], 12, 0, CREAM, GLAZE, place=at(.034, .004, .0205, turn_y=90))
    return [kit.build("Knife")]


@prop(view=ABOVE, lean=40)
def chopping_board():
    kit = Kit()
    kit.box((0, 0, .014), (.380, .250, .028), .012, HONEY, WOOD, steps=1, grain="x")
    kit.tube([(.190, 0, .014), (.250, 0, .014)], .024, 9, HONEY, WOOD, smooth=0, place=at(z=.003, scale=(1, 1, .8)))
    kit.turned([(.011, 0), (0, .001)], 12, 0, "#8A5A3C", WOOD, place=at(.250, 0, .0345))
    for y in (-.070, .070):
        kit.tube([(-.150, y, .0275), (.140, y, .0275)], .0045, 5, "#B97F49", WOOD, smooth=0)
    kit.cutout(heart(.050), .004, .001, CORAL, GLAZE, place=at(-.140, 0, .029, turn_x=-90), glued=True)
    return [kit.build("ChoppingBoard")]


@prop
def piping_bag():
    """Stands on its full end. What comes out of it has the colour of what went in."""
    kit, icing = Kit(), Kit()

    def folds(points):
        turn = np.arctan2(points[:, 1], points[:, 0])
        return points * np.stack([1 + .035 * np.cos(turn * 7)] * 2 + [np.ones(len(points))], 1)
    kit.turned(curve([(0, 0), (.060, .006), (.072, .024), (.060, .034)], 1),
               26, 0, "#FFF3E2", FELT, bend=folds)
    kit.turned(curve([(.0585, .118), (.054, .130), (.026, .196), (.020, .212)], 1), 26, 0, "#FFF3E2", FELT, bend=folds)
    icing.turned(curve([(.060, .024), (.073, .034), (.079, .056), (.074, .088), (.056, .124)], 1),
                 26, 0, "#F7A9BC", RUBBER, bend=folds)
    kit.turned([(.050, .118), (.060, .124), (.055, .142), (.046, .146)], 22, 0, MINT, GLAZE)
    kit.turned([(.025, .200), (.028, .206), (.012, .252), (.008, .252)], 16, 0, MUSTARD, GLAZE)
    for i in range(3):
        kit.cutout(heart(.030), .006, .001, "#FFF3E2", GLAZE, place=at(
            turn_z=-40 + i * 40) @ at(y=-.0790, z=.046, turn_x=0))
    icing.turned([(.009, .248), (.020, .256), (.013, .268), (.014, .274),
                 (.004, .290), (0, .292)], 12, 0, "#F7A9BC", RUBBER)
    body = kit.build("PipingBag")
    return [body, icing.build("Icing", floor=False, parent=body)]


@prop
def toaster():
    """Two slits and a lever."""
    kit, lever = Kit(), Kit()
    kit.box((0, 0, .105), (.300, .190, .180), .052, MINT, GLAZE, steps=2)
    kit.box((0, 0, .020), (.280, .170, .030), .010, CREAM, GLAZE)
    for y in (-.038, .038):
        kit.box((0, y, .194), (.220, .034, .006), .003, "#6B4A42", GLAZE)
    for side in (-1, 1):
        kit.turned([(.011, 0), (.009, .004), (0, .006)], 12, 0, "#4A3230",
                   GLAZE, place=at(side * .040, -.0945, .118, turn_x=90))
        kit.turned([(.014, 0), (0, .003)], 12, 0, CORAL, GLAZE, place=at(side * .074, -.0940, .094, turn_x=90))
    kit.tube([(np.cos(t) * .022, -.0965, .100 - np.sin(t) * .012)
             for t in np.linspace(0, np.pi, 9)], .0035, 6, "#4A3230", GLAZE, smooth=0)
    lever.box((.160, 0, .140), (.026, .060, .024), .009, BERRY, GLAZE, steps=1)
    body = kit.build("Toaster")
    return [body, lever.build("Lever", floor=False, pivot=(.150, 0, .140), parent=body)]


@prop(view=ABOVE, lean=45)
def ladle():
    """Lies with its bowl open; what it holds shows inside."""
    kit, soup = Kit(), Kit()
    outside, inside = curve([(0, 0), (.040, .008), (.062, .044)], 3), curve([(.054, .042), (.034, .016), (0, .010)], 2)
    kit.turned([*outside, (.064, .050), (.056, .050), *inside], 22, 0, MUSTARD, GLAZE, place=at(x=-.110))
    kit.tube([(-.052, 0, .046), (.000, 0, .072), (.110, 0, .062), (.190, 0, .040)], .014, 8, HONEY, WOOD, smooth=3,
             taper=lambda t: .85 + .35 * t)
    kit.tube([(.150, 0, .052), (.192, 0, .040)], .0205, 9, BERRY, GLAZE, smooth=0)
    soup.turned([(.055, .040), (.030, .042), (0, .042)], 20, 0, "#FFFFFF", RUBBER, place=at(x=-.110))
    body = kit.build("Ladle")
    return [body, soup.build("Liquid", floor=False, pivot=(-.110, 0, .041), parent=body)]


@prop(view=ABOVE, lean=45)
def tongs():
    """Two wooden hands."""
    kit = Kit()
    for side in (-1, 1):
        kit.tube([(.165, 0, .022), (.060, side * .040, .022), (-.090, side * .052, .022)], .013, 8, HONEY, WOOD,
                 smooth=3)
        hand = circle(1, 22) * (.052, .034)
        kit.cutout(hand, .026, .009, CORAL, GLAZE, place=at(-.115, side * .050, .022, turn_x=-90, turn_z=side * 12))
        for x in (-.150, -.128, -.106):
            kit.turned([(.010, -.010), (.012, 0), (.010, .010)], 8, 0, CORAL,
                       GLAZE, place=at(x, side * (.018 + (x + .15) * .1), .022))
    kit.turned([(0, 0), (.026, 0), (.028, .020), (.026, .044), (0, .046)],
               16, .005, BERRY, GLAZE, steps=1, place=at(.165))
    return [kit.build("Tongs")]


@prop(view=SLANTED, lean=18)
def screwdriver():
    """Lies on its side; its tip is round."""
    kit = Kit()
    with kit.placed(at(z=.032, turn_y=90)):
        kit.turned([(0, -.130), (.026, -.126), (.032, -.090), (.026, -.040),
                   (.030, -.010), (.016, .002), (0, .002)], 18, 0, BERRY, GLAZE)
        kit.turned([(.0335, -.092), (.0335, -.076)], 18, 0, CREAM, GLAZE)
        kit.turned([(.012, 0), (.012, .110), (.019, .124), (.016, .150),
                   (0, .154)], 12, .002, "#DDE3E6", METAL, steps=1)
    return [kit.build("Screwdriver")]
