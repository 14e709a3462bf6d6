"""A toy of the sample packs: a wooden drum with two painted hoops."""
from studio.colours import CREAM, MINT
from studio.models import model
from studio.wood import Kit


@model
def cylinder():
    kit = Kit()
    kit.turned([(0, 0), (.18, 0), (.18, .36), (0, .36)], radius=.02, colour=MINT)
    for height in (.05, .27):
        kit.turned([(.17, height), (.19, height), (.19, height + .04), (.17, height + .04)], radius=.01, colour=CREAM)
    return [kit.build("Cylinder")]
