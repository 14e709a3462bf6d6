/*
 * Copies the event system template from the module's settings into the scene at startup and hands
 * the copy's controller to InputSystemHandler as the default, the one that listens when nothing
 * else is left.
 */
#include "assets/template.h"
#include "game/core/startup/module_initializer.h"
#include "game/ui/input/input_system_handler.h"
#include "object/type.h"
#include "scene/scenes.h"

// The module of the widget kit: makes the event system that all screens share.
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

TYPE(VUIModuleSettings, "Vantor.VUI.VUIModuleSettings") {
  type.Base<ModuleSettings>();
  type.Field("DefaultEventSystemTemplate", &VUIModuleSettings::_defaultEventSystemTemplate);
}
TYPE(VUIModuleInitializer, "Vantor.VUI.VUIModuleInitializer") { type.Base<ModuleInitializer<>>(); }

void VUIModuleInitializer::InitializeModule() {
  // Without a template the module still succeeds, and there is then no default to fall back on.
  if (const Handle<Template>& system = Settings().DefaultEventSystemTemplate()) {
    SceneObject& made = Copy(system->Root());
    // The default must outlive the scene it was made in, since later screens fall back on it.
    Scenes::KeepAcrossLoads(made);
    const auto controller = made.GetComponent<IInputSystemController>();
    if (!controller) Fail("The default event system has no IInputSystemController");
    // Has no effect for a controller that is registered already, so one that registers itself on
    // waking does not become the default.
    InputSystemHandler::RegisterDefaultSystem(controller);
  }
  OnSuccess();
}
