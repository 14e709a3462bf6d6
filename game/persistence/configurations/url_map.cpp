#include "game/persistence/configurations/url_map.h"

#include "game/platform/system/distribution_service.h"

void UrlMap::Load(const ValueMap& urls) {
  _map.clear();
  for (const auto& [key, value] : urls) {
    const std::string *name = key.Get<std::string>(), *url = value.Get<std::string>();
    if (name && url && !name->empty() && !url->empty()) _map[*name] = *url;
  }
}

std::string UrlMap::Url() const {
  const std::optional<std::string> own = GetValue(GetKey());
  return own ? *own : GetValue(DefaultKey).value_or("");
}

std::optional<std::string> UrlMap::GetValue(std::string_view key) const {
  const auto found = _map.find(key);
  return found == _map.end() ? std::nullopt : std::optional(found->second);
}

TitledList::TitledList(const ValueMap& json) {
  const Value *name = json.Find("Name"), *entries = json.Find("Entries");
  if (name && name->Get<std::string>()) Name = *name->Get<std::string>();
  if (entries && entries->Get<ValueList>()) Entries = *entries->Get<ValueList>();
}

std::string PlatformSpecificUrl::GetKey() const {
  const std::string store = DistributionService::StoreName();
  return store == "amazon" ? "AMAZON" : store == "apple" ? "IOS" : "GOOGLEPLAY";
}
