/*
 * Solves the constraints that rigs are made of. While the bones stand at rest, Measure takes down
 * what has to be kept, such as offsets, chains and shares; Solve then reads the sources as they
 * stand in this step and moves the bones towards a goal, as far as the weight says. Goals in the
 * world share the helpers OffsetTo, At and Approach. Solve checks its objects again, since they
 * can vanish after Build.
 */
#include "animation/rig_kinds.h"

#include <algorithm>

#include "animation/rig_maths.h"
#include "object/type.h"

TYPE(PoseBlend, "Vantor.Engine.PoseBlend") {
  type.Base<RigConstraint>();
  type.Field("Constrained", &PoseBlend::Constrained);
  type.Field("SourceA", &PoseBlend::SourceA);
  type.Field("SourceB", &PoseBlend::SourceB);
  type.Field("PositionShare", &PoseBlend::PositionShare);
  type.Field("RotationShare", &PoseBlend::RotationShare);
  type.Field("BlendsPosition", &PoseBlend::BlendsPosition);
  type.Field("BlendsRotation", &PoseBlend::BlendsRotation);
  type.Field("KeepsOffsets", &PoseBlend::KeepsOffsets);
}
TYPE(ChainReach, "Vantor.Engine.ChainReach") {
  type.Base<RigConstraint>();
  type.Field("Root", &ChainReach::Root);
  type.Field("Tip", &ChainReach::Tip);
  type.Field("Target", &ChainReach::Target);
  type.Field("BendWeight", &ChainReach::BendWeight);
  type.Field("TipRotationWeight", &ChainReach::TipRotationWeight);
  type.Field("Iterations", &ChainReach::Iterations);
  type.Field("Tolerance", &ChainReach::Tolerance);
  type.Field("KeepsOffset", &ChainReach::KeepsOffset);
}
TYPE(MeanConstraint, "Vantor.Engine.MeanConstraint") {
  type.Base<RigConstraint>();
  type.Field("Constrained", &MeanConstraint::Constrained);
  type.Field("Sources", &MeanConstraint::Sources);
  type.Field("KeepsOffsets", &MeanConstraint::KeepsOffsets);
}
TYPE(MeanPose, "Vantor.Engine.MeanPose") { type.Base<MeanConstraint>(); }
TYPE(MeanPosition, "Vantor.Engine.MeanPosition") { type.Base<MeanConstraint>(); }
TYPE(MeanRotation, "Vantor.Engine.MeanRotation") { type.Base<MeanConstraint>(); }
TYPE(FollowChosen, "Vantor.Engine.FollowChosen") {
  type.Base<RigConstraint>();
  type.Field("Sources", &FollowChosen::Sources);
  type.Field("Leader", &FollowChosen::Leader);
}
TYPE(PoseOverride::Space, "Vantor.Engine.PoseOverride.Space") {
  type.Member("World", PoseOverride::Space::World);
  type.Member("Local", PoseOverride::Space::Local);
  type.Member("Added", PoseOverride::Space::Added);
}
TYPE(PoseOverride, "Vantor.Engine.PoseOverride") {
  type.Base<RigConstraint>();
  type.Field("Constrained", &PoseOverride::Constrained);
  type.Field("Source", &PoseOverride::Source);
  type.Field("Position", &PoseOverride::Position);
  type.Field("Rotation", &PoseOverride::Rotation);
  type.Field("Space", &PoseOverride::In);
  type.Field("PositionWeight", &PoseOverride::PositionWeight);
  type.Field("RotationWeight", &PoseOverride::RotationWeight);
}
TYPE(TwistChain, "Vantor.Engine.TwistChain") {
  type.Base<RigConstraint>();
  type.Field("Root", &TwistChain::Root);
  type.Field("Tip", &TwistChain::Tip);
  type.Field("RootTarget", &TwistChain::RootTarget);
  type.Field("TipTarget", &TwistChain::TipTarget);
  type.Field("Shares", &TwistChain::Shares);
}
TYPE(TwistShare, "Vantor.Engine.TwistShare") {
  type.Base<RigConstraint>();
  type.Field("Source", &TwistShare::Source);
  type.Field("About", &TwistShare::About);
  type.Field("Nodes", &TwistShare::Nodes);
}

