"""The café at dusk: padded booths, a bar with boards for bottles. The cosy table stands before the booth on the left, the
slushie and soda machines on the bar, sofa and boombox on the right."""
import numpy as np
from studio.materials import FELT, GLAZE, GLOW, PAPER
from studio.models import model
from studio.rooms import DEPTH, HEIGHT, SIDE, furniture, lay, rug, shelf, shell, window
from studio.wood import Kit, at, circle, star

PLUM, VELVET, WOOD_DARK, BRASS = "#8F6888", "#B5607C", "#A66A4E", "#E8B552"
MACARONS = "#F9E2B4", "#F2A896", "#96E4C4"     # the counter's padding
WINDOW = (-1.30, 1.62, .62, .62)


@furniture
def places():
    return {"CozyTable": ("cozy_table/cozy_table", -1.27, 1.10),
            "SlushieMachine": ("slushie_machine/slushie_machine", -.18, 1.74, .675),
            "SodaMachine": ("soda_machine/soda_machine", .44, 1.74, .675), "Sofa": ("sofa/sofa", 1.40, 1.66),
            "Boombox": ("boombox/boombox", 1.40, 1.85, 1.10)}


@model
def cafe():
    lay("wall_gloamery", "floor_gloamery")
    kit = Kit(seed=7, front_only=True)
    shell(kit, windows=[WINDOW], panelling=PLUM, panel_height=1.0, rail="#D9A36C", ceiling="#C9A5B0")
    night_window(kit, *WINDOW)
    booth(kit, -1.90, -.72)
    bar(kit, -.56, .80)
    bottle_wall(kit, .12, 1.32)
    shelf(kit, 1.40, 1.08, .72, colour="#D9A36C")
    for x, z in ((-.76, 1.78), (1.65, 1.80)):                     # neither hangs before the slate
        pendant(kit, x, 1.10, z, "#F09A72" if x < -1 else "#F3B45E")
    stars(kit)
    rug(kit, 0, .70, 1.7, .8, ("#6F4F86", "#C77A93", "#8A6AA0", "#F0C27B"))
    lamps = [((-.95, 1.10, 1.66), "#FFC07A", 1.8, .75), ((1.65, 1.10, 1.72), "#FFD08C", 1.6, .75),
             ((.12, DEPTH - .35, 1.62), "#9FF0E0", .8, .6)]
    return [kit.build_room("Cafe", lamps=lamps, sky="#DDCBDF", shade="#6A4A66")]


def night_window(kit, x, z, width, height):
    window(kit, x, z, width, height, WOOD_DARK, "#C98B62", sky="#5C6FA8", hills=("#56609A", "#454F86"), sun="#FFEBB0")
    wing = [(.012, .030), (.026, .058), (.034, .030), (.068, .040), (.122, .060), (.106, .006), (.082, .016), (.060, -.016),
            (.038, -.002), (.018, -.036)]
    kit.cutout(wing + [(-side, up) for side, up in reversed(wing)], .006, .001, "#2F315E", GLOW,
               place=at(x - .13, DEPTH + .088, z + .13, turn_y=8))
    for eye in (-.013, .013):
        kit.cutout(circle(.0065, 8), .004, 0, "#FFEBB0", GLOW, place=at(x - .13 + eye, DEPTH + .083, z + .138))
    for dx, dz, size in ((-.20, .02, .035), (.02, .20, .045), (.20, -.0, .03)):
        kit.cutout(star(size), .004, .001, "#FFF3C9", GLOW, place=at(x + dx, DEPTH + .092, z + dz))


def cushion(kit, centre, size, colour, radius=.05):
    kit.box(centre, size, radius, colour, FELT, steps=2, cut_every=.3)


