"""The round table of the café, with a candle glass that glows."""
from studio.colours import MUSTARD
from studio.materials import FELT, GLAZE, GLOW
from studio.models import prop
from studio.wood import Kit, at, circle


@prop
def cozy_table():
    kit = Kit()
    kit.turned([(0, 0), (.17, 0), (.18, .02), (.06, .05), (.038, .10), (.036, .30), (.07, .37), (0, .37)], 14, .02,
               "#A66A4E", steps=1)
    kit.turned([(0, .36), (.30, .36), (.325, .385), (.30, .41), (0, .41)], 26, .018, "#E0A873", steps=1)
    kit.cutout(circle(.17, 30, 10, .16), .008, .003, "#F7DFE0", FELT, place=at(z=.413, turn_x=-90), glued=True)
    kit.turned([(0, .415), (.040, .415), (.052, .45), (.044, .49), (.036, .485), (.040, .45), (0, .43)], 12, .006,
               "#F2A0A8", GLAZE, steps=1, place=at(0, .0))
    kit.turned([(0, .43), (.030, .44), (.024, .49), (0, .53)], 9, .01, "#FFE3A0", GLOW, steps=1)
    kit.turned([(.310, .371), (.336, .385), (.310, .399)], 26, 0, MUSTARD, GLAZE)
    return [kit.build("CozyTable")]
