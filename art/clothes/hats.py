"""Hats. They are large, and whatever stands on a head comes out through them."""
import numpy as np
from studio.colours import BERRY, CORAL, CREAM, LEAF, LILAC, MUSTARD, darker
from studio.headwear import facing, headwear
from studio.materials import FELT
from studio.maths import vec
from studio.tile_picture import ABOVE
from studio.wood import at, heart, leaf, star

GOLD, SNOW, NIGHT, PINK = "#FFCE54", "#FFFBF2", "#5D5AA8", "#F2A3B8"
STIFF = .180                                                     # metres: how widely such felt gives way


def dome(band, height, flat=.75, start=0.0, steps=5):
    """Rows from the line on the head up to the middle of a round crown. flat: 1 is a ball, less a box."""
    angles = np.radians(np.linspace(0, 90, steps + 1))
    return [(start + height * np.sin(a), max(np.cos(a), 1e-4)**flat) for a in angles]


@headwear
def crown(head, kit):
    """Seven stuffed points with pearls, and a heart for a ruby."""
    band = head.band(rise=.034, sides=28)
    points = 1 - np.abs((band.turns * 7 / 180 + 1) % 2 - 1)
    points = np.where(points > .99, 1, points * .8)
    top = .060 + .100 * points
    kit.rings(band.rows([(-.020, 1, .004), (-.012, 1, .016), (.018, 1, .016), (.024, 1, .006)]), BERRY)
    kit.rings(band.rows([(.012, 1, .002), (.045, 1, .010), (top, 1, .034), (top, 1, .020), (.045, 1, -.002),
                         (.000, 1, -.006)]), GOLD)
    for index, turn in enumerate(np.arange(7) * 360 / 7):
        kit.knob(band.spot(turn, .168, 1, .028)[0], .021, SNOW, 7)
        if index:
            kit.knob(band.spot(turn, .055, 1, .010)[0], .014, "#6FB3D9", 6)
    kit.cutout(heart(.070, 14), .018, .006, BERRY, FELT, place=facing(*band.spot(0, .068, 1, .020, -12)), glued=True)
    kit.swallow(head, closed=False)


@headwear
def wizard_hat(head, kit):
    """Crooked, with stars that shine at night."""
    band = head.band(sides=24)

    def crooked(rows):
        height = np.clip((rows - band.middle) @ band.up - .13, 0, 1)[..., None]
        return rows + height**2 * (2.1, 0, -.9)
    brim = band.rows([(.004, 1, -.004), (.008, 1, .080), (.020, 1, .086), (.026, 1, .070), (.014, 1, .010)])
    cone = band.rows([(.010, 1, .004), (.060, .90), (.130, .68), (.210, .46), (.290, .27), (.365, .12), (.385, .0001)])
    kit.rings(brim, NIGHT)
    kit.rings(crooked(cone), NIGHT)
    kit.rings(band.rows([(.012, 1, .008), (.020, 1, .017), (.056, .90, .008)]), CORAL)
    stars = (0, .118, .72, .100, 10), (62, .150, .63, .070, 25), (-58, .200, .48, .070, -20), (180, .130, .68, .090, 0)
    for turn, height, scale, size, lean in stars:
        place, outwards = band.spot(turn, height, scale, .006, 25)
        kit.cutout(star(size, 5, .52), .014, .004, GOLD, FELT, place=facing(crooked(place), outwards, lean), glued=True)
    kit.let_through(head, CORAL, reach=STIFF)
    kit.lining(band, .004, NIGHT)


@headwear
def party_hat(head, kit):
    """Gores in a spiral, and a woollen ball."""
    band = head.band(rise=.030, lean=8, sides=24)
    steps = [(0, 1, 0), (.040, .97, 6), (.080, .86, 13), (.160, .59, 26), (.240, .33, 39), (.320, .09, 52)]
    if head.name == "boltessa":
        steps[1] = .048, 1.01, 6                                  # past the edge of her head
    rows = np.array([band.row(height, scale, twist=twist) for height, scale, twist in steps])
    for gore in range(8):
        kit.rings(rows[:, gore * 3:gore * 3 + 4], (CORAL, SNOW, "#5FB7B0", SNOW)[gore % 4], closed=False)
    kit.rings(band.rows([(-.016, 1, .002), (-.010, 1, .018), (.014, 1, .020), (.022, .98, .004)]), MUSTARD)
    place = band.spot(0, .335, 0)[0]
    kit.knob(place, .052, MUSTARD, 12)
    kit.let_through(head, MUSTARD, reach=STIFF)
    kit.lining(band, -.016, MUSTARD)


