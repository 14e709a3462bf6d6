"""A paper cup with a lid and a straw. A larger one stands on the soda machine, as its sign."""
from studio.colours import BERRY, CREAM, MINT
from studio.materials import GLAZE, PAPER
from studio.models import prop
from studio.wood import Kit

from props.crockery import drink


def cup(kit):
    kit.turned([(0, 0), (.046, 0), (.050, .006), (.064, .150), (.066, .156), (.061, .155), (.047, .012), (0, .010)], 22,
               0, BERRY, PAPER)
    kit.turned([(.0555, .055), (.0570, .058), (.0608, .100), (.0600, .103)], 22, 0, "#FFF6E6", PAPER)


def lid(kit):
    kit.turned([(.070, .148), (.071, .160), (.060, .168), (.058, .176), (0, .178)], 22, 0, CREAM, GLAZE)
    kit.tube([(.010, 0, .170), (.014, 0, .222), (.050, 0, .244)], .0078, 6, MINT, GLAZE, smooth=0)


@prop(without=["Liquid"])
def soda_cup():
    kit, top = Kit(), Kit()
    cup(kit)
    body = kit.build("SodaCup")
    lid(top)
    return [body, drink(body, [(.0465, .013), (.0595, .146)], sides=22),
            top.build("Lid", floor=False, pivot=(0, 0, .148), parent=body)]
