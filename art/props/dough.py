"""Dough, and what flat dough becomes with something on it: pale first, golden after the oven."""
import numpy as np
from studio.colours import BERRY, DUSTY_BLUE
from studio.food import CHOCOLATE, DOUGH, dish
from studio.materials import FELT, GLAZE, RUBBER
from studio.tile_picture import ABOVE
from studio.wood import at, circle, curve

BLOB = curve([(0, 0), (.070, .004), (.092, .036), (.074, .080), (.036, .098), (0, .100)], 3)


def waves(count, depth):
    """Bends what is turned into a fluted edge."""
    def bend(points):
        turn, far = np.arctan2(points[:, 1], points[:, 0]), np.hypot(points[:, 0], points[:, 1])
        return points * np.stack([1 + depth * np.cos(turn * count) * (far > .02)] * 2 + [np.ones(len(points))], 1)
    return bend


@dish
def dough(kit):
    kit.turned(BLOB, 26, 0, DOUGH, FELT, bend=waves(3, .035))
    kit.coat(BLOB, .060, "#FFFFFF", 7, thickness=.003, material=FELT)                     # flour


@dish(tray=ABOVE)
def dough_bowl(kit):
    """Never gets empty."""
    kit.turned([(0, 0), (.070, 0), (.076, .012), (.120, .050), (.146, .110), (.152, .122), (.138, .124), (.124, .090)],
               24, .004, DUSTY_BLUE, GLAZE, steps=1)
    kit.turned([(.143, .078), (.150, .084), (.157, .104), (.152, .110)], 24, 0, "#FBF0DC", GLAZE)
    dome = curve([(.124, .095), (.118, .130), (.070, .168), (0, .178)], 2)
    kit.turned(dome, 20, 0, DOUGH, FELT, bend=waves(3, .03))
    kit.coat(dome, .070, "#FFFFFF", 6, thickness=.003, material=FELT)
    kit.tube([(.060, -.030, .140), (.120, -.045, .215), (.150, -.050, .262)], .013, 8, "#D69B60", GLAZE, smooth=2)


def flat(kit, colour, radius=.135):
    kit.turned([(0, 0), (radius - .010, 0), (radius, .010), (radius - .006, .022), (radius - .022, .018), (0, .017)],
               36, 0, colour,
               FELT, bend=waves(7, .018))


@dish
def flat_dough(kit):
    with kit.placed(at(scale=(1, 1, 1.7))):                                                # as high as its shadow needs
        flat(kit, DOUGH)
    for x, y in ((.050, .020), (-.030, .052), (-.058, -.020), (.010, -.050), (.004, .004), (.070, -.036)):
        kit.turned([(.007, 0), (0, .0015)], 6, 0, "#E8CFA2", FELT, place=at(x, y, .0292))


def crust(kit, radius=.115, height=.048):
    kit.turned([(0, 0), (radius * .82, 0), (radius, height - .006), (radius + .004, height), (radius - .014, height),
                (radius - .018, height * .6),
                (0, height * .6)], 40, 0, kit.dough, FELT, bend=waves(12, .030))


@dish(raw=True)
def tart(kit):
    """Berries of any fruit."""
    crust(kit)
    top = kit.part("Topping")
    top.turned([(.100, .034), (.092, .042), (0, .044)], 22, 0, "#E2566C", RUBBER)
    for radius, count, z in ((.066, 8, .046), (.028, 4, .052), (0, 1, .068)):
        for i in range(count):
            t = 2 * np.pi * i / count + radius * 9
            top.turned([(.012, -.012), (.024, .004), (.018, .021), (0, .027)], 9, 0, "#DB4A4A", RUBBER,
                       place=at(np.cos(t) * radius, np.sin(t) * radius, z))


@dish(raw=True)
def burrito(kit):
    """A roll of flat dough, full of vegetables, that stands in a paper cuff."""
    with kit.placed(at(turn_y=0, turn_x=-8)):
        kit.turned([(0, 0), (.046, 0), (.052, .010), (.062, .150), (.058, .158),
                   (.050, .150), (0, .146)], 22, .003, kit.dough, FELT, steps=1)
        kit.tube([(.030, -.048, .030), (-.006, -.060, .090), (-.040, -.048, .152)], .005, 6, "#C98F50"
                 if kit.dough != DOUGH else "#E8CFA2",
                 FELT, smooth=3)
        kit.turned([(.0515, .004), (.0560, .010), (.0610, .070), (.0575, .076)],
                   22, 0, BERRY, GLAZE, bend=waves(11, .012))
        top = kit.part("Topping")
        for x, y, size in ((-.026, -.012, .030), (.024, -.014, .029), (0, -.034, .024), (0, .012, .034)):
            top.turned([(size * .8, -.010), (size, .010), (size * .7, size), (0, size * 1.25)],
                       11, 0, "#E5533C", RUBBER, place=at(x, y, .148))
        for x, lean in ((-.034, -16), (.002, 2), (.036, 18)):
            kit.cutout(circle(.030, 18, 6, .16), .008, 0, "#8DBF5C", FELT, place=at(x, .030, .176, turn_y=lean))


@dish(raw=True)
def chocolate_roll(kit):
    """Its end shows how it was rolled."""
    with kit.placed(at(z=.058, turn_z=-48) @ at(turn_y=90)):
        kit.turned([(0, -.115), (.050, -.115), (.058, -.106), (.058, .106),
                   (.050, .115), (0, .115)], 22, 0, kit.dough, FELT)
        spiral = [(np.cos(t) * (.006 + t * .0030), np.sin(t) * (.006 + t * .0030), 0) for t in np.linspace(0, 13, 40)]
        for end in (-1, 1):
            kit.tube(spiral, .0055, 5, CHOCOLATE, RUBBER, smooth=0, place=at(z=end * .115))
    if kit.dough != DOUGH:
        with kit.placed(at(turn_z=-48)):
            for x in (-.070, -.025, .020, .065):
                kit.tube([(x - .014, -.050, .088), (x, -.006, .119),
                         (x + .014, .044, .096)], .010, 6, CHOCOLATE, RUBBER, smooth=2)


@dish(raw=True)
def rose_tart(kit):
    """Slices of apple, laid like the petals of a rose."""
    crust(kit, .092, .056)
    for ring, (count, radius, lean, size) in enumerate(((8, .068, 34, .054), (6, .046, 22, .050), (4, .022, 10, .048))):
        for i in range(count):
            t = np.linspace(0, np.pi, 7)
            petal = np.stack([np.cos(t) * size * .62, np.sin(t) * size], 1)
            place = at(z=.034 + ring * .010, turn_z=i * 360 / count + ring * 25) @ at(y=-radius, turn_x=lean)
            kit.cutout(petal, .008, 0, BERRY, RUBBER, place=place)
            kit.cutout(petal * .84, .004, 0, "#FFE9C4" if kit.dough == DOUGH else "#F9CF8C", RUBBER,
                       place=place @ at(y=.005, turn_z=180),
                       glued=True)
    kit.leaf(.060, .040, at(.070, -.050, .050, turn_y=72, turn_z=-35))
