"""The hare's room: rose velvet before cool paper, and drapery. The cauldron stands before the hearth on the left, the bed below the
crown in the middle, the vanity on the right."""
import numpy as np
from studio.colours import rgb
from studio.materials import FELT, GLAZE, GLOW, PAPER
from studio.models import model
from studio.rooms import DEPTH, HEIGHT, SIDE, drape, furniture, lay, rug, shell
from studio.wood import Kit, at, heart

ROSE, DEEP, GOLD, IVORY = "#E58FA0", "#C9647F", "#EFBF62", "#FBE9DF"
SEA, FOAM = "#5E9DA6", "#8CC2C6"            # behind her, where rose would hide her


@furniture
def places():
    return {"Cauldron": ("cauldron/cauldron", -1.28, 1.36), "HeartBed": ("heart_bed/heart_bed", .16, 1.27),
            "Vanity": ("vanity/vanity", 1.40, 1.74)}


@model
def velvet():
    lay("velvetine_wallpaper", "plain_dorm")
    kit = Kit(seed=11, front_only=True)
    shell(kit, panelling="#9CC5CB", panel_height=.52, rail=IVORY, ceiling="#FBE3DF")
    hearth(kit, -1.28)
    crown(kit, .16)
    pelmet(kit)
    for side in (-1, 1):
        drape(kit, side * (SIDE - .18), .10, HEIGHT - .10, .30, 2.29, DEEP, ROSE, tied=-side)
    with kit.flat():
        kit.cutout(heart(.36, 28), .05, .010, DEEP, FELT, place=at(1.40, DEPTH - .03, 1.86))
        kit.cutout(heart(.25, 28), .05, .008, ROSE, FELT, place=at(1.40, DEPTH - .045, 1.86))
    rug(kit, 0, .66, 1.7, .80, (DEEP, IVORY, ROSE, GOLD), 26)
    lamps = [((0, .85, 2.0), "#FFD9A8", .55, .9), ((-1.28, DEPTH - .30, .35), "#FFA070", .9, .5),
             ((1.4, 1.2, 1.6), "#FFE0D0", .2, .8)]
    return [kit.build_room("Velvet", lamps=lamps, sky="#FBF0F0", shade="#5F7384")]


def hearth(kit, x):
    """A fireplace, whose flames rise behind the cauldron."""
    y, width, height = DEPTH - .14, 1.06, .98
    for side in (-1, 1):
        kit.box((x + side * (width / 2 - .11), y, height / 2), (.22, .28, height), .05, IVORY, GLAZE, steps=2,
                cut_every=.25)
    kit.box((x, y, height - .10), (width, .28, .24), .05, IVORY, GLAZE, steps=2, cut_every=.2)
    kit.box((x, DEPTH - .03, .42), (width - .3, .02, .8), .005, "#7A3F52", cut_every=.15)
    kit.box((x, y - .06, height + .03), (width + .16, .44, .07), .03, GOLD, steps=2, cut_every=.2)
    kit.cutout(heart(.15), .03, .012, DEEP, GLAZE, place=at(x, y - .15, height - .10))
    t = np.linspace(0, 1, 11)                                                             # flames, their tips bent by the draught
    for side, lean, size, colours in ((-.16, -4, .54, ("#FF8F5A", "#FFC46B")), (.17, 5, .50, ("#FF8F5A", "#FFC46B")),
                                      (0, 0, .64, ("#FFA95F", "#FFE08A"))):
        for inner, colour in enumerate(colours):
            height = size * (1 - .24 * inner)
            wide = (.115 - .035 * inner) * np.sin(np.pi * t**.62)
            bend = .045 * np.sin(2.2 * np.pi * t) * t * np.sign(side + .01)
            flame = np.concatenate([np.stack([bend + wide, t * height], 1),
                                    np.stack([bend - wide, t * height], 1)[-2:0:-1]])
            kit.cutout(flame, .012, .003, colour, GLOW,
                       place=at(x + side, y + .06 - .03 * (side == 0) - .012 * inner, .07, turn_y=lean))
    for side in (-1, 1):
        kit.tube([(x - .24, y - .02 + side * .02, .04 + .02 * side), (x + .24, y - .02 - side * .02, .05 - .01 * side)],
                 .035, 8, "#A36A55", smooth=0)
    kit.box((x, y + .11, 1.85), (.44, .05, .54), .02, GOLD, steps=1)                      # a carrot in a golden frame
    kit.box((x, y + .08, 1.85), (.35, .01, .45), .003, "#FCEBD8", PAPER)
    with kit.placed(at(x - .010, y + .066, 1.830, turn_y=14)):
        right = [(.012, -.178), (.030, -.120), (.052, -.040), (.066, .030), (.060, .062), (.036, .080)]
        for lean in (-34, 0, 34):
            kit.cutout([(-.014, 0), (.014, 0), (.030, .055), (.026, .090), (0, .118), (-.026, .090), (-.030, .055)], 0, 0,
                       "#8DB886" if lean else "#76A873", FELT, place=at(0, .004, .070, turn_y=lean))
        kit.cutout([(-x, z) for x, z in right] + right[::-1], .010, 0, "#F0915A", FELT)
        for left, far, z in ((-.058, -.014, .020), (.010, .048, -.024), (-.034, -.004, -.070)):
            kit.cutout([(left, z - .004), (far, z - .003), (far, z + .003), (left, z + .004)], 0, 0, "#CF6F42", FELT,
                       place=at(0, -.0062, 0))


