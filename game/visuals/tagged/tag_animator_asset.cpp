/*
 * Turns tags into animator parameters: each entry of the asset that fits the tags writes its value
 * under its name. Both ProcessTags methods lead to the one template Apply, which asks Fits() and
 * returns whether any entry did. Drawing from a number pool changes the asset itself, so all who
 * use the same asset object share what remains in it.
 */
#include "game/visuals/tagged/tag_animator_asset.h"

#include "animation/animator.h"
#include "game/visuals/animators/animator_handler.h"
#include "object/random.h"
#include "object/type.h"

using Data = TagAnimatorAsset;

TYPE(TagAnimatorEntry, "Vantor.Game.Animations.ITagAnimatorData.TriggerData") {
  type.Field("Name", &TagAnimatorEntry::Name);
  type.Field("Tags", &TagAnimatorEntry::Tags);
  type.Field("ComparisonMode", &TagAnimatorEntry::ComparisonMode);
}
TYPE(Data::BoolData, "Vantor.Game.Animations.ITagAnimatorData.BoolData") {
  type.Base<TagAnimatorEntry>();
  type.Field("Value", &Data::BoolData::Value);
}
TYPE(Data::FloatData, "Vantor.Game.Animations.ITagAnimatorData.FloatData") {
  type.Base<TagAnimatorEntry>();
  type.Field("Value", &Data::FloatData::Value);
}
TYPE(Data::IntData, "Vantor.Game.Animations.ITagAnimatorData.IntData") {
  type.Base<TagAnimatorEntry>();
  type.Field("Value", &Data::IntData::Value);
}
TYPE(Data::IntPoolData, "Vantor.Game.Animations.ITagAnimatorData.IntPoolData") {
  type.Base<TagAnimatorEntry>();
  type.Field("Values", &Data::IntPoolData::Values);
  type.Field("RemainingValues", &Data::IntPoolData::RemainingValues);
}
TYPE(TagAnimatorAsset, "Vantor.Game.Animations.TagAnimatorAsset") {
  type.Base<Asset>();
  type.Field("Bools", &Data::Bools);
  type.Field("Floats", &Data::Floats);
  type.Field("Ints", &Data::Ints);
  type.Field("IntPools", &Data::IntPools);
  type.Field("Triggers", &Data::Triggers);
}

bool TagAnimatorEntry::Fits(std::span<const Tag> tags) const {
  // An entry whose name hashes like the default NameHash never fits, whatever its tags.
  return NameHash(Name) != NameHash() && TagsComparer::AreTagsMatching(ComparisonMode, Tags, tags);
}

// Draws without putting back: with Values {4, 5, 6}, drawing 5 leaves {4, 6}, and only when
// nothing is left is the pool filled again. A value listed twice comes twice a round, and the last
// of one round may also be the first of the next. A pool without Values gives -1.
int32_t Data::IntPoolData::GetInt() {
  if (Values.empty()) return -1;
  if (RemainingValues.empty()) RemainingValues = Values;
  const auto drawn = RemainingValues.begin() + Random::Range(0, int(RemainingValues.size()));
  const int32_t value = *drawn;
  RemainingValues.erase(drawn);
  return value;
}

namespace {
template <class Target>
bool Apply(Target& target, std::span<const Tag> tags, Data& data) {
  // Without tags nothing is applied, whatever an entry's ComparisonMode would make of an empty
  // list.
  if (tags.empty()) return false;
  bool fits = false;
  const auto forEach = [&](auto& entries, auto set) {
    for (auto& entry : entries) {
      // The search does not stop at the first fit, so of two fitting entries with the same name in
      // a list, the later one is written last.
      if (!entry.Fits(tags)) continue;
      set(entry);
      fits = true;
    }
  };
  forEach(data.Bools, [&](const Data::BoolData& entry) { target.SetBool(entry.Name, entry.Value); });
  forEach(data.Floats, [&](const Data::FloatData& entry) { target.SetFloat(entry.Name, entry.Value); });
  forEach(data.Ints, [&](const Data::IntData& entry) { target.SetInt(entry.Name, entry.Value); });
  forEach(data.IntPools, [&](Data::IntPoolData& entry) { target.SetInt(entry.Name, entry.GetInt()); });
  // Triggers come last, when the values above have already been set.
  forEach(data.Triggers, [&](const Data::TriggerData& entry) { target.SetTrigger(entry.Name); });
  return fits;
}
}  // namespace

bool TagAnimations::ProcessTags(AnimatorHandler& animators, std::span<const Tag> tags, TagAnimatorAsset& data) {
  return Apply(animators, tags, data);
}
bool TagAnimations::ProcessTags(Animator& animator, std::span<const Tag> tags, TagAnimatorAsset& data) {
  return Apply(animator, tags, data);
}
