"""A box from the baker's."""
from props.baking import cupcake
from studio.blender import empty_scene
from studio.colours import CORAL, CREAM, MINT
from studio.export import export
from studio.food import FoodKit
from studio.materials import FELT, GLAZE
from studio.recipe import files
from studio.tile_picture import SLANTED, tile_picture
from studio.wood import at, heart

WIDTH, HEIGHT, BOARD, CORNER = .372, .056, .010, .089


@files
def pastry_box(folder):
    """Empty. The cupcakes of its picture are things of their own in the game."""
    model = folder / "pastry_box.glb"
    for corners in ((-CORNER, CORNER), ()):
        empty_scene()
        kit = FoodKit()
        kit.box((0, 0, BOARD / 2), (WIDTH, WIDTH, BOARD), .003, CREAM, FELT)
        for turn in range(4):
            with kit.placed(at(turn_z=turn * 90)):
                kit.box((0, (BOARD - WIDTH) / 2, HEIGHT / 2), (WIDTH, BOARD, HEIGHT), .003, MINT, FELT)
                for i in range(-3, 4, 2):
                    kit.box((i * .050, -WIDTH / 2, HEIGHT / 2), (.024, .004, HEIGHT - .006), .0015, CREAM, FELT)
        kit.cutout(heart(.062), .006, 0, CORAL, GLAZE, place=at(0, -WIDTH / 2 - .004, HEIGHT / 2), glued=True)
        for x in corners:
            for y in corners:
                with kit.placed(at(x, y, BOARD)):
                    cupcake(kit)
        export(model, kit.built("pastry_box"))
        if corners:
            tile_picture(model, folder / "pastry_box.png", SLANTED)
