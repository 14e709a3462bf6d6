"""What grows in the garden, and a piece of cheese."""
import numpy as np
from studio.colours import BERRY, LEAF, rgb
from studio.food import BUTTER, food, standing
from studio.materials import FELT, GLAZE, RUBBER
from studio.maths import vec
from studio.wood import at, circle, curve, leaf


@food(lean=45)
def carrot(kit):
    """Its slices are flowers."""
    if kit.cut:
        with kit.placed(standing(-24)):
            kit.cutout(circle(.062, 40, 5, .22), .042, .012, "#F08A3C", RUBBER, place=at(z=.06))
            kit.cutout(circle(.030, 20, 5, .22), .008, .003, "#FBB36A", RUBBER, place=at(y=-.021, z=.06), glued=True)
            if kit.cooked:
                kit.pat(0, -.030, .060, 0)
        return
    with kit.placed(at(x=.168, z=.035, turn_y=-88)):
        kit.turned(curve([(0, 0), (.016, .012), (.030, .110), (.042, .200), (.030, .232), (0, .236)], 3), 14, 0,
                   "#F08A3C", RUBBER)
        for z, turn in ((.060, 20), (.110, 190), (.155, 80), (.185, 260), (.135, 300)):
            radius = .0185 + z * .1105
            arc = [(np.cos(t) * radius, np.sin(t) * radius, z) for t in np.radians(np.linspace(turn, turn + 80, 5))]
            kit.tube(arc, .0028, 4, "#D06E28", RUBBER, smooth=0, caps=False)
        for turn in (0, 72, 144, 216, 288):
            kit.cutout(leaf(.120, .046), .016, .005, LEAF, FELT, place=at(z=.225, turn_z=turn) @ at(turn_y=24))
    if kit.cooked:
        with kit.placed(at(.010, 0, .068)):
            kit.coat(curve([(.044, -.046), (.038, -.012), (.018, .004), (0, .006)], 3), .074, "#FBC94F")
            kit.butter(.002)


@food
def pumpkin(kit):
    def ribs(points):
        turn = np.arctan2(points[:, 1], points[:, 0])
        return points * np.stack([1 - .13 * np.abs(np.sin(turn * 4))**3] * 2 + [np.ones(len(points))], 1)
    side = curve([(0, .016), (.060, 0), (.128, .050), (.125, .115), (.062, .160), (0, .140)], 3)
    with kit.placed(standing() @ at(scale=.8) if kit.cut else at()):
        if kit.cut:
            kit.halved(side, "#F0913E", 32, ribs)
            kit.face(side, .84, "#FFC877", .002)
            kit.face(side, .48, "#E9892F", .006)
            kit.pips([(-.030, .085, 20), (0, .070, 0), (.030, .085, -20), (-.014, .104, 10), (.014, .104, -10)],
                     "#FFF1CF", .010, -.010)
        else:
            kit.turned(side, 40, 0, "#F0913E", RUBBER, bend=ribs)
        kit.tube([(0, 0, .130), (.004, 0, .175), (.032, 0, .205)], .021, 7, LEAF, FELT, smooth=2,
                 taper=lambda t: 1.15 - .4 * t)
        kit.leaf(.100, .075, at(-.010, -.012, .160, turn_y=-72, turn_z=30))
        if kit.cooked and kit.cut:
            kit.pat(.004, -.014, .080, 0, .052)
        elif kit.cooked:
            kit.coat(side, .150, "#FBC94F")


@food
def tomato(kit):
    if kit.cut:                                                     # lies flat, ready for bread and buns
        kit.disc(.080, .034, "#E5533C", 26)
        kit.disc(.069, .004, "#F4836A", 22, place=at(z=.0325))
        for i in range(5):
            chamber = [(0, .018), (.020, .036), (.015, .055), (-.015, .055), (-.020, .036)]
            kit.cutout(chamber, .006, .002, "#D9412F", RUBBER, place=at(
                z=.037, turn_z=i * 72) @ at(turn_x=-90), glued=True)
            kit.turned([(.006, 0), (0, .004)], 5, 0, "#FFE3A0", GLAZE,
                       place=at(turn_z=i * 72 + 90) @ at(x=.040, z=.039))
        if kit.cooked:
            kit.butter(.040)
        return
    side = curve([(0, .010), (.040, 0), (.084, .040), (.078, .090), (.036, .112), (0, .100)], 3)
    kit.turned(side, 28, 0, "#E5533C", RUBBER)
    if kit.cooked:
        kit.coat(side, .100, "#FBC94F")
    for i in range(5):
        kit.leaf(.058, .026, at(z=.108 + .006 * kit.cooked, turn_z=i * 72) @ at(turn_y=96))
    kit.tube([(0, 0, .100), (.008, 0, .135)], .009, 6, LEAF, FELT, smooth=0)


