"""Cocoa from a giant mug, with marshmallows on top."""
from studio.colours import BERRY, CORAL, CREAM, MINT, MUSTARD
from studio.materials import GLAZE
from studio.models import prop
from studio.wood import Kit, at, heart

COCOA = "#8A5638"


@prop
def cocoa_machine():
    kit = Kit()
    kit.box((0, .005, .025), (.34, .31, .05), .024, MINT, GLAZE, steps=1)
    kit.turned([(0, .050), (.095, .050), (.095, .057), (.088, .060), (0, .060)], 16, 0, "#E6DCC8", GLAZE,
               place=at(0, -.055))
    kit.box((0, .105, .185), (.20, .09, .31), .035, MINT, GLAZE, steps=1)
    with kit.placed(at(0, .015, .330)):                                        # the mug
        kit.turned([(0, 0), (.110, 0), (.128, .018), (.140, .205), (.132, .214), (.122, .205), (.118, .176), (0, .176)],
                   21, 0, CREAM, GLAZE)
        kit.turned([(.132, .040), (.1385, .046), (.1430, .104), (.1370, .110)], 21, 0, CORAL, GLAZE)
        kit.turned([(.119, .178), (.060, .186), (0, .188)], 16, 0, COCOA, GLAZE)
        kit.tube([(.132, 0, .168), (.200, 0, .176), (.222, 0, .110), (.192, 0, .052), (.126, 0, .050)], .0190, 8, CREAM,
                 GLAZE, smooth=3, caps=False)
        kit.cutout(heart(.074), .012, 0, "#FFF6E6", GLAZE, place=at(0, -.141, .076), glued=True)
        for x, y, lean, turn in ((-.055, -.035, 10, 20), (.030, -.060, -14, 60), (.052, .030, 18, 5), (-.020, .045, -8, 80)):
            kit.turned([(0, -.025), (.022, -.024), (.030, -.014), (.030, .014), (.022, .024), (0, .025)], 9, 0, "#FFF7EE",
                       GLAZE, place=at(x, y, .200, turn_x=lean, turn_z=turn))
    kit.turned([(0, .268), (.018, .268), (.020, .294), (.036, .310), (.036, .335)], 10, 0, MUSTARD, GLAZE,
               place=at(0, -.060))
    body = kit.build("CocoaMachine")
    lever = Kit()
    lever.tube([(.085, -.115, .350), (.100, -.160, .335), (.105, -.175, .290)], .0130, 6, MUSTARD, GLAZE, smooth=1)
    lever.turned([(0, -.034), (.028, -.018), (.033, .004), (.021, .026), (0, .034)], 12, 0, BERRY, GLAZE,
                 place=at(.106, -.178, .268))
    return [body, lever.build("Lever", floor=False, pivot=(.085, -.115, .350), parent=body)]
