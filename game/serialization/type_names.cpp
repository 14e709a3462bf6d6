#include "game/serialization/type_names.h"

#include <vector>

#include "game/core/values/texts.h"
#include "game/core/values/type_queries.h"

namespace {
std::vector<const std::type_info*>& Saved() {
  static std::vector<const std::type_info*> types;
  return types;
}

// Looked up once, when all types stand.
const std::vector<const TypeInfo*>& Known() {
  static const std::vector<const TypeInfo*> s_known = [] {
    std::vector<const TypeInfo*> known;
    for (const std::type_info* saved : Saved()) known.push_back(&Types::Of(*saved));
    return known;
  }();
  return s_known;
}

// Drops ", Version=1.0.0.0" and the like, wherever they stand: generic names have names inside.
std::string WithoutVersions(std::string_view name) {
  std::string text;
  while (!name.empty()) {
    const std::string_view part = name.substr(0, name.find_first_of(",]", 1));
    if (!StartsWithAny(part, {", Version=", ", Culture=", ", PublicKeyToken="}, TextOrder::Ordinal)) text += part;
    name.remove_prefix(part.size());
  }
  return text;
}
}  // namespace

SavedTypes::SavedTypes(std::initializer_list<const std::type_info*> types) { Saved().insert(Saved().end(), types); }

std::string TypeNames::Assembly(const TypeInfo& type) {
  return std::string(type.Module()) + ", Version=" + GetAssemblyVersion(type).Text() +
         ", Culture=neutral, PublicKeyToken=null";
}

std::string TypeNames::Long(const TypeInfo& type) { return std::string(type.FullName()) + ", " + Assembly(type); }

std::string TypeNames::Short(const TypeInfo& type) {
  return std::string(type.FullName()) + ", " + std::string(type.Module());
}

const TypeInfo* TypeNames::Find(std::string_view name) {
  const std::string wanted = WithoutVersions(name);
  for (const TypeInfo* type : Known())
    if (wanted.starts_with(type->FullName()) && wanted == Short(*type)) return type;
  return nullptr;
}
