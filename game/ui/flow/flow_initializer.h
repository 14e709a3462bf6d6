#pragma once
// Prepares the flow while the game starts: its screens, the back key, the templates of what lies over changes. Too
// little free space, or a folder that cannot be written, is told first: then the game is played, and nothing is kept
// until that is mended.
#include "assets/template.h"
#include "game/core/startup/module_initializer.h"
#include "game/core/startup/platform_specific.h"
#include "game/core/startup/scriptable_action.h"

class FlowSettings : public ModuleSettings {
  DESCRIBED;

 public:
  std::string FlowResourcePath = "XML/Flow", FlowOverridesResourcePath = "XML/FlowOverrides";
  PlatformSpecificString InitialViewKey{"SPLASH"};
  Handle<Template> LoadingScreen, Overlay;
  // Keys of translations; shown themselves where there are none.
  std::string StorageErrorTitleKey = "Error", StorageErrorMessageKey = "Insufficient free space.",
              StorageErrorButtonKey = "OK";
  int64_t RequiredFreeSpace = -1;  // bytes
  bool IsCloudSyncOnSceneChangeEnabled = true;
};

class FlowInitializer : public ModuleInitializer<FlowSettings> {
 public:
  bool IsAsking() const override { return _isAsking; }

 protected:
  void InitializeModule() override;
  bool IsModuleInitialized() const override;

 private:
  void ShowStorageDialog(const std::string& message);
  bool _isAsking = false;
};

// Opens the first screen, once the game has started.
class FlowPostInitializationAction : public ScriptableAction {
 public:
  void Invoke() override;
};