namespace {
// Where `target` stands for `source`: places turn with it, and do not grow.
Pose OffsetTo(const SceneObject& source, const SceneObject& target) {
  // The conjugate undoes the source's turn. A source at (1, 0, 0), turned by 90 degrees about z,
  // and a target at (1, 2, 0) give the place (2, 0, 0).
  const Quat back = glm::conjugate(source.Rotation());
  return {back * (target.Position() - source.Position()), back * target.Rotation()};
}
// Undoes OffsetTo: for a source that has not moved, this is the target's old pose.
Pose At(const SceneObject& source, const Pose& offset) {
  return {source.Position() + source.Rotation() * offset.Position, source.Rotation() * offset.Rotation};
}

// Starts from the pose the object has now, so several constraints on one bone build on each other
// in their order. A share of 0 does not touch the object at all.
void Approach(SceneObject& object, const Pose& goal, float move, float turn) {
  if (move > 0) object.SetPosition(glm::mix(object.Position(), goal.Position, move));
  if (turn > 0) object.SetRotation(glm::slerp(object.Rotation(), goal.Rotation, turn));
}

// From the root to the tip; empty if the tip does not lie below it.
std::vector<Ref<SceneObject>> ChainOf(const Ref<SceneObject>& root, const Ref<SceneObject>& tip) {
  std::vector<Ref<SceneObject>> bones;
  if (!root || !tip || !tip->IsBelow(*root)) return bones;
  // IsBelow has made sure that the way up meets the root, so this ends.
  for (Ref<SceneObject> bone = tip; bone != root; bone = bone->Parent()) bones.push_back(bone);
  bones.push_back(root);
  std::reverse(bones.begin(), bones.end());
  return bones;
}
void Append(std::vector<Ref<SceneObject>>& to, const std::vector<Ref<SceneObject>>& bones) {
  to.insert(to.end(), bones.begin(), bones.end());
}
}  // namespace

void PoseBlend::Measure() {
  _offsetA = KeepsOffsets ? OffsetTo(*SourceA, *Constrained) : Pose();
  _offsetB = KeepsOffsets ? OffsetTo(*SourceB, *Constrained) : Pose();
}
void PoseBlend::Solve(float weight, float) {
  if (weight <= 0 || !IsValid()) return;
  const Pose a = At(*SourceA, _offsetA), b = At(*SourceB, _offsetB);
  // With A at x = 1, B at x = 5 and a PositionShare of 0.25 the goal is x = 2; the weight says how
  // far the bone goes there.
  Approach(*Constrained,
           {glm::mix(a.Position, b.Position, PositionShare), glm::slerp(a.Rotation, b.Rotation, RotationShare)},
           BlendsPosition ? weight : 0, BlendsRotation ? weight : 0);
}

