#pragma once
// The settings "Telemetry": which services hear of events, and what the tools for telemetry show.
#include <string>
#include <vector>

#include "game/persistence/configurations/dynamic_configuration.h"

class VantorTelemetryWrapperConfiguration : public FilterableConfiguration {
 public:
  std::string Key() const override { return "Telemetry"; }

  bool IsConsoleEnabled = false;
  bool IsEventNameCollectionEnabled = false;  // only a tool switches it on; content never does
  std::string AppNameLocalizationKey = "APP_TITLE";
  std::string EmailRecipient;                                           // of the console's mail
  std::vector<std::string> PackagesUserProperties = DefaultPackages();  // modules whose versions are reported

 protected:
  void LoadFromJsonFile(const JsonFile& json) override;

 private:
  static std::vector<std::string> DefaultPackages();
};
