"""How dolls hold still while clothes are made on them."""
from studio.clips import clip
from studio.motion import between


@clip(.5, swing=0)
def being_fitted(f, t, phase):
    """Added to all else: what counts is how far it ends from its beginning. Arms away, for fingers to reach each side."""
    there = between(t, (0, 0), (.5, 1))
    for side, mirror in (("L", 1), ("R", -1)):
        f.bone(f"Clav_{side}_skn", z=4 * mirror * there)
        f.bone(f"Arm_{side}_skn", z=24 * mirror * there)