@headwear
def chef_hat(head, kit):
    """High and full of air."""
    band = head.band(rise=.020, sides=32)
    folds = 1 + .08 * np.cos(np.radians(band.turns * 8))
    high = band.top + .095
    kit.rings(band.rows([(-.012, 1, -.002), (-.008, 1, .008), (.074, .97, .010), (.080, .95, .000)]), SNOW)
    low = .7 + .3 * folds                                        # deeper ones would shade the felt below them in crumbs
    puff = [(.070, .95, .000), (high * .62, low * 1.04, .006), (high * .92, low, .037),
            (high + .045, folds * 1.02, .004), (high + .075, folds * .64), (high + .074, .0001)]
    kit.rings(band.rows(puff), "#FFF8EA")
    kit.rings(band.rows([(.012, 1, .009), (.016, 1, .014), (.036, .99, .014), (.040, .98, .009)]), CORAL)
    kit.let_through(head, CORAL, .008)
    kit.lining(band, -.012, SNOW)


@headwear
def sailor_hat(head, kit):
    """With a red pompom, and ribbons that fly behind."""
    band = head.band(sides=26)
    height = band.top + .012
    kit.rings(band.rows([(-.010, 1, -.002), (-.006, 1, .010), (.044, 1, .012), (.050, 1, .004)]), "#3F6EA5")
    kit.rings(band.rows([(.046, 1, .004), (.060, 1.06, .034), (.080, 1.06, .040), (height + .004, .86, .020),
                                    (height + .012, .45), (height + .010, .0001)]), SNOW)
    kit.knob(band.spot(0, height + .030, .25)[0], .046, BERRY, 12)
    for turn, lean in ((172, 12), (188, -12)):
        ribbon = np.array([(-.018, .010), (.018, .010), (.026, -.150), (0, -.132), (-.026, -.150)])
        kit.cutout(ribbon, .010, 0, "#3F6EA5", FELT, place=facing(*band.spot(turn, .010, 1, .018, -6), lean))
    kit.let_through(head, "#3F6EA5")
    kit.lining(band, -.010, "#3F6EA5")


@headwear(view=ABOVE)
def flower_wreath(head, kit):
    """A twig with flowers as large as a mitten."""
    band = head.band(rise=.030, sides=16)
    kit.tube(band.row(.004, 1, .000), .016, 5, LEAF, FELT, smooth=0, caps=False)
    colours = ((PINK, MUSTARD), (SNOW, MUSTARD), (LILAC, CREAM), (CORAL, CREAM))
    for index in range(7):
        turn = index * 360 / 7
        place, outwards = band.spot(turn, .014, 1, .016, 25)
        kit.flower(place, outwards, .064, *colours[index % 4], turn=index * 31)
        place, outwards = band.spot(turn + 180 / 7, .010, 1, .008, 30)
        kit.cutout(leaf(.080, .050, 3), .008, 0, LEAF, FELT, place=facing(place, outwards, (-1)**index * 55),
                   glued=True)


@headwear
def top_hat(head, kit):
    """With a broad ribbon and a daisy."""
    band = head.band(sides=26)
    felt, height = "#64508A", band.clear_of(head, band.top + .100)
    kit.rings(band.rows([(.002, 1, -.004), (.014, 1, .058), (.026, 1, .062), (.030, 1, .050), (.012, 1, .010)]), felt)
    kit.rings(band.rows([(.008, 1, .004), (height * .5, .93, .004), (height - .012, 1.00, .008),
                                    (height, .98), (height + .002, .86), (height - .004, .0001)]), felt)
    kit.rings(band.rows([(.012, 1, .006), (.016, 1, .014), (.064, .98, .014), (.070, .97, .006)]), MUSTARD)
    kit.flower(*band.spot(28, .066, .98, .016, 4), .050, SNOW, CORAL, 6)
    kit.let_through(head, MUSTARD, reach=STIFF)
    kit.lining(band, .002, felt)


@headwear
def birthday_cake(head, kit):
    """Icing runs down its side; the candle is lit."""
    band = head.band(rise=.020, lean=8, sides=24)
    height = band.top + .030
    drips = height - .050 - .026 * np.cos(np.radians(band.turns * 6))
    kit.rings(band.rows([(-.010, 1, -.004), (-.006, 1, .012), (height * .42, 1, .014)]), "#E8B777")
    kit.rings(band.rows([(height * .36, 1, .014), (height * .40, 1, .020), (height * .50, 1, .020),
                         (height * .54, 1, .014)]), SNOW)
    kit.rings(band.rows([(height * .50, 1, .013), (height, 1, .010)]), "#E8B777")
    kit.rings(band.rows([(drips - .006, 1, .012), (drips, 1, .024), (height, 1, .022), (height + .014, .94, .008),
                         (height + .016, .50), (height + .016, .0001)]), PINK)
    for turn in np.arange(4) * 90 + 45:
        kit.knob(band.spot(turn, height + .026, .78)[0], .026, BERRY, 6)
    candle, up = band.spot(0, height + .012, .36)[0], band.up
    kit.tube([candle, candle + up * .085], .017, 5, "#6FB3D9", FELT, smooth=0)
    kit.knob(candle + up * .108, .020, "#FFC845", 6)
    kit.let_through(head, SNOW, .008)
    kit.lining(band, -.010, "#E8B777")


