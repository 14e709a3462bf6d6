"""Small instruments. What sounds by itself is a node."""
import numpy as np
from studio.colours import BERRY, CORAL, CREAM, HONEY, MINT, MUSTARD
from studio.materials import GLAZE, WOOD
from studio.models import prop
from studio.tile_picture import ABOVE
from studio.wood import Kit, at, curve

RAINBOW = ("#F08A8A", "#F5AE6B", "#F5D26B", "#9FD18B", "#7FCDC4", "#84B4EA", "#A79BE8")


@prop(view=ABOVE, lean=-40)
def xylophone():
    """Seven bars, from low to high, each as broad as a small finger needs."""
    kit = Kit()
    for side in (-1, 1):
        kit.box((0, 0, .018), (.870, .032, .036), .010, HONEY, WOOD, steps=1, place=at(y=side * .078, turn_z=side * -5))
    things = [kit.build("Xylophone")]
    for i, colour in enumerate(RAINBOW):
        bar, x = Kit(), (i - 3) * .123
        bar.box((x, 0, .046), (.118, .310 - i * .022, .018), .007, colour, GLAZE, steps=1)
        things.append(bar.build(f"Bar{i + 1}", floor=False, pivot=(x, 0, .037), parent=things[0]))
    return things


@prop(lean=40)
def guitar():
    """Rests on its belly's edge."""
    kit = Kit()
    right = np.array(curve([(0, -.125), (.080, -.112), (.116, -.050), (.074, .022), (.090, .070), (.058, .116),
                            (0, .122)], 2))
    outline = np.concatenate([right, right[-2:0:-1] * (-1, 1)])
    with kit.placed(at(z=.125)):
        kit.cutout(outline, .070, .016, CORAL, GLAZE)
        kit.cutout(outline * .90, .010, .004, "#F6CB8A", GLAZE, place=at(y=-.034), glued=True)
        kit.turned([(.036, 0), (.034, .004), (0, .004)], 16, 0, "#7A4B3A", GLAZE, place=at(0, -.039, .022, turn_x=90))
        kit.box((0, -.030, .190), (.036, .026, .250), .009, HONEY, WOOD, steps=1)
        kit.box((0, -.026, .345), (.062, .028, .075), .013, BERRY, GLAZE, steps=1)
        kit.box((0, -.044, -.060), (.076, .012, .016), .005, "#7A4B3A", GLAZE)
        for x in (-.009, .009):                              # thinner or closer ones flicker while the view glides
            kit.tube([(x, -.047, -.060), (x, -.046, .320)], .0040, 4, "#DDAA78", GLAZE, smooth=0, caps=False)
        for side in (-1, 1):
            for z in (.325, .360):
                kit.turned([(.006, 0), (.013, .012), (.010, .024), (0, .026)], 8, 0, CREAM, GLAZE,
                           place=at(side * .028, -.026, z, turn_y=side * 90))
    return [kit.build("Guitar")]


@prop
def maracas():
    """A pair that leans together."""
    kit = Kit()
    for side, colour in ((-1, BERRY), (1, MINT)):
        with kit.placed(at(side * .050, 0, .002, turn_y=side * 10)):
            kit.turned([(0, 0), (.017, 0), (.018, .012), (.012, .030), (.012, .120), (0, .120)], 10, .003, HONEY, WOOD,
                       steps=1)
            kit.turned(curve([(.012, .112), (.046, .140), (.056, .180), (.036, .222), (0, .234)], 3), 16, 0, colour,
                       GLAZE)
            kit.turned([(.0535, .162), (.0595, .168), (.0600, .184), (.0550, .190)], 16, 0, (MUSTARD, CREAM)[side > 0],
                       GLAZE)
    return [kit.build("Maracas")]
