"""Papers for the walls that a child repaints. A tile is one metre; 100 units make it, so a unit is a centimetre.
Soft in contrast: dolls stand in front of them."""
import numpy as np
from studio import prints
from studio.cutout import common, cut, join
from studio.prints import everywhere, half_drop, stamp, stamped, strewn
from studio.surfaces import surface

def _stripes(paper, colour, count, width, strength=1.0):
    for x in (np.arange(count) + 0.5) * 100 / count - 50:
        paper.ink(paper.box(x, 0, width, 160, 0.1), colour, strength)


@surface
def garden(paper):
    """Flowers on sprigs between stripes."""
    paper.paper(everywhere(paper), "#FAEEDB")
    _stripes(paper, "#F6DFC3", 4, 12.5)
    red, yellow = half_drop(4, 2, 5), half_drop(4, 2, 4.4, start=(0, 25))
    stamp(paper, red + yellow, (prints.sprig, "#8CB07A"))
    stamp(paper, red, (prints.petals, "#E58A79"), (prints.middle, "#F4C766"))
    stamp(paper, yellow, (prints.petals, "#F0BF62"), (prints.middle, "#D9805E"))


@surface
def velvetine_wallpaper(paper):
    """Roses and hearts of a gracious hare, who stands out before their cool ground."""
    paper.paper(everywhere(paper), "#C3DCE2")
    _stripes(paper, "#B6D3DB", 2, 25)
    bows = half_drop(2, 2, 8)
    stamp(paper, half_drop(2, 2, 7, start=(0, 25)), (prints.leaf, "#9DBFA8"))
    stamp(paper, half_drop(2, 2, 8.5, start=(0, 25)), (prints.petals, "#DF8E9B"), (prints.middle, "#F7E0C4"))
    stamp(paper, bows, (prints.bow, "#FBF3E8"))
    stamp(paper, half_drop(2, 4, 2, start=(25, 0)), (prints.heart, "#D9808A"))


@surface
def velvetine_stickers(paper):
    paper.paper(everywhere(paper), "#FBE6E2")
    _stickers(paper, 5, [(prints.flask, "#B39BD8", prints.flask_cork, "#C99A66"), (prints.heart, "#DE7C8B", None, None),
                         (prints.bow, "#EE9FB0", None, None), (prints.star, "#F0C15F", None, None)])


def _stickers(paper, seed, kinds):
    """Cut-out pictures with a white rim, glued on anyhow."""
    places = strewn(4 * len(kinds), 8.5, seed=seed, wobble=25)
    for number, (motif, colour, detail, second) in enumerate(kinds):
        mine = places[number::len(kinds)]
        shape = stamped(paper, motif, mine)
        if detail:
            shape = join(shape, stamped(paper, detail, mine))
        paper.paper(paper.grown(shape, 1.6), "#FFFDF8", shadow=0.5)
        paper.ink(shape, colour)
        if detail:
            stamp(paper, mine, (detail, second))


@surface
def howlina_wallpaper(paper):
    """Night over the owl's attic."""
    paper.paper(everywhere(paper), "#A79CCB")
    stamp(paper, strewn(26, 1.1, seed=4), (prints.dot, "#C9C0E4"))
    stamp(paper, half_drop(2, 2, 10, turn=-25), (prints.moon, "#F3DC9C"))
    stamp(paper, half_drop(2, 2, 9, start=(0, 25), turns=(30, -30)), (prints.feather, "#D6CDEC"),
          (prints.feather_quill, "#A79CCB"))
    stamp(paper, half_drop(2, 4, 3, start=(25, 0)), (prints.spark, "#F6EBC8"))


@surface
def howlina_stickers(paper):
    paper.paper(everywhere(paper), "#E4DCF2")
    _stickers(paper, 9, [(prints.note, "#8C79C2", None, None), (prints.moon, "#F0C15F", None, None),
                         (prints.feather, "#7DA9D0", None, None), (prints.star, "#E58BA0", None, None)])


@surface
def boltessa_wallpaper(paper):
    """Squared paper with cogs: there is always an idea."""
    paper.paper(everywhere(paper), "#C5E2E3")
    for at in np.arange(-45, 50, 10):
        paper.ink(join(paper.box(at, 0, 0.7, 160, 0.1), paper.box(0, at, 160, 0.7, 0.1)), "#AFD3D6")
    stamp(paper, half_drop(2, 2, 11, turns=(0, 22)), (prints.cog, "#8FC0C6"))
    stamp(paper, half_drop(2, 2, 7, start=(0, 25), turns=(12, -12)), (prints.lightning, "#F1CB74"))


@surface
def boltessa_stickers(paper):
    paper.paper(everywhere(paper), "#DFF0EC")
    _stickers(paper, 13, [(prints.cog, "#7FA9B8", None, None), (prints.lightning, "#F0BC4F", None, None),
                          (prints.heart, "#E9876A", None, None), (prints.spark, "#5FA98F", None, None)])


