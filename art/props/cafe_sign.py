"""The café's board: today there is something hot, and something sweet."""
from studio.colours import MUSTARD
from studio.materials import FELT, PAPER, WOOD
from studio.models import prop
from studio.wood import Kit, at, heart, star

CHALK = "#FFF6E4"


@prop
def cafe_sign():
    kit, width, height = Kit(), .330, .470
    for turn in (-11, 11):
        with kit.placed(at(0, turn * .0095, turn_x=turn)):
            for side in (-1, 1):
                kit.box((side * (width / 2 - .016), 0, height / 2), (.032, .026, height), .010, "#D9A36C", WOOD)
            for z in (height - .016, .085):
                kit.box((0, 0, z), (width, .026, .032), .010, "#D9A36C", WOOD, grain="x")
            kit.box((0, 0, (height + .08) / 2), (width - .05, .012, height - .13), .004, "#5B5876", FELT)
    with kit.placed(at(0, -.1045, turn_x=-11)):
        def chalk(points, thick=.0055):
            kit.tube([(x, -.008, z) for x, z in points], thick, 5, CHALK, PAPER, smooth=2)
        chalk([(-.070, .260), (-.060, .190), (.020, .190), (.030, .260), (-.070, .262)])
        chalk([(.030, .245), (.062, .242), (.058, .205), (.022, .208)])
        for x in (-.045, -.018, .009):
            chalk([(x, .285), (x + .010, .303), (x - .006, .320), (x + .006, .338)], .0045)
        kit.cutout(heart(.046), .006, 0, "#F59AA6", PAPER, place=at(-.020, -.008, .224), glued=True)
        for x, colour in ((-.085, "#8FE0D2"), (0, "#FFC36B"), (.085, "#B79BFF")):
            kit.cutout(star(.046), .006, 0, colour, PAPER, place=at(x, -.008, .140), glued=True)
        kit.cutout(star(.040), .006, 0, MUSTARD, PAPER, place=at(.088, -.008, .385), glued=True)
        kit.cutout(star(.030), .006, 0, "#FFF1C9", PAPER, place=at(-.095, -.008, .372), glued=True)
    return [kit.build("CafeSign")]
