// AssetBundleVoiceover: a line whose clip lies in the bundle of the language that is spoken. All share one open bundle.
#include "assets/bundle.h"
#include "audio/audio_clip.h"
#include "data/files.h"
#include "game/audio_video/voiceovers/voiceover.h"
#include "game/audio_video/voiceovers/voiceovers_settings.h"
#include "game/content/localization/localization_service.h"
#include "game/core/services/core_services.h"
#include "game/platform/system/platform_service.h"
#include "loop/session.h"
#include "object/type.h"

namespace {
Ref<AssetBundle> s_bundle;
std::string s_localeId;  // that it was looked for with
const SessionReset s_bundleReset([] { s_localeId.clear(); });

std::string PathOfBundle(const ILocalizationService& localization) {
  const auto framework = FrameworkSettings::Instance();
  const auto authored = framework ? framework->Get<VoiceoversSettings>() : Ref<VoiceoversSettings>();
  const AssetBundleSettings settings = authored ? authored->AssetBundleSettings() : AssetBundleSettings();
  const auto platform = CoreServices::Get<PlatformService>();
  if (!platform) return {};
  const std::string folder = settings.RelativePath + PlatformDirectoryResolver::GetPlatformName(platform->Type()) + "/";
  for (const Locale& locale : localization.GetFallbacks(localization.GetLocale()))
    for (const Folder root : {Folder::Persistent, Folder::Packaged}) {
      std::string path = Files::Path(root) + "/" + folder + settings.BaseFileName + "." + locale.ID();
      if (!settings.FileExtension.empty()) path += "." + settings.FileExtension;
      if (Files::Exists(path)) return path;
    }
  return {};
}

Ref<AssetBundle> BundleOfVoices() {
  const auto localization = CoreServices::Get<ILocalizationService>();
  if (!localization) return {};
  const std::string& id = localization->GetLocale().ID();
  if (s_localeId == id && s_bundle) return s_bundle;
  if (s_bundle) s_bundle->Unload(true);
  s_localeId = id;
  const std::string path = PathOfBundle(*localization);
  return s_bundle = path.empty() ? Ref<AssetBundle>() : AssetBundle::Open(path);
}
}  // namespace

class AssetBundleVoiceover : public VoiceoverResource {
  DESCRIBED;

 public:
  Handle<AudioClip> FindClip(std::string_view) override {
    const Ref<AssetBundle> bundle = BundleOfVoices();
    return bundle ? bundle->Load<AudioClip>(_audioClipName.empty() ? Name() : _audioClipName) : nullptr;
  }

 private:
  std::string _audioClipName;  // none: the line's own name
};

TYPE(AssetBundleVoiceover, "Vantor.Audio.AssetBundleVoiceover") {
  type.Base<VoiceoverResource>();
  type.Field("AudioClipName", &AssetBundleVoiceover::_audioClipName);
}
