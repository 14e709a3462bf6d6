/*
 * Runs the constraints that correct a body's pose after its clips. Build puts the bones at rest,
 * lets the constraints measure themselves there and then gives back the pose that was shown. Solve
 * notes what the clips alone have given before it corrects anything, and Clear returns to that.
 * They share one list of bones, of which only those in use and still under their old parent are
 * written.
 */
#include "animation/rig.h"

#include <algorithm>

#include "animation/animation_steps.h"
#include "animation/animator.h"
#include "object/type.h"

TYPE(WeightedTransform, "Vantor.Engine.WeightedTransform") {
  type.Field("Transform", &WeightedTransform::Transform);
  type.ShortForm("Weight", &WeightedTransform::Weight);
}
TYPE(RigConstraint, "Vantor.Engine.RigConstraint") {
  type.Base<Component>();
  type.Field("Weight", &RigConstraint::Weight);
}
TYPE(Rig, "Vantor.Engine.Rig") {
  type.Base<Component>();
  type.Field("Weight", &Rig::Weight);
}
TYPE(RigLayer, "Vantor.Engine.RigLayer") {
  type.ShortForm("Source", &RigLayer::Source);
  type.Field("Active", &RigLayer::Active);
}
TYPE(RigStack, "Vantor.Engine.RigStack") {
  type.Base<Component>();
  type.Field("Layers", &RigStack::Layers);
}

Event<Ref<RigStack>> RigStack::Added, RigStack::Removed;

void RigStack::OnEnabled() {
  Build();
  Added(*this);
}
void RigStack::OnDisabled() {
  Clear();
  Removed(*this);
}
void RigStack::OnDestroyed() { Clear(); }

void RigStack::Build() {
  ShownPoses corrected;
  // Clear goes back to the played poses, so the corrected ones are kept here and put back at the
  // end.
  for (const Bone& bone : _bones)
    if (bone.IsWritten()) corrected.emplace_back(bone.Object, bone.Object->LocalPose());
  Clear();
  AnimationSteps::Rigs.Add(*this);
  for (const RigLayer& layer : Layers) {
    if (!layer.Source) continue;
    for (const Ref<RigConstraint>& constraint : layer.Source->GetAllBelow<RigConstraint>())
      if (constraint->IsEnabled() && constraint->IsValid()) _parts.push_back({layer.Source, constraint});
  }
  // Measured at rest, whatever is being played: else limits and lengths would drift from build to build.
  ShownPoses shown;
  if (const Ref<Animator> animator = GetComponent<Animator>()) animator->PutAtRest(shown);
  std::vector<Ref<SceneObject>> bones;
  for (const Part& part : _parts) part.Constraint->CollectBones(bones);
  for (const Ref<SceneObject>& bone : bones)
    if (bone) Use(*bone, shown);
  for (const Part& part : _parts) Guarded(part.Constraint, [&] { part.Constraint->Measure(); });
  // Backwards, since a bone can be in the list several times, from the animator and from each
  // constraint that writes it: its oldest entry, the pose from before, must be set last.
  for (auto bone = shown.rbegin(); bone != shown.rend(); ++bone) bone->first->SetLocalPose(bone->second);

  // Built after this frame's step, it is drawn as it was solved.
  for (Bone& bone : _bones) {
    if (!bone.IsWritten()) continue;
    bone.Played = bone.Object->LocalPose();
    for (const auto& [object, pose] : corrected)
      if (object == bone.Object) object->SetLocalPose(pose);
  }
}

void RigStack::Use(SceneObject& object, ShownPoses& shown) {
  shown.emplace_back(object, object.LocalPose());
  for (Bone& bone : _bones) {
    if (bone.Object.Get() != &object) continue;
    bone.IsUsed = true;
    object.SetLocalPose(bone.Rest);
    return;
  }
  // The animator has put its bones at rest by now, so the present pose counts as rest.
  _bones.push_back({object, object.Parent(), object.LocalPose(), object.LocalPose(), true});
}

void RigStack::Clear() {
  AnimationSteps::Rigs.Remove(*this);
  for (Bone& bone : _bones) {
    if (bone.IsWritten()) bone.Object->SetLocalPose(bone.Played);
    bone.IsUsed = false;
  }
  std::erase_if(_bones, [](const Bone& bone) { return !bone.IsInPlace(); });
  _parts.clear();
}

void RigStack::Rest() {
  _isSolved = false;
  for (const Bone& bone : _bones)
    if (bone.IsWritten()) bone.Object->SetLocalPose(bone.Rest);
}

void RigStack::Solve(float seconds) {
  // Without a Rest in between, the bones still hold the last correction. Going back to Played
  // keeps it from being taken for the clips' work and added twice.
  const bool isAgain = std::exchange(_isSolved, true);  // a callback has advanced the animator in this step
  for (Bone& bone : _bones) {
    if (!bone.IsWritten()) continue;
    if (isAgain) bone.Object->SetLocalPose(bone.Played);
    bone.Played = bone.Object->LocalPose();
  }
  for (size_t i = 0; i < _parts.size(); ++i) {  // a constraint may build anew
    // A copy, as Build clears the list while the constraint still runs.
    const Part part = _parts[i];
    if (!part.Source || !part.Constraint || !part.Constraint->IsActiveAndEnabled()) continue;
    const auto layer =
        std::find_if(Layers.begin(), Layers.end(), [&](const RigLayer& one) { return one.Source == part.Source; });
    const bool isOn = layer != Layers.end() && layer->Active && part.Source->IsEnabled();
    // Shares multiply: 0.5 and 0.5 make 0.25. A part whose layer is off or gone is still solved,
    // with 0.
    const float weight = isOn ? std::clamp(part.Source->Weight * part.Constraint->Weight, 0.0f, 1.0f) : 0;
    Guarded(part.Constraint, [&] { part.Constraint->Solve(weight, seconds); });
  }
}
