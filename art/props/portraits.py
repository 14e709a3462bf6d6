"""Little portraits of cut paper: whose locker is it?"""
from studio.colours import CORAL, CREAM, MUSTARD
from studio.materials import GLAZE, GLOW, PAPER
from studio.models import prop
from studio.wood import Kit, at, circle, leaf, star
from props.wall_pictures import frame

DARK = "#3B2A2E"


class Portrait(Kit):
    """Layers on a small frame's ground, each a little further in front. They are paper, which casts no shade on it."""

    def __init__(self, border, ground):
        super().__init__()
        frame(self, .210, .230, border, ground, GLAZE)
        self.box((0, -.006, .115), (.150, .004, .170), .001, ground, GLOW)     # no shade of its frame dulls it
        self._front = -.007

    def layer(self, outline, colour, x=0, z=0, turn=0, scale=1, lift=.004):
        self._front -= lift
        self.cutout(outline, .008, 0, colour, PAPER, place=at(x, self._front, .112 + z, turn_y=turn, scale=scale), glued=True)

    def face(self, mouth=-.030):
        """Eyes with their light, and blushing cheeks."""
        for side in (-1, 1):
            self.layer(circle(.0115, 12), DARK, side * .026, .004, scale=(1, 1, 1.2), lift=.002 if side > 0 else .004)
            self.layer(circle(.0036, 8), "#FFFFFF", side * .026 + .004, .010, lift=.002 if side > 0 else .004)
            self.layer(circle(.010, 10), "#F2A097", side * .044, -.020, scale=(1, 1, .7), lift=0)


@prop
def fangor_portrait():
    kit = Portrait(CORAL, "#FFE9C2")
    for side in (-1, 1):
        for turn in (62, 90, 118):
            kit.layer(leaf(.050, .030, 3), "#EE8440", side * .046, -.002, side * turn, lift=.0004)
        kit.layer(leaf(.044, .026, 3), CREAM, side * .028, .036, side * 12, lift=0)
    kit.layer(leaf(.050, .034, 3), "#EE8440", 0, .040, lift=.001)
    kit.layer(circle(.060, 22), "#6CBFA0", 0, -.002, scale=(1.08, 1, .92))
    kit.layer(circle(.030, 16), CREAM, 0, -.034, scale=(1.35, 1, .62))
    kit.face()
    return [kit.build("FangorPortrait")]


@prop
def tidelle_portrait():
    kit = Portrait(MUSTARD, "#CFE9EC")
    for side in (-1, 1):
        kit.layer(circle(.018, 12), "#8A5F45", side * .050, .038, lift=.001)
    kit.layer(circle(.060, 22), "#A5734F", 0, -.002, scale=(1.08, 1, .92))
    kit.layer(circle(.032, 16), CREAM, 0, -.026, scale=(1.30, 1, .78))
    kit.layer(circle(.009, 10), DARK, 0, -.014, scale=(1.3, 1, .9))
    kit.face()
    kit.layer(star(.048, 5, .5), CORAL, .046, .044, 14)
    return [kit.build("TidellePortrait")]


@prop
def glacia_portrait():
    kit = Portrait("#7FB4D8", "#FFF4E2")
    for turn in (-24, 0, 24):
        kit.layer(leaf(.044, .018, 3), "#5E9CC8", 0, .044, turn, lift=.001)
    kit.layer(circle(.060, 22), "#7FB9E0", 0, -.002, scale=(1.08, 1, .92))
    for side in (-1, 1):
        kit.layer(circle(.029, 16), "#FFFDF8", side * .021, -.004, scale=(1, 1, 1.15), lift=.001 if side > 0 else .004)
    kit.layer(circle(.032, 16), "#FFFDF8", 0, -.026, scale=(1.2, 1, .7), lift=.001)
    kit.face()
    kit.layer(leaf(.020, .024, 3), "#F2A33C", 0, -.006, 180)
    return [kit.build("GlaciaPortrait")]
