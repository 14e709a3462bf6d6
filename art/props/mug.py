"""A breakfast mug: cream glaze, a coral band with dots."""
from studio.colours import CORAL
from studio.materials import GLAZE
from studio.models import prop
from studio.wood import Kit, at

from props.crockery import drink

CREAM_GLAZE = "#F7EDDC"


@prop(without=["Liquid"])
def mug():
    kit = Kit()
    outside = [(0, .006), (.050, .006), (.053, 0), (.068, 0), (.076, .030), (.079, .150), (.074, .153)]
    inside = [(.070, .148), (.066, .028), (0, .020)]
    kit.turned(outside + inside, 20, radius=.008, steps=1, colour=CREAM_GLAZE, material=GLAZE)
    kit.turned([(.074, .046), (.0822, .052), (.0835, .092), (.075, .098)], 20, colour=CORAL, material=GLAZE)
    handle = [(.073, 0, .122), (.120, 0, .128), (.136, 0, .084), (.114, 0, .042), (.072, 0, .046)]
    kit.tube(handle, .0125, 7, colour=CREAM_GLAZE, material=GLAZE, smooth=3, caps=False)
    for i in range(8):
        around = at(turn_z=i * 45 + 22.5) @ at(x=.0832, z=.072, turn_y=90)
        kit.turned([(.0095, 0), (.0055, .0034), (0, .0042)], 8, colour="#FFF9EC", material=GLAZE, place=around)
    body = kit.build("Mug")
    return [body, drink(body, [(.0640, .022), (.0680, .138)], sides=20)]
