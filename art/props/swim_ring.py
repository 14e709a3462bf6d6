"""A duck to swim in."""
import numpy as np
from studio.colours import CORAL, CREAM
from studio.materials import GLAZE, RUBBER
from studio.models import prop
from studio.wood import Kit, at, curve


@prop
def swim_ring():
    kit, radius, thick, yellow = Kit(), .084, .036, "#F9CF4A"
    for i in range(8):
        t = np.radians(np.linspace(i * 45, i * 45 + 45, 5))
        kit.tube(np.stack([np.cos(t) * radius, np.sin(t) * radius, np.full(5, thick)], 1), thick, 11,
                 (yellow, CREAM)[i % 2], RUBBER, smooth=0, caps=False)
    with kit.placed(at(0, -.086, .056, scale=.80)):
        kit.tube([(0, 0, 0), (0, -.006, .060)], .036, 10, yellow, RUBBER, smooth=0)
        kit.turned(curve([(0, -.050), (.038, -.036), (.052, 0), (.038, .036), (0, .050)], 2), 14, 0, yellow, RUBBER,
                   place=at(0, -.010, .098))
        kit.turned([(.024, 0), (.019, .022), (0, .036)], 11, 0, CORAL, GLAZE, squash=1,
                   place=at(0, -.052, .088, turn_x=90, scale=(1.3, 1, .62)))
        for side in (-1, 1):
            kit.turned([(.0095, 0), (.007, .004), (0, .005)], 9, 0, "#4A3438", GLAZE,
                       place=at(side * .026, -.052, .112, turn_x=76, turn_z=side * 26))
    return [kit.build("SwimRing")]
