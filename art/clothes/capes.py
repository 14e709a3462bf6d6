"""What is worn on the back. It shows from the front, beside the doll, too."""
import numpy as np
from scipy.interpolate import LinearNDInterpolator
from studio.backwear import BEHIND, backwear, on_body, on_cape
from studio.colours import BERRY
from studio.materials import FELT
from studio.maths import vec
from studio.headwear import facing
from studio.tile_picture import FRONT
from studio.wood import at, circle, curve, heart, star

GOLD, SNOW, NIGHT, PINK = "#FFCE54", "#FFFBF2", "#5D5AA8", "#F2A3B8"
ROOT = vec(.012, .430)                                           # of wings: between the shoulders


def closed(points, steps=2):
    """A smooth outline through the points."""
    points = np.array(points, float)
    padded = np.concatenate([points[-2:], points, points[:2]])
    line = np.array(curve(padded, steps))
    return line[2 * steps:(2 + len(points)) * steps]


def behind(back, x, z, below=0):
    """How far behind the middle wings are held. below: the root, where those that lean back begin to."""
    return back.surface(0, .42).max() + .012 + .30 * np.abs(x) + back.lean * np.maximum(z - ROOT[1] + below, 0)


def wings(back, kit, pieces, below=0):
    """pieces: (outline of a left wing, thickness, colour), patches thicker than what they lie on. below: of upper
    wings, so that they lean back without a bend, and patches lie flat on them: see behind."""
    for outline, thickness, colour in pieces:
        begins = below if outline[:, 1].mean() > 0 else 0

        def swept(p, begins=begins):
            return p + np.stack([0 * p[:, 0], behind(back, p[:, 0], p[:, 2], begins), 0 * p[:, 0]], 1)
        for side in (1, -1):
            kit.cutout((outline + ROOT) * (side, 1), thickness, .006 if thickness < .024 else 0, colour, FELT,
                       bend=swept)


@backwear
def butterfly_wings(back, kit):
    upper = closed([(0, .00), (.045, .110), (.150, .200), (.280, .225), (.346, .150), (.320, .040), (.210, -.020),
                    (.060, -.045)], 3)
    lower = closed([(.00, .00), (.110, -.020), (.260, -.040), (.338, -.130), (.290, -.250), (.170, -.240),
                    (.050, -.110)], 3)

    def drop(x, z, size, length, lean):
        c, s = np.cos(np.radians(lean)), np.sin(np.radians(lean))
        egg = closed([(-size, 0), (-size * .7, length * .5), (0, length * .62), (size * .7, length * .5), (size, 0),
                      (0, -length * .5)], 3)
        return egg @ np.array([[c, -s], [s, c]]) + (x, z)
    wings(back, kit, [
        (lower, .018, "#8A5FB0"), (upper, .022, "#F0835F"),
        (drop(.150, .085, .048, .130, 48), .030, GOLD), (drop(.250, .158, .034, .070, 40), .030, SNOW),
        (drop(.272, .070, .030, .060, 80), .030, SNOW),
        (drop(.170, -.125, .050, .120, 140), .028, PINK), (drop(.268, -.175, .032, .060, 130), .028, SNOW)],
          below=.045)


@backwear
def fairy_wings(back, kit):
    """Four long petals with sequins."""
    def petal(length, width, lean):
        t = np.linspace(0, 1, 8)
        side = width * np.sin(np.pi * t**1.35)
        line = np.concatenate([np.stack([side, t * length], 1), np.stack([-side, t * length], 1)[-2:0:-1]])
        c, s = np.cos(np.radians(lean)), np.sin(np.radians(lean))
        return line @ np.array([[c, -s], [s, c]])
    upper, lower = petal(.395, .092, 60), petal(.350, .076, 112)
    pieces = [(lower, .016, "#EE7FB0"), (upper, .020, "#63C9B8"), (petal(.330, .052, 60), .028, "#D5F5EC"),
              (petal(.290, .040, 112), .024, "#FFD5E6")]
    wings(back, kit, pieces)
    for side in (1, -1):
        for lean, far, size in ((60, .365, .022), (46, .290, .016), (74, .290, .016), (112, .310, .020)):
            x, z = ROOT + far * vec(np.sin(np.radians(lean)), np.cos(np.radians(lean)))
            kit.knob((side * x, behind(back, x, z), z), size, GOLD, 7)