@headwear
def southwester(head, kit):
    """Its brim is longer behind, so that no drop runs down the neck."""
    band = head.band(sides=26)
    yellow, behind = "#F9CC45", .5 - .5 * np.cos(np.radians(band.turns))
    edge = .062 + .050 * behind
    fall = .004 - .034 * behind
    kit.rings(band.rows([(.000, 1, -.004), (fall, 1, edge), (fall + .012, 1, edge + .004),
                         (fall + .016, 1, edge - .010), (.014, 1, .006)]), yellow)
    rows = dome(band, band.top + .038, .62)
    kit.rings(band.rows([(.010, 1, .004)] + rows[1:]), yellow)
    kit.rings(band.rows([(.010, 1, .004), (.014, 1, .014), (.036, .99, .014), (.042, .98, .004)]), "#4E93C4")
    kit.knob(band.spot(0, band.top + .038, 0)[0], .022, "#4E93C4", 9)
    kit.let_through(head, "#4E93C4", reach=STIFF)
    kit.lining(band, .000, yellow)


@headwear
def summer_hat(head, kit):
    """With a ribbon and a daisy."""
    band = head.band(sides=24)
    straw = "#EBC46E"
    wave = .008 * np.cos(np.radians(band.turns * 3))
    kit.rings(band.rows([(.002, 1, -.004), (.014 + wave, 1, .124), (.024 + wave, 1, .128), (.026 + wave * .8, 1, .108),
                         (.024 + wave * .5, 1, .054), (.014, 1, .008)]),
              [darker(straw, .1), straw, straw, darker(straw, .1), straw])
    kit.rings(band.rows([(.010, 1, .004)] + dome(band, band.top + .036, .50, steps=4)[1:]), straw)
    kit.rings(band.rows([(.012, 1, .004), (.016, 1, .013), (.050, .98, .013), (.056, .97, .004)]), BERRY)
    kit.flower(*band.spot(-32, .060, .96, .012, 20), .056, SNOW, MUSTARD, 6)
    kit.let_through(head, BERRY)
    kit.lining(band, .002, straw)


@headwear
def woolly_hat(head, kit):
    """Knitted, with a cuff and the largest bobble of all."""
    band = head.band(rise=.006, lean=16, sides=24)
    ribs = .003 * np.cos(np.radians(band.turns * 12))
    rows = [(height, scale, ribs * scale) for height, scale in dome(band, band.top + .030, .70, steps=6)]
    blue = "#6FA9D6"
    kit.rings(band.rows(rows), [blue, BERRY, blue, SNOW, blue, blue])
    kit.rings(band.rows([(-.026, 1, -.006), (-.028, 1, .010 + ribs), (-.010, 1, .022 + ribs), (.024, 1, .022 + ribs),
                         (.036, 1, .008)]), SNOW)
    kit.knob(band.spot(0, band.top + .070, .10)[0], .070, SNOW, 12)
    kit.let_through(head, SNOW)
    kit.lining(band, -.026, SNOW)


@headwear
def headphones(head, kit):
    """For whoever sings along."""
    caps = head.name == "boltessa"                               # whose ears they frame
    middle = vec(0, 0 if caps else -.050, 0)
    arch = np.radians(np.linspace(-8, 188, 21))
    directions = np.stack([np.cos(arch), 0 * arch, np.sin(arch)], 1)
    kit.tube(middle + directions * (head.reach(middle, directions) + .012)[:, None], .021, 8, "#4FA9A3", FELT, smooth=0)
    for side in (1, -1):
        with kit.placed(facing(middle + (side * head.reach(middle, vec((side, 0, 0)))[0], 0, 0), (side, 0, 0))
                        @ at(turn_x=90)):
            kit.turned([(.070, -.030), (.096, -.008), (.096, .014), (.070, .030)], 16, 0, SNOW, FELT)
            kit.turned([(.078, .022), (.078, .040), (.064, .052), (0, .056)], 16, 0, CORAL, FELT)