@food
def cheese(kit):
    """A wedge with holes. A slice is a square that lies flat."""
    if kit.cut:
        def droop(points):
            return points - np.array([0, 0, 22]) * np.maximum(np.abs(points[:, :1]) + \
                                                              np.abs(points[:, 1:2]) - .085, 0)**2 * 2
        if not kit.cooked:
            kit.box((0, 0, .016), (.150, .150, .026), .010, "#F8C94C", RUBBER, steps=2, place=at(turn_z=12))
        else:                                                       # melted
            kit.turned([(0, 0), (.084, 0), (.092, .010), (.080, .022), (0, .027)], 42, 0, "#FFD24A", RUBBER,
                       bend=lambda p: p * np.stack([1 + .10 * np.sin(np.arctan2(p[:, 1], p[:, 0]) * 5)] * 2
                                                   + [np.ones(len(p))], 1))
        for x, y, size in ((.030, -.030, .017), (-.036, .010, .020), (.022, .040, .013), (-.020, -.046, .010)):
            kit.turned([(size, 0), (size * .85, .002), (0, .003)], 12, 0, "#D99A2C", GLAZE,
                       place=at(x, y, .0275 - .003 * kit.cooked))
        return
    wedge = [(-.130, 0), (.100, -.082), (.122, 0), (.100, .082)]
    kit.cutout(wedge, .100, .010, "#F8C94C", RUBBER, place=at(z=.050, turn_x=-90))
    kit.cutout([(.092, -.084), (.104, -.088), (.132, 0), (.104, .088), (.092, .084), (.112, 0)], .103, .003, BERRY,
               GLAZE, place=at(z=.0515, turn_x=-90))
    for side in (-1, 1):
        with kit.placed(at(-.130, turn_z=side * 19.6)):             # along the edge of the cut
            for x, z, size in ((.195, .068, .021), (.130, .036, .019), (.205, .024, .012), (.085, .070, .013)):
                kit.turned([(size, 0), (size * .85, .002), (0, .003)], 12, 0, "#D99A2C", GLAZE,
                           place=at(x, side * .0005, z, turn_x=-90 * side))
    for x, y, size in ((.050, -.020, .018), (-.020, .005, .012), (.070, .036, .012)):
        kit.turned([(size, 0), (size * .85, .002), (0, .003)], 12, 0, "#D99A2C", GLAZE, place=at(x, y, .0995))
    if kit.cooked:                                                  # its top runs down the cut
        for x, length in ((.170, .060), (.115, .040), (.220, .035)):
            kit.tube([(x, .020, .100), (x, -.002, .098), (x, -.004, .098 - length)], .015, 7, "#FFDD6E", RUBBER,
                     smooth=2,
                     place=at(-.130, turn_z=-19.6))


@food
def artichoke(kit):
    outer, inner = "#6FA36A", "#A9C27E"

    def scale(length, width, bulge):
        return dict(outline=leaf(length, width, 3), thickness=.014, radius=.005, glued=True,
                    bend=lambda p: p + np.stack([0 * p[:, 0], -bulge * np.sin(np.pi * p[:, 2] / length), 0 * p[:, 0]],
                                                1))
    if kit.cut:
        side = curve([(0, .004), (.040, .010), (.072, .052), (.058, .110), (.020, .152), (0, .160)], 3)
        with kit.placed(standing()):
            kit.halved(side, outer, 16)
            kit.face(side, .86, inner, .003)
            kit.face(side, .62, "#F1E7B4", .006)
            kit.face(side, .34, "#B78BC4", .009, up=-.012)
            kit.tube([(0, 0, -.022), (0, 0, .012)], .016, 8, outer, RUBBER, smooth=0)
            if kit.cooked:
                kit.pat(0, -.016, .070, 0)
        return
    kit.tube([(0, 0, -.030), (0, 0, .020)], .018, 8, outer, RUBBER, smooth=0)
    kit.turned(curve([(0, 0), (.044, .012), (.058, .060), (.034, .120), (0, .140)], 2), 12, 0, inner, RUBBER)
    for tier, (count, z, radius, length, lean) in enumerate(((7, .004, .044, .085, 14), (6, .038, .046, .090, -8),
                                                             (5, .070, .030, .085, -16))):
        for i in range(count):
            kit.cutout(**scale(length, .062, .016), colour=outer if tier % 2 == 0 else "#86B277", material=RUBBER,
                       place=at(turn_z=(i + tier / 2) * 360 / count) @ at(y=-radius, z=z, turn_x=lean))
    if kit.cooked:
        kit.butter(.148, [(.070, .060), (.052, .110), (.020, .146), (0, .148)], .085)


