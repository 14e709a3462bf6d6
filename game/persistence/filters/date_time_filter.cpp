#include "game/persistence/filters/configuration_filter.h"
#include "game/serialization/json/typed_reads.h"
#include "object/date_time.h"
#include "object/type.h"

namespace {
// From "StartTime" to "EndTime", in UTC: "12/24/2026 18:00:00". One that is missing or wrong does not bound it.
class DateTimeFilter : public ConfigurationFilter {
 protected:
  bool AreRequirementsMet(const ValueMap& entry) const override {
    const DateTime now = DateTime::Now();
    const auto bound = [&](const char* key) {
      return DateTime::Parse(GetValue(entry, key, ""), "MM/dd/yyyy HH:mm:ss").value_or(now);
    };
    return bound("StartTime") <= now && now <= bound("EndTime");
  }
};
}  // namespace

TYPE(DateTimeFilter, "Vantor.Configurations.Filters.DateTimeFilter") {}
