/*
 * Ties an effect to the button on its object and to the configuration. The button's events are
 * heard only while the effect is enabled, those of the configuration from waking until
 * destruction. An override of these callbacks must call the base, or the ties are not made or not
 * undone.
 */
#include "game/ui/buttons/vui_button_effect.h"

#include "game/ui/buttons/vantor_ui_configuration.h"
#include "object/type.h"

TYPE(VUIButtonEffect, "Vantor.VUI.VUIButtonEffect") {
  type.Base<Component>();
  type.Field("ConfigID", &VUIButtonEffect::ConfigID);
}

void VUIButtonEffect::OnWake() {
  Button = GetComponent<IVUIButton>();
  VUIInitializer::ConfigurationUpdated.Add(this, &VUIButtonEffect::OnConfigurationUpdated);
  // Catches up with a configuration loaded before this effect woke. It calls the virtual method,
  // so an override runs before the rest of its own class's OnWake.
  TakeConfiguration();
}

void VUIButtonEffect::TakeConfiguration() {
  if (const auto& configuration = VUIInitializer::Configuration()) OnConfigurationUpdated(*configuration);
}

void VUIButtonEffect::OnDestroyed() {
  VUIInitializer::ConfigurationUpdated.Remove(this, &VUIButtonEffect::OnConfigurationUpdated);
}

void VUIButtonEffect::OnEnabled() {
  // Without a button on the object the effect stays idle.
  if (!Button) return;
  Button->Deselected.Add(this, &VUIButtonEffect::Deselected);
  Button->Pressed.Add(this, &VUIButtonEffect::Pressed);
  Button->Released.Add(this, &VUIButtonEffect::Released);
  Button->Selected.Add(this, &VUIButtonEffect::Selected);
}

void VUIButtonEffect::OnDisabled() {
  if (!Button) return;
  Button->Deselected.Remove(this, &VUIButtonEffect::Deselected);
  Button->Pressed.Remove(this, &VUIButtonEffect::Pressed);
  Button->Released.Remove(this, &VUIButtonEffect::Released);
  Button->Selected.Remove(this, &VUIButtonEffect::Selected);
}