@food
def lettuce(kit):
    pale, green = "#C9DF8D", "#8DBF5C"

    def ripple(points):
        turn, far = np.arctan2(points[:, 2], points[:, 0]), np.hypot(points[:, 0], points[:, 2])
        return points - np.stack([0 * far, far**2 * 1.4 * np.sin(turn * 7), 0 * far], 1)
    if kit.cut:
        kit.cutout(circle(.085, 35, 7, .10), .014, .005, green, RUBBER, place=at(z=.020, turn_x=-90), bend=ripple)
        kit.tube([(-.070, 0, .026), (-.010, .002, .029), (.050, 0, .027)], .009, 6, pale, RUBBER, smooth=2,
                 taper=lambda t: 1.2 - .9 * t)
        for turn in (42, -42):
            kit.tube([(-.020, 0, .027), (.022, 0, .027)], .005, 5, pale, RUBBER, smooth=0,
                     place=at(-.010, 0, 0, turn_z=turn) @ at(.020))
        if kit.cooked:
            kit.butter(.030)
        return

    def ruffled(phase):
        """The higher, the more its leaves ripple."""
        def bend(points):
            turn, high = np.arctan2(points[:, 1], points[:, 0]), np.clip(points[:, 2:] / .12, 0, 1)**2
            wave = np.sin(turn * 6 + phase)[:, None]
            return points * (1 + vec(.13, .13, 0) * wave * high) + vec(0, 0, .010) * np.cos(turn * 6 + phase)[:, None] * high
        return bend
    for phase, colour, side in (
            (0, green, [(0, 0), (.050, .002), (.090, .028), (.102, .058), (.120, .074), (.102, .074), (.084, .060)]),
            (2, "#A3D06E", [(.084, .040), (.092, .078), (.092, .100), (.102, .114), (.084, .112), (.070, .090)]),
            (4, pale, [(.076, .080), (.078, .108), (.062, .134), (.034, .150), (0, .154)])):
        kit.turned(side, 30, 0, colour, RUBBER, bend=ruffled(phase))
    if kit.cooked:
        kit.butter(.156, [(.082, .090), (.064, .136), (0, .156)], .080)


@food
def mandrake_root(kit):
    """A root that sleeps."""
    root, blush = "#F2C53D", "#F09A6A"
    if kit.cut:                                                     # only its tail: it sleeps on
        with kit.placed(standing(-24) @ at(z=.06, turn_x=90)):
            kit.disc(.064, .044, root)
            kit.disc(.054, .008, "#FFF0D8", 22, place=at(z=.040))
            kit.disc(.034, .005, "#F7DC84", 18, place=at(z=.045))
            kit.disc(.018, .004, "#FFF0D8", 12, place=at(z=.048))
            if kit.cooked:
                kit.box((0, 0, .056), (.044, .044, .018), .007, BUTTER, GLAZE, steps=1, place=at(turn_z=20))
        kit.leaf(.060, .044, at(.036, .010, .112, turn_y=48))
        return
    kit.turned(curve([(0, .012), (.040, .016), (.066, .060), (.060, .105),
               (.036, .145), (0, .155)], 3), 18, 0, root, RUBBER)
    for side in (-1, 1):
        kit.tube([(side * .024, 0, .030), (side * .040, -.004, .010), (side * .058, -.006, .013)], .017, 7, root,
                 RUBBER,
                 smooth=2, taper=lambda t: 1.1 - .45 * t)
        kit.tube([(side * .055, 0, .075), (side * .084, -.014, .066), (side * .070, -.044, .060)], .012, 6, root,
                 RUBBER,
                 smooth=2, taper=lambda t: 1.1 - .35 * t)
        lid = [(side * .024 + np.cos(t) * .011, 0, .098 - np.sin(t) * .008) for t in np.linspace(0, np.pi, 6)]
        kit.tube([(x, -np.sqrt(.0625**2 - x * x) + .002, z) for x, _, z in lid], .0032, 5, "#5F3A30", GLAZE, smooth=0)
        kit.turned([(.011, 0), (.008, .003), (0, .004)], 10, 0, blush, GLAZE,
                   place=at(turn_z=side * 38) @ at(y=-.0630, z=.080, turn_x=90))
    smile = [(np.cos(t) * .007, -.0655, .080 - np.sin(t) * .005) for t in np.linspace(0, np.pi, 5)]
    kit.tube(smile, .0026, 5, "#5F3A30", GLAZE, smooth=0)
    for turn, length in ((0, .110), (72, .095), (144, .105), (216, .100), (288, .095)):
        kit.cutout(leaf(length, .060), .012, 0, LEAF, FELT, place=at(
            z=.145, turn_z=turn + 20) @ at(turn_x=30 + turn % 144 / 3))
    if kit.cooked:
        kit.coat(curve([(.066, .070), (.060, .105), (.036, .145), (0, .155)], 3), .056, "#FBC94F")