def booth(kit, left, right):
    """A high-backed bench round two sides of the corner."""
    middle, width, back = (left + right) / 2, right - left, DEPTH - .03
    kit.box((middle, back - .22, .11), (width, .44, .22), .03, WOOD_DARK, steps=1, cut_every=.3)
    cushion(kit, (middle, back - .23, .27), (width, .46, .13), VELVET)
    count = 5
    for i in range(count):
        x = left + (i + .5) * width / count
        cushion(kit, (x, back - .05, .66), (width / count + .005, .13, .66), VELVET, .06)
        kit.turned([(0, 0), (.018, 0), (.012, .012), (0, .014)], 8, .003, BRASS, GLAZE, steps=1,
                   place=at(x, back - .112, .74, turn_x=90))
    kit.box((middle, back - .05, 1.01), (width + .06, .17, .06), .025, WOOD_DARK, steps=2, cut_every=.3)
    kit.box((right + .03, back - .22, .50), (.07, .50, .98), .03, WOOD_DARK, steps=2, cut_every=.3)


def bar(kit, left, right):
    """The counter on which the machines stand."""
    middle, width, depth, height = (left + right) / 2, right - left, .46, .62
    y = DEPTH - depth / 2 - .01
    kit.box((middle, y, height / 2), (width, depth, height), .02, WOOD_DARK, cut_every=.25)
    count = 5
    for i in range(count):
        x = left + (i + .5) * width / count
        cushion(kit, (x, y - depth / 2 - .005, height / 2 + .03), (width / count - .03, .06, height - .20), MACARONS[i % 3],
                .028)
    kit.box((middle, y - .03, height + .025), (width + .10, depth + .10, .06), .028, "#D9A36C", steps=2, cut_every=.12)
    kit.tube([(left + .02, y - depth / 2 - .09, .12), (right - .02, y - depth / 2 - .09, .12)], .016, 7, BRASS, GLAZE,
             smooth=0)


def bottle_wall(kit, x, z):
    """Two boards for bottles that glow, in an arched frame."""
    width, y = 1.30, DEPTH - .02
    bow = [(np.cos(t) * width / 2, .50 + np.sin(t) * .34) for t in np.linspace(0, np.pi, 19)]
    kit.cutout([(-width / 2, 0), (width / 2, 0)] + bow, .03, .01, "#7A6296", place=at(x, y, z))
    u, v = np.meshgrid(np.linspace(-1, 1, 23), np.linspace(0, 1, 15), indexing="ij")         # fine enough for their light
    bow_at = .50 + .33 * np.sqrt(1 - (u * .98)**2)
    kit.sheet(np.stack([x + u * (width / 2 - .01), 0 * u + y - .018, z + v * bow_at], -1), "#8A74A8", PAPER)
    edge = [(x - width / 2, y - .04, z)] + [(x + a, y - .04, z + b) for a,
                                            b in bow[::-1]] + [(x + width / 2, y - .04, z)]
    kit.tube(edge, .030, 7, "#D9A36C", smooth=0)
    for level in (0, .42):
        kit.box((x, y - .09, z + level), (width * (1 if level == 0 else .98), .17, .035), .014, "#D9A36C", steps=1,
                cut_every=.2)


def pendant(kit, x, y, z, shade):
    kit.tube([(x, y, HEIGHT), (x, y, z + .13)], .006, 5, "#5A4048", smooth=0)
    kit.turned([(0, .12), (.05, .11), (.130, .004), (.14, 0), (.125, .07), (.06, .14), (.02, .15)], 18, .02, shade,
               GLOW,
               steps=1,
               place=at(x, y, z))
    kit.turned([(0, -.03), (.035, -.02), (.045, .01), (.03, .05), (0, .06)], 12, .012, "#FFE9B0", GLOW, steps=1,
               place=at(x, y, z + .01))


def stars(kit, y=.12, count=15):
    """A string of paper stars that shine."""
    reach = SIDE
    line = [(x, y, HEIGHT - .06 - .10 * abs(np.sin(x / reach * np.pi * 1.5))) for x in np.linspace(-reach, reach, 31)]
    kit.tube(line, .005, 4, "#5A4048", smooth=0)
    for i in range(1, 30, 2):
        px, _, pz = line[i]
        kit.cutout(star(.11, inner=.55), .012, .004, "#FFD98A" if i % 4 == 1 else "#FFB6A0", GLOW,
                   place=at(px, y, pz - .07, turn_y=i * 17 % 30 - 15))
