/*
 * Carries mixed poses and numbers onto a tree of scene objects. FindMissing ties each entry of the
 * clip set to its object and keeps the value found there as its rest. BeginAtRest then fills
 * `_pose` and `_values`, mixes are laid over or added to them, and Write puts the result on the
 * objects. `_bones` and `_numbers` run parallel to the lists of the set, so one index serves both.
 * A new set needs a new puppet, which takes the rest values over from the former one.
 */
#include "animation/puppet.h"

#include <algorithm>

#include "render/renderer.h"
#include "scene/object_life.h"

Puppet::Puppet(SceneObject& root, std::shared_ptr<const ClipSet> set, Puppet* former)
    : _root(root), _set(std::move(set)), _bones(_set->Bones.size()), _numbers(_set->Numbers.size()) {
  // The order matters: Inherit compares the objects found here. Rest values read now may come from
  // objects in the middle of an animation; Inherit replaces those by the former ones, and
  // BeginAtRest then uses the right ones.
  FindMissing();
  if (former) Inherit(*former);
  BeginAtRest();
}

void Puppet::Inherit(Puppet& former) {
  const auto& paths = _set->Bones;
  // Sets the former puppet's values to rest, so that the Write at the end puts back what it still
  // holds.
  former.BeginAtRest();
  for (size_t i = 0; i < former._bones.size(); ++i) {
    const Bone& known = former._bones[i];
    const auto place =
        std::lower_bound(paths.begin(), paths.end(), former._set->Bones[i].Path,
                         [](const ClipSet::Bone& one, const std::string& path) { return one.Path < path; });
    if (place == paths.end() || place->Path != former._set->Bones[i].Path) continue;
    Bone& bone = _bones[size_t(place - paths.begin())];
    // The same path may lead to another object by now, which keeps its own rest.
    if (bone.Object == known.Object) bone.Rest = known.Rest;
    // Without its object the former puppet passes over this bone in Write, so only bones missing
    // from the new set are put back.
    former._bones[i].Object = nullptr;
  }
  for (size_t i = 0; i < former._numbers.size(); ++i) {
    const auto place = std::lower_bound(_set->Numbers.begin(), _set->Numbers.end(), former._set->Numbers[i]);
    if (place == _set->Numbers.end() || *place != former._set->Numbers[i]) continue;
    Number& number = _numbers[size_t(place - _set->Numbers.begin())];
    if (number.Target == former._numbers[i].Target) number.Rest = former._numbers[i].Rest;
    former._numbers[i].Target = nullptr;
  }
  former.Write();  // what nobody drives any more
}

void Puppet::FindMissing() {
  // An empty path means the root itself.
  const auto find = [&](const std::string& path) { return path.empty() ? _root : _root->Find(path); };
  for (size_t i = 0; i < _bones.size(); ++i) {
    const Ref<SceneObject> found = find(_set->Bones[i].Path);
    if (!found) continue;
    Bone& bone = _bones[i];
    // An object already known keeps its rest, since its present pose may come from a clip. The
    // parent is taken anew each time, so a bone that was moved and found again is written again.
    if (bone.Object != found) bone.Rest = found->LocalPose();
    bone.Object = found;
    bone.Parent = found->Parent();
  }
  for (size_t i = 0; i < _numbers.size(); ++i) {
    Number& number = _numbers[i];
    if (number.Target) continue;
    if (const Ref<SceneObject> object = find(_set->Numbers[i].Path)) {
      // Find starts from the object and, for morphs and fields, puts the component in its place.
      number.Target = object;
      Find(_set->Numbers[i], number);
    }
  }
}

void Puppet::Find(const ClipTarget& target, Number& number) const {
  const Ref<SceneObject> object = number.Target.As<SceneObject>();
  if (target.What == ClipTarget::Morph) number.Target = object->GetComponent<SkinnedMeshRenderer>();
  if (target.What == ClipTarget::Field) {
    number.Target = nullptr;
    const TypeInfo* type = Types::Find(target.Component);
    // The first component of exactly this type is taken; one of a derived type does not count.
    for (const Ref<Component>& component : object->GetComponents<Component>())
      if (!number.Target && &Types::Of(*component) == type) number.Target = component;
    if (type) number.Field = FieldPath::Find(*type, target.Name);
    // A target without its field would make Read follow an empty `Field`. Cleared, it is looked
    // for again by the next FindMissing.
    if (!number.Field) number.Target = nullptr;
  }
  number.Rest = Read(target, number).value_or(0);
}

std::optional<float> Puppet::Read(const ClipTarget& target, const Number& number) {
  Object* object = number.Target.Get();
  if (!object) return std::nullopt;
  if (target.What == ClipTarget::Active) return float(static_cast<SceneObject*>(object)->IsActiveItself());
  if (target.What == ClipTarget::Morph) return static_cast<SkinnedMeshRenderer*>(object)->Morph(target.Name);
  float value = 0;
  // The cast gives the address of the whole object, whichever base the pointer refers to.
  if (!number.Field->Read(dynamic_cast<void*>(object), {&value, 1})) return std::nullopt;
  return value;
}

