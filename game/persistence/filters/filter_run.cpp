/*
 * Turns the "Filters" of a configuration's content into overrides. ProcessFilters sorts the
 * entries by priority, makes a filter object for each name and lets it hand its overrides to the
 * configuration, lowest priority first. A name without a matching type is logged and the others
 * still run. Separately, a session-wide event lets configurations be told that their filters need
 * another run.
 */
#include "game/persistence/filters/filter_run.h"

#include <map>

#include "game/core/services/zezozeda.h"
#include "game/persistence/configurations/dynamic_configuration.h"
#include "game/persistence/filters/configuration_filter.h"
#include "game/serialization/json/typed_reads.h"
#include "loop/session.h"
#include "object/type.h"

namespace {
constexpr const char* FilterTag = "FilterConfiguration";
Event<> s_onFiltersReloadRequired;
// Handlers of one session must not be called in the next.
const SessionReset s_filterRunReset([] { s_onFiltersReloadRequired.Clear(); });

std::unique_ptr<ConfigurationFilter> CreateInstance(const std::string& name) {
  const TypeInfo* type = Types::Find("Vantor.Configurations.Filters." + name);
  // The name comes from the content, so a type that is found must also be concrete and a filter
  // before it is made.
  if (type && type->IsConcrete() && type->Is<ConfigurationFilter>()) return type->Make<ConfigurationFilter>();
  return nullptr;
}

struct Wanted {
  std::string Name;
  // Points into the content's values, which must stay alive and unchanged while the filters run.
  const ValueList* Entries;  // null: none
};

// By priority, each of which only one filter has: one that is taken gives the next lower free one.
std::map<int64_t, Wanted> InOrder(const ValueMap& filters) {
  std::map<int64_t, Wanted> order;
  for (const auto& [key, value] : filters) {
    const std::string* name = key.Get<std::string>();
    if (!name || name->empty() || value.IsNone()) continue;
    const ValueMap* settings = value.Get<ValueMap>();
    const Value* content = settings ? settings->Find("Content") : &value;  // older contents hold the list alone
    // Two filters with priority 1 get 1 and 0, and a third that asks for 0 then gets -1. Since the
    // map ascends, the one moved down runs earlier.
    int64_t priority = settings ? GetValue(*settings, "Priority", 0) : 0;
    while (order.contains(priority)) --priority;
    order[priority] = {*name, content ? content->Get<ValueList>() : nullptr};
  }
  return order;
}
}  // namespace

void ProcessFilters(const JsonFile& content, FilterableConfiguration& configuration) {
  const Value* filters = content.Values().Find("Filters");
  if (!filters || !filters->Get<ValueMap>()) return;
  for (const auto& [priority, wanted] : InOrder(*filters->Get<ValueMap>())) {
    const std::unique_ptr<ConfigurationFilter> filter = CreateInstance(wanted.Name);
    if (!filter) Zezozeda::LogExceptionFormat(FilterTag, "Invalid filter type: \"{0}\".", wanted.Name);
    // Without a list the configuration is not touched, whereas an empty list still reaches
    // SetOverrides with no values.
    if (!wanted.Entries) continue;
    if (filter) {
      filter->Process(configuration, *wanted.Entries);
    } else {
      Zezozeda::LogErrorFormat(FilterTag,
                               "The Filter Type '{0}' could not be found. This filter was requested by the json file "
                               "'{1}'. You might have a spelling mistake in the filter name or an out of date module.",
                               wanted.Name, content.FileKey());
    }
  }
}

void ConfigurationFilter::Process(FilterableConfiguration& configuration, const ValueList& entries) {
  // This is called even when no entry applies, so the configuration then receives an empty map.
  configuration.SetOverrides(GetOverrides(entries));
}

ValueMap ConfigurationFilter::GetOverrides(const ValueList& entries) const {
  ValueMap overrides;
  for (const Value& entry : entries) {
    const ValueMap* conditions = entry.Get<ValueMap>();
    if (!conditions || !AreRequirementsMet(*conditions)) continue;
    // Entries are merged in list order and a later one wins: if two that apply set "B" to 2 and
    // then 3, the result is 3.
    for (const auto& [key, value] : GetValue<ValueMap>(*conditions, "Overrides"))
      if (const std::string* name = key.Get<std::string>(); name && !name->empty()) overrides.Set(key, value);
  }
  return overrides;
}

void FilterStatusHandler::RegisterCallback(Handler<> reload) { s_onFiltersReloadRequired.Add(std::move(reload)); }
void FilterStatusHandler::UpdateFilterStatuses() { s_onFiltersReloadRequired(); }
