#pragma once
// Puppet: the objects below one object that clips drive, found by their paths.
//
// Each frame begins with all of them at rest, as they stood when they were found; layers of clips are laid over that,
// and the result is written at once. So nothing adds up from frame to frame. What has been moved to another parent
// belongs to others and is left alone.
#include <memory>
#include <optional>

#include "animation/layer_mix.h"
#include "animation/shown_poses.h"
#include "object/field_path.h"
#include "scene/component.h"

class SkinnedMeshRenderer;

class Puppet {
 public:
  // One that takes the place of a former one knows how things stood before that.
  Puppet(SceneObject& root, std::shared_ptr<const ClipSet> set, Puppet* former = nullptr);

  const ClipSet& Set() const { return *_set; }
  void FindMissing();  // objects can join later
  void BeginAtRest();
  void LayOver(const LayerMix& mix, float weight, const ClipSet::Mask* mask = nullptr);
  void AddDifference(const LayerMix& mix, float weight, const ClipSet::Mask* mask = nullptr);
  // Components then hear of their fields, objects are switched: all kinds of things may happen in there.
  void Write();
  void WriteClip(float place);        // of a set with a single clip
  void PutAtRest(ShownPoses& shown);  // the bones, for a moment

 private:
  struct Bone {
    Ref<SceneObject> Object, Parent;
    Pose Rest;
    bool IsInPlace = false;
  };
  struct Number {
    Ref<Object> Target;  // the scene object, its renderer or the component
    std::optional<FieldPath> Field;
    float Rest = 0;
  };
  void Inherit(Puppet& former);
  void WriteBones();
  void WriteNumbers();
  void Find(const ClipTarget& target, Number& number) const;
  static std::optional<float> Read(const ClipTarget& target, const Number& number);

  Ref<SceneObject> _root;
  std::shared_ptr<const ClipSet> _set;
  std::vector<Bone> _bones;
  std::vector<Number> _numbers;
  std::vector<Pose> _pose;
  std::vector<float> _values;
};
