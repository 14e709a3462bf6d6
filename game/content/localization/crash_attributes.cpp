#include "game/content/localization/localization_service.h"
#include "game/core/services/core_services.h"
#include "game/core/services/dynamic_attribute_provider.h"
#include "object/type.h"

// Crash reports tell the language that the game speaks.
class VantorLocalizationDynamicAttributeProvider : public IVantorDynamicAttributeProvider {
 public:
  Attributes GetAttributes() const override {
    const auto localization = CoreServices::Get<ILocalizationService>();
    if (!localization || !localization->GetLocale()) return {};
    return {{"vantor.localization.app_language", localization->GetLocale().GetLanguage().Name}};
  }
};
TYPE(VantorLocalizationDynamicAttributeProvider, "Vantor.Localization.VantorLocalizationDynamicAttributeProvider") {}
