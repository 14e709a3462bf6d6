"""What is magical by itself, and the rail above the hearth from which it hangs."""
import numpy as np
from props.magic import crystal as facets
from studio.colours import CREAM, LEAF, rgb
from studio.materials import FELT, GLAZE, PAPER, RUBBER
from studio.models import prop
from studio.wood import Kit, at, curve, leaf

RED, PURPLE, BLUE, GOLD = "#E8483F", "#9A5BD8", "#4A8FEA", "#EFBF62"


@prop(lean=-20)
def feather():
    """It lies on its edge, and leans back a little."""
    kit = Kit()

    def bow(points):
        return points + np.stack([1.5 * points[:, 2]**2 - .38 * points[:, 2], 0 * points[:, 1], 0 * points[:, 2]], 1)
    with kit.placed(at(-.125, .006, .040, turn_x=-28) @ at(turn_y=82)):
        t, across = np.linspace(0, 1, 34), np.array([-1, -.6, -.25, 0, .25, .6, 1])
        wide = .002 + .044 * np.sin(np.pi * t**.66)**.75
        reach = np.where(across < 0, .8, 1) * np.ones((34, 7))
        for row, side in ((13, 6), (22, 6), (17, 0)):             # where the vane has parted
            reach[row, side] = .5
        x = wide[:, None] * across * reach
        barbs = np.where(np.arange(34) % 3 == 0, .12, 0)[:, None, None] + np.where(across < 0, .10, 0)[:, None]
        kit.sheet(bow(np.stack([x, np.abs(x) * .18, .045 + t[:, None] * .190 + np.abs(x) * .5], 2).reshape(-1, 3)).reshape(34, 7, 3),
                  (rgb(RED) * (1 - barbs)).reshape(-1, 3), PAPER)
        for side, z, length in ((-1, .030, .042), (1, .036, .042), (-1, .048, .034), (1, .054, .032)):        # down
            kit.cutout(leaf(length, .024, 4), .006, 0, CREAM, FELT, place=at(0, -.003, z, turn_y=side * 58), glued=True, bend=bow)
        kit.tube([(0, -.004, -.018), (0, -.005, .100), (0, -.003, .225)], .0050, 6, CREAM, GLAZE, smooth=5,
                 taper=lambda t: 1.2 - .8 * t, bend=bow)
    return [kit.build("Feather")]


@prop
def lavender():
    """A bunch, tied with a ribbon."""
    kit = Kit()
    for x, y, lean_x, lean_y in ((0, .006, -4, 0), (-.016, -.004, 2, -13), (.016, -.004, 2, 13), (-.007, -.012, 9, -5),
                                 (.009, -.012, 9, 7)):
        with kit.placed(at(x, y, 0, turn_x=lean_x, turn_y=lean_y)):
            kit.tube([(0, 0, 0), (0, 0, .150)], .0038, 5, LEAF, FELT, smooth=0)
            kit.turned(curve([(0, .096), (.015, .108), (.010, .120), (.016, .132), (.011, .145), (.014, .156), (.008, .170),
                              (0, .186)], 2), 9, 0, PURPLE, RUBBER)
    kit.turned([(.022, .036), (.027, .040), (.027, .054), (.022, .058)], 12, 0, "#F7D774", FELT)
    for side in (-1, 1):
        kit.cutout(leaf(.036, .026), .008, 0, "#F7D774", FELT, place=at(0, -.028, .047, turn_y=side * 78), glued=True)
    return [kit.build("Lavender")]


@prop
def crystal():
    """One alone, from the collection."""
    kit = Kit()
    kit.turned([(0, 0), (.044, 0), (.050, .012), (.034, .024), (0, .028)], 11, .006, "#8E93AE", GLAZE, steps=1)
    for x, y, lean_x, lean_y, height, radius, colour in ((0, .004, 0, 3, .170, .036, BLUE),
                                                         (.030, -.014, 16, 30, .080, .018, "#8CCBF7")):
        facets(kit, at(x, y, .014, turn_x=lean_x, turn_y=lean_y), height, radius, colour)
    return [kit.build("Crystal")]


@prop
def ingredient_rail():
    """A golden bar with six loops of cord. What hangs there belongs to the game."""
    kit, width, gap = Kit(), 1.50, .25
    kit.tube([(-width / 2, -.055, 0), (width / 2, -.055, 0)], .012, 8, GOLD, GLAZE, smooth=0)
    for side in (-1, 1):
        kit.turned([(0, -.020), (.018, -.010), (.018, .010), (0, .020)], 10, 0, GOLD, GLAZE,
                   place=at(side * width / 2, -.055, 0, turn_y=90))
        kit.tube([(side * .60, 0, .018), (side * .60, -.040, .018), (side * .60, -.055, 0)], .010, 6, GOLD, GLAZE, smooth=2)
        kit.turned([(.030, 0), (.030, .008), (0, .012)], 12, 0, GOLD, GLAZE, place=at(side * .60, 0, .018, turn_x=90))
    for i in range(6):
        x = (i - 2.5) * gap
        ring = [(x, -.055 + np.cos(a) * .016, np.sin(a) * .016) for a in np.linspace(0, 2 * np.pi, 11)]
        kit.tube(ring, .0035, 5, CREAM, FELT, smooth=0, caps=False)
        kit.tube([(x, -.055, -.014), (x, -.055, -.052)], .0035, 5, CREAM, FELT, smooth=0)
    return [kit.build("IngredientRail", floor=False)]