def pelmet(kit, y=.05, bows=5):
    """Swags of velvet along the ceiling's front."""
    width = 2 * SIDE / bows
    for i in range(bows):
        x = -SIDE + (i + .5) * width
        columns, rows = 13, 6
        u, v = np.meshgrid(np.linspace(-1, 1, columns), np.linspace(0, 1, rows))
        drop = .05 + .21 * (1 - u**2)
        depth = y - .05 * np.sin(np.pi * v)**2 * (1 - u**2) - .012 * np.cos(v * 4 * np.pi)
        fold = (.5 + .5 * np.cos(v.ravel() * 4 * np.pi))[:, None]
        kit.sheet(np.stack([x + u * width / 2, depth, HEIGHT - .01 - v * drop], -1),
                  fold * rgb(ROSE) + (1 - fold) * rgb(DEEP))
        edge = [(x + t * width / 2, y - .015, HEIGHT - .01 - (.05 + .21 * (1 - t * t))) for t in np.linspace(-1, 1, columns)]
        kit.tube(edge, .012, 5, GOLD, FELT, smooth=0)
    for i in range(bows + 1):
        x = np.clip(-SIDE + i * width, -SIDE + .03, SIDE - .03)
        kit.turned([(0, -.10), (.028, -.08), (.018, -.02), (.026, 0), (0, .02)], 8, .005, GOLD, FELT, steps=1,
                   place=at(x, y - .03, HEIGHT - .07))


def crown(kit, x, z=1.94):
    """A golden crown from which the bed's curtains fall."""
    y = DEPTH - .16
    for side in (-1, 1):
        drape(kit, x + side * .26, y + .04, z, .46, 1.50, SEA, FOAM, tied=side, pleats=6)
    kit.turned([(.48, -.03), (.52, 0), (.52, .08), (.48, .10), (0, .10)], 30, .012, GOLD, GLAZE, steps=1, squash=.28,
               place=at(x, y, z))
    for i in range(9):
        t = np.pi * (1 + i / 8)
        kit.turned([(0, 0), (.050, .0), (.014, .09), (.034, .115), (0, .155)], 8, .008, GOLD, GLAZE, steps=1,
                   place=at(x + np.cos(t) * .48, y + np.sin(t) * .135, z + .09))

