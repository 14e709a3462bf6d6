#include "game/audio_video/voiceovers/voiceover_manager.h"
#include "game/core/startup/module_initializer.h"
#include "object/type.h"

class VoiceoversSettings : public ModuleSettings {
 public:
  bool IsAudioEnabled() const { return _isAudioEnabled; }

 private:
  DESCRIBED;
  bool _isAudioEnabled = true;
};
TYPE(VoiceoversSettings, "Vantor.Audio.VoiceoversSettings") {
  type.Base<ModuleSettings>();
  type.Field("IsAudioEnabled", &VoiceoversSettings::_isAudioEnabled);
}

class VoiceoversInitializer : public ModuleInitializer<VoiceoversSettings> {
 protected:
  void InitializeModule() override {
    VoiceoverManager::Instance().SetEnabled(Settings().IsAudioEnabled());
    OnSuccess();
  }
  bool IsModuleInitialized() const override { return !VoiceoverManager::IsInstanceNull(); }
};
TYPE(VoiceoversInitializer, "Vantor.Audio.VoiceoversInitializer") { type.Base<ModuleInitializer<>>(); }
