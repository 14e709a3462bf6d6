/*
 * Carries out what the button effects do when their button is pressed, released, selected or
 * deselected: trigger a flow action, change a scale, play a sound or log an event. The button
 * calls in the header choose the arguments and pass them to one working method per effect here.
 * What an effect uses comes from the fields described to the type system; a configuration can
 * replace the flow action later.
 */
#include "game/ui/buttons/button_effects.h"

#include "game/audio_video/manager/audio_manager.h"
#include "game/ui/buttons/vantor_ui_configuration.h"
#include "game/ui/flow/flow_manager.h"
#include "game/ui/toggles/vui_toggle.h"
#include "object/type.h"

TYPE(FlowButtonEffect, "Vantor.VUI.FlowButtonEffect") {
  type.Base<VUIButtonEffect>();
  type.Field("Action", &FlowButtonEffect::_action);
  type.Field("Parameters", &FlowButtonEffect::Parameters);
}
TYPE(ScaleButtonEffect, "Vantor.VUI.ScaleButtonEffect") {
  type.Base<VUIButtonEffect>();
  type.Field("TransformToAffect", &ScaleButtonEffect::TransformToAffect);
  type.Field("DownScale", &ScaleButtonEffect::_downScale);
  type.Field("UseScaleByFactor", &ScaleButtonEffect::_useScaleByFactor);
  type.Field("ScaleByFactor", &ScaleButtonEffect::_scaleByFactor);
}
TYPE(SoundButtonEffect, "Vantor.VUI.SoundButtonEffect") {
  type.Base<VUIButtonEffect>();
  type.Field("PressedSoundEffect", &SoundButtonEffect::_pressedSoundEffect);
  type.Field("ReleasedSoundEffect", &SoundButtonEffect::_releasedSoundEffect);
}
TYPE(TelemetryButtonEffect, "Vantor.VUI.TelemetryButtonEffect") {
  type.Base<VUIButtonEffect>();
  type.Field("EventName", &TelemetryButtonEffect::_eventName);
  type.Field("LogDeselectedEvent", &TelemetryButtonEffect::_logDeselectedEvent);
  type.Field("LogPressedEvent", &TelemetryButtonEffect::_logPressedEvent);
  type.Field("LogReleasedEvent", &TelemetryButtonEffect::_logReleasedEvent);
  type.Field("LogSelectedEvent", &TelemetryButtonEffect::_logSelectedEvent);
  type.Field("PrependUserType", &TelemetryButtonEffect::_prependUserType);
  type.Field("IgnoreWhitelist", &TelemetryButtonEffect::_ignoreWhitelist);
  type.Field("Parameters", &TelemetryButtonEffect::Parameters);
}

void FlowButtonEffect::TriggerFlowAction(const std::string& action,
                                         const std::map<std::string, std::string>& parameters) {
  // A button without an action is allowed and does nothing on release.
  if (action.empty() || FlowManager::IsInstanceNull()) return;
  FlowParameters values;
  for (const auto& [key, value] : parameters) values.Set(key, value);
  FlowManager::Instance().TriggerAction(action, values);
}

// Only a non-empty action replaces the present one. Missing settings or an empty text leave the
// button as it is, and the replaced action is not kept here.
void FlowButtonEffect::OnConfigurationUpdated(const VantorUIConfiguration& configuration) {
  const ButtonEffectsSettings* settings = configuration.Find(ConfigID);
  if (settings && !settings->FlowAction().empty()) _action = settings->FlowAction();
}

void ScaleButtonEffect::OnWake() {
  VUIButtonEffect::OnWake();
  // The target has to be settled before its scale is read. That scale counts as the rest scale
  // from then on, so a later change from elsewhere is overwritten at the next release.
  if (!TransformToAffect) TransformToAffect = OwnObject();
  _initialScale = TransformToAffect->LocalScale();
  // The factor replaces any DownScale from the data: a rest scale of 2 and a factor of 0.9 give
  // 1.8 under the finger.
  if (_useScaleByFactor) _downScale = _initialScale * _scaleByFactor;
}

// A button that is hidden under the finger hears no release.
void ScaleButtonEffect::OnDisabled() {
  VUIButtonEffect::OnDisabled();
  // Without a press there is nothing to undo, and the scale is left alone.
  if (_isDown) Show(false);
}

void ScaleButtonEffect::Show(bool isDown) {
  _isDown = isDown;
  if (TransformToAffect) TransformToAffect->SetLocalScale(isDown ? _downScale : _initialScale);
}

void SoundButtonEffect::PlaySoundEffect(const Handle<AudioClip>& clip) {
  if (clip) AudioManager::Instance().PlayUISFX(clip);
}

// An unwanted event returns before Parameters is touched. For a toggle, "Toggled" is written into
// the effect's own Parameters and replaces a value that the data gave under that key.
void TelemetryButtonEffect::LogEvent(bool isWanted, const char* type) {
  if (!isWanted) return;
  // It hears of a press before the toggle changes.
  if (const auto toggle = Button.As<VUIToggle>()) Parameters["Toggled"] = toggle->IsOn() ? "False" : "True";
  // With the prefix on, the name "Music" and the type "Tapped" give "Paid.Music_Tapped".
  VantorTelemetry::LogEvent((_prependUserType ? "Paid." : "") + _eventName + "_" + type, Parameters, _ignoreWhitelist);
}