bool ChainReach::IsValid() const { return Target && ChainOf(Root, Tip).size() > 1; }
void ChainReach::CollectBones(std::vector<Ref<SceneObject>>& bones) const { Append(bones, ChainOf(Root, Tip)); }
void ChainReach::Measure() {
  _bones = ChainOf(Root, Tip);
  _places.resize(_bones.size());
  // Build asks IsValid first, so there are at least two bones; with none this size would wrap
  // around.
  _lengths.resize(_bones.size() - 1);
  _offset = KeepsOffset ? OffsetTo(*Target, *Tip) : Pose();
}
void ChainReach::Solve(float weight, float) {
  if (weight <= 0 || !Target) return;
  // Places and lengths are taken anew in each step, so the body may be scaled after Build. A lost
  // bone ends it before anything has been turned.
  for (size_t i = 0; i < _bones.size(); ++i) {
    if (!_bones[i]) return;
    _places[i] = _bones[i]->Position();
    if (i > 0) _lengths[i - 1] = glm::distance(_places[i - 1], _places[i]);
  }
  float reach = 0;
  for (const float length : _lengths) reach += length;
  const Pose goal = At(*Target, _offset);
  const float bend = weight * BendWeight;
  if (bend > 0 && ReachWithChain(_places, _lengths, goal.Position, Tolerance, reach, Iterations)) {
    // From the root outwards: turning a bone carries all below it along, so the way to the next
    // one is read from where it stands now, not from the places noted above.
    for (size_t i = 0; i + 1 < _bones.size(); ++i) {
      const Vec3 from = _bones[i + 1]->Position() - _bones[i]->Position(), to = _places[i + 1] - _places[i];
      const Quat turned = TurnBetween(from, to) * _bones[i]->Rotation();
      _bones[i]->SetRotation(glm::slerp(_bones[i]->Rotation(), turned, bend));
    }
  }
  // After the bending, which has turned the tip along with its parents. Its place is left alone,
  // else it would be torn off the chain when the goal is out of reach.
  Approach(*_bones.back(), goal, 0, weight * TipRotationWeight);
}

void MeanConstraint::Measure() {
  // One entry for each source, even an empty one, so that the indices agree in Solve.
  _offsets.assign(Sources.size(), Pose());
  for (size_t i = 0; i < Sources.size(); ++i)
    if (KeepsOffsets && Sources[i].Transform) _offsets[i] = OffsetTo(*Sources[i].Transform, *Constrained);
}
void MeanConstraint::Solve(float weight, float) {
  if (weight <= 0 || !Constrained) return;
  PoseMean mean;
  // The list can have changed its length since Build; sources without an offset are left out.
  for (size_t i = 0; i < std::min(Sources.size(), _offsets.size()); ++i) {
    if (!Sources[i].Transform) continue;
    const Pose pose = At(*Sources[i].Transform, _offsets[i]);
    mean.Add(pose.Position, pose.Rotation, Sources[i].Weight);
  }
  if (mean.Weight() <= 0) return;
  // Weights of 0.2 and 0.3 sum up to 0.5, so at full weight the bone goes half the way to the
  // mean. A sum of 3 counts as 1.
  const float share = weight * std::min(mean.Weight(), 1.0f);
  Approach(*Constrained, {mean.Position(), mean.Rotation()}, _moves ? share : 0, _turns ? share : 0);
}

void FollowChosen::CollectBones(std::vector<Ref<SceneObject>>& bones) const {
  // The leader is only read, so it is not among the bones that the stack puts at rest.
  for (size_t i = 0; i < Sources.size(); ++i)
    if (int(i) != Leader) bones.push_back(Sources[i]);
}
void FollowChosen::Measure() {
  _rest.clear();
  for (const Ref<SceneObject>& source : Sources) _rest.push_back(source ? source->WorldPose() : Pose());
}
void FollowChosen::Solve(float weight, float) {
  const size_t leader = size_t(std::max(Leader, 0));
  if (weight <= 0 || leader >= std::min(Sources.size(), _rest.size()) || !Sources[leader]) return;
  const Quat back = glm::conjugate(_rest[leader].Rotation);
  for (size_t i = 0; i < std::min(Sources.size(), _rest.size()); ++i) {
    if (i == leader || !Sources[i]) continue;
    // The follower's rest pose in the axes of the leader's. With the leader at 0 and the follower
    // at (0, 0, 1), a leader that goes to (1, 0, 0) takes it to (1, 0, 1).
    const Pose offset{back * (_rest[i].Position - _rest[leader].Position), back * _rest[i].Rotation};
    Approach(*Sources[i], At(*Sources[leader], offset), weight, weight);
  }
}