@surface
def osiria_wallpaper(paper):
    """Dunes, one behind the other, each with a small sun."""
    paper.paper(everywhere(paper), "#F3DDB6")
    for row in range(8):
        for column in range(4):
            x, y = column * 25 - 37.5 + 12.5 * (row % 2), row * 12.5 - 43
            for radius, colour in ((12.3, "#EFD0A0"), (9.3, "#F6E4C2"), (6.3, "#A7CFC5"), (3.4, "#F6E4C2")):
                paper.ink(common(paper.oval(x, y, radius), paper.box(x, y - 10, 60, 20, 0.1)), colour)


@surface
def tidelle_wallpaper(paper):
    """Waves with shells and starfish."""
    paper.paper(everywhere(paper), "#C8E4EC")
    x = np.arange(-9, 10) * 6.25
    for row, y in enumerate(np.arange(-43.75, 50, 12.5)):
        wave = np.stack([x, y + 1.9 * (-1.0) ** (np.arange(len(x)) + row)], 1)
        paper.ink(paper.line(wave, 1.6, smooth=True), "#A9D3E0")
    stamp(paper, half_drop(2, 2, 7, turns=(14, -14)), (prints.shell, "#FBEBD3"), (prints.shell_ribs, "#E8C9A6"))
    stamp(paper, half_drop(2, 2, 6.5, start=(0, 25), turns=(10, -20)), (prints.starfish, "#EFA08A"))


@surface
def wall_kitchen(paper):
    """Lemons and their blossoms."""
    paper.paper(everywhere(paper), "#F8EBD2")
    _stripes(paper, "#F5E3C3", 8, 6.25)
    blossoms, lemons = half_drop(4, 2, 4.2), half_drop(4, 2, 5, turns=(-32, 28), start=(0, 25))
    for side in (-1, 1):
        stamp(paper, [(x + side * 4.6, y - 4.4, 3.4, side * 58) for x, y, _, _ in lemons], (prints.leaf, "#A9BF93"))
        stamp(paper, [(x + side * 4.8, y + 2.6, 2.6, side * 65) for x, y, _, _ in blossoms], (prints.leaf, "#B4C79E"))
    stamp(paper, lemons, (prints.lemon, "#F0C35F"))
    stamp(paper, blossoms, (prints.petals, "#F0A993"), (prints.middle, "#F4CE7A"))


@surface
def wall_hall(paper):
    """Vines that climb side by side."""
    paper.paper(everywhere(paper), "#E9EBCB")
    _stripes(paper, "#E2E6C0", 4, 12.5)
    y = np.arange(-75, 80, 6.25)
    for column in range(4):
        x = column * 25 - 37.5
        vine = x + 1.6 * np.sin(y * np.pi / 25 + column * np.pi)
        paper.ink(paper.line(np.stack([vine, y], 1), 0.9, smooth=True), "#C3CF9F")
        for side, colour in ((-1, "#C0CE9F"), (1, "#B5C796")):
            mine = slice(column % 2 + (side > 0), None, 2)
            stamp(paper, [(a + side * 3.6, b, 3.6, side * 52) for a, b in zip(vine[mine], y[mine])],
                  (prints.leaf, colour))


@surface
def wall_gloamery(paper):
    """Golden fans in the dusk of the café. Finer ones would shimmer on the side walls while the view glides."""
    paper.paper(everywhere(paper), "#8C6A86")
    for row in range(4):
        for column in range(2):
            x, y = column * 50 - 25 + 25 * (row % 2), row * 25 - 25
            half = paper.box(x, y - 14, 80, 28, 0.1)
            for radius in (24, 14):
                paper.ink(common(half, cut(paper.oval(x, y, radius), paper.oval(x, y, radius - 3))), "#AD8580")
            paper.ink(common(half, paper.oval(x, y, 5)), "#C7A084")


@surface
def wall_gloamery_2(paper):
    """A padded wall with buttons."""
    cushions = join(*(paper.polygon([(x, y - 24.6), (x + 24.6, y), (x, y + 24.6), (x - 24.6, y)], 2)
                      for x, y in ((-25, -25), (25, -25), (-25, 25), (25, 25), (0, 0), (50, 0), (0, 50), (50, 50))))
    paper.felt(everywhere(paper), "#4E7377", shadow=0)
    paper.felt(cushions, "#6E9C9E", round=15, fibres=0.06, shadow=0.2)
    for x, y in ((0, -25), (0, 25), (50, -25), (50, 25), (-25, 0), (25, 0), (-25, 50), (25, 50)):
        paper.glaze(paper.oval(x, y, 2.6), "#E3BB72", round=2)
