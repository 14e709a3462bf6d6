"""Sixteen lights under a dancer's feet, and the rail before them with three domes to tap. Lights1 to Lights4 are four
tiles each: they shine in turns."""
import numpy as np
from studio.materials import GLAZE, GLOW
from studio.models import model, prop
from studio.tile_picture import ABOVE
from studio.wood import Kit, at, star

COLOURS = ("#FF8577", "#FFC94F", "#67D9B8", "#8FA2FF")
WIDTH, DEPTH, TILE = 1.44, .88, (.33, .19)
CREAM = "#FFF1D6"
BEHIND = .555                                                # from the middle of the rail to that of the floor


@prop(view=ABOVE)
def dance_floor():
    kit = Kit()
    kit.box((0, 0, .015), (WIDTH, DEPTH, .03), .014, CREAM, GLAZE, steps=1)
    body = kit.build("DanceFloor")
    things = [body]
    for group, colour in enumerate(COLOURS):
        lights = Kit()
        for place in tiles_of(group):
            lights.box((*place, .031), (*TILE, .012), .010, colour, GLOW)
        things.append(lights.build(f"Lights{group + 1}", floor=False, parent=body))
    return things


def tiles_of(group):
    for row in range(4):
        column = (group + row * 2 + row // 2) % 4
        yield (column - 1.5) * .345, (row - 1.5) * .205


@model
def rail():
    """Its middle lies on the origin; a third of it belongs to each dome. SongTiles and StarTiles are white sheets on the
    tiles behind it, which the game colours."""
    kit = Kit()
    kit.box((0, 0, .022), (WIDTH, .235, .044), .020, "#F59A7B", GLAZE, steps=1)
    body = kit.build("Rail")
    things = [body]
    for name, x, colour, sign in (("Note", -.47, "#F27BA5", note), ("Star", 0, "#7C8FF0", one_star),
                                  ("Cloud", .47, "#4FC3B5", cloud)):
        dome = Kit()
        dome.turned([(.120, .040), (.120, .052), (.108, .074), (.074, .094), (0, .104)], 22, 0, colour, GLAZE,
                    place=at(x))
        sign(dome, x)
        things.append(dome.build(name, floor=False, pivot=(x, 0, .044), parent=body))
    for name, groups in (("SongTiles", (0, 2)), ("StarTiles", (1, 3))):
        sheets = Kit()
        for x, y in (place for group in groups for place in tiles_of(group)):
            sheets.box((x, y + BEHIND, .0385), (*TILE, .002), 0, "#FFFFFF", GLOW, skip="+x -x +y -y -z")
        things.append(sheets.build(name, floor=False, parent=body))
    return things


def on_top(x, across=0.0, up=0.0):
    """A place on a dome: its sign stands there, leaning back a little, and is seen from the front."""
    return at(x + across, -.016 + up * .2, .134 + up, turn_x=-11)


def note(kit, x):
    for side in (-1, 1):
        circle = np.arange(10) * np.pi / 5
        kit.cutout(np.stack([.024 * np.cos(circle), .019 * np.sin(circle)], 1), .030, 0, CREAM, GLAZE,
                   place=on_top(x, side * .036 - .012, -.026))
        kit.box((0, 0, 0), (.013, .026, .086), .003, CREAM, GLAZE, place=on_top(x, side * .036 + .005, .018))
    kit.box((0, 0, 0), (.085, .026, .022), .004, CREAM, GLAZE, place=on_top(x, .005, .054))


def one_star(kit, x):
    kit.cutout(star(.135), .030, .006, CREAM, GLAZE, place=on_top(x, 0, .012))


def cloud(kit, x):
    puffs = ((-.040, -.006, .027), (-.002, .012, .038), (.042, -.004, .028))
    outline = []
    for angle in np.arange(20) * np.pi / 10:                 # as far out as any puff reaches, seen from the middle
        way = np.array([np.cos(angle), np.sin(angle)])
        reach = [way @ (cx, cy) + np.sqrt(max(r * r - (way[0] * cy - way[1] * cx)**2, 0)) for cx, cy, r in puffs
                 if abs(way[0] * cy - way[1] * cx) < r]
        point = way * max(reach, default=.02)
        outline.append((point[0], max(point[1], -.026)))
    kit.cutout(outline, .030, 0, CREAM, GLAZE, place=on_top(x, 0, 0))
