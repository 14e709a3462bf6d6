#include "game/serialization/type_names.h"

#include <vector>

#include "object/type_info.h"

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
  std::string text(name);
  for (const std::string_view part : {", Version=", ", Culture=", ", PublicKeyToken="})
    for (size_t at; (at = text.find(part)) != text.npos;) {
      const size_t end = text.find_first_of(",]", at + part.size());
      text.erase(at, end == text.npos ? end : end - at);
    }
  return text;
}
}  // namespace

SavedTypes::SavedTypes(std::initializer_list<const std::type_info*> types) { Saved().insert(Saved().end(), types); }

std::string TypeNames::Assembly(const TypeInfo& type) {
  const std::string_view version = type.ModuleVersion();
  return std::string(type.Module()) + ", Version=" + std::string(version.empty() ? "0.0.0.0" : version) +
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
