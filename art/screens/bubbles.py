"""What somebody says, in a bubble; its tail is turned towards the mouth."""
from studio.cutout import FELT, piece

WHITE = "#FFFDF6"


@piece(216, 216)
def speech(picture):
    """Round, with a scalloped rim like a cloud cut from felt."""
    outside = picture.box(0, 0, 176, 170, 74)
    picture.felt(outside, FELT["blue"], round=5)
    picture.felt(picture.grown(outside, -8), WHITE, round=4, shadow=0.25, fibres=0.06)
    picture.ground(0.30, 1, 3, 2.4)


@piece(216, 216)
def tail(picture):
    """Lies behind the bubble and looks out below it."""
    wedge = picture.polygon([(-28, 58), (28, 58), (0, 106)], [2, 2, 7])
    picture.felt(wedge, FELT["blue"], round=4)
