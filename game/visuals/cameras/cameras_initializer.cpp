#include "game/visuals/cameras/cameras_initializer.h"

#include "game/core/startup/initializer_utility.h"
#include "game/touch/touch_manager.h"
#include "game/visuals/cameras/camera_manager.h"
#include "object/type.h"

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
