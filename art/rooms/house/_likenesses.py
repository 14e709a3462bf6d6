"""Small likenesses of the rooms: x from -1 to 1, the back wall at DEPTH."""
import numpy as np
from studio.colours import CORAL, CREAM, DUSTY_BLUE, HONEY, MINT, MUSTARD, lighter
from studio.materials import FELT, GLAZE, GLOW, PAPER
from studio.wood import arch, at, circle, heart, star
from rooms.house._building import cog
from rooms.house._plan import DEPTH, GOLD, HEIGHT


def block(kit, x, y, z, width, depth, height, colour, material=GLAZE, radius=.025):
    """Stands on z."""
    kit.box((x, y, z + height / 2), (width, depth, height), radius, colour, material)


def disc(kit, x, z, radius, colour, material=GLOW, y=DEPTH - .03):
    kit.cutout(circle(radius, 16), .02, 0, colour, material, place=at(x, y, z))


def oval(kit, colour, inner):
    for size, tint, z in ((.46, colour, .008), (.30, inner, .014)):
        kit.cutout(circle(size, 20), .012, 0, tint, FELT, place=at(0, .36, z, turn_x=-90, scale=(1, .55, 1)))


def kitchen(kit):
    back = DEPTH - .16
    block(kit, 0, DEPTH - .01, 0, 1.9, .02, .40, MINT, FELT)
    for x in (-.72, -.34, .42):
        block(kit, x, back, 0, .36, .30, .34, DUSTY_BLUE)
    block(kit, 0, back, .34, 1.26, .33, .04, HONEY)
    block(kit, .04, back - .02, 0, .38, .32, .38, CORAL)
    block(kit, .04, back - .19, .08, .26, .02, .14, "#FFC773", GLOW, .008)
    block(kit, .78, back, 0, .34, .30, .74, "#F8E2A0")
    block(kit, .04, back, .70, .36, .26, .18, CREAM)
    block(kit, .04, back + .04, .88, .16, .16, .36, CREAM)
    block(kit, .46, DEPTH - .02, .58, .34, .03, .34, CREAM)
    block(kit, .46, DEPTH - .04, .61, .28, .02, .28, "#8FA6DA", GLOW, .005)
    block(kit, -.55, DEPTH - .06, .66, .56, .12, .03, HONEY)
    for i, colour in enumerate((CORAL, MINT, MUSTARD, DUSTY_BLUE)):
        block(kit, -.75 + i * .13, DEPTH - .07, .69, .08, .07, .11, colour)
    for i in range(9):
        kit.cutout([(-.06, 0), (0, -.12), (.06, 0)], .008, 0, (CORAL, MUSTARD, DUSTY_BLUE, MINT)[i % 4], FELT,
                   place=at(-.84 + i * .21, .04, HEIGHT - .05 - .05 * np.sin(i * np.pi / 8)))
    oval(kit, MUSTARD, CREAM)


def hall(kit):
    block(kit, 0, DEPTH - .01, 0, 1.9, .03, .58, "#A9C7A0", FELT)
    for i in range(8):
        block(kit, -.84 + i * .24, DEPTH - .03, .08, .17, .02, .42, lighter("#A9C7A0", .2), FELT, .008)
    block(kit, 0, DEPTH - .03, 0, .66, .05, 1.04, HONEY)
    block(kit, 0, DEPTH - .06, 0, .52, .03, .95, "#5F8A72")
    for i in range(7):                                                       # the birdcage
        t = np.radians(-75 + i * 25)
        x, y = np.sin(t) * .23, DEPTH - .10 - np.cos(t) * .18
        kit.tube([(x, y, .04), (x, y, .66), (x * .75, DEPTH - .10 + (y - DEPTH + .10) * .75, .80),
                  (0, DEPTH - .10, .90)],
                 .011, 4, GOLD, GLAZE, smooth=0, caps=False)
    kit.turned([(.27, 0), (.27, .05), (0, .05)], 14, 0, CORAL, GLAZE, place=at(0, DEPTH - .14, 0, scale=(1, .8, 1)))
    kit.tube([(-.23, DEPTH - .16, .40), (0, DEPTH - .29, .40), (.23, DEPTH - .16, .40)], .012, 4, GOLD, GLAZE, smooth=3,
             caps=False)
    for i, colour in enumerate((CORAL, MUSTARD, DUSTY_BLUE)):
        block(kit, -.82 + i * .15, DEPTH - .13, 0, .145, .20, .68, colour)
    block(kit, .54, DEPTH - .14, 0, .28, .22, .66, "#E5806B")
    block(kit, .51, DEPTH - .26, .26, .16, .02, .32, "#FFE9B0", GLOW, .006)
    block(kit, .82, DEPTH - .14, .24, .24, .24, .04, HONEY)
    for side in (-1, 1):
        block(kit, .82 + side * .10, DEPTH - .14, 0, .03, .22, .24, HONEY, radius=.01)
        disc(kit, side * .44, .86, .05, "#FFE7AE", y=DEPTH - .08)
    kit.box((0, .34, .010), (1.3, .40, .02), .006, "#D9765C", FELT)


