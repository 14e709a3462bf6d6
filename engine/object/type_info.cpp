#include "object/type_info.h"

#include <algorithm>
#include <deque>
#include <map>
#include <mutex>
#include <typeindex>

#include "object/log.h"
#include "object/type.h"

namespace {

struct Registry {
  std::recursive_mutex Lock;
  std::deque<TypeInfo> Infos;
  std::vector<std::pair<TypeInfo*, void (*)(detail::TypeBuilder&)>> Undescribed;
  std::map<std::type_index, const TypeInfo*> ByType;
  std::map<std::pair<const TypeInfo*, std::type_index>, bool> Is;

  // Descriptions run at the first look-up, when all files' static objects stand.
  static Registry& Ready() {
    Registry& all = Get();
    std::lock_guard lock(all.Lock);
    while (!all.Undescribed.empty()) {
      auto waiting = std::exchange(all.Undescribed, {});
      for (auto& [info, describe] : waiting) {
        detail::TypeBuilder builder{*info};
        if (describe) describe(builder);
      }
    }
    return all;
  }
  static Registry& Get() {
    static Registry* all = new Registry;  // outlives all static objects
    return *all;
  }
};

}  // namespace

namespace detail {

TypeEntry::TypeEntry(const char* fullName, const TypeTraits& traits) { TypeBuilder::Register(fullName, traits); }

TypeInfo& TypeBuilder::Register(std::string fullName, const TypeTraits& traits) {
  Registry& all = Registry::Get();
  std::lock_guard lock(all.Lock);
  TypeInfo& info = all.Infos.emplace_back();
  info._index = int(all.Infos.size()) - 1;
  const size_t dot = fullName.rfind('.');
  if (dot != std::string::npos) info._module = fullName.substr(0, dot);
  info._fullName = std::move(fullName);
  info._type = traits.Type;
  info._throwNull = traits.ThrowNull;
  info._throwIt = traits.ThrowIt;
  info._make = traits.Make;
  info._delete = traits.Delete;
  all.ByType[*traits.Type] = &info;
  all.Undescribed.emplace_back(&info, traits.Describe);
  return info;
}

void TypeBuilder::Module(const char* name, const char* version) {
  Info._module = name;
  Info._version = version;
}

}  // namespace detail

std::string_view TypeInfo::Name() const {
  const size_t dot = _fullName.rfind('.');
  return std::string_view(_fullName).substr(dot == std::string::npos ? 0 : dot + 1);
}

bool TypeInfo::IsCaught(const std::type_info& base, detail::Caught caught) const {
  if (!_throwNull) return false;
  Registry& all = Registry::Ready();
  std::lock_guard lock(all.Lock);
  auto [known, isNew] = all.Is.try_emplace({this, base}, false);
  if (isNew) known->second = caught(_throwNull);
  return known->second;
}

void* TypeInfo::MakeAs(const std::type_info& base, AsBase asBase) const {
  if (!_make) throw InvalidOperationError(_fullName + " cannot be made by name");
  void* made = _make();
  if (void* found = asBase(_throwIt, made)) return found;
  _delete(made);
  throw InvalidCastError(_fullName + " is no " + TypeText(base));
}

const TypeInfo& Types::Of(const Object& object) { return Of(typeid(object)); }

const TypeInfo& Types::Of(const std::type_info& type) {
  Registry& all = Registry::Ready();
  std::lock_guard lock(all.Lock);
  auto known = all.ByType.find(type);
  if (known != all.ByType.end()) return *known->second;
  detail::TypeTraits traits{};
  traits.Type = &type;
  return detail::TypeBuilder::Register(TypeText(type), traits);
}

const TypeInfo* Types::Find(std::string_view name) {
  const TypeInfo* found = nullptr;
  for (const TypeInfo* type : All()) {
    if (type->FullName() == name) return type;
    if (type->Name() != name) continue;
    if (found) return nullptr;
    found = type;
  }
  return found;
}

std::vector<const TypeInfo*> Types::All() {
  Registry& all = Registry::Ready();
  std::lock_guard lock(all.Lock);
  std::vector<const TypeInfo*> types;
  for (const TypeInfo& info : all.Infos) types.push_back(&info);
  std::sort(types.begin(), types.end(), [](auto* a, auto* b) { return a->FullName() < b->FullName(); });
  return types;
}
