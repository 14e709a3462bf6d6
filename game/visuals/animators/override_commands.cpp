/*
 * Finds the clip that replaces another in a list of bindings, and reads and writes all overrides
 * of a controller at once for a command.
 */
#include "game/visuals/animators/override_commands.h"

#include <algorithm>

Handle<AnimationClip> AnimationClipBindingList::GetValue(const Handle<AnimationClip>& key) const {
  if (!key) throw NullArgumentError("key");
  const auto found = std::ranges::find(*this, key, &ClipOverride::Base);
  // An entry with an empty Override gives the same answer as no entry.
  return found == end() ? Handle<AnimationClip>() : found->Override;
}

AnimationClipBindingList SetAnimationClipBindingsCommand::GetValue(OverrideController& receiver) {
  const std::vector<ClipOverride> all = receiver.Overrides();
  return {all.begin(), all.end()};
}

void SetAnimationClipBindingsCommand::SetValue(OverrideController& receiver, const AnimationClipBindingList& value) {
  receiver.Apply(value);
}
