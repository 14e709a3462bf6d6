"""Where clothes are made: a round board before a curtain, for a doll to stand on and turn."""
from studio.colours import CREAM, HONEY, MUSTARD, ROSE
from studio.materials import FELT, GLAZE
from studio.models import model
from studio.rooms import drape
from studio.wood import Kit, at, circle, star

WIDTH, FRONT, BACK, HEIGHT = 9, -7, 1.5, 4.2


@model
def atelier():
    kit = Kit(seed=11, front_only=True)
    # Upright screens show much of it.
    kit.surface((-WIDTH / 2, FRONT, 0), (WIDTH, 0, 0), (0, BACK - FRONT, 0), "#C98F63", cut_every=.3)
    for i in range(-5, 6):
        drape(kit, i * .8, BACK - .05, HEIGHT, .86, HEIGHT - .02, "#B9D6CB", "#DCEBDF", pleats=4)
    kit.box((0, BACK - .12, .05), (WIDTH, .05, .10), .02, CREAM, steps=1, cut_every=.5)
    return [kit.build_room("Atelier", lamps=[((0, .2, 2.6), "#FFF0D2", .9, 1.6)], shade="#8C8FA0")]


@model
def round_board():
    """What the doll stands on, with felt on top and a row of brass studs round it."""
    kit = Kit(seed=12)
    kit.turned([(0, 0), (.46, 0), (.46, .07), (0, .07)], 40, .02, HONEY)
    kit.cutout(circle(.41, 40), .010, .004, ROSE, FELT, place=at(0, 0, .071, turn_x=-90), glued=True)
    kit.cutout(star(.13, 5, .55), .010, .003, CREAM, FELT, place=at(0, -.27, .079, turn_x=-90), glued=True)
    for i in range(18):
        with kit.placed(at(turn_z=i * 20)):
            kit.turned([(0, 0), (.014, .002), (.010, .010), (0, .012)], 8, 0, MUSTARD, GLAZE,
                       place=at(0, -.456, .035, turn_x=90))
    return [kit.build("RoundBoard")]
