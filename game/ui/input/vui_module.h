#pragma once
// The module of the widget kit: makes the event system that all screens share.
#include "game/core/startup/module_initializer.h"
#include "game/ui/input/input_system_handler.h"
#include "scene/template.h"

class VUIModuleSettings : public ModuleSettings {
  DESCRIBED;

 public:
  const Handle<Template>& DefaultEventSystemTemplate() const { return _defaultEventSystemTemplate; }
  void SetDefaultEventSystemTemplate(Handle<Template> system) { _defaultEventSystemTemplate = std::move(system); }

 private:
  Handle<Template> _defaultEventSystemTemplate;  // with an IInputSystemController; none: there is no default one
};

class VUIModuleInitializer : public ModuleInitializer<VUIModuleSettings> {
 protected:
  void InitializeModule() override;
  bool IsModuleInitialized() const override { return true; }
};
