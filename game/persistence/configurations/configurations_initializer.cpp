/*
 * Brings up the data server client and then the configuration manager, using the names and the
 * offline switch of the module's settings. Without both names it reports failure before touching
 * either of them. Success means only that both were started, not that any content has arrived from
 * the server.
 */
#include "device/host.h"
#include "game/core/startup/module_initializer.h"
#include "game/persistence/configurations/configuration_manager.h"
#include "game/persistence/configurations/configurations_settings.h"
#include "game/persistence/data_server/data_server_client.h"
#include "object/log.h"

// Starts the configurations. Reports at once: replies of the server come when they come.
class ConfigurationsInitializer : public ModuleInitializer<ConfigurationsSettings> {
 protected:
  void InitializeModule() override;
  bool IsModuleInitialized() const override;
};

// The quoted names are separate from the C++ names: renaming a member does not rename its field.
TYPE(ConfigurationsSettings, "Vantor.Configurations.ConfigurationsSettings") {
  type.Base<ModuleSettings>();
  type.Field("BrandName", &ConfigurationsSettings::_brandName);
  type.Field("AppName", &ConfigurationsSettings::_appName);
  type.Field("IsOffline", &ConfigurationsSettings::_isOffline);
}

TYPE(ConfigurationsInitializer, "Vantor.Configurations.ConfigurationsInitializer") { type.Base<ModuleInitializer<>>(); }

bool ConfigurationsSettings::IsOffline() const {
  // A server named in the host's settings wins: with _isOffline true and configuration_server set,
  // the result is false.
  return _isOffline && Host::Current().Settings.Get("configuration_server").empty();
}

void ConfigurationsInitializer::InitializeModule() {
  const ConfigurationsSettings& settings = Settings();
  if (!settings.HasAppKeys()) {
    Log::Error("There are no app keys for this platform: ConfigurationsSettings must hold BrandName and AppName.",
               this);
    return OnFailure();
  }
  // Set before Initialize(), so that the client already knows it when it starts.
  DataServerClient::IsOffline = settings.IsOffline();
  DataServerClient::Instance().Initialize(settings, {}, DataServerCallbackMode::Single);
  ConfigurationManager::Instance().Initialize();
  OnSuccess();
}

bool ConfigurationsInitializer::IsModuleInitialized() const {
  // Both questions leave the instances uncreated, so asking does not change the answer.
  return !DataServerClient::IsInstanceNull() && !ConfigurationManager::IsInstanceNull();
}
