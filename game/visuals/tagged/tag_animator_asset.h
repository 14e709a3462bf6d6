#pragma once
// TagAnimatorAsset: how animators answer to others, by the tags of those. A doll that is put on a seat sits:
//
//   { "type": "TagAnimatorAsset",
//     "Floats": [{ "Name": "Attached", "Value": 1, "Tags": ["Seat"], "ComparisonMode": "Or" }] }
//
//   TagAnimations::ProcessTags(*_animatorHandler, AttachmentsExtensions::GetTags(*anchor, true), *_attachAnimations);
//
// Every entry whose tags fit is applied, triggers last. One without a mode is "Not": it answers to all but its tags.
// One without tags answers to everything that has any.
#include "assets/asset.h"
#include "game/scene/tags/tag_comparison.h"
#include "game/visuals/animators/animator_parameter.h"

class Animator;
class AnimatorHandler;
class SceneObject;

struct TagAnimatorEntry {
  AnimatorParameter Name;
  std::vector<Tag> Tags;
  TagComparisonMode ComparisonMode = TagComparisonMode::Not;
  bool Fits(std::span<const Tag> tags) const;
};

class TagAnimatorAsset : public Asset {
  DESCRIBED;

 public:
  struct BoolData : TagAnimatorEntry {
    bool Value = false;
  };
  struct FloatData : TagAnimatorEntry {
    float Value = 0;
  };
  struct IntData : TagAnimatorEntry {
    int32_t Value = 0;
  };
  // Draws one of several numbers, each once before any comes again; -1 if there are none. All who use the asset draw
  // from the same round.
  struct IntPoolData : TagAnimatorEntry {
    std::vector<int32_t> Values, RemainingValues;
    int32_t GetInt();
  };
  using TriggerData = TagAnimatorEntry;

  std::vector<BoolData> Bools;
  std::vector<FloatData> Floats;
  std::vector<IntData> Ints;
  std::vector<IntPoolData> IntPools;
  std::vector<TriggerData> Triggers;
};

namespace TagAnimations {
// True if an entry did fit.
bool ProcessTags(AnimatorHandler& animators, std::span<const Tag> tags, TagAnimatorAsset& data);
bool ProcessTags(Animator& animator, std::span<const Tag> tags, TagAnimatorAsset& data);
}  // namespace TagAnimations
