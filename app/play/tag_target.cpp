// tag:DrinkingVessel        what bears that tag now, in the order in which it came
// front:Apple               the same: first what a finger can reach, and of that what lies nearest to the child
#include <algorithm>

#include "app/play/player.h"
#include "game/scene/tags/tag.h"

namespace {
std::vector<Ref<SceneObject>> FindTagged(const std::string& text) {
  const std::optional<Tag> tag = Tag::TryGetValue(text);
  if (!tag) throw PlayFailure("there is no tag " + text);
  return tag->GetElements<SceneObject>();
}

const PlayPrefix s_tag("tag", FindTagged);
const PlayPrefix s_front("front", [](const std::string& text) {
  std::vector<Ref<SceneObject>> things = FindTagged(text);
  std::ranges::sort(things, {},
                    [](const Ref<SceneObject>& thing) { return std::pair(!TouchPoint(*thing), thing->Position().z); });
  return things;
});
}  // namespace
