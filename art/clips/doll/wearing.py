"""What clothes ask of ears and tails, whatever else a doll does."""
from studio.clips import clip
from studio.motion import between


@clip(.5, swing=0, whole=False)
def ears_in_a_hat(f, t, phase):
    """They stay where its holes are sewn. A hair's breadth beside that: a clip says nothing of what is at rest."""
    for side, mirror in (("L", 1), ("R", -1)):
        f.bone(f"Ear_{side}_01_skn", z=-.3 * mirror)
        f.bone(f"Ear_{side}_02_skn", z=-.3 * mirror)


@clip(.5, swing=0)
def tail_below_wings(f, t, phase):
    """Added to all else: what counts is how far it ends from its beginning."""
    hang_tail(f, t, 88, 14, 6)


@clip(.5, swing=0)
def tail_below_wings_seated(f, t, phase):
    """Lower, it would sink into the seat."""
    hang_tail(f, t, 55, 10, 5)


def hang_tail(f, t, *degrees):
    for bone, lower in enumerate(degrees, 1):
        f.bone(f"Tail_0{bone}_skn", x=-lower * between(t, (0, 0), (.5, 1)))
