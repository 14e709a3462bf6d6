"""What the table is laid with."""
from studio.colours import BERRY, CORAL, CREAM, DUSTY_BLUE, HONEY, MINT, MUSTARD
from studio.materials import CLEAR_GLASS, DRINK, FELT, GLAZE, LIQUID
from studio.models import model, prop
from studio.tile_picture import ABOVE
from studio.wood import Kit, at, curve, heart, leaf


@prop(view=ABOVE)
def plate():
    kit = Kit()
    kit.turned([(0, .008), (.070, .008), (.075, 0), (.088, 0), (.095, .010), (.155, .032), (.160, .038), (.153, .042),
                (.098, .022), (0, .018)],
               34, .006, CREAM, GLAZE, steps=1)
    kit.turned([(.150, .0405), (.146, .0435), (.118, .0335), (.113, .0275)], 34, 0, DUSTY_BLUE, GLAZE)
    kit.cutout(heart(.075), .006, 0, CORAL, GLAZE, place=at(z=.020, turn_x=-90), glued=True)
    return [kit.build("Plate")]


@prop
def bowl():
    kit = Kit()
    kit.turned([(0, .012), (.050, .012), (.054, 0), (.072, 0), (.080, .014), (.130, .075), (.144, .122), (.138, .128),
                (.130, .122), (.118, .080),
                (.068, .030), (0, .024)], 32, .008, DUSTY_BLUE, GLAZE, steps=1)
    kit.turned([(.134, .088), (.143, .091), (.148, .108), (.142, .114)], 32, 0, CREAM, GLAZE)
    return [kit.build("Bowl")]


@prop
def soup_bowl():
    """Dolls eat from it; it has ears to hold it by."""
    kit = Kit()
    kit.turned([(0, .010), (.046, .010), (.050, 0), (.066, 0), (.074, .012), (.110, .056), (.118, .092), (.111, .097),
                (.104, .090), (.094, .060), (.056, .024), (0, .020)], 26, 0, CORAL, GLAZE)
    kit.turned([(.112, .062), (.1185, .066), (.1215, .080), (.117, .085)], 26, 0, CREAM, GLAZE)
    for side in (-1, 1):
        kit.tube([(side * .112, -.034, .080), (side * .148, -.022, .088), (side * .148, .022, .088),
                  (side * .112, .034, .080)], .0115, 7, CREAM, GLAZE, smooth=2, caps=False)
    return [kit.build("SoupBowl")]


@model
def stew():
    """Fills the soup bowl; the game colours it."""
    kit = Kit()
    kit.turned([(.0995, .072), (.070, .0755), (0, .077)], 24, 0, "#FFFFFF", LIQUID)
    return [kit.build("Stew", floor=False)]


@model
def salad():
    """A bed of leaves for the soup bowl."""
    kit = Kit()
    for i in range(9):
        green = ("#9CCB5E", "#7DB54E", "#B9DC7C")[i % 3]
        kit.cutout(leaf(.096, .076, 4), .007, 0, green, FELT,
                   place=at(turn_z=i * 40) @ at(y=.012, z=.070 + .004 * (i % 2), turn_x=-68))
    return [kit.build("Salad", floor=False)]


@prop(without=["Liquid"])
def teapot():
    kit = Kit()
    belly = curve([(.070, 0), (.118, .040), (.130, .088), (.098, .142), (.062, .160)], 3)
    kit.turned([(0, 0)] + belly + [(.054, .152), (0, .150)], 18, 0, MINT, GLAZE)
    spout = [(-.105, 0, .060), (-.165, 0, .082), (-.180, 0, .135), (-.215, 0, .165)]
    kit.tube(spout, .030, 9, MINT, GLAZE, smooth=3, taper=lambda t: 1.1 - .55 * t)
    kit.tube([(.100, 0, .130), (.165, 0, .150), (.190, 0, .095), (.160, 0, .050), (.110, 0, .050)], .0150, 7, CREAM,
             GLAZE, smooth=3, caps=False)
    kit.cutout(heart(.072), .024, 0, CREAM, GLAZE, place=at(0, -.125, .088), glued=True)
    body = kit.build("Teapot")
    lid = Kit()
    lid.turned([(0, .154), (.066, .154), (.072, .162), (.050, .182), (.014, .190), (.012, .198), (.026, .212),
                (.018, .230), (0, .234)], 16, .004, CORAL, GLAZE, steps=1)
    tea = Kit()                                                               # it shows in the mouth of the spout
    tea.turned([(.0125, .0105), (.0100, .0155), (.0055, .0178), (0, .0182)], 9, 0, "#FFFFFF", LIQUID,
               place=at(*spout[-1], turn_y=-50))
    return [body, lid.build("Lid", floor=False, pivot=(0, 0, .156), parent=body),
            tea.build("Liquid", floor=False, pivot=spout[-1], parent=body)]


def drink(parent, inside, colour="#FFFFFF", sides=28):
    """All that fits into a vessel, along its inner wall; the game fills it and cuts it at the surface."""
    kit = Kit()
    kit.turned([(0, inside[0][1])] + inside + [(0, inside[-1][1])], sides, 0, colour, DRINK)
    return kit.build("Liquid", floor=False, pivot=(0, 0, inside[0][1]), parent=parent)


@prop(without=["Liquid"])
def glass():
    """For drinks in layers."""
    kit = Kit()
    kit.turned([(0, .004), (.050, .002), (.056, .012), (.068, .186), (.065, .192)], 28, 0, "#FFFFFF", CLEAR_GLASS)
    kit.turned([(0, 0), (.052, 0), (.060, .006), (.060, .016), (.052, .022), (0, .022)], 28, .005, "#8FCDBB", GLAZE, steps=1)
    kit.ring((0, 0, 0), .066, .0050, 28, 5, "#8FCDBB", GLAZE, place=at(z=.191, turn_x=90))
    body = kit.build("Glass")
    return [body, drink(body, [(.0505, .023), (.0615, .182)])]


