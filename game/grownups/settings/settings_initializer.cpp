#include "game/grownups/settings/settings_initializer.h"

#include "assets/assets.h"
#include "game/core/services/core_services.h"
#include "game/grownups/pages/native_web_view_manager.h"
#include "game/grownups/settings/user_preferences.h"
#include "game/persistence/saves/save_manager.h"
#include "loop/session.h"
#include "object/type.h"

TYPE(SettingsInitializer, "Vantor.Settings.Initialization.SettingsInitializer") {}

Event<> SettingsInitializer::ConfigurationUpdated;

namespace {
Handle<SettingsConfiguration> s_settings;
const SessionReset s_initializerReset([] {
  s_settings = nullptr;
  SettingsInitializer::ConfigurationUpdated.Clear();
});
}  // namespace

const Handle<SettingsConfiguration>& SettingsInitializer::Configuration() { return s_settings; }

void SettingsInitializer::InitializeModule() {
  s_settings = Packaged::Find<SettingsConfiguration>("DynamicConfigs/Settings");
  if (!s_settings) s_settings = MakeAsset<SettingsConfiguration>("SettingsConfiguration");
  s_settings->Load();
  NativeWebViewTelemetry::PrivacyPolicyUrl = s_settings->GetUrl(SettingsUrlType::PrivacyPolicy);
  s_settings->Updated.Add(s_settings.Get(), [](Ref<DynamicConfiguration> changed) {
    if (changed.Get() == s_settings.Get()) ConfigurationUpdated();  // else it was one of its texts
  });
  UserPreferences::Load();
  if (const auto cloud = CoreServices::Get<ICloudSaving>())
    cloud->WhenReadComplete({s_settings.Get(), [] { UserPreferences::Load(); }});
  OnSuccess();
}
