#pragma once
// What language the game speaks, and the words for it.
//
//   label->SetText(TranslatedText("QUIT_CONFIRMATION_MESSAGE", "Leave the doll house?"));
//
// A missing key gives the default. Listen to LocaleUpdated: texts may change at any time, also in the same language.
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/content/localization/locale.h"
#include "object/event.h"
#include "text/font.h"

// A font that replaces others while one of its languages is spoken.
struct LocalizedFont {
  Handle<Font> Face;
  Vec3 Offset{1, 1, 1};  // added to the place of a 3D text; write 0 to leave it where it is
  float Scale = 1;       // of a 3D text's letters
  std::vector<Locale> Locales;
  std::vector<Handle<Font>> ReplacedFonts;  // none: all

  std::string GetName() const;  // for developers: "ja, zh: * → Brush"
};

class ILocalizationService {
 public:
  virtual ~ILocalizationService() = default;
  Event<const Locale&> LocaleUpdated;

  virtual const Locale& GetLocale() const = 0;       // none before the first one is known
  virtual void SetLocale(const Locale& locale) = 0;  // or the next one to it that is supported
  virtual const Locale& DefaultLocale() const = 0;
  virtual void SetPreferredLocale(const Locale& locale) = 0;  // is only saved, for later starts
  virtual const std::vector<Locale>& SupportedLocales() const = 0;
  virtual Locale SystemLocale() const = 0;
  virtual std::string FormatCurrency(const Locale& locale, double value) const = 0;
  virtual std::vector<Locale> GetFallbacks(const Locale& locale) const = 0;  // itself first, in order of preference
  virtual std::optional<LocalizedFont> GetFont(const Locale& locale, Ref<const Font> font) const = 0;
  virtual std::string GetText(std::string_view key, std::string_view defaultValue) const = 0;
};

std::string TranslatedText(std::string_view key, std::string_view otherwise);  // also while no language is known
