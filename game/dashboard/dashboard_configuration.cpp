/*
 * Reads from JSON which tabs are offered and whether the dashboard may open, with three tab names
 * as fallback.
 */
#include "game/dashboard/dashboard_configuration.h"

#include "game/serialization/json/typed_reads.h"

void DashboardConfiguration::LoadFromJsonFile(const JsonFile& json) {
  const std::vector<std::string> byDefault{"Home", "Statistics", "Engine Console"};
  AuthorizedTabNames = GetValue(json.Values(), "AuthorizedTabNames", byDefault);
  Enabled = json.GetBoolValue("Enabled");
}
