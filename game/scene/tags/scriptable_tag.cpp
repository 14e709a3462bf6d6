/*
 * Keeps the tags made by name in one map, which GetOrCreate fills, All lists in the order of
 * names, and the session's reset empties.
 */
#include "game/scene/tags/scriptable_tag.h"

#include <map>

#include "loop/session.h"
#include "object/type.h"

static std::map<std::string, Handle<ScriptableTag>> s_tagsByName;
static const SessionReset s_reset([] { s_tagsByName.clear(); });

TYPE(ScriptableTag, "Vantor.Tagging.ScriptableTag") { ScriptableTag::Describe(type); }

std::vector<Handle<ScriptableTag>> ScriptableTag::All() {
  std::vector<Handle<ScriptableTag>> tags;
  for (const auto& [name, tag] : s_tagsByName) tags.push_back(tag);
  return tags;
}

Handle<ScriptableTag> ScriptableTag::GetOrCreate(const std::string& name) {
  // A new name gets an empty handle here, and the reference lets the next line fill it in place.
  Handle<ScriptableTag>& tag = s_tagsByName[name];
  if (!tag) tag = MakeAsset<ScriptableTag>(name);
  return tag;
}
