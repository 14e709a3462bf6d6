"""The hangout before the elevator's upper door, which stands on the left. The dance floor lies in the middle below the
mirror ball, the catwalk comes out of the curtain on the right."""
import numpy as np
from studio.colours import CORAL
from studio.materials import GLAZE, GLOW
from studio.models import model
from studio.rooms import DEPTH, HEIGHT, SIDE, drape, furniture, lay, raised_panels, shaft, shell
from studio.wood import Kit, at, circle, star

ORANGE, DEEP, BRASS, IVORY = "#F2A65A", "#DE7B4C", "#EFBF62", "#FFF1D6"
FRAME = "#5F9C9A"
SHAFT = (-1.32, .95, 1.02, 1.90)


@furniture
def places():
    return {"Corridor_DormRoom": ("elevator_door/elevator_door", SHAFT[0], 2.0),
            "Elevator": ("elevator/elevator", SHAFT[0], DEPTH + .5),
            "ElevatorSign": ("elevator/sign_down", SHAFT[0], DEPTH - .03, 1.99),
            "Hangout": ("flower_chair/flower_chair", -.40, 1.60, 0, -12),
            "HangoutRight": ("flower_chair/flower_chair", .28, 1.62, 0, 12),
            "DanceArea": ("dance_floor/dance_floor", -.08, .64),
            "MirrorBall": ("mirror_ball/mirror_ball", -.08, .80, HEIGHT),
            "Catwalk": ("catwalk/catwalk", 1.24, 1.22),
            "Sunburst": ("sunburst/sunburst", -.02, DEPTH, 1.47)}


@model
def hangout():
    lay("osiria_wallpaper", "floor_dorm")
    kit = Kit(seed=13, front_only=True)
    shell(kit, windows=[SHAFT], ceiling="#FBE6C4")
    shaft(kit, *[SHAFT[i] for i in (0, 2, 3)], "#6F86B4", pit=.4)
    arch(kit, *SHAFT)
    stage(kit, 1.24)
    raised_panels(kit, FRAME, .80, 8, IVORY, gaps=[(-1.90, -.74), (.70, 1.78)])
    bulbs(kit)
    lamps = [((0, .7, 2.1), "#FFE3B0", .5, 1.2), ((1.24, 1.1, 2.0), "#FFD0A0", .5, .8),
             ((-1.32, DEPTH + .2, 1.7), "#FFD9A0", .6, .6)]
    return [kit.build_room("Hangout", lamps=lamps, sky="#FFF8EE")]


def arch(kit, x, _, width, height):
    """Frame of the elevator; its sign above is part of that."""
    y = DEPTH - .03
    for side in (-1, 1):
        kit.box((x + side * (width / 2 + .045), y, height / 2), (.12, .10, height), .03, DEEP, steps=1, cut_every=.4)
    kit.box((x, y, height + .04), (width + .26, .13, .12), .04, DEEP, steps=2, cut_every=.3)


def stage(kit, x):
    """The curtain through which models step on the catwalk, framed by bulbs."""
    y, width, height = DEPTH - .05, 1.08, 1.74
    kit.box((x, DEPTH - .015, height / 2), (width, .02, height), .004, "#8A4A52", cut_every=.3)
    for side in (-1, 1):
        drape(kit, x + side * .29, y - .02, height, .56, height - .04, "#C9523F", CORAL, tied=side, pleats=6)
        kit.box((x + side * width / 2, y - .02, height / 2), (.11, .13, height), .035, FRAME, steps=1, cut_every=.35)
        for i in range(6):
            bulb(kit, x + side * width / 2, y - .09, .30 + i * .26)
    kit.box((x, y - .02, height + .05), (width + .16, .15, .16), .05, FRAME, steps=2, cut_every=.25)
    for i in range(5):
        bulb(kit, x + (i - 2) * .22, y - .10, height + .05)
    kit.cutout(star(.40, inner=.55), .05, .015, BRASS, GLAZE, place=at(x, y - .02, height + .29))
    kit.cutout(star(.26, inner=.55), .05, .01, "#FFE9A8", GLOW, place=at(x, y - .035, height + .285))


def bulb(kit, x, y, z):
    kit.turned([(.026, 0), (.030, .014), (.018, .032), (0, .038)], 12, 0, "#FFEFB0", GLOW, place=at(x, y, z, turn_x=90))


def bulbs(kit):
    """Coloured bulbs on a string across the ceiling; they leave the elevator's sign in sight."""
    colours = ("#FFD36B", "#FF9E7A", "#8FE0C8", "#FFB3C4")
    y, reach, spans, steps = .12, SIDE, 5, 8
    line = [(x, y, HEIGHT - .05 - .09 * (1 - (2 * ((i / steps) % 1) - 1)**2))
            for i, x in enumerate(np.linspace(-reach, reach, spans * steps + 1))]
    kit.tube(line, .006, 4, "#7A5248", smooth=0)
    for i in range(1, spans * steps, 2):
        px, _, pz = line[i]
        kit.turned([(0, -.085), (.032, -.06), (.030, -.03), (.014, 0), (0, 0)], 10, .008, colours[i // 2 % 4], GLOW,
                   steps=1, place=at(px, y, pz))
