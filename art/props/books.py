"""Books: one that opens, and a pile."""
from studio.colours import BERRY, CORAL, CREAM, DUSTY_BLUE, MINT, MUSTARD
from studio.materials import FELT, GLAZE
from studio.models import prop
from studio.tile_picture import ABOVE, SLANTED
from studio.wood import Kit, at, circle, heart, star

PAGES = "#FFF6E2"


@prop(view=ABOVE)
def story_book():
    """Lies closed. The cover turns about its left edge; a picture waits below."""
    kit, width, height = Kit(), .190, .240
    kit.box((0, 0, .007), (width, height, .014), .006, BERRY, FELT, steps=1)
    kit.box((.004, 0, .028), (width - .018, height - .020, .030), .004, PAGES, GLAZE)
    kit.tube([(-width / 2 + .004, -height / 2 + .008, .028), (-width / 2 + .004, height / 2 - .008, .028)], .026, 10,
             BERRY, FELT, smooth=0)
    kit.turned([(.050, 0), (.048, .0025), (0, .003)], 20, 0, DUSTY_BLUE, GLAZE, place=at(.006, .020, .043))
    kit.cutout(star(.070), .004, .001, MUSTARD, GLAZE, place=at(.006, .020, .047, turn_x=-90), glued=True)
    for y in (-.055, -.075):
        kit.box((.006, y, .044), (.110, .008, .003), .001, "#B99A86", GLAZE, skip="-z")
    body = kit.build("StoryBook")
    cover = Kit()
    cover.box((0, 0, .052), (width, height, .012), .0055, BERRY, FELT, steps=1)
    cover.cutout(heart(.110), .010, 0, CREAM, FELT, place=at(.008, .012, .060, turn_x=-90), glued=True)
    for y in (-.092, .098):
        cover.box((.006, y, .059), (.150, .009, .005), .002, MUSTARD, GLAZE, skip="-z")
    return [body, cover.build("Cover", floor=False, pivot=(-width / 2, 0, .046), parent=body)]


@prop(view=SLANTED)
def book_pile():
    """Three books; the upper one lies open."""
    kit, z = Kit(), 0
    for width, depth, thick, turn, colour in ((.270, .200, .050, 6, DUSTY_BLUE), (.245, .180, .044, -10, MUSTARD)):
        with kit.placed(at(z=z, turn_z=turn)):
            for low in (0, thick - .009):
                kit.box((0, 0, low + .0045), (width, depth, .009), .004, colour, GLAZE)
            kit.box((0, 0, thick / 2), (width - .016, depth - .016, thick - .016), .003, PAGES, GLAZE)
            kit.box((-width / 2 + .004, 0, thick / 2), (.016, depth, thick), .007, colour, GLAZE)
        z += thick
    with kit.placed(at(z=z + .018, turn_x=12, turn_z=24)):
        open_book(kit)
    return [kit.build("BookPile")]


def standing(name, colour, band, height, sign):
    """For shelves; its back looks at the viewer."""
    kit, width, depth = Kit(), .062, .160
    for side in (-1, 1):
        kit.box((side * (width / 2 - .004), 0, height / 2), (.009, depth, height), .004, colour, FELT, steps=1)
    spine = at(0, -depth / 2 + .012, 0)
    kit.turned([(0, .002), (width / 2 - .004, .001), (width / 2 - .001, .005), (width / 2 - .001, height - .005),
                (width / 2 - .004, height - .001), (0, height - .002)], 20, 0, colour, FELT, place=spine)
    kit.box((0, .004, height / 2), (width - .014, depth - .016, height - .016), .003, PAGES, GLAZE)
    for z in (.14, .86):
        kit.turned([(width / 2 - .002, -.007), (width / 2 + .0005, -.005), (width / 2 + .0005, .005),
                    (width / 2 - .002, .007)], 20, 0, band, GLAZE, place=spine @ at(z=height * z))
    kit.cutout(sign, .006, 0, band, GLAZE, place=at(0, -depth / 2 - .0195, height * .52), glued=True)
    return [kit.build(name)]


@prop(view=SLANTED)
def red_book():
    return standing("RedBook", CORAL, CREAM, .215, heart(.036))


@prop(view=SLANTED)
def green_book():
    return standing("GreenBook", "#7FB394", MUSTARD, .190, star(.040))


@prop(view=SLANTED)
def yellow_book():
    return standing("YellowBook", MUSTARD, BERRY, .230, circle(.015, 12))


def open_book(kit):
    kit.box((0, 0, .004), (.300, .190, .009), .004, BERRY, GLAZE)
    for side in (-1, 1):
        pages = [(0, .008), (.138, .008), (.132, .024), (.090, .030), (.045, .038), (.018, .034), (0, .020)]
        kit.cutout([(side * x, z) for x, z in pages], .172, 0, PAGES, GLAZE)
    for y in (-.048, -.016, .016, .048):
        kit.box((.078, y, .0325), (.076, .009, .003), .001, "#8A6A5A", GLAZE, skip="-z", bend=sloping)
    kit.cutout(star(.090), .004, 0, CORAL, GLAZE, place=at(-.078, 0, .035, turn_x=-90, turn_y=-10), glued=True)
    kit.box((0, -.060, .024), (.016, .130, .003), .001, MINT, GLAZE)


def sloping(points):
    """Lines of print follow the page."""
    return points - (points[:, :1] - .078) * (0, 0, .17)
