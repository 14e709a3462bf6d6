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
    down = between(t, (0, 0), (.5, 1))
    f.bone("Tail_01_skn", x=-70 * down)
    f.bone("Tail_02_skn", x=-15 * down)
    f.bone("Tail_03_skn", x=-10 * down)
