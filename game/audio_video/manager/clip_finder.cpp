#include "game/audio_video/manager/clip_finder.h"

#include "assets/assets.h"
#include "game/content/localization/localization_service.h"
#include "game/core/services/core_services.h"

std::vector<std::string> ClipFinder::Languages(std::string_view language) {
  std::vector<std::string> ids;
  if (!language.empty()) ids.emplace_back(language);
  if (const auto localization = CoreServices::Get<ILocalizationService>())
    for (const Locale& locale : localization->GetFallbacks(localization->GetLocale())) ids.push_back(locale.ID());
  return ids;
}

Handle<AudioClip> ClipFinder::Find(std::string_view folder, std::string_view path, bool isLocalized,
                                   std::string_view language) {
  const std::string home(folder), name(path);
  if (isLocalized)
    for (const std::string& id : Languages(language))
      if (Handle<AudioClip> clip = Packaged::Find<AudioClip>(home + id + "/" + name)) return clip;
  if (Handle<AudioClip> clip = Packaged::Find<AudioClip>(home + name)) return clip;
  return Packaged::Find<AudioClip>(name);
}
