"""The elevator: a birdcage of brass on a felt floor, with two gates that swing open, and the signs above its shafts."""
import numpy as np
from studio.colours import CORAL, HONEY
from studio.materials import FELT, GLAZE, GLOW
from studio.models import model, prop
from studio.wood import Kit, at, circle

BRASS, RED = "#EDBB58", "#D9705C"
RADIUS, HEIGHT, OPEN = .42, 1.36, 54                 # OPEN: half the angle that the gates close, in degrees
GATE = .50                                           # height of the gates
ROPE = 2.6                                           # as long as it is seen when the cage has sunk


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
    kit.turned([(0, 0), (RADIUS, 0), (RADIUS + .03, .04), (RADIUS, .08), (0, .08)], 20, 0, RED, GLAZE)
    kit.cutout(circle(RADIUS - .06, 20), .014, .004, "#F3D9A2", FELT, place=at(z=.084, turn_x=-90), glued=True)
    for z in (GATE, HEIGHT):
        ring(kit, z, OPEN, 360 - OPEN, .020, 19)
    ring(kit, HEIGHT, -OPEN, OPEN, .024, 12)
    for degrees in np.linspace(OPEN, 360 - OPEN, 11):
        x, y = around(degrees)
        thick = .020 if abs(degrees - 180) > 127 else .012
        kit.tube([(x, y, .06), (x, y, HEIGHT)], thick, 4, BRASS, GLAZE, smooth=0, caps=False)
    for i in range(10):                               # the dome
        x, y = around(i * 36 + 18, 1)
        kit.tube([(x * RADIUS * r, y * RADIUS * r, HEIGHT + h) for r,
                  h in ((1, 0), (.95, .10), (.80, .19), (.56, .25), (.30, .283), (.05, .295))],
                 .012, 3,
                 BRASS, GLAZE, smooth=0, caps=False)
    kit.turned([(0, -.02), (.08, 0), (.05, .03), (.03, .05), (0, .06)], 9, 0, RED, GLAZE, place=at(z=HEIGHT + .28))
    hoop = [(np.cos(t) * .045, 0, HEIGHT + .37 + np.sin(t) * .045) for t in np.linspace(0, 2 * np.pi, 15)]
    kit.tube(hoop, .013, 4, BRASS, GLAZE, smooth=0, caps=False)
    kit.tube([(0, 0, HEIGHT + .41), (0, 0, HEIGHT + ROPE)], .016, 5, "#C79A62", FELT, smooth=0, caps=False)
    body = kit.build("Elevator")
    return [body, gate("GateLeft", body, -1), gate("GateRight", body, 1)]


def gate(name, body, side):
    """Turns about its outer post. It is low: the face of whoever rides looks out above it."""
    kit = Kit()
    post, low, high = side * (OPEN - 3), .12, GATE
    for z in (low, high):
        ring(kit, z, side * 2, post, .013, 5)
    for degrees in np.linspace(side * 2.5, post, 4):
        x, y = around(degrees)
        kit.tube([(x, y, low), (x, y, high)], .012, 4, BRASS, GLAZE, smooth=0, caps=False)
    x, y = around(side * 6)
    kit.turned([(.014, 0), (.030, .016), (.026, .034), (0, .04)], 8, 0, CORAL, GLAZE,
               place=at(x, y - .008, GATE - .12, turn_x=90))
    return kit.build(name, floor=False, pivot=(*around(side * OPEN), 0), parent=body)


def sign(turn):
    """A half-round window above a shaft, which calls the cage. turn: of its arrow, which points up by itself."""
    def half(width, height):
        return [(np.cos(t) * width, np.sin(t) * height) for t in np.linspace(0, np.pi, 15)]

    kit = Kit()
    kit.cutout(half(.47, .40), .05, .015, HONEY)
    kit.cutout(half(.405, .335), .05, .008, "#FFE9A8", GLOW, place=at(y=-.012, z=.022))
    arrow = [(-.045, -.12), (.045, -.12), (.045, .01), (.115, .01), (0, .13), (-.115, .01), (-.045, .01)]
    kit.cutout(arrow, .030, .012, CORAL, GLAZE, place=at(y=-.045, z=.175, turn_y=turn))
    for side in (-1, 1):
        kit.turned([(0, 0), (.035, 0), (.030, .02), (0, .026)], 10, .006, BRASS, GLAZE, steps=1,
                   place=at(side * .27, -.036, .09, turn_x=90))
    return [kit.build("Sign", floor=False)]


@model
def sign_up():
    return sign(0)


@model
def sign_down():
    return sign(180)
