"""A dressing table with a heart-shaped mirror, a drawer and a stool's place in front. The game shows in its glass who
stands before it."""
import numpy as np
from studio.colours import darker
from studio.materials import GLAZE, GLOW, WOOD
from studio.models import prop
from studio.wood import Kit, at, heart

ROSE, IVORY, GOLD = "#EFA3AF", "#FFF3EA", "#EFBF62"
WIDTH, DEPTH, TOP = .84, .40, .46


@prop
def vanity():
    kit = Kit()
    kit.box((0, 0, TOP), (WIDTH, DEPTH, .05), .023, IVORY, GLAZE, steps=1)
    for side in (-1, 1):
        kit.box((side * .283, .01, .27), (.265, DEPTH - .06, .34), .03, ROSE, GLAZE)
        kit.surface((side * .283 - .105, -.1608, .24), (.21, 0, 0), (0, 0, .18), darker(ROSE, .35), GLAZE, cut_every=1)  # behind a drawer
        for y in (-.12, .13):
            kit.turned([(0, 0), (.022, 0), (.034, .06), (.03, .11)], 8, 0, GOLD, GLAZE, place=at(side * .283, y))
    kit.box((0, .10, .37), (.40, .16, .14), .02, ROSE, GLAZE)
    y = DEPTH / 2 - .07                                                  # the mirror stands on the table
    kit.turned([(.11, TOP + .02), (.05, TOP + .06), (.035, TOP + .14)], 10, 0, GOLD, GLAZE, squash=.5, place=at(0, y))
    kit.cutout(heart(.66, 40), .045, .009, GOLD, GLAZE, place=at(0, y, .83), glued=True)
    kit.cutout(heart(.52, 40), .045, 0, "#D5EEF3", GLOW, place=at(0, y - .010, .835), glued=True)
    kit.cutout([(-.045, -.010), (-.030, -.020), (.030, .055), (.015, .055)], .004, 0, "#F4FCFD", GLOW,
               place=at(-.15, y - .036, .90))
    for side in (-1, 1):
        kit.turned([(.05, 0), (.055, .02), (.028, .05), (.028, .09), (.05, .115), (0, .14)], 10, 0,
                   ("#C3A0E8", "#F3C46B")[side > 0], GLAZE,
                   place=at(side * .31, -.03, TOP + .025))
    body = kit.build("Vanity")
    things = [body, glass(y - .0335, .835, body)]
    for name, x in (("DrawerLeft", -.283), ("DrawerRight", .283)):
        drawer, front = Kit(), -DEPTH / 2 + .03
        drawer.box((x, front, .33), (.235, .03, .205), .013, IVORY, GLAZE, steps=1)
        drawer.box((x, front + .14, .237), (.215, .26, .012), .004, IVORY, GLAZE)
        drawer.turned([(.013, 0), (.026, .016), (.020, .032), (0, .038)], 9, 0, GOLD, GLAZE,
                      place=at(x, front - .012, .34, turn_x=90))
        things.append(drawer.build(name, floor=False, pivot=(x, front, .34), parent=body))
    return things


def glass(y, z, body):
    """The heart alone, with a square picture on it."""
    kit, edge = Kit(), heart(.50, 40)
    points = np.concatenate([[(0, 0)], edge])
    corners = [(0, i + 1, (i + 1) % len(edge) + 1, 0) for i in range(len(edge))]
    kit.piece(np.column_stack([points[:, 0], np.full(len(points), y), points[:, 1] + z]),
              np.tile((0, -1, 0), (len(points), 1)), points / .54 + .5, corners, material=WOOD)
    return kit.build("Glass", floor=False, parent=body)
