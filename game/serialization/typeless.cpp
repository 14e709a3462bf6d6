#include "game/serialization/typeless.h"

#include "object/error.h"

void detail::WriteTypeName(const ISerializer& self, ByteStream& stream, const TypeInfo& type) {
  self.WriteObject(stream, TypeNames::Long(type));
}

const TypeInfo* detail::ReadTypeName(const ISerializer& self, ByteStream& stream) {
  const std::optional<std::string> name = self.ReadObject<std::string>(stream);
  if (!name) return nullptr;
  const TypeInfo* type = TypeNames::Find(*name);
  if (!type) throw TypeLoadError("\"" + *name + "\" is no type that files may name");
  return type;
}

void detail::SkipObject(const ISerializer& self, ByteStream& stream, const TypeInfo& type) {
  const std::shared_ptr<void> dropped = type.Kind()->Make();
  self.Read(stream, type, dropped.get());
}
