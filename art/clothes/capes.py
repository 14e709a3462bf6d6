"""What is worn on the back. It shows from the front, beside the doll, too."""
import numpy as np
from studio.backwear import backwear, on_body, on_cape
from studio.colours import BERRY, CORAL, CREAM, MINT, MUSTARD
from studio.materials import FELT
from studio.maths import vec
from studio.wood import curve, leaf

GOLD, SNOW, NIGHT, PINK, SKY = "#FFCE54", "#FFFBF2", "#5D5AA8", "#F2A3B8", "#6FB3D9"
ROOT = vec(.012, .430)                                           # of wings: between the shoulders


def closed(points, steps=2):
    """A smooth outline through the points."""
    points = np.array(points, float)
    padded = np.concatenate([points[-2:], points, points[:2]])
    line = np.array(curve(padded, steps))
    return line[2 * steps:(2 + len(points)) * steps]


def wings(back, kit, pieces):
    """pieces: (outline of a left wing, thickness, colour), patches thicker than what they lie on."""
    held = back.surface(0, .42).max() + .012

    def swept(p):
        return p + np.stack([0 * p[:, 0], held + .30 * np.abs(p[:, 0]), 0 * p[:, 0]], 1)
    for outline, thickness, colour in pieces:
        for side in (1, -1):
            kit.cutout((outline + ROOT) * (side, 1), thickness, .006 if thickness < .024 else 0, colour, FELT, bend=swept)


@backwear
def butterfly_wings(back, kit):
    upper = closed([(0, .00), (.045, .110), (.150, .200), (.280, .225), (.346, .150), (.320, .040), (.210, -.020),
                    (.060, -.045)])
    lower = closed([(.00, .00), (.110, -.020), (.260, -.040), (.338, -.130), (.290, -.250), (.170, -.240), (.050, -.110)])

    def drop(x, z, size, length, lean):
        c, s = np.cos(np.radians(lean)), np.sin(np.radians(lean))
        egg = closed([(-size, 0), (-size * .7, length * .5), (0, length * .62), (size * .7, length * .5), (size, 0),
                      (0, -length * .5)], 2)
        return egg @ np.array([[c, -s], [s, c]]) + (x, z)
    wings(back, kit, [
        (lower, .018, "#8A5FB0"), (upper, .022, "#F0835F"),
        (drop(.150, .085, .048, .130, 48), .030, GOLD), (drop(.250, .158, .034, .070, 40), .030, SNOW),
        (drop(.272, .070, .030, .060, 80), .030, SNOW),
        (drop(.170, -.125, .050, .120, 140), .028, PINK), (drop(.268, -.175, .032, .060, 130), .028, SNOW)])
