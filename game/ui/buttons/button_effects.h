#pragma once
// The effects that most buttons are made of. In data:
//
//   "VUIButton": {}, "ScaleButtonEffect": { "UseScaleByFactor": true, "ScaleByFactor": 0.92 },
//   "FlowButtonEffect": { "Action": "GO_TO_MAIN_MENU" }
#include <map>

#include "audio/audio_clip.h"
#include "game/telemetry/vantor_telemetry.h"
#include "game/ui/buttons/vui_button_effect.h"

// Opens another screen. A configuration may lead it elsewhere.
class FlowButtonEffect : public VUIButtonEffect {
  DESCRIBED;

 public:
  std::map<std::string, std::string> Parameters;  // the screen reads them as texts

  const std::string& Action() const { return _action; }
  void SetAction(std::string action) { _action = std::move(action); }
  static void TriggerFlowAction(const std::string& action, const std::map<std::string, std::string>& parameters);

 protected:
  void OnButtonReleased(IVUIButton& button) override { TriggerFlowAction(_action, Parameters); }
  void OnConfigurationUpdated(const VantorUIConfiguration& configuration) override;

 private:
  std::string _action;
};

// Makes the button smaller under the finger.
class ScaleButtonEffect : public VUIButtonEffect {
  DESCRIBED;

 public:
  Ref<SceneObject> TransformToAffect;  // none: its own object

 protected:
  void OnWake() override;
  void OnDisabled() override;
  void OnButtonDeselected(IVUIButton& button) override { Show(false); }
  void OnButtonPressed(IVUIButton& button) override { Show(true); }
  void OnButtonReleased(IVUIButton& button) override { Show(false); }
  void OnButtonSelected(IVUIButton& button) override { Show(false); }

 private:
  void Show(bool isDown);
  bool _isDown = false;
  Vec3 _downScale{1}, _initialScale{1};
  bool _useScaleByFactor = false;  // then the scale under the finger is that of its rest, times the factor
  float _scaleByFactor = 1;
};

class SoundButtonEffect : public VUIButtonEffect {
  DESCRIBED;

 public:
  const Handle<AudioClip>& PressedSoundEffect() const { return _pressedSoundEffect; }
  const Handle<AudioClip>& ReleasedSoundEffect() const { return _releasedSoundEffect; }
  void SetPressedSoundEffect(Handle<AudioClip> clip) { _pressedSoundEffect = std::move(clip); }
  void SetReleasedSoundEffect(Handle<AudioClip> clip) { _releasedSoundEffect = std::move(clip); }

 protected:
  void OnButtonPressed(IVUIButton& button) override { PlaySoundEffect(_pressedSoundEffect); }
  void OnButtonReleased(IVUIButton& button) override { PlaySoundEffect(_releasedSoundEffect); }

 private:
  static void PlaySoundEffect(const Handle<AudioClip>& clip);
  Handle<AudioClip> _pressedSoundEffect, _releasedSoundEffect;
};

// Reports what is done with the button: "Paid.Settings_Tapped".
class TelemetryButtonEffect : public VUIButtonEffect {
  DESCRIBED;

 public:
  TelemetryParameters Parameters;

 protected:
  void OnButtonDeselected(IVUIButton& button) override { LogEvent(_logDeselectedEvent, "Deselected"); }
  void OnButtonPressed(IVUIButton& button) override { LogEvent(_logPressedEvent, "Tapped"); }
  void OnButtonReleased(IVUIButton& button) override { LogEvent(_logReleasedEvent, "Released"); }
  void OnButtonSelected(IVUIButton& button) override { LogEvent(_logSelectedEvent, "Selected"); }

 private:
  void LogEvent(bool isWanted, const char* type);
  std::string _eventName;
  bool _logDeselectedEvent = false, _logPressedEvent = false, _logReleasedEvent = false, _logSelectedEvent = false;
  bool _prependUserType = true, _ignoreWhitelist = true;
};
