/*
 * Builds a tag from its text: an empty one passes, a missing one throws.
 */
#include "game/scene/tag.h"

#include "object/error.h"

Tag::Tag(std::optional<std::string> value) {
  if (!value) throw NullArgumentError("value");
  _value = std::move(*value);
}
