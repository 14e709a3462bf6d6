#include "game/ui/flow/flow_initializer.h"

#include "game/content/localization/localization_service.h"
#include "game/core/services/core_services.h"
#include "game/platform/hardware/hardware_service.h"
#include "game/platform/system/platform_service.h"
#include "game/ui/flow/flow_manager.h"
#include "object/type.h"

TYPE(FlowSettings, "Vantor.Flow.Initialization.FlowSettings") {
  type.Base<ModuleSettings>();
  type.Field("FlowResourcePath", &FlowSettings::FlowResourcePath);
  type.Field("FlowOverridesResourcePath", &FlowSettings::FlowOverridesResourcePath);
  type.Field("InitialViewKey", &FlowSettings::InitialViewKey);
  type.Field("LoadingScreen", &FlowSettings::LoadingScreen);
  type.Field("Overlay", &FlowSettings::Overlay);
  type.Field("StorageErrorTitleKey", &FlowSettings::StorageErrorTitleKey);
  type.Field("StorageErrorMessageKey", &FlowSettings::StorageErrorMessageKey);
  type.Field("StorageErrorButtonKey", &FlowSettings::StorageErrorButtonKey);
  type.Field("RequiredFreeSpace", &FlowSettings::RequiredFreeSpace);
  type.Field("IsCloudSyncOnSceneChangeEnabled", &FlowSettings::IsCloudSyncOnSceneChangeEnabled);
}
TYPE(FlowInitializer, "Vantor.Flow.Initialization.FlowInitializer") { type.Base<ModuleInitializer<>>(); }
TYPE(FlowPostInitializationAction, "Vantor.Flow.Initialization.FlowPostInitializationAction") {
  type.Base<ScriptableAction>();
}

void FlowInitializer::InitializeModule() {
  const FlowSettings& settings = Settings();
  FlowManager& flow = FlowManager::Instance();
  BackButton& back = BackButton::Create();
  Scenes::KeepAcrossLoads(back.OwnObject());
  flow.SetBackButton(back);
  flow.SetLoadingScreenTemplate(settings.LoadingScreen);
  flow.SetOverlayTemplate(settings.Overlay);
  flow.SetCloudSyncOnSceneChangeEnabled(settings.IsCloudSyncOnSceneChangeEnabled);
  flow.Initialize(settings.FlowResourcePath, settings.FlowOverridesResourcePath, settings.InitialViewKey.Value());

  if (!CoreServices::Get<IHardwareService>()) Fail("There is no hardware service.");
  AvailableFreeSpace() >= settings.RequiredFreeSpace ? OnSuccess() : ShowStorageDialog();
}

// The module reports when the message has been read.
void FlowInitializer::ShowStorageDialog() {
  const Ref<PlatformService> platform = CoreServices::Get<PlatformService>();
  const std::shared_ptr<NativeDialog> dialog = platform ? platform->CreateNativeDialog() : nullptr;
  if (!dialog) Fail("Not enough free space.");
  const auto text = [](const std::string& key) { return TranslatedText(key, key); };
  dialog->SetTitle(text(Settings().StorageErrorTitleKey));
  dialog->SetMessage(text(Settings().StorageErrorMessageKey));
  dialog->AddButton({0, text(Settings().StorageErrorButtonKey), [this] {
                       _isAsking = false;
                       OnFailure();
                     }});
  dialog->Show();
  _isAsking = true;
}

bool FlowInitializer::IsModuleInitialized() const { return !FlowManager::IsInstanceNull(); }

void FlowPostInitializationAction::Invoke() {
  if (!FlowManager::IsInstanceNull()) FlowManager::Instance().LaunchFromScene(Scenes::Active());
}
