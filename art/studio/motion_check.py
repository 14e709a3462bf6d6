"""What goes wrong in clips without anybody noticing in the numbers: a mitten inside the head, a foot that
slides or sinks into the floor, a loop that jerks."""
import numpy as np
from .dolls import HEAD_SIZE, Doll, to_head
from .figure import BALL, REST
from .maths import vec
from .motion import clips, frames
from .skeleton import BONES

MITTEN, MITTEN_RADIUS = vec(.028, -.022, .004), .050        # its middle, from the left wrist
SOLE = (vec(0, -.072, .120), vec(0, -.072, -.040))          # toe and heel, from the ankle
DEEPEST_HAND, DEEPEST_FOOT = .015, .020                     # felt gives that much
LONGEST_SLIDE = .003


def faults(off_their_feet=()):
    """One line for each clip and fault; off_their_feet: clips in which the doll does not stand on the floor."""
    return [f"{clip.name}: {fault}" for clip in clips() for fault in _faults(clip, clip.name not in off_their_feet)]


def _faults(clip, stands):
    moments = frames(clip.name)
    hands = [min(_distance_to_head(moment, side) for side in "LR") for moment in moments]
    if min(hands) < -DEEPEST_HAND:
        yield f"a mitten {-100 * min(hands):.1f} cm inside the head at {np.argmin(hands) / len(moments):.0%}"
    feet = [_lowest_foot(moment) for moment in moments]
    if stands and min(feet) < -DEEPEST_FOOT:
        yield f"a foot {-100 * min(feet):.1f} cm in the floor at {np.argmin(feet) / len(moments):.0%}"
    slide = max(_slide(moments, side) for side in "LR")
    if stands and slide > LONGEST_SLIDE:
        yield f"a foot slides {100 * slide:.1f} cm"
    if clip.loops and _has_seam(moments):
        yield "jerks where it goes round"
    if np.isnan(hands).any() or np.isnan(feet).any():
        yield "a pose that can't be"


def _slide(moments, side):
    """How far apart the places lie on which the ball of a foot touches the floor."""
    balls = np.array([ankle + rotation @ BALL for rotation,
                      ankle in (moment.world(f"Foot_{side}_skn") for moment in moments)])
    touching = balls[balls[:, 1] < .006]
    return np.ptp(touching[:, [0, 2]], axis=0).max() if len(touching) else 0


def _has_seam(moments):
    """Whether some joint changes its speed more at the loop's end than anywhere within."""
    joints = np.array([[moment.world(bone)[1] for bone in BONES] for moment in moments[:-1]])
    jerks = np.linalg.norm(np.roll(joints, 1, 0) - 2 * joints + np.roll(joints, -1, 0), axis=2)
    return (jerks[[0, -1]].max(0) > 1.3 * jerks[1:-1].max(0) + .0005).any()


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