@backwear
def bat_wings(back, kit):
    """Scalloped between their fingers."""
    edge = [(.0, .010), (.060, .120), (.140, .200), (.250, .235), (.346, .205), (.318, .120), (.330, .030),
            (.268, .020), (.235, -.060), (.180, -.035), (.130, -.115), (.085, -.060), (.020, -.080)]
    wings(back, kit, [(np.array(edge), .022, "#6E5AA0")])
    for side in (1, -1):
        for tip in ((.335, .195), (.318, .040), (.226, -.048), (.126, -.100)):
            wrist = vec(.040, .110)
            line = [vec(side * x, behind(back, x, z), z) for x, z in
                    (ROOT + wrist, ROOT + wrist * .45 + vec(*tip) * .55, ROOT + tip)]
            kit.tube(line, .020, 6, "#F0835F", FELT, smooth=2, taper=lambda t: 1 - .55 * t)


def cape(back, kit, outside, lining, hem=.130, width=.325, flies=.17, trim=None):
    """Hangs from the shoulders and shows its lining beside the legs. Returns what sews a patch onto its outside,
    where it follows the cloth: (outline, thickness, colour, -1 to 1 across, 0 at the top to 1 at the hem, lean)."""
    across, down = np.linspace(1, -1, 17), np.array([0, .10, .22, .42, .62, .81, 1])
    z = .505 + (hem - .505) * down[:, None]
    half = .105 + (width - .105) * down[:, None]**.72
    x = across * half
    fold = .016 * down[:, None] * np.cos(across * 3 * np.pi)
    stands = np.interp(down, [0, .15, 1], [.085, .178, .085 + flies])[:, None]          # over hoods and fur
    y = stands - .060 * across**2 * (1 - .4 * down[:, None]) + fold
    y = np.maximum.accumulate(np.maximum(y, back.surface(x, z + 0 * x) + .028 * (np.abs(across) < .99)), axis=0)
    grid = np.stack([x, y, z + 0 * x], -1)[::-1]                 # the hem first
    inner = grid - (0, .010, 0)
    colours = [trim or outside] + [outside] * 5
    kit.rings(grid, colours, closed=False)
    kit.rings(inner[:, ::-1], [trim or lining] + [lining] * 5, closed=False)
    kit.rings(np.array([inner[0], grid[0]]), trim or outside, closed=False)
    for column in (0, -1):
        edge = np.array([inner[:, column], grid[:, column]])
        kit.rings((edge if column else edge[::-1]).transpose(1, 0, 2), trim or outside, closed=False)

    lies = LinearNDInterpolator(grid[..., ::2].reshape(-1, 2), grid[..., 1].ravel())

    def sewn(outline, thickness, colour, u, v, lean=0):
        i, k = (1 - v) * 6, (1 - u) * 8
        a, b = min(int(i), 5), min(int(k), 15)
        square = grid[a:a + 2, b:b + 2]
        middle = (square[0, 0] * (1 - i + a) + square[1, 0] * (i - a)) * (1 - k + b) + \
                 (square[0, 1] * (1 - i + a) + square[1, 1] * (i - a)) * (k - b)
        turned = np.array(facing(middle, np.cross(square[0, 1] - square[0, 0], square[1, 0] - square[0, 0]), lean).to_3x3())

        def draped(p):
            flat = middle + p * (1, 0, 1) @ turned.T
            return middle + p @ turned.T + np.outer(np.nan_to_num(lies(flat[:, ::2]) - flat[:, 1]) + .005, (0, 1, 0))
        kit.cutout(outline, thickness, 0, colour, FELT, bend=draped, glued=True)
    return sewn


def collar(kit, colour, thickness, low=.470):
    """Round the neck, below the chin."""
    turns = np.linspace(0, 2 * np.pi, 21)
    ring = np.stack([np.sin(turns) * .112, -np.cos(turns) * .104 + .004, low + .022 * (1 - np.cos(turns)) / 2], 1)
    kit.tube(ring, thickness, 7, colour, FELT, smooth=0, caps=False)
    return vec(0, -.100 - thickness, low)


@backwear(weights=on_cape, view=BEHIND)
def star_cape(back, kit):
    """The night sky, with a star for a clasp."""
    sewn = cape(back, kit, NIGHT, PINK, trim=GOLD)
    for u, v, size, lean in ((0, .42, .130, 8), (-.45, .66, .085, -14), (.46, .62, .095, 20), (.02, .78, .075, 30),
                             (.40, .30, .060, 0), (-.42, .32, .070, 14), (.74, .82, .060, 9), (-.74, .84, .066, -8)):
        sewn(star(size, 5, .52), .012, GOLD, u, v, lean)
    clasp = collar(kit, GOLD, .014)
    kit.cutout(star(.100, 5, .54), .020, .006, GOLD, FELT, place=at(*(clasp - (0, .006, .010))))


