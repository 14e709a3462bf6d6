"""What goes wrong in clips without anybody noticing in the numbers: a mitten inside the head, a foot in the floor."""
import numpy as np
from .dolls import HEAD_SIZE, Doll, to_head
from .figure import REST
from .maths import vec
from .motion import clips, frames

MITTEN, MITTEN_RADIUS = vec(.028, -.022, .004), .050        # its middle, from the left wrist
SOLE = (vec(0, -.072, .120), vec(0, -.072, -.040))          # toe and heel, from the ankle
DEEPEST_HAND, DEEPEST_FOOT = .015, .020                     # felt gives that much


def faults(in_the_air=()):
    """One line for each clip and fault; in_the_air: clips whose feet may hang lower than the floor."""
    found = []
    for name in [clip.name for clip in clips()]:
        moments = frames(name)
        hands = [min(_distance_to_head(moment, side) for side in "LR") for moment in moments]
        if min(hands) < -DEEPEST_HAND:
            found.append(f"{name}: a mitten {-100 * min(hands):.1f} cm inside the head at {np.argmin(hands) / len(moments):.0%}")
        feet = [_lowest_foot(moment) for moment in moments]
        if min(feet) < -DEEPEST_FOOT and name not in in_the_air:
            found.append(f"{name}: a foot {-100 * min(feet):.1f} cm in the floor at {np.argmin(feet) / len(moments):.0%}")
        if np.isnan(hands).any() or np.isnan(feet).any():
            found.append(f"{name}: a pose that can't be")
    return found


def _distance_to_head(figure, side):
    head_turn, head = figure.world("Head_skn")
    hand_turn, wrist = figure.world(f"Hand_{side}_skn")
    mitten = wrist + hand_turn @ (MITTEN * vec(1 if side == "L" else -1, 1, 1))
    x, y, z = head_turn.T @ (mitten - head) + REST["Head_skn"]
    return Doll().skull(to_head(vec(x, -z, y))[None])[0] * HEAD_SIZE - MITTEN_RADIUS


def _lowest_foot(figure):
    heights = []
    for side in "LR":
        rotation, ankle = figure.world(f"Foot_{side}_skn")
        heights += [(ankle + rotation @ point)[1] for point in SOLE]
    return min(heights)