def cafe(kit):
    block(kit, -.62, DEPTH - .16, 0, .56, .30, .20, "#B5607C", FELT, .04)
    block(kit, -.62, DEPTH - .05, .14, .58, .09, .38, "#B5607C", FELT, .04)
    kit.turned([(.05, 0), (.02, .04), (.02, .20), (.17, .22), (.17, .24), (0, .24)], 14, 0, HONEY, place=at(-.60, .50))
    kit.turned([(.03, .24), (.025, .28), (0, .33)], 7, 0, "#FFD98A", GLOW, place=at(-.60, .50))
    block(kit, .10, DEPTH - .16, 0, .66, .26, .32, "#A66A4E")
    block(kit, .10, DEPTH - .17, .32, .74, .32, .04, HONEY)
    kit.cutout(arch(.64, .26, .46), .03, 0, "#5A4068",
               place=at(.10, DEPTH - .01, .60))
    for row, count in ((.62, 5), (.84, 4)):
        block(kit, .10, DEPTH - .05, row - .02, .62 - .06 * (5 - count), .08, .02, HONEY, radius=.006)
        for i in range(count):
            kit.turned([(.035, 0), (.038, .07), (.013, .11), (.013, .15), (0, .15)], 7, 0,
                       ("#7FE3D0", "#FFC36B", "#FF8FA8", "#B79BFF", "#9BE07F")[(i * 2 + count) % 5], GLOW,
                       place=at(.10 + (i - (count - 1) / 2) * .115, DEPTH - .06, row))
    for x, colour in ((-.06, "#F2708C"), (.07, "#62BFE8")):
        kit.turned([(.05, 0), (.05, .15), (0, .17)], 8, 0, colour, GLOW, place=at(x, DEPTH - .18, .36))
    block(kit, .70, DEPTH - .18, .04, .46, .28, .16, "#5B9C9E", FELT, .05)
    block(kit, .70, DEPTH - .08, .08, .46, .12, .32, "#5B9C9E", FELT, .05)
    for side in (-1, 1):
        block(kit, .70 + side * .22, DEPTH - .18, .04, .09, .29, .23, "#6FB0AE", FELT, .04)
    for i in range(8):
        kit.cutout(star(.09, inner=.55), .01, 0, "#FFD98A", GLOW,
                   place=at(-.80 + i * .23, .05, HEIGHT - .10 - .04 * (i % 2)))
    oval(kit, "#8A6AA0", GOLD)


