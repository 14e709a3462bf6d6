"""The owl's bed: a nest woven of branches, with a feather bed inside."""
import numpy as np
from studio.materials import FELT, WOOD
from studio.models import prop
from studio.wood import Kit, at

TWIGS = ("#B98E68", "#C9A076", "#A87C58")


@prop
def nest_bed():
    kit, random = Kit(seed=3), np.random.default_rng(8)
    kit.turned([(0, .03), (.34, .04), (.43, .12), (.43, .22), (.36, .24), (0, .22)], 18, 0, "#A07652", squash=.62)
    for i in range(11):                                        # arcs of branches, each a little askew
        start, length = random.random() * 6.283, 1.5 + random.random()
        radius, z, lean = .44 + .02 * random.normal(), .08 + .024 * i, random.normal() * .018
        arc = [(np.cos(t) * radius, np.sin(t) * radius * .62, z + lean * np.sin(2 * t)) for t in np.linspace(start, start + length, 6)]
        kit.tube(arc, .032, 5, TWIGS[i % 3], smooth=0)
    kit.turned([(.38, .22), (.40, .30), (.34, .365), (.20, .39), (0, .395)], 18, 0, "#F1E6F7", FELT, squash=.60)
    kit.turned([(0, -.05), (.13, -.045), (.17, 0), (.13, .045), (0, .05)], 12, .02, "#8E7CC6", FELT, steps=1, squash=.66, place=at(-.19, .04, .42, turn_y=-10))
    return [kit.build("NestBed")]
