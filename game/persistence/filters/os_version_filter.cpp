#include <algorithm>
#include <functional>

#include "data/version.h"
#include "device/host.h"
#include "game/core/services/zezozeda.h"
#include "game/persistence/filters/configuration_filter.h"
#include "game/serialization/json/typed_reads.h"
#include "object/type.h"

namespace {
// "Android OS 10 / API-29 (...)" is 10.
std::string DeviceVersion() {
  const std::string text = Host::Current().Device->SystemText();
  constexpr std::string_view Android = "Android OS ";
  if (text.starts_with(Android)) return text.substr(Android.size(), text.find(' ', Android.size()) - Android.size());
  for (const std::string_view prefix : {"Mac OS X ", "iOS ", "iPhone OS "})
    if (text.starts_with(prefix)) return text.substr(prefix.size());
  return text;
}

std::optional<Version> Parse(const std::string& text, const char* whose) {
  const std::optional<Version> version = Version::Parse(text.find('.') == text.npos ? text + ".0" : text);
  if (!version) Zezozeda::LogErrorFormat("OSVersionFilter", "Unable to parse {0} OS version: {1}", whose, text);
  return version;
}

template <class Test>
bool Holds(const ValueMap& entry, const char* key, Test test) {
  if (!entry.Find(key)) return true;
  const std::string target = GetValue(entry, key, "");
  if (target.empty()) return false;
  const auto device = Parse(DeviceVersion(), "Hardware Manager"), bound = Parse(target, "target");
  return device && bound && test(*device, *bound);
}

// Each condition that is there must hold.
class OSVersionFilter : public ConfigurationFilter {
 protected:
  bool AreRequirementsMet(const ValueMap& entry) const override {
    return IsAny(entry) && Holds(entry, "GreaterThan", std::greater()) &&
           Holds(entry, "GreaterThanOrEqual", std::greater_equal()) && Holds(entry, "LessThan", std::less()) &&
           Holds(entry, "LessThanOrEqual", std::less_equal());
  }

 private:
  static bool IsAny(const ValueMap& entry) {
    if (!entry.Find("AnyOSVersion")) return true;
    const ValueList versions = GetValue<ValueList>(entry, "AnyOSVersion");
    return std::any_of(versions.begin(), versions.end(), [device = DeviceVersion()](const Value& version) {
      return ConvertValue<std::string>(version) == device;
    });
  }
};
}  // namespace

TYPE(OSVersionFilter, "Vantor.Configurations.Filters.OSVersionFilter") {}
