/*
 * Holds the tags of one object and keeps each tag's own list of bearers in step with them. Add and
 * the removing methods change the list here first, then the tag's, and then tell the event, so
 * handlers see the finished state. Switching on and off enters and withdraws the object but leaves
 * its own list alone.
 */
#include "game/scene/tags/scene_object_tags.h"

#include <algorithm>

#include "object/log.h"
#include "object/type.h"

bool SceneObjectTags::Contains(const Tag& tag) const { return std::ranges::find(_tags, tag) != _tags.end(); }

void SceneObjectTags::Add(const Tag& tag) {
  if (Contains(tag)) return;
  _tags.push_back(tag);
  tag.Add(OwnObject());
  TagAdded(this, tag);
}

void SceneObjectTags::Remove(const Tag& tag) {
  const auto found = std::ranges::find(_tags, tag);
  if (found == _tags.end()) return;
  const Tag removed = *found;  // the argument may be the very entry
  _tags.erase(found);
  TellRemoved(removed);
}

void SceneObjectTags::Clear() {
  // The list is emptied before the first handler runs, so a handler may add tags without
  // disturbing this loop.
  for (const Tag& tag : std::exchange(_tags, {})) TellRemoved(tag);
}

void SceneObjectTags::TellRemoved(const Tag& tag) {
  tag.Remove(OwnObject());
  TagRemoved(this, tag);
}

std::vector<std::string> SceneObjectTags::ToStrings() const {
  std::vector<std::string> names;
  for (const Tag& tag : _tags)
    if (tag != Tag()) names.push_back(tag.Value());
  return names;
}

void SceneObjectTags::FromStrings(const std::vector<std::string>& names) {
  Clear();
  for (const std::string& name : names) {
    if (name.empty()) continue;
    // Letter case doesn't matter here: "applecooked" becomes AppleCooked, and is written back that
    // way.
    const std::optional<Tag> known = Tag::TryGetValue(name);
    if (!known) Log::Error("There is no tag called \"" + name + '"', this);
    // Making a Tag of an unknown name declares it, so the next lookup finds it and logs nothing.
    Add(known ? *known : Tag(name));
  }
}

void SceneObjectTags::OnEnabled() {
  for (const Tag& tag : _tags) tag.Add(OwnObject());
}

void SceneObjectTags::OnDisabled() {
  for (const Tag& tag : _tags) tag.Remove(OwnObject());
}

TYPE(SceneObjectTags, "Vantor.Tagging.SceneObjectTags") {
  type.Base<Component>();
  type.Field("Tags", &SceneObjectTags::_tags);
}
