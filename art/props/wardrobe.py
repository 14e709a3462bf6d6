"""What hangs and stands by the door: hats, a school bag, and what one needs when it rains."""
import numpy as np
from studio.colours import BERRY, CORAL, CREAM, DUSTY_BLUE, HONEY, MINT, MUSTARD, darker
from studio.materials import FELT, GLAZE, RUBBER, WOOD
from studio.models import model, prop
from studio.wood import Kit, at, leaf, star


@prop
def straw_hat():
    """With a ribbon and a daisy."""
    kit, straw = Kit(), "#EBC46E"
    kit.turned([(0, .012), (.095, .010), (.182, 0), (.188, .007), (.150, .018), (.106, .024), (.102, .085), (.078, .116),
                (.040, .126), (0, .128)], 26, 0, straw, FELT)
    for radius, z in ((.128, .0215), (.150, .0190), (.172, .0125)):
        t = np.linspace(0, 2 * np.pi, 25)
        kit.tube(np.stack([np.cos(t) * radius, np.sin(t) * radius, np.full(25, z)], 1), .0045, 5, darker(straw, .13), FELT,
                 smooth=0, caps=False)
    kit.turned([(.104, .024), (.110, .028), (.1085, .056), (.102, .060)], 26, 0, BERRY, FELT)
    with kit.placed(at(.040, -.103, .046, turn_z=20, turn_x=-4)):
        for i in range(7):
            kit.cutout(leaf(.036, .024, 3), .008, 0, "#FFFDF4", FELT, place=at(turn_y=i * 360 / 7), glued=True)
        kit.turned([(.013, 0), (.010, .008), (0, .010)], 10, 0, MUSTARD, FELT, place=at(y=-.004, turn_x=90))
    return [kit.build("StrawHat")]


@prop
def rain_hat():
    """Its brim is longer behind, so that no drop runs down the neck."""
    kit, yellow = Kit(), "#F7C948"

    def longer_behind(points):
        behind = np.clip(points[:, 1], 0, 1)
        return points + np.stack([0 * behind, behind * .22, 0 * behind], 1)
    kit.turned([(0, .040), (.092, .036), (.156, 0), (.164, .006), (.112, .052), (.104, .058), (.096, .110), (.066, .146),
                (0, .156)], 24, 0, yellow, RUBBER, bend=longer_behind)
    for turn in (45, 135):
        t = np.linspace(-1, 1, 13)
        kit.tube(np.stack([t * .104, 0 * t, .060 + .098 * np.sqrt(1 - np.abs(t)**2.6)], 1), .0045, 5, darker(yellow, .14),
                 RUBBER, smooth=0, caps=False, place=at(y=.008, turn_z=turn))
    kit.turned([(.016, 0), (.012, .008), (0, .010)], 10, 0, DUSTY_BLUE, GLAZE, place=at(z=.156, y=.008))
    return [kit.build("RainHat")]


@prop
def bobble_hat():
    """Knitted, with a cuff."""
    kit = Kit()

    def ribbed(points):
        turn = np.arctan2(points[:, 1], points[:, 0])
        return points * np.stack([1 + .028 * np.cos(turn * 13)] * 2 + [np.ones(len(points))], 1)
    kit.turned([(0, .008), (.098, .004), (.118, 0), (.124, .012), (.122, .050), (.110, .060)], 39, 0, CREAM, FELT,
               bend=ribbed)
    for low, high, colour in ((0, 1, "#7FB4D8"), (1, 2, BERRY), (2, 4, "#7FB4D8")):
        side = [(.112, .052), (.111, .088), (.104, .112), (.074, .152), (0, .178)][low:high + 1]
        kit.turned(side, 39, 0, colour, FELT, bend=ribbed)
    kit.turned([(0, -.046), (.030, -.038), (.046, 0), (.030, .038), (0, .046)], 12, .02, "#FFFDF6", FELT,
               bend=lambda p: p * (1 + .07 * np.sin(p[:, :1] * 190) * np.cos(p[:, 2:] * 190)), place=at(z=.208))
    return [kit.build("BobbleHat")]


