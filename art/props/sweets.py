"""What comes onto pancakes and ice cream."""
import numpy as np
from studio.colours import BERRY, CREAM, DUSTY_BLUE, LEAF, MINT
from studio.food import CHOCOLATE, dish, standing
from studio.materials import FELT, GLAZE, RUBBER, WOOD
from studio.wood import at, circle, curve, heart

PANCAKE, EDGE, SYRUP = "#EDBB6C", "#D6954B", "#A9602E"


# ---- pancakes ----

def plate(kit):
    kit.turned([(0, .006), (.090, 0), (.150, .014), (.146, .022), (0, .014)], 22, 0, DUSTY_BLUE, GLAZE)


def pile(kit, count=4, outline=None):
    plate(kit)
    for i in range(count):
        x, y, colour = .007 * np.sin(i * 2.3), .005 * np.cos(i * 1.9), (PANCAKE, "#E3A85B")[i % 2]
        if outline is None:
            kit.turned([(0, 0), (.100, 0), (.110, .012), (.100, .024), (0, .025)],
                       18, 0, colour, FELT, place=at(x, y, .015 + i * .024))
        else:
            kit.cutout(outline, .025, .009, colour, FELT, place=at(x, y, .028 + i * .024, turn_x=-90))
    return .015 + count * .024


def flat_face(kit, radius=.110, z=.118):
    """One large pancake that stands on its plate and looks at the viewer; gives back where its front is."""
    kit.turned([(0, .006), (.080, 0), (.120, .012), (.116, .020), (0, .014)], 22, 0, DUSTY_BLUE, GLAZE)
    kit.turned([(0, -.016), (radius - .010, -.016), (radius, -.004), (radius - .008, .010), (0, .016)], 26, 0, EDGE,
               FELT,
               place=at(0, 0, z, turn_x=90))
    kit.turned([(radius - .020, .008), (radius - .026, .016), (0, .020)],
               24, 0, PANCAKE, FELT, place=at(0, 0, z, turn_x=90))
    return -.021


@dish
def fruit_pancakes(kit):
    top = pile(kit)
    kit.cream(0, 0, top, .050)
    fruit = kit.part("Topping")
    for i in range(7):
        t = i * 2 * np.pi / 7
        fruit.turned([(.012, 0), (.025, .014), (.018, .034), (0, .040)], 10, 0, "#E2566C", RUBBER,
                     place=at(np.cos(t) * .068, np.sin(t) * .068, top - .004))


@dish
def chocolate_pancakes(kit):
    top = pile(kit)
    kit.coat([(.112, .020), (.111, top - .012), (.098, top), (0, top + .001)], .190, CHOCOLATE, 7, .40, .008)
    kit.cream(0, 0, top + .004, .040)
    kit.cherry(0, 0, top + .060, .022)


@dish
def heart_pancakes(kit):
    top = pile(kit, 3, heart(.230, 22))
    kit.cutout(heart(.130, 20), .010, .004, "#F58BA0", RUBBER, place=at(0, 0, top + .006, turn_x=-90), glued=True)
    kit.turned([(0, 0), *curve([(.010, .002), (.034, .034), (.026, .062), (0, .064)], 3)][::1], 16, 0, BERRY, RUBBER,
               place=at(0, .004, top + .008))
    for i in range(5):
        kit.cutout([(-.008, 0), (0, .026), (.008, 0)], .005, 0, LEAF, FELT,
                   place=at(0, .004, top + .071, turn_z=i * 72) @ at(turn_x=75))


@dish
def pancake_face(kit):
    """Whatever was at hand became eyes and mouth."""
    with kit.placed(standing(-12)):
        y = flat_face(kit)
        for i in range(7):
            kit.cutout(circle(.030, 14, 5, .18), .010, 0, "#8DBF5C", FELT,
                       place=at(-.075 + i * .025, -.004, .208 - abs(i - 3)**1.6 * .0065))
        face = kit.part("Topping")
        for side in (-1, 1):
            face.turned([(.022, -.002), (.019, .006), (0, .008)], 16, 0, "#E5533C",
                        RUBBER, place=at(side * .040, y, .140, turn_x=90))
        face.tube([(np.cos(t) * .050, y - .003, .098 - np.sin(t) * .030) for t in np.linspace(.15, np.pi - .15, 11)],
                  .0065, 7, "#E5533C",
                  RUBBER, smooth=0)
        kit.eyes(.040, y - .009, .140, .0105)


