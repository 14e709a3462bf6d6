"""A toy of the sample packs: a wooden bean, half rose, half cream."""
from studio.colours import CREAM, ROSE
from studio.models import model
from studio.wood import Kit


@model
def capsule():
    kit = Kit()
    kit.turned([(0, 0), (.10, .01), (.15, .06), (.16, .12), (.16, .25)], radius=.03, colour=ROSE)
    kit.turned([(.16, .25), (.16, .38), (.15, .44), (.10, .49), (0, .50)], radius=.03, colour=CREAM)
    return [kit.build("Capsule")]