def attic(kit):
    disc(kit, 0, .76, .25, "#4E62A6")
    disc(kit, .03, .79, .11, "#FFF0B8", y=DEPTH - .045)
    kit.ring((0, DEPTH - .04, .76), .26, .035, 16, 6, CREAM)
    for side in (-1, 1):
        corner = [(side * .97, .72), (side * .44, HEIGHT), (side * .97, HEIGHT)]
        kit.cutout(corner, .04, 0, "#8A6A86", place=at(y=.03))
        kit.tube([(side * .97, 0, .70), (side * .42, 0, HEIGHT - .01)], .04, 6, "#B98E78", smooth=0)
        kit.cutout(star(.13, inner=.55), .02, 0, GOLD, FELT, place=at(side * .83, -.005, HEIGHT - .14))
    kit.turned([(.20, 0), (.28, .05), (.28, .14), (.20, .15)], 14, 0, "#B98E68",
               place=at(-.60, .62, 0, scale=(1, .7, 1)))
    kit.turned([(.24, .12), (.20, .19), (0, .22)], 12, 0, "#F1E6F7", FELT, place=at(-.60, .62, 0, scale=(1, .7, 1)))
    block(kit, .60, DEPTH - .12, 0, .46, .16, .50, "#7C6DB8")
    block(kit, .60, DEPTH - .22, .22, .48, .16, .05, "#9C8FD0")
    for i, colour in enumerate(("#F08A8A", "#F5D26B", "#9FD18B", "#7FCDC4", "#84B4EA")):
        block(kit, .44 + i * .08, DEPTH - .25, .265, .07, .10, .02, colour, radius=.006)
    for x, z, colour in ((-.72, .74, "#F3C46B"), (-.44, .60, "#E79AB0"), (.44, .66, "#7FA9D6"), (.74, .80, "#F6EDDC")):
        kit.cutout(circle(.045, 10), .02, 0, colour, PAPER, place=at(x, DEPTH - .02, z))
        kit.box((x + .04, DEPTH - .02, z + .08), (.014, .016, .17), .004, colour, PAPER)
    oval(kit, "#7C6DB8", CREAM)


def velvet(kit):
    for i in range(5):
        x = -.78 + i * .39
        kit.cutout([(np.cos(t) * .20, np.sin(t) * .17) for t in np.linspace(np.pi, 2 * np.pi, 9)], .04, 0, "#D9778C",
                   FELT,
                   place=at(x, .03, HEIGHT - .01))
    for side in (-1, 1):
        for i in range(3):
            kit.tube([(side * (.93 - i * .06), .05, HEIGHT), (side * (.95 - i * .035), .05, .50),
                      (side * (.93 - i * .06), .05,
                       .02)], .036, 6, "#C9647F" if i % 2 else "#DB8095", FELT, smooth=0, caps=False)
    block(kit, -.52, DEPTH - .09, 0, .50, .16, .46, CREAM)
    block(kit, -.52, DEPTH - .18, 0, .30, .02, .32, "#FF9E62", GLOW, .01)
    block(kit, -.52, DEPTH - .11, .46, .58, .22, .04, GOLD)
    for i, colour in enumerate(("#9BE3C8", "#C3A0FF", "#FFC873", "#FF94B4")):
        kit.turned([(.03, 0), (.038, .04), (.012, .08), (.012, .11), (0, .11)], 7, 0, colour, GLOW,
                   place=at(-.70 + i * .12, DEPTH - .12, .50))
    kit.turned([(.06, 0), (.13, .06), (.13, .14), (.10, .18), (.12, .20), (.10, .21), (0, .20)], 12, 0, "#8A4F72",
               GLAZE,
               place=at(-.52, .58))
    kit.turned([(.095, .215), (0, .225)], 10, 0, "#8FE8B8", GLOW, place=at(-.52, .58))
    kit.cutout(heart(.48, 18), .06, 0, "#CF6C85", FELT, place=at(.14, DEPTH - .05, .44))
    block(kit, .14, .68, .05, .40, .50, .13, CREAM, FELT, .03)
    block(kit, .14, .58, .13, .42, .34, .08, "#EE9FAC", FELT, .03)
    block(kit, .68, DEPTH - .12, .22, .42, .20, .04, CREAM)
    for side in (-1, 1):
        block(kit, .68 + side * .14, DEPTH - .12, 0, .11, .18, .22, "#EFA3AF")
    kit.cutout(heart(.34, 16), .03, 0, GOLD, GLAZE, place=at(.68, DEPTH - .06, .46))
    kit.cutout(heart(.26, 16), .03, 0, "#D5EEF3", GLOW, place=at(.68, DEPTH - .07, .465))
    oval(kit, "#C9647F", CREAM)


