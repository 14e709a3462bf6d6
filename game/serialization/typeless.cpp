#include "game/serialization/typeless.h"

#include "object/error.h"

void detail::WriteTypeName(const ISerializer& self, ByteStream& stream, const TypeInfo& type) {
  // Most records are of the same class as the one before.
  thread_local std::pair<const TypeInfo*, std::string> s_last;
  if (s_last.first != &type) s_last = {&type, TypeNames::Long(type)};
  self.WriteObject(stream, s_last.second);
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
