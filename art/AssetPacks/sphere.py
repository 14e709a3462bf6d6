"""A toy of the sample packs: a wooden ball with a belt."""
import numpy as np
from studio.colours import CREAM, HONEY
from studio.models import model
from studio.wood import Kit


@model
def sphere():
    kit = Kit()
    angles = np.linspace(-90, 90, 19)
    kit.turned([(.18 * np.cos(np.radians(a)), .18 + .18 * np.sin(np.radians(a))) for a in angles], colour=HONEY)
    kit.turned([(.17, .16), (.186, .16), (.186, .20), (.17, .20)], radius=.008, colour=CREAM)
    return [kit.build("Sphere")]