@backwear(weights=on_cape, view=BEHIND)
def velvet_cape(back, kit):
    """For kings and queens, with a white fur collar."""
    cape(back, kit, "#C8384F", "#F0835F", hem=.105, width=.335, trim=SNOW)
    clasp = collar(kit, SNOW, .034, .468)
    for turn in np.arange(9) * 40 + 20:
        c, s = np.cos(np.radians(turn)), np.sin(np.radians(turn))
        kit.knob((s * .136, -.128 * c + .004, .470 + .011 * (1 - c)), .010, "#5B4A52", 6)
    kit.knob(clasp - (0, .002, .004), .024, GOLD, 9)


@backwear(weights=on_cape, view=BEHIND)
def hero_cape(back, kit):
    """Always in the wind."""
    sewn = cape(back, kit, "#2FA39A", GOLD, hem=.215, width=.330, flies=.26)
    bolt = np.array([(.020, .100), (-.060, -.012), (-.010, -.012), (-.030, -.100), (.060, .022), (.008, .022)])
    sewn(circle(.098, 20), .014, SNOW, 0, .52)
    sewn(bolt * .86, .030, "#F0835F", 0, .52)
    clasp = collar(kit, GOLD, .016)
    kit.cutout(bolt * .50, .022, 0, "#F0835F", FELT, place=at(*(clasp - (0, .006, .012))))


@backwear(weights=on_cape, view=BEHIND)
def rain_cape(back, kit):
    """With a hood, and drops that it does not mind."""
    sewn = cape(back, kit, "#F9CC45", "#8FD0E8", hem=.165, width=.335)
    drop = closed([(0, .060), (.030, .004), (.020, -.030), (-.020, -.030), (-.030, .004)], 2)
    for u, v in ((0, .66), (.42, .52), (-.42, .50), (.60, .80), (-.58, .82)):
        sewn(drop, .012, "#4E93C4", u, v)
    held = back.surface(0, .46).max()
    kit.tube([(.105, .050, .500), (.080, held + .055, .462), (0, held + .075, .440), (-.080, held + .055, .462),
              (-.105, .050, .500)], .034, 8, "#F9CC45", FELT, smooth=3)
    clasp = collar(kit, "#F9CC45", .020)
    for side in (-1, 1):
        kit.knob(clasp + (side * .030, .004, -.004), .016, "#4E93C4", 8)


@backwear(weights=on_body, view=BEHIND)
def rucksack(back, kit):
    """For adventures: a blanket on top, a pocket behind."""
    held = back.surface(0, .34).max() + .004
    kit.box((0, held + .055, .335), (.225, .110, .215), .040, "#E98B6F", FELT, steps=1)
    kit.box((0, held + .118, .300), (.150, .040, .105), .018, "#F3C15E", FELT, steps=0)
    kit.box((0, held + .066, .428), (.215, .124, .050), .020, "#C9664E", FELT, steps=0)
    kit.tube([(-.150, held + .050, .480), (.150, held + .050, .480)], .040, 10, "#5FAFA6", FELT, smooth=0)
    kit.knob((0, held + .142, .312), .016, SNOW, 8)
    for side in (1, -1):
        strap = [(side * .066, held, .485), (side * .078, .010, .528), (side * .074, -.098, .440),
                 (side * .092, -.112, .350), (side * .126, -.060, .272), (side * .110, held, .262)]
        kit.tube(strap, .017, 6, "#C9664E", FELT, smooth=3)


@backwear(weights=on_body, view=FRONT, over_shell=False)
def scarf(back, kit):
    """Wound once, with fringes."""
    collar(kit, "#E8615A", .036, .466)
    for side, length, lean in ((1, .190, .030), (-1, .140, -.020)):
        for index in range(5):
            down = length * (index + .5) / 5
            x, z = .030 * side + .018 + lean * down / length, .450 - down
            kit.box((x, back.front(z) - .036 - .006 * (side > 0), z), (.070, .024, length / 5 + .004), .010,
                    ("#E8615A", GOLD)[index % 2], FELT)
        for dx in (-.024, 0, .024):
            kit.knob((x + dx, back.front(z) - .040, .442 - length), .012, "#E8615A", 6)


@backwear(weights=on_body, view=FRONT, over_shell=False)
def bead_necklace(back, kit):
    """Wooden beads, and a heart."""
    colours = ("#F2A3B8", GOLD, "#5FAFA6", SNOW)
    turns = np.linspace(-150, 150, 15)
    heights = .492 - .072 * ((np.cos(np.radians(turns)) + 1) / 2)**2.2             # above the sleeves
    for index, place in enumerate(back.around(turns, heights, .026)):              # over lapels
        if index != 7:
            kit.knob(place, .019, colours[index % 4], 7)
    kit.cutout(heart(.086, 16), .028, .008, BERRY, FELT, place=at(0, -.134, .398))
