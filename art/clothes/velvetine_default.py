"""What Velvetine wears on the first day: a strawberry dress with puffed sleeves."""
from studio.body import arm, torso
from studio.cloth import Garment, along_arm, banded, printed
from studio.models import model
from studio.pictures import Tile, woven

CREAM, RED = "#FBF1DF", "#D9605A"


def strawberries():
    tile = Tile(256, 256, CREAM)
    tile.berry(.27, .30, .17, 12)
    tile.berry(.77, .80, .17, -14)
    tile.flower(.76, .28, .115, "#F3A9A0", "#E9B44C", degrees=20)
    tile.flower(.26, .80, .115, "#8DB7C4", "#E9B44C")
    tile.leaf(.52, .55, .06, "#8FB07A", 40)
    tile.leaf(.02, .05, .06, "#8FB07A", -35)
    return woven(tile.picture())


@model
def dress():
    garment, cloth = Garment("Dress"), printed(strawberries(), .105)
    skirt = [(0, .052), (.006, .058), (.04, .047), (.08, .034), (.12, .020), (.16, .011), (.19, .008), (.22, .009),
             (.26, .009), (.30, .009), (.325, .008)]
    garment.wrap(torso, (0, 0, .150), (0, 0, .475), skirt, banded(cloth, .0, .020, RED), sides=34, hangs=True, folds=.013,
                 skirt=.6, hides=(.05, .012))
    for side in (1, -1):
        puff = [(0, .010), (.018, .020), (.040, .026), (.060, .022), (.074, .010), (.078, .005)]
        garment.wrap(lambda p, side=side: arm(p, side), along_arm(side, .015), along_arm(side, .2), puff,
                     banded(cloth, .072, .1, RED), sides=16, folds=.002)
    return garment.build()
