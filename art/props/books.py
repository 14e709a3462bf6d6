"""Books: one that opens, and a pile."""
from studio.colours import BERRY, CORAL, CREAM, DUSTY_BLUE, MINT, MUSTARD
from studio.materials import FELT, GLAZE
from studio.models import prop
from studio.tile_picture import ABOVE
from studio.wood import Kit, at, heart, star

PAGES = "#FFF6E2"


@prop(view=ABOVE)
def story_book():
    """Lies closed. The cover turns about its left edge; a picture waits below."""
    kit, width, height = Kit(), .190, .240
    kit.box((0, 0, .007), (width, height, .014), .006, BERRY, FELT, steps=1)
    kit.box((.004, 0, .028), (width - .018, height - .020, .030), .004, PAGES, GLAZE)
    kit.tube([(-width / 2 + .004, -height / 2 + .008, .028), (-width / 2 + .004, height / 2 - .008, .028)], .026, 10, BERRY, FELT, smooth=0)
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


@prop
def book_pile():
    """Three books and a ribbon."""
    kit, z = Kit(), 0
    for width, depth, thick, turn, colour in ((.250, .180, .060, 4, DUSTY_BLUE), (.225, .165, .050, -9, CORAL), (.190, .150, .056, 8, MINT)):
        with kit.placed(at(z=z, turn_z=turn)):
            for low in (0, thick - .011):
                kit.box((0, 0, low + .0055), (width, depth, .011), .005, colour, FELT)
            kit.box((0, .008, thick / 2), (width - .020, depth - .016, thick - .020), .003, PAGES, GLAZE)
            kit.box((0, -depth / 2 + .004, thick / 2), (width, .014, thick), .006, colour, FELT, steps=1)
            for x in (-.36, .36):
                kit.box((x * width, -depth / 2 - .002, thick / 2), (.012, .008, thick - .006), .003, MUSTARD, GLAZE)
        z += thick
    return [kit.build("BookPile")]
