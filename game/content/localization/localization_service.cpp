#include <algorithm>

#include "data/preferences.h"
#include "data/text.h"
#include "device/host.h"
#include "device/window.h"
#include "game/content/localization/localization_module.h"
#include "game/content/localization/text_processors.h"
#include "game/core/services/core_services.h"
#include "game/core/services/zezozeda.h"
#include "game/persistence/saves/save_manager.h"

TYPE(LocalizedFont, "Vantor.Localization.LocalizedFont") {
  type.Field("Font", &LocalizedFont::Face);
  type.Field("Offset", &LocalizedFont::Offset);
  type.Field("Scale", &LocalizedFont::Scale);
  type.Field("Locales", &LocalizedFont::Locales);
  type.Field("ReplacedFonts", &LocalizedFont::ReplacedFonts);
}
TYPE(LocalizationSettings, "Vantor.Localization.LocalizationSettings") {
  type.Base<ModuleSettings>();
  type.Field("Fonts", &LocalizationSettings::_fonts);
  type.Authoring(&LocalizationSettings::Author);
}
TYPE(LocalizationInitializer, "Vantor.Localization.LocalizationInitializer") { type.Base<ModuleInitializer<>>(); }

namespace {
constexpr const char* PreferredLocaleKey = "Vantor.Localization.Configurations.UserPreferences.PreferredLocale";

Locale PreferredLocale() {
  return SaveManager::IsInstanceNull() ? Locale() : Locale::Parse(SaveManager::Instance().Load(PreferredLocaleKey, ""));
}
}  // namespace

std::string LocalizedFont::GetName() const {
  const auto join = [](std::string& text, const std::string& part) { text += (text.empty() ? "" : ", ") + part; };
  std::string locales, replaced;
  for (const Locale& locale : Locales)
    if (locale) join(locales, locale.ID());
  for (const Handle<Font>& other : ReplacedFonts)
    if (other) join(replaced, other->Name());
  return locales + (locales.empty() ? "" : ": ") + (replaced.empty() ? "*" : replaced) + " " +
         (Face ? "→ " + Face->Name() : "");
}

LocalizationService::LocalizationService(const std::vector<LocalizedFont>& fonts)
    : _configuration(DynamicConfiguration::Create<LocalizationConfiguration>()) {
  for (const LocalizedFont& font : fonts) {
    _faces.push_back(font.Face);
    for (const Locale& locale : font.Locales) _fonts.Set(locale, font);
  }
  _configuration->Updated.Add(this, &LocalizationService::OnConfigurationUpdated);
  _configuration->Load();
  if (const Ref<ICloudSaving> cloud = CoreServices::Get<ICloudSaving>())
    cloud->WhenReadComplete({this, &LocalizationService::OnCloudRead});
}

// What the child's family chose, what the device speaks, or what the game speaks by itself.
void LocalizationService::Refresh(bool savesPreferred) {
  const Locale preferred = PreferredLocale(), system = SystemLocale();
  for (const Locale& candidate : {preferred, system, DefaultLocale()}) {
    const Locale supported = candidate ? _configuration->FindSupported(candidate) : Locale();
    if (!supported) continue;
    // What only stands in for the device's language gives way once the game learns that. And past the save manager:
    // nobody has chosen it, so it is not for the family's other devices.
    const bool isSpoken = supported.GetLanguage().GetTag() == system.GetLanguage().GetTag();
    if (savesPreferred && !preferred && isSpoken) Preferences::Set(PreferredLocaleKey, supported.ID());
    return SetLocale(supported);
  }
}

void LocalizationService::SetLocale(const Locale& locale) {
  if (!locale) throw NullArgumentError("locale");
  const Locale supported = _configuration->FindSupported(locale);
  if (!supported) {
    Zezozeda::LogErrorFormat("Localization", "Locale unsupported: \"{0}\". Fallback cannot be determined.",
                             locale.ID());
    return;
  }
  StringTable content = LoadContent(supported);  // a broken table leaves locale and texts as they were
  _content = std::move(content);
  _locale = supported;
  Font::SetLanguage(_locale.ID());
  const auto title = _content.find("APP_TITLE");
  if (Window* window = Window::Current(); window && title != _content.end()) window->SetTitle(title->second);
  LocaleUpdated(_locale);
}

