/*
 * Builds the name and the parameters of a button's telemetry event and hands them to
 * VantorTelemetry. The four event handlers share one method, which drops what is not wanted before
 * it touches anything.
 */
#include "game/ui/buttons/telemetry_button_effect.h"

#include "game/ui/toggles/vui_toggle.h"
#include "object/type.h"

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

// "Toggled" is the state to come: a toggle that is on reports "False". It is written into the
// public Parameters themselves, so it replaces a "Toggled" set there by others.
void TelemetryButtonEffect::LogEvent(bool isWanted, const char* type) {
  if (!isWanted) return;
  // It hears of a press before the toggle changes.
  if (const auto toggle = Button.As<VUIToggle>()) Parameters["Toggled"] = toggle->IsOn() ? "False" : "True";
  VantorTelemetry::LogEvent((_prependUserType ? "Paid." : "") + _eventName + "_" + type, Parameters, _ignoreWhitelist);
}