@prop
def juice():
    kit = Kit()
    kit.turned([(0, .002), (.048, 0), (.056, .010), (.070, .170), (.066, .176)], 28, 0, "#FFFFFF", CLEAR_GLASS)
    kit.ring((0, 0, 0), .068, .004, 28, 4, "#E4F3F3", GLAZE, place=at(z=.174, turn_x=90))
    # Straw and slice lean to the front, or they would stick in the cheeks of whoever drinks.
    kit.tube([(.012, .015, .030), (-.024, -.040, .200), (-.060, -.085, .232)], .009, 7, BERRY, GLAZE, smooth=0)
    slice = at(.046, -.050, .170, turn_x=90)
    kit.turned([(0, -.007), (.044, -.007), (.044, .007), (0, .007)], 24, .003, MUSTARD, GLAZE, steps=1, place=slice)
    kit.turned([(.034, .0075), (.030, .009), (0, .009)], 24, 0, "#FFE9A8", GLAZE, place=slice)
    body = kit.build("Juice")
    return [body, drink(body, [(.0475, .012), (.0625, .166)], "#F59A3C")]


@prop
def fruit_jug():
    """Juice for a whole party; the fruit that it is made of swims in it."""
    kit = Kit()
    wall = curve([(.070, .012), (.092, .045), (.090, .100), (.066, .158), (.070, .205)], 2)
    kit.turned([(0, .010), (.062, .008)] + wall, 22, 0, "#FFFFFF", CLEAR_GLASS)
    kit.turned([(0, 0), (.064, 0), (.074, .006), (.074, .016), (.064, .022), (0, .022)], 22, 0, MINT, GLAZE)
    kit.ring((0, 0, 0), .071, .0065, 22, 5, MINT, GLAZE, place=at(z=.206, turn_x=90))
    kit.tube([(-.058, 0, .196), (-.082, 0, .206), (-.100, 0, .216)], .017, 8, MINT, GLAZE, smooth=2,
             taper=lambda t: 1 - .4 * t)
    kit.tube([(.064, 0, .186), (.122, 0, .196), (.146, 0, .130), (.128, 0, .070), (.088, 0, .062)], .0145, 8, MINT,
             GLAZE, smooth=3, caps=False)
    body = kit.build("FruitJug")
    inside = [(r - .004, z) for r, z in wall if .022 < z < .192]
    return [body, drink(body, [(.066, .022)] + inside, "#F59A3C", 20)]


@prop
def jug():
    """Milk, for mugs and bowls."""
    kit = Kit()
    wall = curve([(.060, 0), (.088, .035), (.090, .090), (.060, .150), (.066, .205)], 3)
    kit.turned([(0, 0)] + wall + [(.058, .203), (.052, .150), (0, .140)], 28, 0, CORAL, GLAZE)
    kit.tube([(-.040, 0, .130), (-.066, 0, .180), (-.088, 0, .207)], .027, 8, CORAL, GLAZE, smooth=2,
             taper=lambda t: 1 - .35 * t)
    kit.tube([(.055, 0, .175), (.120, 0, .185), (.140, 0, .120), (.120, 0, .065), (.082, 0, .060)], .0140, 7, CREAM,
             GLAZE, smooth=3, caps=False)
    kit.turned([(.090, .050), (.0945, .055), (.0955, .078), (.091, .084)], 28, 0, CREAM, GLAZE)
    body = kit.build("Jug")
    milk = Kit()
    milk.turned([(.0555, .172), (.050, .178), (0, .178)], 14, 0, "#FFFDF6", LIQUID)
    return [body, milk.build("Liquid", floor=False, pivot=(0, 0, .14), parent=body)]


@prop(view=ABOVE)
def serving_tray():
    """Carries a whole breakfast."""
    kit, width, depth = Kit(), .460, .300
    kit.box((0, 0, .010), (width, depth, .018), .008, HONEY, steps=1, grain="x")
    kit.box((0, 0, .0195), (width - .050, depth - .050, .004), .0015, "#F6E7C6", GLAZE)
    kit.cutout(heart(.120), .003, 0, CORAL, GLAZE, place=at(0, 0, .0222, turn_x=-90), glued=True)
    for side in (-1, 1):
        kit.box((0, side * (depth / 2 - .008), .024), (width, .016, .032), .007, CORAL, GLAZE, steps=1)
        kit.box((side * (width / 2 - .008), 0, .024), (.016, depth, .032), .007, CORAL, GLAZE, steps=1)
        kit.tube([(side * (width / 2 - .006), -.065, .030), (side * (width / 2 + .008), -.060, .062),
                  (side * (width / 2 + .008), .060, .062), (side * (width / 2 - .006), .065, .030)], .0100, 8, CREAM,
                 GLAZE, smooth=3)
    return [kit.build("ServingTray")]


@prop
def dish_rack():
    """Four plates stand in it, a little turned so that each is seen."""
    kit, width, depth = Kit(), .460, .230
    for side in (-1, 1):
        kit.box((0, side * (depth / 2 - .014), .026), (width, .026, .024), .010, HONEY, steps=1, grain="x")
        kit.box((side * (width / 2 - .014), 0, .013), (.028, depth, .026), .011, HONEY, steps=1, grain="y")
    for i in range(5):
        for side in (-1, 1):
            x = -.180 + i * .090 + side * .022
            kit.tube([(x, side * (depth / 2 - .014), .030), (x, side * (depth / 2 - .014), .120)], .0085, 8, MINT, GLAZE,
                     smooth=0)
    return [kit.build("DishRack")]