def hangout(kit):
    for i in range(12):
        t = np.linspace(i + .08, i + .92, 3) * np.pi / 6
        ray = [(np.cos(a) * r, np.sin(a) * r) for a,
               r in ((t[0], .12), (t[0], .31), (t[1], .31), (t[2], .31), (t[2], .12))]
        kit.cutout(ray, .02, 0, (CORAL, MUSTARD, "#F2A65A")[i % 3], PAPER, place=at(-.02, DEPTH - .015, .72))
    disc(kit, -.02, .72, .09, "#FFE9A8")
    block(kit, -.66, DEPTH - .03, 0, .52, .06, .96, "#DE7B4C")
    for side in (-1, 1):
        block(kit, -.66 + side * .105, DEPTH - .07, .02, .19, .03, .86, "#6FB3AC")
        block(kit, -.66 + side * .105, DEPTH - .09, .48, .12, .02, .32, "#FFE2A0", GLOW, .008)
    block(kit, .64, DEPTH - .03, 0, .58, .06, .94, "#5F9C9A")
    for i in range(6):
        kit.tube([(.44 + i * .08, DEPTH - .08, .88), (.44 + i * .08, DEPTH - .08, .03)], .042, 6,
                 CORAL if i % 2 else "#D2604A", FELT, smooth=0)
    for i in range(5):
        disc(kit, .40 + i * .12, .91, .022, "#FFF0B0", y=DEPTH - .07)
    block(kit, .64, .50, 0, .40, .60, .06, CREAM)
    for row in range(2):
        for i in range(4):
            kit.box((-.42 + i * .20, .24 + row * .17, .012), (.19, .16, .024), .006,
                    ("#FF9F8A", "#FFD36B", "#8FE0C8", "#A9B8FF")[(i + row * 2) % 4], GLOW)
    kit.turned([(0, -.10), (.07, -.07), (.10, 0), (.07, .07), (0, .10)], 10, 0, "#E9F3F8", GLOW,
               place=at(-.12, .22, HEIGHT - .36))
    for i in range(9):
        kit.turned([(0, -.05), (.022, -.03), (.01, 0)], 6, 0, (CORAL, "#FFD36B", "#8FE0C8")[i % 3], GLOW,
                   place=at(-.84 + i * .21, .05, HEIGHT - .03 - .06 * np.sin(i * np.pi / 8)))


def workshop(kit):
    block(kit, 0, DEPTH - .01, 0, 1.9, .02, .34, "#7FBFC4", FELT)
    for x, z, size, colour in ((-.74, .94, .17, MUSTARD), (-.48, .84, .11, "#E39A6A")):
        kit.cutout(cog(size, 9), .04, 0, colour, GLAZE, place=at(x, DEPTH - .03, z))
        disc(kit, x, z, size * .4, CREAM, GLAZE, y=DEPTH - .055)
    kit.cutout(arch(.42, .46, .66), .08, 0, "#6DB3B6", GLAZE,
               place=at(-.60, DEPTH - .08, .02))
    kit.cutout(arch(.32, .42, .59), .04, 0, CREAM, FELT,
               place=at(-.60, DEPTH - .13, .04))
    disc(kit, -.60, .74, .04, "#8FE8B8", y=DEPTH - .10)
    disc(kit, -.06, .80, .12, "#8FA6DA")
    kit.ring((-.06, DEPTH - .04, .80), .13, .025, 14, 6, "#E39A6A", GLAZE)
    block(kit, .50, DEPTH - .02, .56, .66, .03, .36, HONEY)
    block(kit, .50, DEPTH - .035, .59, .58, .02, .30, "#F6E3BC", PAPER, .004)
    for i, tall in enumerate((.20, .16, .22, .14)):
        block(kit, .30 + i * .135, DEPTH - .05, .64, .035, .01, tall, "#D98C5C", PAPER, .004)
    block(kit, .50, DEPTH - .17, .26, .62, .26, .05, HONEY)
    for side in (-1, 1):
        block(kit, .50 + side * .26, DEPTH - .17, 0, .05, .20, .26, "#E39A6A")
    block(kit, .64, DEPTH - .17, .12, .24, .20, .13, CORAL)
    kit.tube([(-.95, DEPTH - .06, 1.14), (.86, DEPTH - .06, 1.14), (.90, DEPTH - .06, 1.10), (.90, DEPTH - .06, 0)],
             .03, 6,
             "#E39A6A", GLAZE, smooth=0)
    oval(kit, "#E39A6A", CREAM)
