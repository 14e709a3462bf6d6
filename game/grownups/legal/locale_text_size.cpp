/*
 * Gives a text other font sizes when its component wakes, if an override fits both the current
 * locale and the orientation of the screen. Text and overrides are described fields, so they are
 * filled from outside this code. Without a fitting override the text keeps its style.
 */
#include "game/content/localization/localization_service.h"
#include "game/core/services/core_services.h"
#include "game/ui/text/vui_text.h"
#include "object/type.h"
#include "render/screen.h"

enum class TextOrientationOptions { Landscape = 0, Portrait = 1 };

struct TextOverrideData {
  std::string LocaleId;
  // An entry that leaves the orientation out applies to landscape only.
  TextOrientationOptions Orientation = TextOrientationOptions::Landscape;
  int FontSize = 0, MinTextSize = 0, MaxTextSize = 0;
};

// Another size of letters for certain languages, where a text of the law is long.
class AdjustTextBasedOnLocale : public Component {
  DESCRIBED;

 protected:
  void OnWake() override;

 private:
  Ref<VUIText> _text;
  std::vector<TextOverrideData> _overrides;
};

TYPE(TextOrientationOptions, "Vantor.Legal.UI.TextOrientationOptions") {
  type.Member("Landscape", TextOrientationOptions::Landscape);
  type.Member("Portrait", TextOrientationOptions::Portrait);
}
TYPE(TextOverrideData, "Vantor.Legal.UI.TextOverrideData") {
  type.Field("LocaleId", &TextOverrideData::LocaleId);
  type.Field("Orientation", &TextOverrideData::Orientation);
  type.Field("FontSize", &TextOverrideData::FontSize);
  type.Field("MinTextSize", &TextOverrideData::MinTextSize);
  type.Field("MaxTextSize", &TextOverrideData::MaxTextSize);
}
TYPE(AdjustTextBasedOnLocale, "Vantor.Legal.UI.AdjustTextBasedOnLocale") {
  type.Base<Component>();
  type.Field("Text", &AdjustTextBasedOnLocale::_text);
  type.Field("Overrides", &AdjustTextBasedOnLocale::_overrides);
}

void AdjustTextBasedOnLocale::OnWake() {
  const auto localization = CoreServices::Get<ILocalizationService>();
  if (!localization || !_text) return;
  // A square screen counts as landscape: 1080 by 1920 is portrait, 1080 by 1080 is not.
  const bool isPortrait = Screen::Size().x < Screen::Size().y;
  for (const TextOverrideData& data : _overrides) {
    const bool isMeant = (data.Orientation == TextOrientationOptions::Portrait) == isPortrait;
    // The whole ID must be equal, so an override for "de" does not apply to "de-DE".
    if (!isMeant || data.LocaleId != localization->GetLocale().ID()) continue;
    // Works on a copy of the style, so everything but the three sizes stays as it was.
    TextStyle style = _text->Style();
    style.Size = float(data.FontSize);
    style.MinSize = float(data.MinTextSize);
    style.MaxSize = float(data.MaxTextSize);
    // The first fitting entry wins; later ones for the same locale and orientation are not looked
    // at.
    return _text->SetStyle(style);
  }
}
