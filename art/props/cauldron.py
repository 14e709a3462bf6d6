"""The hare's cauldron: a round belly of dark rose enamel on three feet, full of something that glows."""
import numpy as np
from studio.materials import GLAZE, GLOW, LIQUID
from studio.models import prop
from studio.wood import Kit, at, heart

POT, GOLD, WHITE = "#8A4F72", "#EFBF62", "#FFFFFF"  # the game colours the brew


@prop
def cauldron():
    kit = Kit()
    kit.turned([(0, .07), (.14, .08), (.25, .20), (.255, .30), (.20, .39), (.205, .42), (.245, .44), (.245, .465),
                (.205, .47),
                (.185, .44), (.185, .37), (0, .34)], 19, .025, POT, GLAZE, steps=1)
    kit.turned([(.243, .195), (.258, .205), (.264, .235), (.258, .25)], 19, 0, GOLD, GLAZE)
    for i in range(3):
        t = np.radians(i * 120 + 90)
        kit.turned([(.032, 0), (.047, .04), (.04, .14)], 8, 0, POT, GLAZE, place=at(np.cos(t) * .15, np.sin(t) * .15))
    for side in (-1, 1):
        kit.tube([(side * .190, -.06, .37), (side * .31, -.055, .36), (side * .31, .055, .36), (side * .190, .06, .37)],
                 .016, 6, GOLD, GLAZE, smooth=1, caps=False)
    kit.cutout(heart(.13), .03, .012, "#F08FA6", GLAZE, place=at(0, -.250, .325, turn_x=14), glued=True)
    body = kit.build("Cauldron")
    brew = Kit()
    brew.turned([(.192, .425), (0, .435)], 19, 0, WHITE, LIQUID)
    bubbles = Kit()
    for x, y, size in ((-.12, -.05, .034), (.05, -.12, .026), (.12, .04, .038), (-.05, .10, .030), (.01, .01, .020)):
        bubbles.turned([(size, 0), (size * .88, size * .5), (size * .5, size * .88), (0, size)], 11, 0, WHITE, GLOW,
                       place=at(x, y, .430))
    return [body, brew.build("Liquid", floor=False, pivot=(0, 0, .43), parent=body),
            bubbles.build("Bubbles", floor=False, pivot=(0, 0, .43), parent=body)]