void Puppet::BeginAtRest() {
  _pose.resize(_bones.size());
  _values.resize(_numbers.size());
  for (size_t i = 0; i < _bones.size(); ++i) _pose[i] = _bones[i].Rest;
  for (size_t i = 0; i < _numbers.size(); ++i) _values[i] = _numbers[i].Rest;
}

void Puppet::LayOver(const LayerMix& mix, float weight, const ClipSet::Mask* mask) {
  mix.LayOver({_pose, _values}, weight, mask);
}
void Puppet::AddDifference(const LayerMix& mix, float weight, const ClipSet::Mask* mask) {
  mix.AddDifferenceTo({_pose, _values}, weight, mask);
}

void Puppet::WriteClip(float place) {
  // Static to keep its memory between calls, so it has to be cleared for this set before anything
  // is added.
  static LayerMix s_mix;
  s_mix.Clear(*_set);
  s_mix.Add(*_set, 0, place, 1);
  BeginAtRest();
  LayOver(s_mix, 1);
  Write();
}

void Puppet::PutAtRest(ShownPoses& shown) {
  // The present poses are noted before rest is written, so that the caller can put them back.
  // Numbers are left as they are.
  for (const Bone& bone : _bones)
    if (bone.Object) shown.emplace_back(bone.Object, bone.Object->LocalPose());
  BeginAtRest();
  WriteBones();
}

void Puppet::Write() {
  WriteBones();
  if (!_numbers.empty()) WriteNumbers();
}

void Puppet::WriteBones() {
  for (size_t i = 0; i < _bones.size(); ++i) {
    Bone& bone = _bones[i];
    const auto& [path, driven, above] = _set->Bones[i];
    SceneObject* object = bone.Object.Get();
    // A bone that has been given another parent, or lies below one that has, is left alone. The
    // bone above must come earlier in the list to be up to date here, which sorting by path gives:
    // "Hips" comes before "Hips/Leg".
    bone.IsInPlace = object && object->Parent() == bone.Parent && (above < 0 || _bones[size_t(above)].IsInPlace);
    if (!bone.IsInPlace) continue;
    if (driven == ClipSet::Whole) {
      object->SetLocalPose(_pose[i]);
      continue;
    }
    // Parts that no clip drives keep what the object has now, so other code can go on setting
    // them.
    Pose pose = object->LocalPose();
    if (driven & ClipSet::Position) pose.Position = _pose[i].Position;
    if (driven & ClipSet::Rotation) pose.Rotation = _pose[i].Rotation;
    if (driven & ClipSet::Scale) pose.Scale = _pose[i].Scale;
    object->SetLocalPose(pose);
  }
}

void Puppet::WriteNumbers() {
  // All numbers are written before anybody hears of them. The lists keep their memory from frame to frame.
  static std::vector<Ref<Component>> s_changed;
  static std::vector<std::pair<Ref<SceneObject>, bool>> s_switched;
  // The lists are taken out while in use. If a component that is told below causes another puppet
  // to write, that call finds empty lists and does not disturb these.
  auto changed = std::exchange(s_changed, {});
  auto switched = std::exchange(s_switched, {});
  for (size_t i = 0; i < _numbers.size(); ++i) {
    const ClipTarget& target = _set->Numbers[i];
    const std::optional<float> known = Read(target, _numbers[i]);
    // Missing targets and values that are already right cost no write, and nobody is told of them.
    if (!known || *known == _values[i]) continue;
    Object* object = _numbers[i].Target.Get();
    if (target.What == ClipTarget::Active) {
      // Blended values lie between 0 and 1, so half decides: 0.7 is on, 0.3 is off.
      const bool isActive = _values[i] >= 0.5f;
      if (isActive != (*known >= 0.5f)) switched.emplace_back(static_cast<SceneObject*>(object), isActive);
    } else if (target.What == ClipTarget::Morph) {
      static_cast<SkinnedMeshRenderer*>(object)->SetMorph(target.Name, _values[i]);
    } else {
      const Ref<Component> component = static_cast<Component*>(object);
      _numbers[i].Field->Write(dynamic_cast<void*>(object), {&_values[i], 1});
      if (Read(target, _numbers[i]) == known) continue;  // a switch or a whole number that stays
      // A component with several changed fields is told once.
      if (std::find(changed.begin(), changed.end(), component) == changed.end()) changed.push_back(component);
    }
  }
  for (const Ref<Component>& component : changed)
    if (component) ObjectLife::TellFieldsAnimated(*component);
  // Switching comes last, when all fields are written and their components have been told.
  for (const auto& [object, isActive] : switched)
    if (object) object->SetActive(isActive);
  // Clearing keeps the memory, and moving the lists back saves it for the next call. It also lets
  // go of the references.
  changed.clear();
  switched.clear();
  s_changed = std::move(changed);
  s_switched = std::move(switched);
}
