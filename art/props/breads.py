"""Bread by the slice, and what comes onto it. They stand, so that one sees what it is."""
import numpy as np
from studio.food import BAKED, CHOCOLATE, dish, standing
from studio.materials import FELT, GLAZE, RUBBER
from studio.wood import at, curve, star

CRUMB, CRUST = "#FFF0CF", "#C98A48"
SLICE = np.array(curve([(-.070, .006), (.070, .006), (.074, .080), (.092, .112), (.064, .150), (0, .146),
                        (-.064, .150), (-.092, .112),
                        (-.074, .080), (-.070, .006)], 3))[:-1]
MIDDLE = np.array((0, .076))


def spread(size):
    return (SLICE - MIDDLE) * size + MIDDLE


def slice_of(kit, crumb=CRUMB):
    kit.cutout(SLICE, .044, .012, CRUST, FELT)
    kit.cutout(spread(.86), .008, .003, crumb, FELT, place=at(y=-.020), glued=True)


@dish
def bread_slice(kit):
    with kit.placed(standing(-20)):
        slice_of(kit)


@dish
def toast(kit):
    with kit.placed(standing(-20)):
        slice_of(kit, "#E9B768")
        for x in (-.036, 0, .036):
            kit.tube([(x, -.024, .040), (x, -.024, .112)], .005, 6, "#C98A48", FELT, smooth=0)
        kit.pat(.004, -.034, .088, 0, .044)


@dish
def jam_bread(kit):
    with kit.placed(standing(-20)):
        slice_of(kit)
        jam = kit.part("Topping")
        t = np.linspace(0, 2 * np.pi, 36, endpoint=False)
        r = 1 + .07 * np.sin(5 * t) + .05 * np.sin(3 * t + 1)
        jam.cutout(np.stack([np.cos(t) * .066 * r, .080 + np.sin(t) * .058 * r],
                   1), .018, .007, "#D9385A", RUBBER, place=at(y=-.026), glued=True)
        for x, z in ((-.030, .094), (.026, .104), (.012, .062), (-.020, .060)):
            jam.turned([(.013, -.004), (.011, .007), (0, .011)], 9, 0,
                       "#D9385A", RUBBER, place=at(x, -.034, z, turn_x=90))


@dish
def sandwich(kit):
    """A half, cut across, that stands on its long side."""
    triangle = np.array([(-.110, 0), (.110, 0), (.112, .008), (.008, .112), (-.008, .112), (-.112, .008)])
    with kit.placed(at(turn_z=-32)):
        for y in (-.040, .040):
            kit.cutout(triangle, .030, .007, CRUST, FELT, place=at(y=y))
            kit.cutout((triangle - (0, .04)) * .84 + (0, .036), .034, .003, CRUMB, FELT, place=at(y=y))
        kit.part("Topping").cutout((triangle - (0, .04)) * 1.02 + \
                                   (0, .046), .026, .007, "#E5533C", RUBBER, place=at(y=-.010))
        t = np.linspace(0, 1, 12)
        frill = np.concatenate([np.stack([-.118 + .118 * t, .006 + .118 * t + .007 * (np.arange(12) % 2)], 1),
                                np.stack([.118 * t[1:], .124 - .118 * t[1:] + .007 * (np.arange(11) % 2)], 1)])
        kit.cutout(frill, .016, .003, "#8DBF5C", RUBBER, place=at(y=.014))


@dish
def cheese_toast(kit):
    """What lies on it has melted over the edge."""
    with kit.placed(standing(-20)):
        slice_of(kit, "#E9B768")
        top = kit.part("Topping")
        t = np.linspace(0, np.pi, 14)
        x = np.linspace(-.080, .080, 29)
        drip = .046 - .034 * np.sin(np.linspace(0, 3 * np.pi, 29))**2 * np.repeat((.7, 1, .5), 10)[:29]
        upper = np.stack([np.cos(t) * .084, .104 + np.sin(t) * .048], 1)
        top.cutout(np.concatenate([upper, np.stack([x, drip], 1)]), .020, .008,
                   "#FFC93C", RUBBER, place=at(y=-.026), glued=True)
        for x, z, size in ((-.034, .106, .012), (.030, .118, .010), (.020, .076, .013), (-.026, .070, .008)):
            kit.turned([(size, 0), (0, .002)], 10, 0, "#C98A48", GLAZE, place=at(x, -.0355, z, turn_x=90))


