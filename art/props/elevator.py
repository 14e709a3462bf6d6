"""The elevator: a birdcage of brass on a felt floor, with two gates that swing open."""
import numpy as np
from studio.colours import CORAL
from studio.materials import FELT, GLAZE
from studio.models import prop
from studio.wood import Kit, at, circle

BRASS, RED = "#EDBB58", "#D9705C"
RADIUS, HEIGHT, OPEN = .46, 1.42, 52                 # OPEN: half the angle that the gates close, in degrees


def around(degrees, radius=RADIUS):
    """A point on the ring; 0 is the front."""
    t = np.radians(degrees)
    return np.sin(t) * radius, -np.cos(t) * radius


def ring(kit, z, start, end, thickness, steps=12, colour=BRASS):
    kit.tube([(*around(a), z) for a in np.linspace(start, end, steps)], thickness, 4, colour, GLAZE, smooth=0,
             caps=False)


@prop
def elevator():
    kit = Kit()
    kit.turned([(0, 0), (RADIUS + .02, 0), (RADIUS + .05, .04), (RADIUS + .02, .08), (0, .08)], 20, 0, RED, GLAZE)
    kit.cutout(circle(RADIUS - .06, 20), .014, .004, "#F3D9A2", FELT, place=at(z=.084, turn_x=-90), glued=True)
    for z in (.72, HEIGHT):
        ring(kit, z, OPEN, 360 - OPEN, .020, 13)
    ring(kit, HEIGHT, -OPEN, OPEN, .024, 6)
    for degrees in np.linspace(OPEN, 360 - OPEN, 11):
        x, y = around(degrees)
        thick = .020 if abs(degrees - 180) > 127 else .012
        kit.tube([(x, y, .06), (x, y, HEIGHT)], thick, 4, BRASS, GLAZE, smooth=0, caps=False)
    for i in range(10):                               # the dome
        x, y = around(i * 36 + 18, 1)
        kit.tube([(x * RADIUS * r, y * RADIUS * r, HEIGHT + h) for r,
                  h in ((1, 0), (.90, .18), (.56, .32), (.05, .385))],
                 .012, 3,
                 BRASS, GLAZE, smooth=0, caps=False)
    kit.turned([(0, -.02), (.08, 0), (.05, .03), (.03, .05), (0, .06)], 9, 0, RED, GLAZE, place=at(z=HEIGHT + .37))
    hoop = [(np.cos(t) * .055, 0, HEIGHT + .47 + np.sin(t) * .055) for t in np.linspace(0, 2 * np.pi, 9)]
    kit.tube(hoop, .013, 4, BRASS, GLAZE, smooth=0, caps=False)
    body = kit.build("Elevator")
    return [body, gate("GateLeft", body, -1), gate("GateRight", body, 1)]


def gate(name, body, side):
    """Turns about its outer post."""
    kit = Kit()
    post, low, high = side * (OPEN - 3), .12, HEIGHT - .06
    for z in (low, .72, high):
        ring(kit, z, side * 2, post, .013, 5)
    for degrees in np.linspace(side * 2.5, post, 4):
        x, y = around(degrees)
        kit.tube([(x, y, low), (x, y, high)], .012, 4, BRASS, GLAZE, smooth=0, caps=False)
    x, y = around(side * 6)
    kit.turned([(.014, 0), (.030, .016), (.026, .034), (0, .04)], 8, 0, CORAL, GLAZE,
               place=at(x, y - .008, .72, turn_x=90))
    return kit.build(name, floor=False, pivot=(*around(side * OPEN), 0), parent=body)
