"""Sixteen lights under a dancer's feet. Lights1 to Lights4 are four tiles each: they shine in turns."""
from studio.materials import GLAZE, GLOW
from studio.models import prop
from studio.tile_picture import ABOVE
from studio.wood import Kit

COLOURS = ("#FF8577", "#FFC94F", "#67D9B8", "#8FA2FF")
WIDTH, DEPTH, TILE = 1.44, .88, (.33, .19)


@prop(view=ABOVE)
def dance_floor():
    kit = Kit()
    kit.box((0, 0, .015), (WIDTH, DEPTH, .03), .014, "#FFF1D6", GLAZE, steps=1)
    body = kit.build("DanceFloor")
    things = [body]
    for group, colour in enumerate(COLOURS):
        lights = Kit()
        for row in range(4):
            column = (group + row * 2 + row // 2) % 4
            lights.box(((column - 1.5) * .345, (row - 1.5) * .205, .031), (*TILE, .012), .010, colour, GLOW)
        things.append(lights.build(f"Lights{group + 1}", floor=False, parent=body))
    return things
