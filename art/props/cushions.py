"""Stuffed cushions."""
import numpy as np
from studio.colours import CORAL, CREAM, DUSTY_BLUE, MUSTARD
from studio.materials import FELT, GLAZE
from studio.models import prop
from studio.tile_picture import SLANTED
from studio.wood import Kit, at, heart, plump_star


def stitches(kit, outline, thickness, colour):
    """A seam of thick thread round the front of something stuffed, a little inside its edge."""
    line, lean = np.asarray(outline, float), np.radians(50)
    seam = line.mean(0) + (line - line.mean(0)) * np.cos(lean)**.8
    for a, b in zip(seam[::2], np.roll(seam, -1, 0)[::2]):
        kit.tube([(x, -np.sin(lean) * thickness / 2 - .0005, z) for x, z in (a, b)], .0036, 4, colour, FELT, smooth=0, caps=False)


@prop
def heart_cushion():
    kit = Kit()
    with kit.placed(at(z=.171, turn_x=-10)):
        kit.stuffed(heart(.330, 48), .135, "#E97C93", FELT)
        stitches(kit, heart(.330, 48), .135, "#FFE3E6")
        kit.turned([(.018, 0), (.014, .010), (0, .013)], 10, 0, CREAM, GLAZE, place=at(0, -.064, .022, turn_x=90))
    return [kit.build("HeartCushion")]


@prop
def star_cushion():
    kit = Kit()
    with kit.placed(at(z=.142, turn_x=-10)):
        kit.stuffed(plump_star(.340), .125, MUSTARD, FELT)
        stitches(kit, plump_star(.340), .125, "#FFF3CF")
        kit.turned([(.018, 0), (.014, .010), (0, .013)], 10, 0, CORAL, GLAZE, place=at(0, -.059, 0, turn_x=90))
    return [kit.build("StarCushion")]


@prop(view=SLANTED)
def floor_cushion():
    """Plump and square, with a tassel at each corner: a seat for a doll."""
    kit = Kit()
    corners = [(-.205, -.205), (.205, -.205), (.205, .205), (-.205, .205)]
    outline = []
    for (x, y), (next_x, next_y) in zip(corners, corners[1:] + corners[:1]):
        for t in np.linspace(0, 1, 9, endpoint=False):                    # the filling pulls the seams inwards
            outline.append(np.array((x + (next_x - x) * t, y + (next_y - y) * t)) * (1 - .09 * np.sin(np.pi * t)))
    with kit.placed(at(z=.090)):
        kit.stuffed(outline, .180, DUSTY_BLUE, FELT, place=at(turn_x=90))
        kit.tube([(x, y, 0) for x, y in outline + outline[:1]], .009, 5, CREAM, FELT, smooth=0, caps=False)
        kit.turned([(.030, .084), (.024, .098), (0, .102)], 14, 0, MUSTARD, GLAZE)
        for x, y in corners:
            tassel = at(x, y, turn_y=118, turn_z=np.degrees(np.arctan2(y, x)))
            kit.turned([(0, -.006), (.018, .008), (.011, .026), (.028, .072), (0, .076)], 9, 0, MUSTARD, FELT,
                       place=tassel)
    return [kit.build("FloorCushion")]
