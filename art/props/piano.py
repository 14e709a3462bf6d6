"""The owl's little piano: seven keys in the colours of the rainbow, each a node of its own."""
from studio.materials import GLAZE
from studio.models import prop
from studio.wood import Kit, at

CASE, LIGHT, GOLD, IVORY = "#9A6444", "#C48B58", "#F3C46B", "#FFF6E6"
INK = "#5A4048"              # no shade of the case, or paint would cover the notes
KEYS = ("#F08A8A", "#F5AE6B", "#F5D26B", "#9FD18B", "#7FCDC4", "#84B4EA", "#A79BE8")
WIDTH, HEIGHT = .92, .92


@prop
def piano():
    kit = Kit()
    kit.box((0, .10, HEIGHT / 2 + .01), (WIDTH - .04, .20, HEIGHT - .04), .03, CASE, GLAZE, steps=1)
    kit.box((0, .09, HEIGHT), (WIDTH + .03, .25, .05), .022, LIGHT, GLAZE, steps=1)
    kit.box((0, -.08, .425), (WIDTH - .02, .28, .06), .02, LIGHT, GLAZE, steps=1)
    for side in (-1, 1):
        kit.box((side * (WIDTH / 2 - .035), -.08, .48), (.07, .28, .14), .025, LIGHT, GLAZE)
        kit.turned([(0, 0), (.032, 0), (.024, .05), (.042, .30), (.03, .40), (0, .40)], 10, .01, GOLD, GLAZE, steps=1,
                   place=at(side * (WIDTH / 2 - .06), -.17))
    kit.box((0, -.005, .72), (.50, .02, .26), .009, LIGHT, GLAZE)
    kit.box((0, -.022, .73), (.30, .012, .20), .004, IVORY, GLAZE)
    for dx, dz in ((-.07, .02), (.0, .05), (.07, -.01)):                       # three notes on the sheet
        kit.turned([(.020, 0), (.014, .008), (0, .010)], 9, 0, INK, GLAZE, place=at(dx, -.027, .70 + dz, turn_x=90))
        kit.box((dx + .016, -.030, .73 + dz), (.007, .006, .065), .002, INK, GLAZE)
    kit.box((0, -.025, .598), (.52, .05, .02), .008, GOLD, GLAZE)
    body = kit.build("Piano")
    things = [body]
    step = (WIDTH - .16) / len(KEYS)
    for i, colour in enumerate(KEYS):
        key, x = Kit(), -(WIDTH - .16) / 2 + (i + .5) * step
        key.box((x, -.115, .475), (step - .008, .19, .05), .012, colour, GLAZE)
        things.append(key.build(f"Key{i + 1}", floor=False, pivot=(x, -.02, .46), parent=body))
    return things
