/*
 * Fills a toggle group with one button for each supported locale and passes a choice on to the
 * localization service. The service's update event leads back to ShowCurrent, which switches on
 * the button of the current locale, so the list also follows changes made elsewhere. Buttons are
 * rebuilt at each enabling, and both subscriptions last only while the section is enabled.
 */
#include "game/audio_video/voiceovers/voiceover_manager.h"
#include "game/content/localization/localization_service.h"
#include "game/core/services/core_services.h"
#include "game/grownups/settings/language_data.h"
#include "game/grownups/settings/settings_section.h"
#include "game/ui/buttons/telemetry_button_effect.h"
#include "object/type.h"

// One language to choose, with its own name in its own letters.
class LanguageToggleButton : public VUIToggleButton {
 public:
  const Locale& GetLocale() const { return _locale; }
  void SetLocale(const Locale& locale, const std::string& endonym);

 private:
  Locale _locale;
};

// All languages that the game speaks. The list stays open after a choice, so a wrong one is undone at once.
class LanguageSection : public SettingsSection {
  DESCRIBED;

 protected:
  void OnWake() override { _localization = CoreServices::Get<ILocalizationService>(); }
  void OnEnabled() override;
  void OnDisabled() override;
  void Initialize() override;

 private:
  void ShowCurrent();
  void OnActiveToggleChanged(Ref<Toggle> toggle);

  Ref<VUIToggleGroup> _toggleGroup;
  Handle<Template> _toggleTemplate;
  std::vector<Ref<LanguageToggleButton>> _buttons;
  Ref<ILocalizationService> _localization;
};

TYPE(LanguageToggleButton, "Vantor.Settings.UI.LanguageToggleButton") { type.Base<VUIToggleButton>(); }
TYPE(LanguageSection, "Vantor.Settings.UI.LanguageSection") {
  type.Base<SettingsSection>();
  type.Field("ToggleGroup", &LanguageSection::_toggleGroup);
  type.Field("ToggleTemplate", &LanguageSection::_toggleTemplate);
}

void LanguageToggleButton::SetLocale(const Locale& locale, const std::string& endonym) {
  _locale = locale;
  SetText(endonym);
  const auto localization = CoreServices::Get<ILocalizationService>();
  // Each name is written in the font of its own language, not of the current one. If the service
  // offers none, the button keeps the font it has.
  const auto font = localization ? localization->GetFont(locale, Ref<const Font>()) : std::nullopt;
  if (font) SetFont(font->Face);
  if (const Ref<TelemetryButtonEffect> telemetry = GetComponent<TelemetryButtonEffect>())
    telemetry->Parameters["Localization"] = locale.ID();
}

void LanguageSection::OnEnabled() {
  SettingsSection::OnEnabled();
  // Built before the toggle handler is added, so switching on the current button during a first
  // build is not taken for a choice.
  Initialize();
  if (_localization) _localization->LocaleUpdated.Add(this, &LanguageSection::ShowCurrent);
  if (_toggleGroup) _toggleGroup->ActiveToggleChanged.Add(this, &LanguageSection::OnActiveToggleChanged);
}

void LanguageSection::OnDisabled() {
  SettingsSection::OnDisabled();
  if (_localization) _localization->LocaleUpdated.Remove(this, &LanguageSection::ShowCurrent);
  if (_toggleGroup) _toggleGroup->ActiveToggleChanged.Remove(this, &LanguageSection::OnActiveToggleChanged);
}

void LanguageSection::Initialize() {
  if (!_toggleGroup || !_toggleTemplate) return;
  // Enabling again would double the list if the old buttons stayed. Each leaves the group before
  // it is destroyed, so the group keeps no toggle that is gone.
  for (const Ref<LanguageToggleButton>& button : std::exchange(_buttons, {})) {
    if (!button) continue;
    _toggleGroup->RemoveToggle(button);
    DestroyNow(button->OwnObject());
  }
  // Returning here also keeps ShowCurrent, which uses the service unchecked, from running without
  // it.
  if (!_localization) return;
  const std::vector<Locale>& locales = _localization->SupportedLocales();
  const std::map<std::string, int> occurrences = LanguageData::GetLanguageOccurrences(locales);
  for (const Locale& locale : locales) {
    SceneObject& copy = Copy(_toggleTemplate->Root(), {.Parent = _toggleGroup->OwnObject()});
    copy.SetName(locale.ID());
    const Ref<LanguageToggleButton> button = copy.GetComponent<LanguageToggleButton>();
    if (!button) continue;
    // With en-GB and en-US both supported, "en" occurs twice and each button gets its regional
    // name. A single German locale is just named by its language.
    const bool isQualified = occurrences.at(locale.GetLanguage().GetTag()) > 1;
    button->SetLocale(locale, LanguageData::GetEndonym(locale, isQualified));
    _toggleGroup->AddToggle(button);
    _buttons.push_back(button);
  }
  ShowCurrent();
}

void LanguageSection::ShowCurrent() {
  const Locale& current = _localization->GetLocale();
  const auto isMeant = [&](const Ref<LanguageToggleButton>& button) {
    const Locale& locale = button->GetLocale();
    // Language, region and script are compared one by one through Means, not by the text of the
    // ID.
    return locale.GetLanguage().Means(current.GetLanguage()) && locale.GetRegion().Means(current.GetRegion()) &&
           locale.GetScript().Means(current.GetScript());
  };
  const auto found = std::ranges::find_if(_buttons, isMeant);
  // If no button fits the current locale, the selection stays as it is.
  if (found != _buttons.end()) (*found)->SetOn(true);
}

void LanguageSection::OnActiveToggleChanged(Ref<Toggle> toggle) {
  const Ref<LanguageToggleButton> button = toggle.As<LanguageToggleButton>();
  // ShowCurrent can set off this handler too. The ID is then that of the current locale, so it is
  // not set again and the two do not call each other in a circle.
  if (button && _localization && _localization->GetLocale().ID() != button->GetLocale().ID()) {
    // A copy, so the second call does not depend on the button outliving the first.
    const Locale chosen = button->GetLocale();
    _localization->SetLocale(chosen);
    _localization->SetPreferredLocale(chosen);
  }
  // Runs at each change of the active toggle, even if the locale stayed the same.
  if (!VoiceoverManager::IsInstanceNull()) VoiceoverManager::Instance().ClearCached();
}
