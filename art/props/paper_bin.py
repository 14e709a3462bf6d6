"""Paper bins that are always hungry: whatever is let go above one is gone."""
import numpy as np
from scipy.spatial import ConvexHull
from studio.colours import CORAL, CREAM, DUSTY_BLUE, MINT, MUSTARD, ROSE, lighter, rgb
from studio.materials import GLAZE, PAPER
from studio.maths import vec
from studio.models import prop
from studio.wood import Kit, at, circle, leaf

DARK = "#5A4048"


@prop
def paper_bin():
    kit = Kit()
    bucket(kit, MINT, CORAL)
    page(kit)
    return [kit.build("PaperBin")]


@prop
def bear_bin():
    """With ears that listen for footsteps."""
    kit = Kit()
    bucket(kit, MUSTARD, CREAM)
    for side in (-1, 1):
        for radius, colour, y in ((.056, MUSTARD, .030), (.032, CORAL, .012)):
            kit.cutout(circle(radius, 14), .030, 0, colour, GLAZE, glued=True, place=at(side * .118, y, .330))
    return [kit.build("BearBin")]


@prop
def flower_bin():
    """Petals round its rim."""
    kit = Kit()
    bucket(kit, ROSE, CREAM)
    for i in range(12):
        kit.cutout(leaf(.080, .080, 8) * (1, -1), 0, 0, ("#F9C23C", "#F4AE38")[i % 2], PAPER, glued=True,
                   place=at(turn_z=30 * i) @ at(0, -.160 - .005 * (i % 2), .296, turn_x=-20))
    return [kit.build("FlowerBin")]


@prop
def tin_bin():
    """Ribbed like a watering can, and with handles."""
    kit = Kit()
    bucket(kit, DUSTY_BLUE, MUSTARD)
    for z in (.050, .235):
        kit.turned([(reach(z) - .002, z - .010), (reach(z) + .007, z), (reach(z) - .002, z + .010)], 13, 0, DUSTY_BLUE, GLAZE)
    for side in (-1, 1):
        kit.tube([(side * .138, 0, .245), (side * .195, 0, .235), (side * .190, 0, .170), (side * .126, 0, .165)], .011, 4,
                 MUSTARD, GLAZE, smooth=2, caps=False)
    return [kit.build("TinBin")]


def bucket(kit, colour, rim):
    """A smiling bucket full of paper."""
    kit.turned([(.104, 0), (.112, .010), (.146, .268), (.157, .272), (.160, .290), (.150, .298), (.136, .290),
                (.102, .050)], 22, .006, colour, GLAZE, steps=1)
    kit.turned([(.1430, .266), (.1600, .270), (.1630, .290), (.1500, .3005), (.1370, .296)], 22, 0, rim, GLAZE)
    face(kit, lighter(colour, .41))       # which takes a child's paint as well: the face is seen on all of them
    for side in (-1, 1):
        on_front(kit, side * .052, .185, .021, DARK)
        on_front(kit, side * .052 - .006, .193, .007, CREAM, .005)
        on_front(kit, side * .088, .135, .017, CORAL)
    smile = [(x, -np.sqrt(reach(.128)**2 - x * x) - .001, .128 + 9 * x * x) for x in np.linspace(-.042, .042, 7)]
    kit.tube(smile, .0065, 6, DARK, GLAZE, smooth=0)

    for seed, (x, y, z, size, shade) in enumerate((
            (-.066, -.024, .280, .058, CREAM), (.040, -.060, .272, .050, "#F9DD8E"),
            (.074, .032, .284, .052, "#BBD9EA"))):
        crumpled_ball(kit, seed, (x, y, z), size, shade)


def crumpled_ball(kit, seed, centre, size, colour):
    """Sharp folds and flat facets: what is smooth and pale would be an egg."""
    random = np.random.default_rng(seed + 5)
    k = np.arange(33) + .5
    height, turn = 1 - 2 * k / len(k), k * np.pi * (1 + 5**.5) + seed
    across = np.sqrt(1 - height**2)
    points = np.stack([across * np.cos(turn), across * np.sin(turn), height], 1)
    faces = ConvexHull(points).simplices
    deep = np.where(random.random(len(points)) < .36, .70, 1.06) + random.uniform(-.06, .06, len(points))
    corners = (points * deep[:, None])[faces]
    normals = np.cross(corners[:, 1] - corners[:, 0], corners[:, 2] - corners[:, 0])
    inwards = (normals * points[faces].mean(1)).sum(1) < 0
    corners[inwards], normals[inwards] = corners[inwards][:, ::-1], -normals[inwards]
    seen = corners.mean(1)[:, 2] > -.35                           # the rest lies in the bin
    corners, normals, deep = corners[seen], normals[seen], deep[faces][seen]
    normals = np.repeat(normals / np.linalg.norm(normals, axis=1)[:, None], 3, 0)
    shade = np.clip(.42 + .58 * (deep - .7) / .36, 0, 1)          # folds are darker
    for i in np.flatnonzero(inwards[seen]):
        shade[i] = shade[i][::-1]
    folds = np.asarray(rgb("#B58C80"))
    colours = folds + (np.asarray(rgb(colour)) - folds) * shade.reshape(-1, 1)
    count = len(corners)
    kit.piece(corners.reshape(-1, 3) * size + vec(*centre), normals, np.zeros((count * 3, 2)),
              np.arange(count * 3).reshape(-1, 3)[:, [0, 1, 2, 2]], colours, PAPER)


def page(kit):
    """A sheet out of an exercise book, which somebody has only bent."""
    rows, lines = [], []
    for up in range(4):
        for height, colour in ((0, "#FFFDF4"), (.016, "#FFFDF4"), (.0165, "#7FA8D8"), (.0205, "#7FA8D8"), (.021, "#FFFDF4")):
            rows.append(up * .024 + height)
            lines.append(colour)
    up, across = np.meshgrid(rows, np.linspace(-.052, .052, 5), indexing="ij")
    fold = np.abs(across - .012) * .55 + .10 * np.maximum(up - .05, 0) * 8
    grid = np.stack([across - .012 + .16 * up, .035 + fold, .262 + up + .14 * across], -1)
    kit.sheet(grid, np.repeat([rgb(line) for line in lines], 5, 0), PAPER)


def face(kit, colour):
    """An oval on the outside, below eyes and mouth."""
    rings, columns = 4, 19
    out, around = np.meshgrid(np.linspace(0, 1, rings), np.linspace(0, 2 * np.pi, columns), indexing="ij")
    turn, z = (.70 * out * np.cos(around)).ravel(), (.160 + .058 * out * np.sin(around)).ravel()
    r = reach(z) + .0014
    normals = np.stack([np.sin(turn), -np.cos(turn), np.full_like(turn, -.13)], -1)
    k = (np.arange(rings - 1)[:, None] * columns + np.arange(columns - 1)).ravel()
    kit.piece(np.stack([r * np.sin(turn), -r * np.cos(turn), z], -1), normals, np.zeros((len(z), 2)),
              np.stack([k, k + columns, k + columns + 1, k + 1], 1), colour, GLAZE)


def reach(z):
    """The radius of the outside at that height."""
    return .112 + (.146 - .112) * (z - .010) / .258


def on_front(kit, x, z, size, colour, lift=.003):
    r = reach(z)
    turn = np.degrees(np.arcsin(x / r))
    kit.turned([(size, 0), (size * .85, lift), (0, lift * 1.3)], 12, 0, colour, GLAZE,
               place=at(turn_z=turn) @ at(0, -r - .0005, z, turn_x=97))
