"""The hare's bed: a padded heart at its head, a quilt that turns back."""
from studio.materials import FELT, GLAZE
from studio.models import prop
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
    kit.box((0, 0, .235), (WIDTH - .05, LENGTH - .06, .10), .04, "#FFFBF5", FELT)
    kit.stuffed(heart(.66, 40), .13, DEEP, FELT, place=at(0, LENGTH / 2 - .03, .58))
    kit.box((0, .36, .325), (.50, .25, .12), .058, IVORY, FELT, steps=1)
    body = kit.build("HeartBed")
    quilt = Kit()
    quilt.box((0, -.18, .260), (WIDTH + .03, .70, .15), .05, ROSE, FELT, steps=1)
    quilt.box((0, .15, .275), (WIDTH + .05, .13, .15), .05, IVORY, FELT, steps=1)
    quilt.cutout(heart(.30, 22), .02, 0, DEEP, FELT, place=at(0, -.20, .332, turn_x=-90), glued=True)
    return [body, quilt.build("Quilt", floor=False, pivot=(0, -.18, .285), parent=body)]