@dish
def rabbit_pancakes(kit):
    with kit.placed(standing(-12)):
        for side in (-1, 1):
            ear = circle(1, 20) * (.030, .074)
            kit.cutout(ear, .030, .010, EDGE, FELT, place=at(side * .052, .004, .262, turn_y=side * 12))
            kit.cutout(ear * (.60, .72), .010, .003, "#F9B9B0", RUBBER,
                       place=at(side * .052, -.014, .258, turn_y=side * 12), glued=True)
        y = flat_face(kit)
        kit.eyes(.040, y, .134, .014)
        for side in (-1, 1):
            kit.turned([(.030, -.003), (.024, .006), (0, .009)], 16, 0, "#FFF8EC",
                       GLAZE, place=at(side * .023, y + .002, .094, turn_x=90))
            kit.turned([(.014, 0), (0, .003)], 10, 0, "#F4A08E", GLAZE,
                       place=at(side * .074, y + .006, .106, turn_x=90))
            kit.box((side * .0095, y - .001, .062), (.017, .010, .026), .004, "#FFFFFF", GLAZE)
        with kit.placed(at(0, y - .006, .112, turn_x=90)):                          # its nose is the tip of the carrot
            kit.turned([(.016, -.002), (.017, .006), (.010, .028), (0, .038)], 12, 0, "#F08A3C", RUBBER)


@dish
def chick_pancakes(kit):
    """The egg has hatched."""
    with kit.placed(standing(-12)):
        y = flat_face(kit, .100, .108)
        kit.turned([(.086, .010), (.078, .018), (0, .024)], 24, 0, "#FFD44A", RUBBER, place=at(0, 0, .108, turn_x=90))
        shell = [(-.098, .104), (-.066, .084), (-.036, .106), (0, .082), (.036, .106), (.066, .084), (.098, .104)]
        bowl = [(np.cos(t) * .104, .106 + np.sin(t) * .104) for t in np.linspace(-.05, -np.pi + .05, 14)]
        kit.cutout(np.array(shell + bowl) * (1, .96), .050, .008, "#FFFBF0", RUBBER, place=at(y=-.010))
        kit.eyes(.034, y - .004, .140, .0115)
        kit.turned([(.015, -.002), (.011, .012), (0, .020)], 4, 0, "#F5893C", GLAZE,
                   place=at(0, y - .004, .122, turn_x=90, scale=(1.2, 1, .8)))
        for x, lean in ((-.014, -22), (0, 0), (.014, 22)):
            kit.tube([(x * .5, 0, .200), (x * 1.6, 0, .232)], .007, 6, "#FFD44A", RUBBER, smooth=0)


# ---- ice cream ----

SCOOP = curve([(.050, -.020), (.054, .004), (.040, .036), (0, .052)], 2)


def scoop(kit, x, y, z, colour, size=1.0):
    kit.turned(SCOOP, 16, 0, colour, FELT, place=at(x, y, z, scale=size))


def glass(kit, colour="#8FCFD8"):
    kit.turned([(0, 0), (.052, 0), (.054, .010), (.015, .022), (.015, .044), (.040, .060), (.066, .150), (.058, .152),
                (0, .130)], 18, .004,
               colour, GLAZE, steps=1)


@dish
def sundae(kit):
    """A tall one, with the sauce of a fruit."""
    glass(kit)
    for x, y, z, colour in ((-.026, .004, .160, "#FFEFC4"), (.030, .004, .160, "#FFDDE4"), (0, -.004, .206, "#FFF8EC")):
        scoop(kit, x, y, z, colour, .92)
    sauce = kit.part("Topping")
    sauce.coat([(x * .94, z * .92 + .206) for x, z in SCOOP], .078, "#E2566C", 5, .5, .007, place=at(y=-.004))
    kit.cherry(0, -.004, .258, .022)
    kit.tube([(.040, .016, .180), (.080, .026, .300)], .010, 6, "#E9B468", GLAZE, smooth=0)


@dish
def chocolate_sundae(kit):
    glass(kit, "#F4A9B4")
    for x, y, z, colour in ((-.026, .004, .160, "#FFEFC4"), (.030, .004, .160, "#A0664A"), (0, -.004, .206, "#FFF8EC")):
        scoop(kit, x, y, z, colour, .92)
    kit.coat([(x * .94, z * .92 + .206) for x, z in SCOOP], .078, CHOCOLATE, 5, .5, .007, place=at(y=-.004))
    kit.cream(0, -.004, .254, .022)
    for x, lean in ((.046, 20), (-.050, -22)):
        kit.box((0, 0, .050), (.030, .010, .110), .004, CHOCOLATE, RUBBER, place=at(x, .018, .170, turn_y=lean))


@dish
def snowman(kit):
    """Its nose is what went onto the ice."""
    kit.turned([(0, 0), (.070, 0), (.090, .016), (.084, .022), (0, .014)], 22, 0, "#8FCFD8", GLAZE)
    snow = "#FFFDF8"
    for z, size in ((.070, .064), (.162, .048)):
        kit.turned(curve([(0, -size), (size * .72, -size * .70), (size, 0),
                   (size * .72, size * .70), (0, size)], 2), 18, 0, snow, FELT, place=at(z=z))
    kit.tube([(np.cos(t) * .044, np.sin(t) * .044, .124)
             for t in np.linspace(0, 2 * np.pi, 17)], .0125, 7, BERRY, FELT, smooth=0, caps=False)
    kit.tube([(.020, -.044, .122), (.034, -.062, .084)], .012, 7, BERRY, FELT, smooth=0)
    kit.eyes(.018, -.043, .176, .0075)
    kit.smile(0, -.0475, .154, .024)
    kit.part("Topping").turned([(.012, 0), (.013, .006), (.007, .030), (0, .044)],
                               10, 0, "#F08A3C", RUBBER, place=at(0, -.044, .166, turn_x=90))
    for z in (.090, .066):
        kit.turned([(.008, 0), (0, .005)], 8, 0, CHOCOLATE, GLAZE, place=at(0, -.0625, z, turn_x=90))
    kit.turned([(.050, .196), (.050, .204), (.030, .206), (.028, .236), (0, .238)],
               18, 0, CHOCOLATE, GLAZE)        # a hat of chocolate
    kit.turned([(.0305, .208), (.0305, .218)], 18, 0, MINT, GLAZE)