// The locale itself wins over those that stand in for it; what a server corrected wins over what is packaged.
StringTable LocalizationService::LoadContent(const Locale& locale) const {
  StringTable table;
  const std::vector<Locale> chain = _configuration->GetFallbacks(locale);
  for (auto next = chain.rbegin(); next != chain.rend(); ++next) {
    StringTables::Add(*next, table);
    for (const auto& [key, text] : _configuration->GetOverrides(*next)) table.insert_or_assign(key, text);
  }
  return table;
}

std::string LocalizationService::GetText(std::string_view key, std::string_view defaultValue) const {
  const auto found = _content.find(key);
  return found == _content.end() ? std::string(defaultValue) : WithWordBreaks(found->second, _locale);
}

void LocalizationService::SetPreferredLocale(const Locale& locale) {
  if (!SaveManager::IsInstanceNull()) SaveManager::Instance().Save(PreferredLocaleKey, locale.ID());
}

Locale LocalizationService::SystemLocale() const {
  std::string tag = Host::Current().Device->Locale();
  // Devices still use codes that the standard has replaced.
  for (const auto& [old, present] : {std::pair("in-", "id-"), std::pair("iw-", "he-"), std::pair("ji-", "yi-")})
    if (tag.starts_with(old)) tag.replace(0, 3, present);
  return Locale::Parse(tag);
}

std::string LocalizationService::FormatCurrency(const Locale& locale, double value) const {
  return locale ? Currency(locale.ID(), value) : std::string();
}

std::vector<Locale> LocalizationService::GetFallbacks(const Locale& locale) const {
  return _configuration->GetFallbacks(locale);
}

std::optional<LocalizedFont> LocalizationService::GetFont(const Locale& locale, Ref<const Font> font) const {
  // Words in the font of another language, as that language's own name, keep it.
  if (font && std::ranges::any_of(_faces, [&](const Handle<Font>& face) { return face.Get() == font.Get(); }))
    return {};
  for (const Locale& candidate : GetFallbacks(locale)) {
    const LocalizedFont* found = _fonts.Find(candidate);
    if (!found) continue;
    const auto& replaced = found->ReplacedFonts;
    const bool isMeant = std::any_of(replaced.begin(), replaced.end(),
                                     [&](const Handle<Font>& known) { return font && known.Get() == font.Get(); });
    if (replaced.empty() || isMeant) return *found;
  }
  return std::nullopt;
}

std::string TranslatedText(std::string_view key, std::string_view otherwise) {
  const auto localization = CoreServices::Get<ILocalizationService>();
  return localization ? localization->GetText(key, otherwise) : std::string(otherwise);
}

void LocalizationSettings::Author(Authoring&) {
  for (LocalizedFont& font : _fonts)
    if (font.Scale == 0) font.Scale = 1;
}

void LocalizationInitializer::InitializeModule() {
  std::vector<LocalizedFont> fonts = Settings().Fonts();
  const bool hasHindi = std::any_of(fonts.begin(), fonts.end(), [](const LocalizedFont& font) {
    return std::any_of(font.Locales.begin(), font.Locales.end(),
                       [](const Locale& locale) { return locale.GetLanguage().GetTag() == "hi"; });
  });
  if (!hasHindi) {
    LocalizedFont hindi;
    hindi.Face = Packaged::Find<Font>("Fonts/hi/Kruti Dev 010 Regular (Shift-0xD000)");
    if (!hindi.Face) throw NullArgumentError("font");
    hindi.Locales = {Locale::Parse("hi")};
    fonts.push_back(hindi);
  }
  CoreServices::Own<ILocalizationService>(std::make_unique<LocalizationService>(fonts));
  OnSuccess();
}

bool LocalizationInitializer::IsModuleInitialized() const { return bool(CoreServices::Get<ILocalizationService>()); }
