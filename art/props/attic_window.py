"""The attic's round window: the moon, and two leaves that open into the room. It hangs on the wall."""
import numpy as np
from studio.materials import CLEAR_GLASS, GLAZE, GLOW
from studio.models import prop
from studio.wood import Kit, at, circle, star

RADIUS, MIDDLE = .38, .43                   # above its lower edge
FRAME, LEAF, NIGHT = "#E9D3B4", "#F6E6C6", "#5468A8"


@prop
def attic_window():
    kit = Kit()
    kit.cutout(circle(RADIUS, 28), .010, 0, NIGHT, GLOW, place=at(z=MIDDLE), glued=True)
    kit.cutout(circle(.115, 24), .006, 0, "#FFF0B8", GLOW, place=at(.165, -.004, MIDDLE + .165), glued=True)  # in one pane
    kit.cutout(circle(.095, 24), .006, 0, NIGHT, GLOW, place=at(.212, -.006, MIDDLE + .190), glued=True)
    for x, z, size in ((-.22, .16, .07), (-.16, -.14, .05), (.22, -.08, .06), (-.09, .27, .045), (.06, -.24, .045)):
        kit.cutout(star(size), .005, 0, "#FFF6D6", GLOW, place=at(x, -.005, MIDDLE + z), glued=True)
    kit.ring((0, -.012, MIDDLE), RADIUS + .01, .045, 38, 6, colour=FRAME)
    body = kit.build("AtticWindow", floor=False)
    return [body, leaf("LeafLeft", body, -1), leaf("LeafRight", body, 1)]


def leaf(name, body, side):
    """Half a wheel of wood with its panes."""
    kit, y, radius = Kit(), -.040, RADIUS - .035
    rim = [(side * (.016 + (radius - .016) * np.sin(t)), radius * np.cos(t)) for t in np.linspace(0, np.pi, 15)]
    kit.tube([(x, y, MIDDLE + z) for x, z in rim + rim[:1]], .016, 5, LEAF, GLAZE, smooth=0)
    kit.tube([(side * .016, y, MIDDLE), (side * radius, y, MIDDLE)], .012, 5, LEAF, GLAZE, smooth=0)
    kit.cutout(rim if side < 0 else rim[::-1], .004, 0, "#DCE9F6", CLEAR_GLASS, place=at(y=y, z=MIDDLE))
    kit.turned([(.010, 0), (.020, .012), (.016, .026), (0, .030)], 9, 0, "#E7A04A", GLAZE,
               place=at(side * .020, y - .012, MIDDLE - .06, turn_x=90))
    return kit.build(name, floor=False, pivot=(side * radius, y, MIDDLE), parent=body)