@dish
def banana_boat(kit):
    """Sails with a wafer."""
    hull = [(np.sin(t) * .175, 0, .205 - np.cos(t) * .175) for t in np.radians(np.linspace(-58, 58, 11))]
    kit.turned([(0, 0), (.060, 0), (.066, .008), (.030, .018), (.030, .026), (0, .026)],
               18, 0, "#8FCFD8", GLAZE, place=at(scale=(1.3, 1, 1)))
    for side in (-1, 1):
        kit.tube([(x, side * .040 * (1 - (x / .19)**2)**.5 * 1.0, z) for x, _, z in hull], .024, 7, "#F8D048", RUBBER,
                 smooth=0,
                 taper=lambda t: .45 + .55 * np.sin(np.pi * (.06 + .88 * t))**.6)
    for x, z, colour in ((-.066, .080, "#F5A3B5"), (0, .072, "#FFF4D2"), (.066, .080, "#A0664A")):
        scoop(kit, x, 0, z, colour, .86)
    kit.tube([(0, 0, .100), (0, 0, .262)], .006, 6, "#D69B60", WOOD, smooth=0)
    kit.cutout([(.006, .124), (.084, .130), (.006, .256)], .008, 0, BERRY, FELT)
    kit.cutout([(-.006, .130), (-.050, .134), (-.006, .222)], .008, 0, CREAM, FELT)
    kit.cherry(-.066, -.004, .120, .016)
    kit.cherry(.066, -.004, .120, .016)


@dish
def palm_island(kit):
    """A ring of pineapple is the beach."""
    kit.turned([(0, 0), (.080, 0), (.118, .020), (.110, .026), (0, .016)], 24, 0, "#6FB7C4", GLAZE)
    kit.turned([(.096, .016), (.092, .036), (.060, .042), (0, .042)], 26, 0, "#FFD95E", RUBBER)
    scoop(kit, .010, .006, .050, "#FFF4D2", 1.0)
    scoop(kit, -.048, -.016, .044, "#F5A3B5", .62)
    trunk = [(.014, .006, .090), (.004, .006, .150), (-.004, .006, .200), (-.002, .006, .232)]
    kit.tube(trunk, .015, 8, "#E9A63A", RUBBER, smooth=3, taper=lambda t: 1.2 - .45 * t)
    for i in range(7):
        turn = i * 360 / 7
        kit.cutout([(-.012, 0), (-.018, .040), (0, .092), (.018, .040), (.012, 0)], .008, 0, LEAF, FELT,
                   place=at(-.002, .006, .230, turn_z=turn) @ at(turn_x=62),
                   bend=lambda p: p - np.array([0, 8, 0]) * p[:, 2:]**2)
    for turn in (40, 160, 280):
        kit.turned([(0, -.012), (.012, 0), (0, .012)], 8, 0, CHOCOLATE, GLAZE,
                   place=at(-.002, .006, .222, turn_z=turn) @ at(x=.014))


@dish
def melon_lolly(kit):
    """A slice of melon on a stick."""
    with kit.placed(standing(-10)):
        kit.box((0, 0, .036), (.026, .014, .090), .006, "#EBC08A", WOOD, steps=1)
        t = np.linspace(np.pi, 2 * np.pi, 13)

        def wedge(size):
            """Its tip is up, the rind below."""
            return np.array([(0, .165 * size + .006), *[(np.cos(a) * .088 * size, .006 + \
                            np.sin(a) * .030 * size) for a in t]]) + (0, .100)
        kit.cutout(wedge(1), .046, .010, "#5C9E5A", RUBBER)
        kit.cutout(wedge(.90) + (0, .006), .052, .006, "#EAF3C8", RUBBER)
        kit.cutout(wedge(.82) + (0, .012), .060, .008, "#F2606A", RUBBER)
        for side in (-1, 1):
            for x, z in ((-.034, .116), (0, .108), (.034, .116), (-.018, .146), (.018, .146), (0, .182)):
                kit.turned([(.0075, 0), (0, .004)], 7, 0, "#5A3036", GLAZE, place=at(
                    x, side * -.0295, z, turn_x=90 * side, scale=(.75, 1, 1.4)))
