#include "game/scene/proxies/object_proxy_data_upgrade.h"

#include "game/persistence/records/record_store.h"
#include "game/serialization/serializer.h"
#include "game/serialization/type_names.h"

namespace {
// As the name of its class tells, with which each record begins.
std::optional<Version> WrittenVersion(const std::string& file, const TypeInfo& record) {
  constexpr std::string_view Mark = "Version=";
  const std::string name = MessagePackSerializer().FromBytes<std::string>(*RecordStore::Read(file)).value_or("");
  const size_t start = name.find(Mark);
  if (start == name.npos || TypeNames::Find(name) != &record) return {};
  const size_t begin = start + Mark.size();
  return Version::Parse(name.substr(begin, name.find(',', begin) - begin));
}
}  // namespace

bool ObjectProxyDataUpgrade::TryUpgrade() {
  bool isDone = true;
  for (const std::string& file : RecordStore::List("ObjectProxyData/")) {
    try {
      if (const std::optional<Version> version = WrittenVersion(file, Record())) isDone &= Upgrade(file, *version);
    } catch (const Error&) {  // damaged: whoever opens its room sees to it
    }
  }
  return isDone;
}
