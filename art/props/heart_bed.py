"""The hare's bed: a padded heart at its head, a quilt that turns back."""
import numpy as np
from studio.materials import FELT, GLAZE
from studio.models import model, prop
from studio.tile_picture import SLANTED
from studio.wood import Kit, at, heart

ROSE, DEEP, IVORY, GOLD = "#EE9FAC", "#CF6C85", "#FFF3EA", "#EFBF62"
WIDTH, LENGTH = .72, 1.12


@prop(view=SLANTED)
def heart_bed():
    kit = Kit()
    kit.box((0, 0, .14), (WIDTH, LENGTH, .13), .03, IVORY, GLAZE)
    for y, height in ((LENGTH / 2, .56), (-LENGTH / 2, .36)):
        kit.box((0, y, height / 2 + .01), (WIDTH, .05, height - .14), .02, IVORY, GLAZE)
        for side in (-1, 1):
            post = [(.024, 0), (.030, height - .05), (.018, height - .03), (.042, height), (.032, height + .034),
                    (0, height + .046)]
            kit.turned(post, 9, 0, GOLD, GLAZE, place=at(side * WIDTH / 2, y))
    kit.cutout(heart(.18, 20), .024, 0, DEEP, FELT, place=at(0, -LENGTH / 2 - .028, .195), glued=True)
    kit.box((0, 0, .235), (WIDTH - .05, LENGTH - .06, .10), .04, "#FFFBF5", FELT)
    kit.stuffed(heart(.66, 40), .13, DEEP, FELT, place=at(0, LENGTH / 2 - .03, .58))
    kit.box((0, .36, .325), (.50, .25, .12), .058, IVORY, FELT, steps=1)
    body = kit.build("HeartBed")
    quilt = Kit()
    quilt.box((0, -.18, .260), (WIDTH + .03, .70, .15), .05, ROSE, FELT, steps=1)
    quilt.box((0, .15, .275), (WIDTH + .05, .13, .15), .05, IVORY, FELT, steps=1)
    quilt.cutout(heart(.30, 18), .02, 0, DEEP, FELT, place=at(0, -.20, .332, turn_x=-90), glued=True)
    return [body, quilt.build("Quilt", floor=False, pivot=(0, -.18, .285), parent=body)]


@model
def cover():
    """The quilt over whoever sleeps there: from the belly to over the toes, with both arms out."""
    kit = Kit()
    part, along = np.meshgrid(np.linspace(-1, 1, 25), np.linspace(-.16, -.57, 17))
    across = part * np.interp(along, (-.45, -.25), (.335, .30))
    body = np.interp(along, (-.57, -.555, -.53, -.48, -.42, -.33, -.16), (0, .12, .22, .285, .285, .225, .215))
    toes = .025 * np.exp(-((np.abs(across) - .115) / .05)**2 - ((along + .45) / .05)**2)
    height = .330 + (body + toes) * (1 - np.abs(part)**4)
    kit.sheet(np.stack([across, along, height], 2), ROSE, FELT)
    kit.tube(np.stack([across[0], along[0], height[0] + .004], 1), .026, 6, IVORY, FELT, smooth=0)
    kit.cutout(heart(.15, 18), .022, 0, DEEP, FELT, place=at(0, -.556, .465, turn_x=-11), glued=True)
    return [kit.build("Cover", floor=False)]
