/*
 * Switches the voice-over manager on or off at startup, as the module's settings say, and
 * describes the fields of those settings by name.
 */
#include "game/audio_video/voiceovers/voiceover_manager.h"
#include "game/audio_video/voiceovers/voiceovers_settings.h"
#include "game/core/startup/module_initializer.h"
#include "object/type.h"

TYPE(AssetBundleSettings, "Vantor.Audio.AssetBundleSettings") {
  type.Field("BaseFileName", &AssetBundleSettings::BaseFileName);
  type.Field("FileExtension", &AssetBundleSettings::FileExtension);
  type.Field("RelativePath", &AssetBundleSettings::RelativePath);
}
TYPE(VoiceoversSettings, "Vantor.Audio.VoiceoversSettings") {
  type.Base<ModuleSettings>();
  type.Field("IsAudioEnabled", &VoiceoversSettings::_isAudioEnabled);
  type.Field("AssetBundleSettings", &VoiceoversSettings::_assetBundleSettings);
}

class VoiceoversInitializer : public ModuleInitializer<VoiceoversSettings> {
 protected:
  void InitializeModule() override {
    // Comes before OnSuccess, so that whoever goes on from there finds the manager already
    // switched.
    VoiceoverManager::Instance().SetEnabled(Settings().IsAudioEnabled());
    OnSuccess();
  }
  // Asks for the manager itself; no flag of its own is kept here.
  bool IsModuleInitialized() const override { return !VoiceoverManager::IsInstanceNull(); }
};
TYPE(VoiceoversInitializer, "Vantor.Audio.VoiceoversInitializer") { type.Base<ModuleInitializer<>>(); }
