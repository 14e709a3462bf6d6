"""A microphone on its stand, as high as a doll's mouth."""
from studio.colours import CORAL, CREAM, LILAC, MINT, MUSTARD
from studio.materials import GLAZE
from studio.models import prop
from studio.wood import Kit, at, star


@prop(lean=40)
def microphone():
    kit = Kit()
    kit.turned([(0, 0), (.110, 0), (.116, .014), (.060, .030), (.020, .040)], 20, .008, CORAL, GLAZE, steps=1)
    kit.turned([(.018, .030), (.018, .300), (.027, .304), (.027, .330), (.015, .334), (.015, .440)], 10, 0, MUSTARD,
               GLAZE)
    with kit.placed(at(0, 0, .435, turn_x=18)):
        kit.turned([(0, 0), (.020, .004), (.030, .075), (.036, .080)], 14, .004, MINT, GLAZE, steps=1)
        kit.turned([(.042, .078), (.054, .084), (.054, .098), (.042, .104)], 16, 0, MUSTARD, GLAZE)
        kit.turned([(.044, .100), (.068, .130), (.068, .156), (.042, .196), (0, .206)], 16, .016, LILAC, GLAZE, steps=1)
        kit.turned([(.066, .134), (.0725, .138), (.0725, .150), (.066, .154)], 16, 0, CREAM, GLAZE)
        kit.cutout(star(.040), .006, 0, CORAL, GLAZE, place=at(0, -.0275, .048), glued=True)
    return [kit.build("Microphone")]
