"""The desk of the study, with a drawer that pulls out and a little lamp place."""
from studio.colours import CORAL, HONEY, MUSTARD, WALNUT
from studio.materials import FELT, GLAZE
from studio.models import prop
from studio.wood import Kit, at

TOP, WIDTH, DEPTH = .50, .86, .46


@prop
def desk():
    kit = Kit()
    kit.box((0, 0, TOP - .02), (WIDTH, DEPTH, .05), .022, HONEY, steps=1)
    kit.box((0, -.01, TOP + .007), (.46, .30, .010), .004, "#8FB39A", FELT)
    for side in (-1, 1):
        kit.box((side * (WIDTH / 2 - .06), 0, .02), (.08, DEPTH - .02, .05), .02, WALNUT, steps=1)
        kit.box((side * (WIDTH / 2 - .06), .02, TOP / 2), (.055, DEPTH - .14, TOP - .06), .018, HONEY)
    kit.box((0, .14, .30), (WIDTH - .14, .03, .26), .010, WALNUT)
    kit.box((0, DEPTH / 2 - .06, TOP + .10), (WIDTH - .04, .10, .03), .012, HONEY)
    for x in (-.37, .37):
        kit.box((x, DEPTH / 2 - .06, TOP + .05), (.03, .10, .09), .010, HONEY)
    for side in (-1, 1):
        kit.box((side * .245, -DEPTH / 2 + .035, .36), (.16, .03, .19), .010, HONEY)
    body = kit.build("Desk")
    drawer = Kit()
    y = -DEPTH / 2 + .02
    drawer.box((0, y, .36), (.32, .03, .18), .013, CORAL, steps=1)
    drawer.box((0, y + .13, .275), (.29, .24, .014), .004, HONEY)
    for side in (-1, 1):
        drawer.box((side * .14, y + .13, .305), (.014, .24, .07), .004, HONEY)
    drawer.turned([(0, 0), (.014, 0), (.028, .018), (.022, .034), (0, .04)], 10, .004, MUSTARD, GLAZE, steps=1,
                  place=at(0, y - .012, .36, turn_x=90))
    return [body, drawer.build("Drawer", floor=False, pivot=(0, y, .39), parent=body)]
