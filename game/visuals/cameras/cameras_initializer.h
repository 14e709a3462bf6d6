#pragma once
// Makes the two cameras of the whole run when the game starts, and what stands over every screen.
#include "game/core/startup/module_initializer.h"
#include "scene/template.h"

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
