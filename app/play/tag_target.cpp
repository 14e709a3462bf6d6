// tag:DrinkingVessel        what bears that tag now, in the order in which it came
#include "app/play/player.h"
#include "game/scene/tags/tag.h"

namespace {
const PlayPrefix s_tag("tag", [](const std::string& text) {
  const std::optional<Tag> tag = Tag::TryGetValue(text);
  if (!tag) throw PlayFailure("there is no tag " + text);
  return tag->GetElements<SceneObject>();
});
}  // namespace