@dish
def chocolate_bread(kit):
    with kit.placed(standing(-20)):
        slice_of(kit)
        kit.cutout(spread(.76), .016, .006, CHOCOLATE, RUBBER, place=at(y=-.026), glued=True)
        wave = [(np.sin(t * 3 * np.pi) * .036, -.035, .118 - t * .080) for t in np.linspace(0, 1, 22)]
        kit.tube(wave, .006, 6, "#A0664A", RUBBER, smooth=0)
        for i, (x, z) in enumerate(((-.040, .110), (.042, .100), (-.042, .060), (.040, .050), (0, .126))):
            kit.cutout(
    star(.020), .004, 0, ("#FFE27A", "#F7A9BC", "#9CD8CF")[
        i %
        3], GLAZE, place=at(
            x, -.036, z), glued=True)


@dish
def sun_toast(kit):
    """An egg in a slice: it shines."""
    with kit.placed(standing(-20)):
        slice_of(kit)
        rays = np.stack([np.cos(np.arange(24) * np.pi / 12), np.sin(np.arange(24) * np.pi / 12)], 1)
        rays = rays * np.where(np.arange(24) % 2 == 0, .067, .049)[:, None] + (0, .080)
        kit.cutout(rays, .018, .006, "#FFFDF5", RUBBER, place=at(y=-.026), glued=True)
        kit.turned(curve([(.036, 0), (.030, .012), (0, .018)], 3), 20, 0,
                   "#FBB02E", RUBBER, place=at(0, -.032, .080, turn_x=90))
        kit.eyes(.013, -.047, .086, .0055)
        kit.smile(0, -.050, .078, .018)


@dish
def mouse_toast(kit):
    """A mouse of cheese."""
    with kit.placed(standing(-20)):
        slice_of(kit)
        for side in (-1, 1):
            kit.turned([(.030, 0), (.026, .012), (0, .014)], 16, 0, "#F8C94C",
                       RUBBER, place=at(side * .044, -.022, .122, turn_x=90))
            kit.turned([(.018, 0), (0, .004)], 12, 0, "#F7A9A0", RUBBER, place=at(side * .044, -.035, .122, turn_x=90))
            for z in (.046, .056):
                kit.tube([(side * .016, -.038, z - .002), (side * .054, -.036, z + \
                         (z - .05) * 1.6)], .0022, 4, "#8A5844", GLAZE, smooth=0)
        head = curve([(0, .024), (.050, .070), (.046, .112), (0, .124),
                     (-.046, .112), (-.050, .070), (0, .024)], 4)[:-1]
        kit.cutout(head, .024, .010, "#FFD65E", RUBBER, place=at(y=-.028), glued=True)
        kit.eyes(.020, -.040, .090, .0075)
        kit.turned([(.010, 0), (.008, .008), (0, .011)], 10, 0, "#F08F88", GLAZE, place=at(0, -.038, .044, turn_x=90))


@dish
def hot_dog(kit):
    with kit.placed(at(turn_z=-16)):
        for side in (-1, 1):
            kit.tube([(-.110, side * .030, .038), (0, side * .034, .038), (.110, side * .030, .038)], .036, 12, BAKED,
                     FELT, smooth=3,
                     taper=lambda t: .80 + .20 * np.sin(np.pi * t)**.5)
        kit.tube([(-.142, 0, .066), (0, 0, .060), (.142, 0, .066)], .030, 12, "#B9532F", RUBBER, smooth=3)
        wave = [(x, np.sin(x * 95) * .015, .092 - abs(x) * .01 + .002) for x in np.linspace(-.112, .112, 34)]
        kit.tube(wave, .0068, 6, "#FFCF3A", RUBBER, smooth=0)


@dish
def ladybird_bread(kit):
    """Half a tomato, with dots."""
    with kit.placed(standing(-20)):
        slice_of(kit)
        kit.turned(curve([(.028, 0), (.026, .016), (0, .024)], 2), 14, 0,
                   "#4A2F33", RUBBER, place=at(0, -.022, .122, turn_x=90))
        kit.turned(curve([(.054, 0), (.048, .024), (0, .038)], 3), 24, 0,
                   "#E5402F", RUBBER, place=at(0, -.022, .074, turn_x=90))
        kit.tube([(0, -.050, .120), (0, -.0605, .076), (0, -.050, .030)], .003, 5, "#4A2F33", GLAZE, smooth=3)
        for x, z, y in ((.024, .092, -.053), (-.024, .092, -.053), (.030, .062, -.052), (-.030, .062, -.052)):
            kit.turned([(.010, -.004), (.008, .003), (0, .004)], 9, 0, "#4A2F33", GLAZE, place=at(x, y, z, turn_x=90))
        kit.eyes(.011, -.042, .126, .006, "#FFFFFF")
        for side in (-1, 1):
            kit.tube([(side * .008, -.030, .142), (side * .020, -.036, .162)], .003, 5, "#4A2F33", GLAZE, smooth=0)
        kit.leaf(.040, .030, at(.052, -.026, .030, turn_y=40))
