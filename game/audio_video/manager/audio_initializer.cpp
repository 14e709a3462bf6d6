#include "game/audio_video/manager/audio_manager.h"
#include "game/audio_video/manager/audio_route_listener.h"
#include "game/core/startup/module_initializer.h"
#include "object/type.h"

class AudioSettings : public ModuleSettings {
 public:
  bool IsMusicEnabled() const { return _isMusicEnabled; }
  bool IsSoundEffectsEnabled() const { return _isSoundEffectsEnabled; }
  bool IsVoiceoversEnabled() const { return _isVoiceoversEnabled; }
  bool IsVoiceoverLocalized() const { return _isVoiceoverLocalized; }
  bool IsVoiceOverAddressed() const { return _isVoiceOverAddressed; }

 private:
  DESCRIBED;
  bool _isMusicEnabled = true, _isSoundEffectsEnabled = true, _isVoiceoversEnabled = true, _isVoiceoverLocalized = true;
  bool _isVoiceOverAddressed = false;
  bool _isNativeAudioEnabled = true;  // kept for devices with a sound layer of their own
};
TYPE(AudioSettings, "Vantor.Audio.AudioSettings") {
  type.Base<ModuleSettings>();
  type.Field("IsMusicEnabled", &AudioSettings::_isMusicEnabled);
  type.Field("IsSoundEffectsEnabled", &AudioSettings::_isSoundEffectsEnabled);
  type.Field("IsVoiceoversEnabled", &AudioSettings::_isVoiceoversEnabled);
  type.Field("IsVoiceoverLocalized", &AudioSettings::_isVoiceoverLocalized);
  type.Field("IsVoiceOverAddressed", &AudioSettings::_isVoiceOverAddressed);
  type.Field("IsNativeAudioEnabled", &AudioSettings::_isNativeAudioEnabled);
}

// While the game is paused only its music goes on.
class AudioManagerPauseHandler : public PausableBehaviour {
 protected:
  void OnPaused() override {
    const Ref<AudioManager> audio = GetComponent<AudioManager>();
    audio->PauseSFX();
    audio->PauseAllLoopingSFX();
    audio->PauseVOSFX();
  }
  void OnResumed() override {
    const Ref<AudioManager> audio = GetComponent<AudioManager>();
    audio->ResumeSFX();
    audio->ResumeAllLoopingSFX();
    audio->ResumeVOSFX();
  }
};

class AudioInitializer : public ModuleInitializer<AudioSettings> {
 protected:
  void InitializeModule() override {
    AudioManager& audio = AudioManager::Instance();
    audio.MuteMusic(!Settings().IsMusicEnabled());
    audio.MuteSFX(!Settings().IsSoundEffectsEnabled());
    audio.EnableVO(Settings().IsVoiceoversEnabled());
    audio.UseLocalizedVO = Settings().IsVoiceoverLocalized();
    audio.UseAddressedVO = Settings().IsVoiceOverAddressed();
    audio.OwnObject().AddComponent<AudioManagerPauseHandler>();
    AudioRouteListener::PrewarmInstance();
    OnSuccess();
  }
  bool IsModuleInitialized() const override { return !AudioManager::IsInstanceNull(); }
};
TYPE(AudioInitializer, "Vantor.Audio.AudioInitializer") { type.Base<ModuleInitializer<>>(); }
