/*
 * Reads the telemetry settings from JSON into the fields of the configuration, and passes the list
 * of wanted services on to TelemetryServiceManager.
 */
#include "game/telemetry/telemetry_configuration.h"

#include "device/host.h"
#include "game/serialization/json/typed_reads.h"
#include "game/telemetry/telemetry_service_manager.h"

std::vector<std::string> VantorTelemetryWrapperConfiguration::DefaultPackages() {
  return {"com.vantor.age-gates",     "com.vantor.analytics.amplitude", "com.amplitude.sdk",
          "com.vantor.settings",      "com.vantor.analytics",           "com.vantor.ab-testing",
          "com.vantor.vantornetwork", "com.vantor.configurations",      "com.vantor.ratings"};
}

void VantorTelemetryWrapperConfiguration::LoadFromJsonFile(const JsonFile& json) {
  IsConsoleEnabled = json.GetBoolValue("ShowConsoleWindow");
  // Each load also switches off what a tool has switched on before.
  IsEventNameCollectionEnabled = false;
  AppNameLocalizationKey = json.GetStringValue("AppTitleLocalizationKey", "APP_TITLE");
  EmailRecipient = json.GetStringValue("EmailRecipient", Host::Current().Settings.Get("mail_recipient"));

  // Begins again from the defaults, so that a second load doesn't append the modules of the first
  // once more.
  PackagesUserProperties = DefaultPackages();
  for (std::string& name : GetValue(json.Values(), "ModulesUserProperties", std::vector<std::string>()))
    PackagesUserProperties.push_back(std::move(name));

  // A missing list means all services. A list that is there but has no entries means none.
  TelemetryServiceManager::UpdateActiveServices(GetValue(json.Values(), "ListOfServices", std::vector<std::string>()),
                                                !json.ContainsKey("ListOfServices"));
}
