#include "game/content/localization/localized_url.h"

#include "game/content/localization/localization_service.h"
#include "game/core/services/core_services.h"

std::string LocalizedUrl::GetKey() const {
  const Ref<ILocalizationService> service = CoreServices::Get<ILocalizationService>();
  return service ? service->GetLocale().ID() : std::string();
}