@food
def mushroom(kit):
    cap, stem, dots = "#E58A45", "#FFF1DA", "#FFE6C4"
    if kit.cut:
        outline = curve([(.024, .004), (.026, .060), (.076, .066), (.078, .094), (.046, .132), (0, .144)], 3)
        whole = np.concatenate([outline, np.array(outline[::-1])[1:] * (-1, 1)])
        with kit.placed(standing()):
            roof = curve([(.030, .062), (.080, .062), (.084, .092), (.050, .136), (0, .150)], 3)
            roof = np.concatenate([roof, np.array(roof[::-1])[1:] * (-1, 1)])
            kit.cutout(roof, .040, .010, cap, RUBBER, place=at(y=.004))
            kit.box((0, 0, .036), (.052, .044, .070), .018, stem, RUBBER, steps=1)
            kit.cutout(roof * (.84, .80) + (0, .021), .008, .003, stem, RUBBER, place=at(y=-.018), glued=True)
            for side in (-1, 1):
                kit.tube([(side * .020, -.023, .080), (side * .052, -.023, .084)], .0045, 5, "#D9A585", RUBBER,
                         smooth=0)
            if kit.cooked:
                kit.pat(0, -.028, .100, 0)
        return
    kit.turned([(0, 0), (.030, 0), (.036, .010), (.028, .050),
               (.030, .080), (0, .080)], 16, .006, stem, RUBBER, steps=1)
    side = curve([(.028, .070), (.076, .062), (.090, .078), (.078, .116), (.044, .146), (0, .154)], 3)
    kit.turned(side, 26, 0, cap, RUBBER)
    if kit.cooked:
        kit.coat(side, .098, "#FBC94F")
        return
    for turn, lean, size in ((20, 30, .017), (92, 52, .014), (150, 28, .018), (215, 50, .015), (275, 32, .016),
                             (330, 56, .014),
                             (0, 0, .016)):
        kit.turned([(size, -.003), (size * .8, .003), (0, .005)], 9, 0, dots, GLAZE,
                   place=at(z=.075, turn_z=turn) @ at(turn_y=lean) @ at(z=.079 + .0035 * (lean > 40)))


@food
def red_onion(kit):
    skin, pale, line = "#A24E7C", "#F8E9F0", "#C583A8"
    if kit.cut:                                                     # rings, lying flat
        kit.disc(.076, .032, skin, 26)
        for radius, colour, z in ((.069, pale, .0305), (.052, line, .0325), (.046, pale, .0335), (.029, line, .0350),
                                  (.023, pale, .0360)):
            kit.turned([(radius, 0), (radius - .002, .003), (0, .003)], 22, 0, colour, RUBBER, place=at(z=z))
        if kit.cooked:
            kit.butter(.038)
        return

    def veins(points):
        wave = np.sin(np.arctan2(points[:, 1], points[:, 0]) * 9)
        return np.where(wave[:, None] > .3, rgb("#BE6C97"), rgb(skin))
    side = curve([(0, .004), (.036, .004), (.080, .045), (.070, .092),
                 (.028, .122), (.012, .150), (.016, .172), (0, .170)], 3)
    kit.turned(side, 27, 0, veins, RUBBER)
    for i in range(5):
        kit.tube([(0, 0, .010), (np.cos(i * 1.26) * .020, np.sin(i * 1.26)
                 * .020, -.006)], .004, 5, "#E9D3B0", FELT, smooth=0)
    if kit.cooked:
        kit.coat(side[:15], .085, "#FBC94F")
