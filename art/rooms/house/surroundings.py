"""What the view shows of the world past both ends of a floor: the garden beside the lower one, a balcony among the tops
of the trees beside the upper one. Both stand where the floor does, in the measures of its rooms."""
import numpy as np
from studio.colours import CORAL, CREAM, HONEY, WALNUT, rgb
from studio.materials import FELT, GLAZE, GLOW
from studio.models import model
from studio.rooms import HEIGHT, WIDTH, half_post
from studio.wood import Kit, at
from rooms.house._felt import LEAVES, ball, flower
from rooms.house._plan import NIGHT

FAR = 10                                     # how much of it there is on each side: more than the widest window shows
GREEN, PINK = ("#6FA56F", "#7FB37A", "#639A6C"), ("#C98BA8", "#D79BB2", "#BC7D9E")
DUSK = dict(sky=NIGHT, front=NIGHT, shade="#5D4F80", rays=24)


@model
def garden():
    sides = []
    for side, crown in ((-1, GREEN), (1, PINK)):
        end = side * 1.5 * WIDTH                                           # three rooms
        kit = Kit(seed=31 + side, front_only=True)
        lawn(kit, end, side)
        bush(kit, end + side * .42, .34, .24)
        sides.append((kit, lantern(kit, end + side * .72, 1.05), side, end))
        tree(kit, end + side * 1.52, 3.1, crown)
        fence(kit, end + side * .3, side, 2.7)
        for x, y, size in ((.28, .95, .10), (.98, 1.65, .13), (1.9, 1.9, .10)):
            mushroom(kit, end + side * x, y, size)
    return build("Garden", sides, storey(0, 3 * WIDTH, "#C9B7A8", "#B9A0C8"), hedge(0, 3, GREEN))


@model
def treetops():
    sides = []
    for side, crown in ((-1, PINK), (1, GREEN)):
        end = -.5 * WIDTH + side * 2 * WIDTH                               # four rooms
        kit = Kit(seed=34 + side, front_only=True)
        balcony(kit, end, side)
        sides.append((kit, lantern(kit, end + side * .66, .95), side, end))
        for x, y, z, size in ((.9, 3.4, .25, .85), (2.0, 3.1, .05, .95), (1.5, 3.7, .95, .70), (3.2, 3.4, .45, 1.0),
                              (4.6, 3.6, .1, 1.1)):
            ball(kit, end + side * x, y, z, size, crown[int(x * 10) % 3], sides=18, rows=7, seam=True)
        for x, z in ((.95, .55), (1.45, 1.15), (1.85, .35), (2.3, .75), (3.0, .8)):
            fruit(kit, end + side * x, 2.62, z)
    return build("Treetops", sides, storey(-.5 * WIDTH, 4 * WIDTH, "#B9A0C8", "#D9705C"), hedge(-.5 * WIDTH, 4, PINK))


def build(name, sides, house, hedges):
    """What is seen now and then only is a part of its own: both ends, and the hedge below each room. Only the posts are
    lit like the rooms, all else by the dusk."""
    parts = [house.build_room(name, **DUSK)]
    for kit, lamp, side, end in sides:
        which, post = "Left" if side < 0 else "Right", Kit(seed=33, front_only=True)
        half_post(post, -side, end)
        parts += [kit.build_room(which, lamps=[lamp], **DUSK), post.build_room(f"{which}Post")]
    parts += [kit.build_room(f"Hedge{i + 1}", **DUSK) for i, kit in enumerate(hedges)]
    for part in parts[1:]:
        part.parent = parts[0]
    return parts


def storey(middle, width, below, above):
    """A finger's breadth of what the house has under the floor and over it."""
    kit = Kit(seed=30, front_only=True)
    for z, colour in ((-.22, below), (HEIGHT + .22, above)):
        kit.box((middle, .05, z), (width + .3, .14, .24), .03, colour, FELT, cut_every=2)
    return kit


