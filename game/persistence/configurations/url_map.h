#pragma once
// An address that differs by store, language or the like, as configurations hold it:
//
//   "RateUrl": { "GOOGLEPLAY": "https://...", "DEFAULT": "https://..." }
//   PlatformSpecificUrl _rateUrl;  _rateUrl.Load(GetValue<ValueMap>(values, "RateUrl"));  Open(_rateUrl.Url());
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "object/value.h"

class UrlMap {
 public:
  static constexpr const char* DefaultKey = "DEFAULT";

  UrlMap() = default;
  explicit UrlMap(const ValueMap& urls) { Load(urls); }
  virtual ~UrlMap() = default;

  void Load(const ValueMap& urls);  // anything but texts is left out
  std::string Url() const;          // empty if there is not even a default
  std::optional<std::string> GetValue(std::string_view key) const;

 protected:
  virtual std::string GetKey() const = 0;  // which one is wanted on this device

 private:
  std::map<std::string, std::string, std::less<>> _map;
};

class PlatformSpecificUrl : public UrlMap {
 public:
  using UrlMap::UrlMap;

 protected:
  std::string GetKey() const override;  // of the store that this game comes from: "GOOGLEPLAY", "AMAZON", "IOS"
};

// A list with a name:  { "Name": "Help", "Entries": [...] }
struct TitledList {
  TitledList() = default;
  TitledList(std::string name, ValueList entries) : Name(std::move(name)), Entries(std::move(entries)) {}
  explicit TitledList(const ValueMap& json);

  std::string Name;
  ValueList Entries;
};
