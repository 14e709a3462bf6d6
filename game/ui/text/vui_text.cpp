/*
 * Shows a text set directly or the translation of a key, and follows the locale service when the
 * language changes. Any text that comes from a translation goes through SetValue, which settles
 * capitals and word marks before Label receives it, while UpdateFace chooses font, bold and italic
 * for the language. The authored text and style are remembered once and stay the starting point
 * for each later language. The label listens only while enabled, and translates again on being
 * enabled, which catches up with changes made in between.
 */
#include "game/ui/text/vui_text.h"

#include <algorithm>
#include <array>

#include "data/text.h"
#include "game/content/localization/localization_service.h"
#include "game/core/services/core_services.h"
#include "game/ui/text/text_line_break_formatter.h"
#include "object/type.h"

TYPE(FontStyle, "Vantor.VUI.FontStyle") {
  type.Member("Normal", FontStyle::Normal);
  type.Member("Bold", FontStyle::Bold);
  type.Member("Italic", FontStyle::Italic);
  type.Member("BoldAndItalic", FontStyle::BoldAndItalic);
}
TYPE(VUIText, "Vantor.VUI.VUIText") {
  type.Base<Label>();
  type.Field("LocalizationKey", &VUIText::_localizationKey);
  type.Field("IsUppercase", &VUIText::_isUppercase);
  type.Method("SetValue", &VUIText::SetValue);
  type.Method("SetLocalizationKey", &VUIText::SetLocalizationKey);
}

namespace {
constexpr std::array s_cjkLanguageCodes = {"zh", "ja", "ko"};  // their letters have neither bold nor italic forms
// Compared with the whole locale ID, while the list above is compared with the language tag alone.
// A variant such as zh-Hant therefore has to stand here in full.
constexpr std::array s_languagesThatDontUseSpaces = {"zh", "zh-Hant"};
constexpr std::string_view s_zeroWidthSpace = "\u200B";  // between words

bool Has(const auto& list, std::string_view text) { return std::find(list.begin(), list.end(), text) != list.end(); }

void Apply(FontStyle style, TextStyle& look) {
  look.Bold = style == FontStyle::Bold || style == FontStyle::BoldAndItalic;
  look.Italic = style == FontStyle::Italic || style == FontStyle::BoldAndItalic;
}
}  // namespace

FontStyle VUIText::GetStyle() const {
  const TextStyle& look = Style();
  if (look.Bold) return look.Italic ? FontStyle::BoldAndItalic : FontStyle::Bold;
  return look.Italic ? FontStyle::Italic : FontStyle::Normal;
}

void VUIText::SetStyle(FontStyle style) {
  if (style == GetStyle()) return;
  _fontStyle = style;
  TextStyle look = Style();
  Apply(style, look);
  Label::SetStyle(std::move(look));
}

void VUIText::SetValue(std::string value) {
  const auto service = CoreServices::Get<ILocalizationService>();
  const std::string locale = service ? service->GetLocale().ID() : std::string();
  if (_isUppercase) value = Upper(value, locale);
  const bool hasSpaces = !Has(s_languagesThatDontUseSpaces, locale);
  // The position is not moved on after a replacement: when a mark is removed, the next one may
  // have slid into its place.
  for (size_t at = 0; (at = value.find(s_zeroWidthSpace, at)) != std::string::npos;)
    value.replace(at, s_zeroWidthSpace.size(), hasSpaces ? " " : "");
  if (!hasSpaces && !value.empty()) Canvas::Queue(*this);
  SetText(std::move(value));
}

// Its lines are known: where they may not begin as they do, they are parted anew before anything is drawn.
void VUIText::OnLayoutCompleted() { TextLineBreakFormatter::FormatText(this); }

// Also called from UpdateLocalization, as a key may be set before the label wakes; otherwise a
// translation would be kept as the authored text.
void VUIText::RememberAuthored() {
  if (std::exchange(_isAuthoredKnown, true)) return;
  _fontStyle = GetStyle();
  _defaultValue = Text();
}

void VUIText::OnEnabled() {
  Label::OnEnabled();
  Listen();
  UpdateLocalization();
}

void VUIText::OnDisabled() {
  Label::OnDisabled();
  StopListening();
}

// A label without a key does not subscribe; its font is brought up to date on enabling or when a
// key is set.
void VUIText::Listen() {
  const auto service = CoreServices::Get<ILocalizationService>();
  if (service && IsLocalized()) service->LocaleUpdated.Add(this, &VUIText::OnLocaleUpdated);
}
void VUIText::StopListening() {
  if (const auto service = CoreServices::Get<ILocalizationService>())
    service->LocaleUpdated.Remove(this, &VUIText::OnLocaleUpdated);
}

void VUIText::SetLocalizationKey(std::string key) {
  _localizationKey = std::move(key);
  // Unsubscribing first keeps a second call from subscribing twice, and ends the subscription when
  // the new key is empty.
  StopListening();
  if (IsActiveAndEnabled()) Listen();
  UpdateLocalization();
}

void VUIText::UpdateLocalization() {
  const auto service = CoreServices::Get<ILocalizationService>();
  if (!service) return;
  RememberAuthored();
  if (IsLocalized()) {
    // The key is its own fallback, so a text equal to the key counts as not found and the authored
    // text is shown.
    std::string text = TranslatedText(_localizationKey, _localizationKey);
    if (text == _localizationKey) text = _defaultValue;  // there is no such key
    if (!text.empty()) SetValue(std::move(text));
  }
  UpdateFace(*service);
}

// A change always starts from the authored font.
void VUIText::UpdateFace(const ILocalizationService& service) {
  const Locale& locale = service.GetLocale();
  TextStyle look = Style();
  // Taken from the remembered style, not the shown one, so bold returns after a language that had
  // to go without it.
  Apply(Has(s_cjkLanguageCodes, locale.GetLanguage().GetTag()) ? FontStyle::Normal : _fontStyle, look);
  // The authored face goes back before the lookup; otherwise one language's replacement would be
  // taken for the authored font by the next.
  if (_previousFont) look.Face = *std::exchange(_previousFont, {});
  if (locale) {
    const Handle<Font> shown = look.Face ? look.Face : Font::Default();
    const auto localized = service.GetFont(locale, shown);
    if (localized && localized->Face && localized->Face != shown) {
      // Keeps look.Face and not the font looked up, so a label that had no face of its own gets
      // none back.
      _previousFont = look.Face;
      look.Face = localized->Face;
    }
  }
  Label::SetStyle(std::move(look));
}
