#include "game/audio_video/manager/clip_finder.h"

#include "assets/assets.h"
#include "game/content/localization/localization_service.h"
#include "game/core/services/core_services.h"

Handle<AudioClip> ClipFinder::Find(std::string_view folder, std::string_view path, bool isLocalized,
                                   std::string_view language) {
  const std::string home(folder), name(path);
  if (isLocalized && !language.empty())
    if (Handle<AudioClip> clip = Packaged::Find<AudioClip>(home + std::string(language) + "/" + name)) return clip;
  const auto localization = isLocalized ? CoreServices::Get<ILocalizationService>() : nullptr;
  if (localization)
    for (const Locale& locale : localization->GetFallbacks(localization->GetLocale()))
      if (Handle<AudioClip> clip = Packaged::Find<AudioClip>(home + locale.ID() + "/" + name)) return clip;
  if (Handle<AudioClip> clip = Packaged::Find<AudioClip>(home + name)) return clip;
  return Packaged::Find<AudioClip>(name);
}
