#include "game/scene/proxies/serializable_guid.h"

#include "object/error.h"

SerializableGuid::SerializableGuid(const std::optional<std::string>& value) {
  if (!value) throw NullArgumentError("value");
  const std::optional<Guid> parsed = Guid::Parse(*value);
  if (!parsed) throw FormatError("\"" + *value + "\" is no GUID");
  *this = SerializableGuid(*parsed);
}

std::optional<SerializableGuid> SerializableGuid::TryParse(std::string_view text) {
  const std::optional<Guid> parsed = Guid::Parse(text);
  return parsed ? std::optional(SerializableGuid(*parsed)) : std::nullopt;
}
