"""A breakfast mug: cream glaze, a coral band with dots. Full to the brim, it wears a crown of cream."""
import numpy as np

from studio.colours import CORAL, rgb
from studio.materials import GLAZE
from studio.models import prop
from studio.wood import Kit, at

from props.crockery import drink

CREAM_GLAZE = "#F7EDDC"


@prop(without=["Liquid", "Cream"])
def mug():
    kit = Kit()
    outside = [(0, .006), (.050, .006), (.053, 0), (.068, 0), (.076, .030), (.079, .150), (.074, .153)]
    kit.turned(outside + [(.070, .148)], 20, radius=.008, steps=1, colour=CREAM_GLAZE, material=GLAZE)
    depths = [(.070, .148), (.0696, .139), (.0690, .124), (.0680, .100), (.066, .030), (0, .022)]
    shades = ["#EADCC9", "#C9B5A8", "#9A8684", "#74646C", "#5F535D", "#5F535D"]   # all cream, it would look full of milk
    kit.turned(depths, 20, colour=np.repeat([rgb(shade) for shade in shades], 21, axis=0), material=GLAZE)
    kit.turned([(.074, .046), (.0822, .052), (.0835, .092), (.075, .098)], 20, colour=CORAL, material=GLAZE)
    handle = [(.073, 0, .122), (.120, 0, .128), (.136, 0, .084), (.114, 0, .042), (.072, 0, .046)]
    kit.tube(handle, .0125, 7, colour=CREAM_GLAZE, material=GLAZE, smooth=3, caps=False)
    for i in range(8):
        around = at(turn_z=i * 45 + 22.5) @ at(x=.0832, z=.072, turn_y=90)
        kit.turned([(.0095, 0), (.0055, .0034), (0, .0042)], 8, colour="#FFF9EC", material=GLAZE, place=around)
    body = kit.build("Mug")
    cream = Kit()
    crown = [(.062, .140), (.073, .154), (.056, .169), (.058, .179), (.038, .192), (.038, .201), (.015, .214), (0, .231)]
    cream.turned(crown, 14, colour="#FFF8EA", material=GLAZE)
    cream.turned([(0, -.016), (.014, -.008), (.014, .008), (0, .015)], 8, colour=CORAL, material=GLAZE,
                 place=at(.026, -.030, .203))
    return [body, drink(body, [(.0640, .022), (.0680, .138)], sides=20),
            cream.build("Cream", floor=False, pivot=(0, 0, .140), parent=body)]
