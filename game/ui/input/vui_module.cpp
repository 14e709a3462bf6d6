#include "game/ui/input/vui_module.h"

#include "object/type.h"
#include "scene/scenes.h"

TYPE(VUIModuleSettings, "Vantor.VUI.VUIModuleSettings") {
  type.Base<ModuleSettings>();
  type.Field("DefaultEventSystemTemplate", &VUIModuleSettings::_defaultEventSystemTemplate);
}
TYPE(VUIModuleInitializer, "Vantor.VUI.VUIModuleInitializer") { type.Base<ModuleInitializer<>>(); }

void VUIModuleInitializer::InitializeModule() {
  if (const Handle<Template>& system = Settings().DefaultEventSystemTemplate()) {
    SceneObject& made = Copy(system->Root());
    Scenes::KeepAcrossLoads(made);
    const auto controller = made.GetComponent<IInputSystemController>();
    if (!controller) Fail("The default event system has no IInputSystemController");
    InputSystemHandler::RegisterDefaultSystem(controller);
  }
  OnSuccess();
}
