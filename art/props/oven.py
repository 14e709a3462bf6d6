"""A coral stove: two hot plates, four knobs and an oven door that folds down."""
from studio.colours import CORAL, CREAM, MUSTARD, darker, rgb
from studio.materials import GLAZE, GLOW
from studio.models import prop
from studio.wood import Kit, at

WIDTH, DEPTH, HEIGHT = 0.80, 0.56, 0.64
FRONT, PLATE = -DEPTH / 2, "#5B4A48"


@prop
def oven():
    kit = Kit()
    for side in (-1, 1):
        kit.box((side * (WIDTH / 2 - .05), 0, HEIGHT / 2), (.10, DEPTH, HEIGHT - .02), .03, CORAL, GLAZE)
    kit.box((0, 0, .05), (WIDTH - .04, DEPTH - .02, .08), .02, CORAL, GLAZE)
    kit.box((0, -.004, .545), (WIDTH, DEPTH, .17), .03, CORAL, GLAZE, steps=1)
    kit.box((0, DEPTH / 2 - .02, .28), (WIDTH - .12, .02, .40), .008, darker("#8A5A48", .2), GLAZE)
    kit.box((0, .02, .25), (WIDTH - .18, DEPTH - .10, .012), .005, "#C9B7AE", GLAZE)
    kit.box((0, 0, HEIGHT), (WIDTH + .02, DEPTH + .01, .035), .014, CREAM, GLAZE)
    kit.box((0, DEPTH / 2 - .03, HEIGHT + .10), (WIDTH, .06, .20), .025, CORAL, GLAZE)
    for x, radius in ((-.19, .115), (.19, .095)):
        kit.turned([(0, .014), (radius * .94, .014), (radius, .008), (radius * 1.05, 0)][::-1], 18, 0, PLATE, GLAZE,
                   place=at(x, -.02, HEIGHT + .016))
        kit.turned([(radius * .62, .014), (radius * .56, .019), (radius * .50, .014)], 14, 0, "#8A7671", GLAZE,
                   place=at(x, -.02, HEIGHT + .016))
    for i in range(4):
        x = -.24 + i * .16
        kit.turned([(.036, 0), (.034, .022), (.026, .030), (0, .031)], 10, 0, CREAM, GLAZE,
                   place=at(x, FRONT + .002, .555, turn_x=90))
    body = kit.build("Oven")
    return [body, *door(body)]


def door(body):
    """With a fire behind its window, which the game lights."""
    kit, fire, middle, y = Kit(), Kit(), .275, FRONT - .01
    width, height = WIDTH - .18, .38
    kit.box((0, y, middle), (width, .045, height), .022, rgb(CORAL) * .96 + .03, GLAZE, steps=1)
    kit.box((0, y - .020, middle - .03), (width - .14, .02, .22), .010, CREAM, GLAZE)
    kit.box((0, y - .026, middle - .03), (width - .20, .02, .165), .010, "#5A3A33", GLAZE)
    fire.box((0, y - .0290, middle - .03), (width - .21, .02, .155), .009, "#F0A04C", GLOW, skip="+y")
    fire.box((0, y - .0320, middle - .070), (width - .25, .02, .06), .009, "#FFD27A", GLOW, skip="+y")
    grip = height / 2 - .045
    kit.tube([(x, y - out, middle + grip) for x, out in ((-.22, .02), (-.215, .06), (.215, .06), (.22, .02))], .014, 6,
             MUSTARD, GLAZE, smooth=2)
    leaf = kit.build("Door", floor=False, pivot=(0, FRONT, middle - height / 2), parent=body)
    return leaf, fire.build("Fire", floor=False, pivot=(0, FRONT, middle), parent=leaf)
