"""A music box with two big loudspeakers and a handle."""
from studio.colours import CORAL, CREAM, DUSTY_BLUE, MUSTARD
from studio.materials import FELT, GLAZE, GLOW
from studio.models import prop
from studio.wood import Kit, at

WIDTH, HEIGHT, DEPTH = .46, .25, .14


@prop
def boombox():
    kit, front = Kit(), -DEPTH / 2
    kit.box((0, 0, HEIGHT / 2), (WIDTH, DEPTH, HEIGHT), .04, CORAL, GLAZE, steps=2)
    kit.tube([(-.17, 0, HEIGHT - .02), (-.165, 0, HEIGHT + .07), (.165, 0, HEIGHT + .07), (.17, 0, HEIGHT - .02)], .016,
             7,
             CREAM, GLAZE, smooth=3)
    kit.box((0, front - .004, .165), (.12, .02, .055), .008, "#FFE9B0", GLOW)
    for i, colour in enumerate((MUSTARD, DUSTY_BLUE, MUSTARD)):
        kit.box((-.045 + i * .045, front - .008, .065), (.036, .03, .036), .008, colour, GLAZE)
    body = kit.build("Boombox")
    things = [body]
    for name, x in (("SpeakerLeft", -.145), ("SpeakerRight", .145)):
        speaker = Kit()
        speaker.turned([(.082, 0), (.082, .014), (.066, .018), (.052, .004), (0, .002)], 18, .003, CREAM, GLAZE,
                       steps=1,
                       place=at(x, front, .12, turn_x=90))
        speaker.turned([(.060, .013), (.032, .009), (.028, .018), (0, .026)], 18, 0, "#6B5560", FELT,
                       place=at(x, front, .12, turn_x=90))
        things.append(speaker.build(name, floor=False, pivot=(x, front, .12), parent=body))
    return things
