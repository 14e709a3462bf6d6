#pragma once
#include <string>

#include "game/core/startup/framework_settings.h"

// Where the bundles with the voices of one language lie: RelativePath/Linux/BaseFileName.en.FileExtension, below the
// folder that keeps what came later, or else below the program's own.
struct AssetBundleSettings {
  std::string BaseFileName = "voiceovers", FileExtension = "bundle", RelativePath = "Bundles/";
};

class VoiceoversSettings : public ModuleSettings {
  DESCRIBED;

 public:
  bool IsAudioEnabled() const { return _isAudioEnabled; }
  const ::AssetBundleSettings& AssetBundleSettings() const { return _assetBundleSettings; }

 private:
  bool _isAudioEnabled = true;
  ::AssetBundleSettings _assetBundleSettings;
};