void PoseOverride::Solve(float weight, float) {
  if (weight <= 0 || !Constrained) return;
  Pose goal{Position, FromAngles(Rotation)};
  if (Source) goal = In == Space::World ? Source->WorldPose() : Source->LocalPose();
  const float move = weight * PositionWeight, turn = weight * RotationWeight;
  if (In == Space::World) return Approach(*Constrained, goal, move, turn);
  Pose own = Constrained->LocalPose();
  // On top of what clips and earlier constraints have given in this step. It does not grow,
  // because the stack puts the bone at rest before the next one.
  if (In == Space::Added) goal = {own.Position + goal.Position, own.Rotation * goal.Rotation};
  own.Position = glm::mix(own.Position, goal.Position, move);
  own.Rotation = glm::slerp(own.Rotation, goal.Rotation, turn);
  Constrained->SetLocalPose(own);
}

bool TwistChain::IsValid() const { return RootTarget && TipTarget && ChainOf(Root, Tip).size() > 1; }
void TwistChain::CollectBones(std::vector<Ref<SceneObject>>& bones) const { Append(bones, ChainOf(Root, Tip)); }
void TwistChain::Measure() {
  _links.clear();
  const std::vector<Ref<SceneObject>> bones = ChainOf(Root, Tip);
  float length = 0;
  for (size_t i = 0; i < bones.size(); ++i) {
    if (i > 0) length += glm::distance(bones[i - 1]->Position(), bones[i]->Position());
    // For now Share holds the length up to this bone; it becomes a share of the turn once the
    // whole length is known.
    _links.push_back({bones[i], length});
  }
  for (Link& link : _links) {
    // Links of 1 and 1 give 0, 0.5 and 1 to the curve. A chain without length would divide by
    // zero, so all its bones take the curve's value at 0.
    link.Share = Shares.At(length > 0 ? link.Share / length : 0);
    const Quat mixed = glm::slerp(RootTarget->Rotation(), TipTarget->Rotation(), link.Share);
    // What the bone's rotation adds to the mixed one at rest, so that solving at rest changes
    // nothing.
    link.Offset = glm::conjugate(mixed) * link.Bone->Rotation();
  }
}
void TwistChain::Solve(float weight, float) {
  if (weight <= 0 || !RootTarget || !TipTarget) return;
  const Quat first = RootTarget->Rotation(), last = TipTarget->Rotation();  // they may lie in the chain
  // Root first, as each bone is set in the world after its parents have carried it along.
  for (const Link& link : _links)
    if (link.Bone)
      link.Bone->SetRotation(
          glm::slerp(link.Bone->Rotation(), glm::slerp(first, last, link.Share) * link.Offset, weight));
}

void TwistShare::CollectBones(std::vector<Ref<SceneObject>>& bones) const {
  for (const WeightedTransform& node : Nodes) bones.push_back(node.Transform);
}
void TwistShare::Measure() { _rest = Source->LocalRotation(); }
void TwistShare::Solve(float weight, float) {
  if (weight <= 0 || !Source) return;
  // The turn since rest, in the source's own axes. Keeping only w and the part along one axis,
  // scaled to length 1, leaves the twist about that axis without the swing.
  const Quat turn = glm::conjugate(_rest) * Source->LocalRotation();
  Quat twist(turn.w, 0, 0, 0);
  if (About == Axis::X) twist.x = turn.x;
  if (About == Axis::Y) twist.y = turn.y;
  if (About == Axis::Z) twist.z = turn.z;
  if (glm::dot(twist, twist) < 1e-8f) return;  // half a turn about another axis
  // Both signs mean the same turn. With w at 0 or above, 270 degrees become 90 the other way, and
  // shares are taken of that.
  twist = glm::normalize(twist.w < 0 ? -twist : twist);
  for (const WeightedTransform& node : Nodes) {
    if (!node.Transform) continue;
    // For a twist of 90 degrees, a weight of 0.5 gives 45 and -0.5 gives 45 backwards.
    const Quat shared = glm::slerp(Quat(), node.Weight < 0 ? glm::conjugate(twist) : twist, std::abs(node.Weight));
    const Quat goal = node.Transform->LocalRotation() * shared;
    node.Transform->SetLocalRotation(glm::slerp(node.Transform->LocalRotation(), goal, weight));
  }
}
