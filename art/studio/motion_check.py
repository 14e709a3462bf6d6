"""What goes wrong in clips without anybody noticing in the numbers: a mitten or a mug inside the head, an apple before
the eyes, a foot that slides or sinks into the floor, a loop that jerks."""
import numpy as np
from .dolls import HEAD_SIZE, Doll, to_head
from .figure import BALL, REST
from .maths import normalised, vec
from .motion import frames
from .skeleton import BONES

MITTEN, MITTEN_RADIUS = vec(.028, -.022, .004), .050        # its middle, from the left wrist
SOLE = (vec(0, -.072, .120), vec(0, -.072, -.040))          # toe and heel, from the ankle
DEEPEST_HAND, DEEPEST_FOOT = .015, .020                     # felt gives that much
DEEPEST_THING = .050                                        # a rim between the lips, a bite
# What mittens have in some clips: radius and height of what stands on the palm.
APPLE, MUG, BOWL = (.062, .130), (.080, .150), (.165, .100)
HELD = {"Holding": MUG, "Eating": APPLE, "Drinking": MUG, "Refusing": APPLE}
TO_THE_CHILD = normalised(vec(0, .17, 1))                   # who looks down at the room
LONGEST_SLIDE = .003


def faults(clip):
    """What a child would see."""
    moments = frames(clip)
    hands = [min(_distance_to_head(moment, side) for side in "LR") for moment in moments]
    if min(hands) < -DEEPEST_HAND:
        yield f"a mitten {-100 * min(hands):.1f} cm inside the head at {np.argmin(hands) / len(moments):.0%}"
    feet = [_lowest_foot(moment) for moment in moments]
    if clip.stands and min(feet) < -DEEPEST_FOOT:
        yield f"a foot {-100 * min(feet):.1f} cm in the floor at {np.argmin(feet) / len(moments):.0%}"
    slide = max(_slide(moments, side) for side in "LR")
    if clip.stands and slide > LONGEST_SLIDE:
        yield f"a foot slides {100 * slide:.1f} cm"
    if clip.loops and _has_seam(moments):
        yield "jerks where it goes round"
    yield from _faults_of_things(clip, moments)
    if np.isnan(hands).any() or np.isnan(feet).any():
        yield "a pose that can't be"


def _faults_of_things(clip, moments):
    both = clip.name.endswith("TwoHands")
    thing = next((thing for name, thing in HELD.items() if clip.name.startswith(name)), None)
    if not thing:
        return
    side, (radius, height) = "L" if clip.name.endswith("Left") else "R", BOWL if both else thing
    angles = np.linspace(0, 2 * np.pi, 12, endpoint=False)
    hull = np.array([(radius * np.cos(a), y, radius * np.sin(a)) for a in angles for y in np.linspace(0, height, 4)])
    depths, hidden = [], []
    for moment in moments:
        rotation, palm = moment.world(f"Prop_{side}_jnt")
        depths.append(-min(_to_skull(moment, palm + rotation @ point) for point in hull))
        hidden.append(any(_is_hidden(rotation.T @ (moment.world(f"Eye_{eye}_skn")[1] - palm),
                                     rotation.T @ TO_THE_CHILD, radius, height) for eye in "LR"))
    if max(depths) > DEEPEST_THING:
        yield f"what it holds is {100 * max(depths):.1f} cm inside the head at {np.argmax(depths) / len(moments):.0%}"
    if any(hidden):
        yield f"what it holds hides an eye at {np.argmax(hidden) / len(moments):.0%}"


def _is_hidden(eye, towards, radius, height):
    """Whether the way from the eye leads through something round that stands on the origin."""
    way = eye + np.linspace(0, .6, 40)[:, None] * towards
    return ((np.hypot(way[:, 0], way[:, 2]) < radius) & (way[:, 1] > 0) & (way[:, 1] < height)).any()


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
    hand_turn, wrist = figure.world(f"Hand_{side}_skn")
    mitten = wrist + hand_turn @ (MITTEN * vec(1 if side == "L" else -1, 1, 1))
    return _to_skull(figure, mitten) - MITTEN_RADIUS


def _to_skull(figure, place):
    head_turn, head = figure.world("Head_skn")
    x, y, z = head_turn.T @ (place - head) + REST["Head_skn"]
    return Doll().skull(to_head(vec(x, -z, y))[None])[0] * HEAD_SIZE


def _lowest_foot(figure):
    heights = []
    for side in "LR":
        rotation, ankle = figure.world(f"Foot_{side}_skn")
        heights += [(ankle + rotation @ point)[1] for point in SOLE]
    return min(heights)
