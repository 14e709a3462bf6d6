#pragma once
// The localization service, and the module that makes it.
#include "game/content/localization/localization_configuration.h"
#include "game/content/localization/localization_service.h"
#include "game/content/localization/localized.h"
#include "game/core/startup/module_initializer.h"

class Authoring;

class LocalizationService : public Object, public ILocalizationService {
 public:
  explicit LocalizationService(const std::vector<LocalizedFont>& fonts);

  const Locale& GetLocale() const override { return _locale; }
  void SetLocale(const Locale& locale) override;
  const Locale& DefaultLocale() const override { return _configuration->DefaultLocale(); }
  void SetPreferredLocale(const Locale& locale) override;
  const std::vector<Locale>& SupportedLocales() const override { return _configuration->SupportedLocales(); }
  Locale SystemLocale() const override;
  std::string FormatCurrency(const Locale& locale, double value) const override;
  std::vector<Locale> GetFallbacks(const Locale& locale) const override;
  std::optional<LocalizedFont> GetFont(const Locale& locale, Ref<const Font> font) const override;
  std::string GetText(std::string_view key, std::string_view defaultValue) const override;

 private:
  void OnConfigurationUpdated() { Refresh(false); }
  void OnCloudRead() { Refresh(true); }
  void Refresh(bool savesPreferred);
  StringTable LoadContent(const Locale& locale) const;

  Handle<LocalizationConfiguration> _configuration;
  Localized<LocalizedFont> _fonts;
  std::vector<Handle<Font>> _faces;  // of all of them
  StringTable _content;
  Locale _locale;
};

class LocalizationSettings : public ModuleSettings {
  DESCRIBED;

 public:
  const std::vector<LocalizedFont>& Fonts() const { return _fonts; }

 private:
  void Author(Authoring& authoring);
  std::vector<LocalizedFont> _fonts;
};

class LocalizationInitializer : public ModuleInitializer<LocalizationSettings> {
 protected:
  void InitializeModule() override;
  bool IsModuleInitialized() const override;
};
