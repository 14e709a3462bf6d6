"""Jars for a kitchen's shelf, each with its colour and its size."""
from studio.colours import CORAL, MINT, MUSTARD
from studio.materials import GLAZE, PAPER
from studio.models import prop
from studio.wood import Kit, at, heart, leaf, star


def jar(name, colour, lid, height, sign):
    kit = Kit()
    kit.turned([(0, 0), (.062, 0), (.070, .016), (.070, height * .78), (.054, height), (0, height)], 20, .012, colour,
               GLAZE, steps=1)
    kit.turned([(.055, height - .004), (.062, height), (.062, height + .024), (.018, height + .032),
                (.022, height + .052), (0, height + .060)], 20, .005, lid, steps=1)
    kit.box((0, -.0685, height * .42), (.070, .006, .066), .0025, "#FFF9EC", PAPER)
    kit.cutout(sign, .005, 0, lid, GLAZE, place=at(0, -.073, height * .42), glued=True)
    return [kit.build(name)]


@prop
def cookie_jar():
    return jar("CookieJar", "#F3C9A8", CORAL, .160, heart(.044))


@prop
def tea_jar():
    return jar("TeaJar", "#CFE3C6", MINT, .200, leaf(.050, .030) - [0, .025])


@prop
def sugar_jar():
    return jar("SugarJar", "#F6E2A4", MUSTARD, .135, star(.050))
