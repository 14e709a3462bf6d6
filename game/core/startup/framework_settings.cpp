/*
 * Describes the settings types and the fields that data may fill; the platform-specific kind adds
 * none to those of its base.
 */
#include "game/core/startup/framework_settings.h"

#include "object/type.h"

TYPE(ModuleSettings, "Vantor.Initialization.ModuleSettings") {
  type.Base<Asset>();
  type.Field("IsEnabled", &ModuleSettings::_isEnabled);
}
TYPE(PlatformSpecificModuleSettings, "Vantor.Initialization.PlatformSpecificModuleSettings") {
  type.Base<ModuleSettings>();
}
TYPE(FrameworkSettings, "Vantor.Initialization.FrameworkSettings") {
  type.Base<Asset>();
  type.Field("Settings", &FrameworkSettings::_settings);
}
