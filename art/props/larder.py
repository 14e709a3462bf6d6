"""Egg, sausage and chocolate."""
import numpy as np
from studio.colours import BERRY, CREAM
from studio.food import CHOCOLATE, food, standing
from studio.materials import GLAZE, RUBBER
from studio.tile_picture import ABOVE
from studio.wood import at, curve, heart, plump_star

WHITE, YOLK = "#FFFBF0", "#F9B233"


def fried(kit, radius, place):
    """An egg as the pan makes it."""
    t = np.linspace(0, 2 * np.pi, 28, endpoint=False)
    r = radius * (1 + .14 * np.sin(3 * t) + .08 * np.sin(2 * t + 1))
    with kit.placed(place):
        kit.cutout(np.stack([r * np.cos(t), r * np.sin(t)], 1), .022, .009, WHITE, RUBBER, place=at(z=.011, turn_x=-90))
        kit.turned(curve([(radius * .46, 0), (radius * .40, radius * .22), (0, radius * .34)], 3), 18, 0, YOLK, RUBBER,
                   place=at(z=.018))


@food
def egg(kit):
    """The pan makes a fried egg of it, and hearts of its halves."""
    kit.toast = 0
    if kit.cooked and not kit.cut:
        fried(kit, .088, at())
        return
    if kit.cooked:
        kit.stuffed(heart(.130, 26), .034, WHITE, RUBBER, place=at(z=.014, turn_x=-90))
        kit.turned(curve([(.030, 0), (.026, .013), (0, .020)], 3), 18, 0, YOLK, RUBBER, place=at(0, .006, .024))
        return
    side = curve([(0, .002), (.040, .008), (.064, .056), (.050, .112), (.020, .146), (0, .148)], 3)
    if kit.cut:
        with kit.placed(standing(-20)):
            kit.halved(side, "#F6DDBE", 20)
            kit.face(side, .92, WHITE, .003)
            kit.turned(curve([(.034, 0), (.028, .012), (0, .018)], 2), 18,
                       0, YOLK, RUBBER, place=at(0, -.004, .062, turn_x=90))
        return
    kit.turned(side, 24, 0, "#F6DDBE", RUBBER)
    for turn, z, size in ((-100, .090, .008), (-60, .060, .006), (-130, .050, .007), (-80, .118, .006),
                          (-30, .095, .007),
                          (-150, .095, .006), (60, .070, .008), (130, .085, .007)):
        radius = np.interp(z, [p[1] for p in side], [p[0] for p in side])
        kit.turned([(size, -.001), (0, .0015)], 7, 0, "#DDB389", GLAZE,
                   place=at(turn_z=turn) @ at(x=radius, z=z, turn_y=90 - (z - .056) * 420))


@food(view=ABOVE, lean=-40)
def sausage(kit):
    """It smiles when it is done. A slice is round and flat and fits into a bun."""
    skin = "#EE9A86" if not kit.cooked else "#B9633A"
    kit.toast = 0
    if kit.cut:
        kit.disc(.078, .036, skin, 26)
        if kit.cooked:
            for y in (-.032, 0, .032):
                kit.tube([(-.050 + abs(y) * .4, y, .037), (.050 - abs(y) * .4, y, .037)], .0065,
                         8, "#8E4A2C", RUBBER, smooth=0)
        else:
            kit.disc(.068, .004, "#F7B9A6", 22, place=at(z=.0345))
            for x, y in ((.030, .010), (-.020, .036), (-.034, -.016), (.010, -.038), (.002, .004)):
                kit.turned([(.008, 0), (0, .003)], 6, 0, "#FBE2D4", GLAZE, place=at(x, y, .038))
        return
    arc = [(np.sin(t) * .150, np.cos(t) * .150 - .125, .038) for t in np.radians(np.linspace(-52, 52, 15))]
    kit.tube(arc, .038, 12, skin, RUBBER, smooth=0, taper=lambda t: .78 + .22 * np.sin(np.pi * t)**.6)
    for end, way in ((arc[0], -1), (arc[-1], 1)):
        kit.turned([(.010, 0), (.015, .022), (0, .024)], 8, 0, skin, RUBBER,
                   place=at(end[0] + way * .020, end[1] - .016, .038, turn_y=way * 90, turn_z=way * -45))
    if kit.cooked:
        for x in (-.090, .090):
            y = np.sqrt(.150**2 - x * x) - .125
            kit.tube([(x - .006, y - .026, .066), (x, y, .0755), (x + .006,
                     y + .024, .067)], .006, 6, "#8E4A2C", RUBBER, smooth=2)

        def front(x, lean=40, lift=.0005):
            """On its side that looks at the viewer, so many degrees above the middle."""
            out = (.038 + lift) * np.array([np.cos(np.radians(lean)), np.sin(np.radians(lean))])
            return at(x, np.sqrt(.150**2 - x * x) - .125 - out[0], .038 + out[1], turn_x=90 - lean)
        for side in (-1, 1):
            kit.turned([(.0100, 0), (.008, .004), (0, .0065)], 10, 0, "#3B2320", GLAZE, place=front(side * .030))
            kit.turned([(.0036, 0), (0, .0025)], 6, 0, "#FFFFFF", GLAZE, place=front(side * .030 - .003, 50, .006))
            kit.turned([(.0115, 0), (0, .003)], 8, 0, "#F08F78", GLAZE, place=front(side * .054, 24))
        smile = [front(np.cos(t) * .019, 28 - np.sin(t) * 22, 0).translation for t in np.linspace(0, np.pi, 8)]
        kit.tube([tuple(point) for point in smile], .0040, 5, "#3B2320", GLAZE, smooth=0)


@food(view=ABOVE)
def chocolate(kit):
    """Warm, it melts into hearts and stars."""
    kit.toast = 0
    if kit.cooked:
        outline = plump_star(.150) if kit.cut else heart(.170, 26)
        with kit.placed(standing()):
            kit.stuffed(outline, .056, CHOCOLATE, RUBBER)
            kit.stuffed(outline * .5 + (0, .004), .062, "#B87B5B", RUBBER)
        return
    rows, columns = (2, 2) if kit.cut else (3, 4)
    size = .060 if kit.cut else .052
    kit.box((0, 0, .012), (columns * size + .008, rows * size + .008, .024), .008, CHOCOLATE, RUBBER)
    for i in range(columns):
        for j in range(rows):
            if kit.cut or i > 1:
                kit.box(((i - (columns - 1) / 2) * size, (j - (rows - 1) / 2) * size, .026),
                        (size - .008, size - .008, .020),
                        .008, "#8E5540", RUBBER, steps=int(kit.cut), skip="-z")
    if not kit.cut:                                                 # half of it is still wrapped
        kit.box((-.058, 0, .017), (.108, rows * size + .020, .044), .010, BERRY, GLAZE)
        kit.box((-.058, 0, .0395), (.060, rows * size + .0215, .003), .001, CREAM, GLAZE, skip="-z")
        kit.cutout(heart(.044), .004, .001, BERRY, GLAZE, place=at(-.058, -.004, .042, turn_x=-90), glued=True)
        kit.box((.002, 0, .017), (.016, rows * size + .016, .040), .004, "#E7ECEF", GLAZE)
