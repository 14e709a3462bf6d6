"""The hare's bed: a padded heart at its head, a quilt that turns back."""
from studio.materials import FELT, GLAZE
from studio.models import prop
from studio.wood import Kit, at, heart

ROSE, DEEP, IVORY, GOLD = "#EE9FAC", "#CF6C85", "#FFF3EA", "#EFBF62"
WIDTH, LENGTH = .74, .92


@prop
def heart_bed():
    kit = Kit()
    kit.box((0, 0, .14), (WIDTH, LENGTH, .13), .04, IVORY, GLAZE, steps=1)
    for x in (-1, 1):
        for y in (-1, 1):
            kit.turned([(0, 0), (.028, 0), (.042, .05), (.03, .09)], 8, 0, GOLD, GLAZE, place=at(x * .30, y * .38))
    kit.box((0, -.01, .235), (WIDTH - .05, LENGTH - .06, .10), .045, "#FFFBF5", FELT, steps=1)
    kit.cutout(heart(.92, 24), .09, .022, DEEP, FELT, place=at(0, LENGTH / 2 - .03, .56))
    kit.cutout(heart(.74, 24), .09, .018, ROSE, FELT, place=at(0, LENGTH / 2 - .055, .565), glued=True)
    for side in (-1, 1):
        kit.box((side * .16, .25, .32), (.28, .20, .11), .05, IVORY, FELT, steps=1)
    body = kit.build("HeartBed")
    quilt = Kit()
    quilt.box((0, -.15, .285), (WIDTH + .01, .62, .10), .045, ROSE, FELT, steps=1)
    quilt.box((0, .15, .30), (WIDTH + .02, .11, .09), .04, IVORY, FELT, steps=1)
    quilt.cutout(heart(.30, 14), .02, .008, DEEP, FELT, place=at(0, -.16, .338, turn_x=-90), glued=True)
    return [body, quilt.build("Quilt", floor=False, pivot=(0, -.15, .285), parent=body)]