@prop
def rain_boots():
    """A pair, and a dry pair of feet."""
    kit = Kit()
    for side, turn in ((-1, 6), (1, -10)):
        with kit.placed(at(side * .058, .012 * side, turn_z=turn)):
            kit.tube([(0, .020, .124), (0, .022, .080), (0, .010, .046), (0, -.040, .038), (0, -.062, .037)], .041, 14, BERRY,
                     RUBBER, smooth=3, taper=lambda t: 1 - .10 * np.sin(np.pi * min(t * 2, 1)))
            kit.turned([(.0405, .120), (.0415, .150)], 14, 0, BERRY, RUBBER, place=at(y=.020))
            kit.turned([(.040, .170), (0, .167)], 14, 0, "#8E3B40", FELT, place=at(y=.020))
            kit.turned([(.046, .146), (.049, .152), (.049, .174), (.043, .178), (.036, .172), (0, .150)], 14, 0, CREAM, GLAZE,
                       place=at(y=.020))
            kit.turned([(0, 0), (.040, 0), (.045, .005), (.045, .014), (.040, .019)], 18, 0, CREAM, GLAZE,
                       place=at(y=-.022, scale=(1, 1.74, 1)))
            for y, z in ((-.030, .112), (-.018, .075)):
                kit.turned([(.010, 0), (0, .004)], 8, 0, CREAM, GLAZE, place=at(side * .014, y + .006, z, turn_x=90))
    return [kit.build("RainBoots")]


@model
def closed_umbrella():
    """As it hangs by its crook, whose inside is at the origin."""
    kit = Kit()
    kit.tube([(.052, 0, -.045), (.050, 0, -.008), (.026, 0, .020), (0, 0, .002), (0, 0, -.050)], .0135, 8, DUSTY_BLUE, GLAZE,
             smooth=4, place=at(x=-.014))
    with kit.placed(at(x=-.014)):
        kit.tube([(0, 0, -.045), (0, 0, -.490)], .009, 7, HONEY, WOOD, smooth=0)

        def folded(points):
            turn = np.arctan2(points[:, 1], points[:, 0])
            return points * np.stack([1 + .16 * np.cos(turn * 8)] * 2 + [np.ones(len(points))], 1)
        kit.turned([(.012, -.460), (.026, -.420), (.044, -.280), (.056, -.160), (.050, -.140), (.014, -.150)], 32, 0, CORAL,
                   FELT, bend=folded)
        kit.turned([(.0465, -.305), (.0500, -.300), (.0535, -.262), (.0500, -.258)], 32, 0, CREAM, FELT, bend=folded)
        kit.turned([(0, -.505), (.010, -.498), (.014, -.470), (.010, -.455)], 10, 0, DUSTY_BLUE, GLAZE)
    return [kit.build("ClosedUmbrella", floor=False)]


@prop
def satchel():
    """Somebody's school bag."""
    kit, leather = Kit(), MINT
    kit.box((0, 0, .085), (.230, .095, .166), .026, leather, FELT, steps=2)
    kit.box((0, -.006, .122), (.238, .104, .100), .024, darker(leather, .10), FELT, steps=2)
    for x in (-.062, .062):
        kit.box((x, -.058, .082), (.028, .012, .085), .005, MUSTARD, GLAZE)
        kit.box((x, -.064, .056), (.038, .010, .030), .004, CREAM, GLAZE)
    kit.cutout(star(.070, 5, .55), .010, 0, CREAM, FELT, place=at(0, -.060, .120), glued=True)
    kit.tube([(-.040, 0, .166), (-.034, 0, .204), (.034, 0, .204), (.040, 0, .166)], .0100, 7, MUSTARD, GLAZE, smooth=3)
    for x in (-.123, .123):
        kit.box((x, .004, .070), (.014, .055, .060), .006, MUSTARD, GLAZE)
    return [kit.build("Satchel")]
