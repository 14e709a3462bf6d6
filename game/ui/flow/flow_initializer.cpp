/*
 * Brings up the flow module at the start of the game. InitializeModule hands the settings to the
 * FlowManager, loads the definitions through it and then checks that the device can store data. If
 * it can, the module reports success at once; if not, a native dialog explains why and failure is
 * reported when its button is pressed. Showing the first screen is a separate step, done by the
 * action at the end, which needs the manager to exist.
 */
#include "game/ui/flow/flow_initializer.h"

#include "data/files.h"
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

static std::string Translated(const std::string& key) { return TranslatedText(key, key); }

void FlowInitializer::InitializeModule() {
  const FlowSettings& settings = Settings();
  FlowManager& flow = FlowManager::Instance();
  BackButton& back = BackButton::Create();
  // Screens may replace the scene that is open, and the one back button has to survive that.
  Scenes::KeepAcrossLoads(back.OwnObject());
  flow.SetBackButton(back);
  flow.SetLoadingScreenTemplate(settings.LoadingScreen);
  flow.SetOverlayTemplate(settings.Overlay);
  flow.SetCloudSyncOnSceneChangeEnabled(settings.IsCloudSyncOnSceneChangeEnabled);
  flow.Initialize(settings.FlowResourcePath, settings.FlowOverridesResourcePath, settings.InitialViewKey.Value());

  if (!CoreServices::Get<IHardwareService>()) Fail("There is no hardware service.");
  const std::string folder = Files::Path(Folder::Persistent);
  // Space is checked before write access, so at most one dialog appears. Both share title and
  // button; the second message also names the folder.
  if (AvailableFreeSpace() < settings.RequiredFreeSpace)
    ShowStorageDialog(Translated(settings.StorageErrorMessageKey));
  else if (!Files::CanWriteIn(folder))
    ShowStorageDialog(Translated("FOLDER_NOT_WRITABLE") + "\n" + folder);
  else
    OnSuccess();
}

// The module reports when the message has been read.
void FlowInitializer::ShowStorageDialog(const std::string& message) {
  const Ref<PlatformService> platform = CoreServices::Get<PlatformService>();
  const std::shared_ptr<NativeDialog> dialog = platform ? platform->CreateNativeDialog() : nullptr;
  // Fail must not return, as the lines below use the dialog without another check.
  if (!dialog) Fail("Not enough free space.");
  dialog->SetTitle(Translated(Settings().StorageErrorTitleKey));
  dialog->SetMessage(message);
  // The callback holds this, so the initializer has to live until the button is pressed.
  dialog->AddButton({0, Translated(Settings().StorageErrorButtonKey), [this] {
                       _isAsking = false;
                       OnFailure();
                     }});
  dialog->Show();
  _isAsking = true;
}

// Tells just whether the manager exists, whatever the storage checks found.
bool FlowInitializer::IsModuleInitialized() const { return !FlowManager::IsInstanceNull(); }

void FlowPostInitializationAction::Invoke() {
  // Starts from the scene that is active at this moment; without a manager the action does
  // nothing.
  if (!FlowManager::IsInstanceNull()) FlowManager::Instance().LaunchFromScene(Scenes::Active());
}
