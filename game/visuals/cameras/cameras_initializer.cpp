#include "assets/template.h"
#include "game/core/startup/initializer_utility.h"
#include "game/core/startup/module_initializer.h"
#include "game/touch/touch_manager.h"
#include "game/visuals/cameras/camera_manager.h"
#include "object/type.h"

// Makes the two cameras of the whole run when the game starts, and what stands over every screen.
class CamerasSettings : public ModuleSettings {
  DESCRIBED;

 public:
  bool IsOverlayEnabled() const { return _isOverlayEnabled; }
  const std::vector<Handle<Template>>& OverlayPrefabs() const { return _overlayPrefabs; }

 private:
  bool _isOverlayEnabled = true;
  std::vector<Handle<Template>> _overlayPrefabs;
};

class CamerasInitializer : public ModuleInitializer<CamerasSettings> {
 protected:
  void InitializeModule() override;
  bool IsModuleInitialized() const override;
};

TYPE(CamerasSettings, "Vantor.Cameras.Initialization.CamerasSettings") {
  type.Base<ModuleSettings>();
  type.Field("IsOverlayEnabled", &CamerasSettings::_isOverlayEnabled);
  type.Field("OverlayPrefabs", &CamerasSettings::_overlayPrefabs);
}
TYPE(CamerasInitializer, "Vantor.Cameras.Initialization.CamerasInitializer") { type.Base<ModuleInitializer<>>(); }

void CamerasInitializer::InitializeModule() {
  CameraManager::Init();
  TouchManager::PrewarmInstance();
  if (Settings().IsOverlayEnabled())
    InitializerUtility::KeepAcrossSceneLoads(InitializerUtility::Instantiate(Settings().OverlayPrefabs()));
  OnSuccess();
}

bool CamerasInitializer::IsModuleInitialized() const { return !CameraManager::IsInstanceNull(); }
