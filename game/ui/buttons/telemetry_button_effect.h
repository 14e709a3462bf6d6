/*
 * Declares a button effect that reports presses, releases, selections and deselections, each
 * behind a switch of its own, under one event name and with one set of parameters.
 */
#pragma once
#include "game/telemetry/vantor_telemetry.h"
#include "game/ui/buttons/vui_button_effect.h"

// Reports what is done with the button: "Paid.Settings_Tapped".
class TelemetryButtonEffect : public VUIButtonEffect {
  DESCRIBED;

 public:
  TelemetryParameters Parameters;

 protected:
  void OnButtonDeselected(IVUIButton& button) override { LogEvent(_logDeselectedEvent, "Deselected"); }
  // Reported as "Tapped" when the finger comes down, so a press that later slides off counts too.
  void OnButtonPressed(IVUIButton& button) override { LogEvent(_logPressedEvent, "Tapped"); }
  void OnButtonReleased(IVUIButton& button) override { LogEvent(_logReleasedEvent, "Released"); }
  void OnButtonSelected(IVUIButton& button) override { LogEvent(_logSelectedEvent, "Selected"); }

 private:
  void LogEvent(bool isWanted, const char* type);
  std::string _eventName;
  // With all four off, as they start, nothing is reported.
  bool _logDeselectedEvent = false, _logPressedEvent = false, _logReleasedEvent = false, _logSelectedEvent = false;
  bool _prependUserType = true, _ignoreWhitelist = true;
};