def hedge(middle, rooms, colours):
    """Below the floor's front edge, where the view looks down while something comes out of the tray. A kit for each
    room."""
    kits = [Kit(seed=35, front_only=True) for _ in range(rooms)]
    width = rooms * WIDTH
    count = int(width / .36)
    for i in range(count):
        x = middle - width / 2 + (i + .5) * width / count
        kit = kits[i * rooms // count]
        size = (.27, .21, .25, .20, .24)[i % 5]
        ball(kit, x, -.36 - .06 * (i % 2), -.36 + .02 * (i % 3), size, colours[i % 3], .85, sides=14, rows=5)
        for k, (dx, dz) in enumerate(((-.45, .25), (.35, .55))[:1 + i % 2]):
            flower(kit, x + dx * size, -.36 - .06 * (i % 2) - size * .98, -.36 + dz * size, i + k, .040, has_middle=False)
    return kits


def lawn(kit, end, side):
    u, y = np.meshgrid(np.linspace(0, FAR, 26), np.linspace(-1.6, 5, 16), indexing="ij")
    x = end + side * (u - .02)
    tint = (.5 + .5 * np.sin(x * 2.1 + 1.3 * np.sin(y * 1.9))) * .12
    points = np.stack([x, y, -.004 - .02 * np.clip(-y, 0, 2)], -1)
    if side < 0:
        points, tint = points[::-1], tint[::-1]
    kit.sheet(points, rgb("#8FBF7F") * (1 - tint.reshape(-1, 1)), LEAVES)


def balcony(kit, end, side):
    """A deck of boards with a railing, on which toys may stand too."""
    boards, width = 26, .20
    for i in range(boards):
        kit.box((end + side * (i + .5) * width, .90, -.03), (width - .012, 1.94, .06), .012, HONEY, grain="y",
                cut_every=.6)
    reach = boards * width
    kit.box((end + side * reach / 2, -.09, -.05), (reach, .06, .12), .02, WALNUT, steps=1, cut_every=.5)
    for z, tall in ((.62, .07), (.12, .05)):
        kit.box((end + side * reach / 2, 1.84, z), (reach, .07, tall), .02, CREAM, steps=1, cut_every=.4)
    for i in range(int(reach / .17)):
        x = end + side * (.10 + i * .17)
        kit.turned([(.020, .14), (.034, .24), (.020, .38), (.026, .50), (.018, .60)], 8, 0, CREAM, place=at(x, 1.84))
    for i in range(3):                                                                       # a box of flowers
        x = end + side * (1.05 + i * .95)
        kit.box((x, 1.74, .50), (.62, .17, .16), .03, CORAL, steps=1)
        for k in range(5):
            flower(kit, x - .24 + k * .12, 1.62 - .015 * (k % 2), .63 + .04 * (k % 2), i + k, .055)
        ball(kit, x, 1.76, .58, .12, GREEN[i % 3], .6, 14)


def fruit(kit, x, y, z):
    kit.turned([(.075 * np.cos(t), .072 * np.sin(t)) for t in np.linspace(-np.pi / 2, np.pi / 2, 7)], 14, 0, "#FFD98A",
               GLOW, place=at(x, y, z))


def tree(kit, x, y, colours):
    kit.tube([(x - .05, y, -.05), (x + .04, y, .75), (x - .02, y, 1.5)], .15, 10, "#9A6F58", smooth=3,
             taper=lambda t: 1.35 - .6 * t)
    for dx, dy, dz, size, colour in ((0, 0, 2.25, .78, 0), (-.56, -.1, 1.78, .55, 1), (.54, -.06, 1.84, .57, 2),
                                     (.05, -.36, 1.66, .48, 1)):
        ball(kit, x + dx, y + dy, dz, size, colours[colour], sides=20, rows=8, seam=True)
    for dx, dz in ((-.5, 1.75), (.05, 1.62), (.52, 1.9), (.1, 2.2)):
        fruit(kit, x + dx, y - .86, dz)


def bush(kit, x, y, size):
    for dx, part, colour in ((-.7, .75, "#6C9F74"), (.7, .72, "#78AC7C"), (0, 1, "#82B684")):
        ball(kit, x + dx * size, y - .1 * part, size * .45 * part, size * part, colour, .8, 16, 6)
    for i, (dx, dz) in enumerate(((-.75, .62), (-.2, .95), (.3, .55), (.8, .70))):
        flower(kit, x + dx * size, y - size * 1.02, dz * size, i)


def lantern(kit, x, y):
    """Returns its light."""
    kit.tube([(x, y, 0), (x, y, .98)], .032, 8, WALNUT, smooth=0)
    ball_of_paper = [(.135 * np.cos(t), 1.09 + .145 * np.sin(t)) for t in np.linspace(-np.pi / 2, 1.25, 10)]
    kit.turned(ball_of_paper, 20, 0, "#FFE3A0", GLOW, place=at(x, y))
    kit.turned([(.15, 1.21), (.06, 1.32), (.02, 1.36), (0, 1.38)], 14, 0, CORAL, GLAZE, place=at(x, y))
    return (x, y - .1, 1.05), "#FFC98A", 1.1, .9


def fence(kit, start, side, y):
    for i in range(30):
        kit.box((start + side * i * .26, y, .27), (.15, .05, .60), .025, CREAM)
    for z in (.16, .42):
        kit.box((start + side * 3.8, y + .03, z), (7.9, .04, .07), .015, CREAM, cut_every=.6)


def mushroom(kit, x, y, size):
    kit.turned([(.35 * size, 0), (.28 * size, size)], 8, 0, CREAM, FELT, place=at(x, y))
    kit.turned([(size * .9, size * .8), (size * .95, size), (size * .6, size * 1.45), (0, size * 1.62)], 14, 0,
               "#FF9E94", FELT, place=at(x, y))
