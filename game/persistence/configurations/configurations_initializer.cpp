#include "game/persistence/configurations/configurations_initializer.h"

#include "device/host.h"
#include "game/persistence/configurations/configuration_manager.h"
#include "game/persistence/data_server/data_server_client.h"
#include "object/log.h"

TYPE(ConfigurationsSettings, "Vantor.Configurations.ConfigurationsSettings") {
  type.Base<ModuleSettings>();
  type.Field("BrandName", &ConfigurationsSettings::_brandName);
  type.Field("AppName", &ConfigurationsSettings::_appName);
  type.Field("IsOffline", &ConfigurationsSettings::_isOffline);
}

TYPE(ConfigurationsInitializer, "Vantor.Configurations.ConfigurationsInitializer") { type.Base<ModuleInitializer<>>(); }

bool ConfigurationsSettings::IsOffline() const {
  return _isOffline && Host::Current().Settings.Get("configuration_server").empty();
}

void ConfigurationsInitializer::InitializeModule() {
  const ConfigurationsSettings& settings = Settings();
  if (!settings.HasAppKeys()) {
    Log::Error("There are no app keys for this platform: ConfigurationsSettings must hold BrandName and AppName.",
               this);
    return OnFailure();
  }
  DataServerClient::IsOffline = settings.IsOffline();
  DataServerClient::Instance().Initialize(settings, {}, DataServerCallbackMode::Single);
  ConfigurationManager::Instance().Initialize();
  OnSuccess();
}

bool ConfigurationsInitializer::IsModuleInitialized() const {
  return !DataServerClient::IsInstanceNull() && !ConfigurationManager::IsInstanceNull();
}
