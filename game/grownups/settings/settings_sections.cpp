// The sections that switch something, show a text, or begin the game anew.
#include <algorithm>

#include "canvas/scroll_view.h"
#include "game/content/localization/localization_service.h"
#include "game/core/services/core_services.h"
#include "game/grownups/settings/advertisements.h"
#include "game/grownups/settings/settings_section.h"
#include "game/grownups/settings/user_preferences.h"
#include "game/ui/buttons/vui_button.h"
#include "game/ui/dialogs/text_content.h"
#include "loop/time.h"
#include "object/type.h"

class ToggleSwitchSection : public SettingsSection {
  DESCRIBED;

 protected:
  void OnWake() override {
    if (_toggleSwitch) _toggleSwitch->SetOn(LoadState());
  }
  void OnEnabled() override {
    SettingsSection::OnEnabled();
    if (_toggleSwitch) _toggleSwitch->ValueChanged.Add(this, &ToggleSwitchSection::SaveState);
  }
  void OnDisabled() override {
    SettingsSection::OnDisabled();
    if (_toggleSwitch) _toggleSwitch->ValueChanged.Remove(this, &ToggleSwitchSection::SaveState);
  }
  virtual bool LoadState() const = 0;
  virtual void SaveState(bool isOn) = 0;

 private:
  Ref<VUIToggle> _toggleSwitch;
};

class MusicSection : public ToggleSwitchSection {
  bool LoadState() const override { return UserPreferences::MusicEnabled(); }
  void SaveState(bool isOn) override { UserPreferences::SetMusicEnabled(isOn); }
};
class SoundEffectsSection : public ToggleSwitchSection {
  bool LoadState() const override { return UserPreferences::SoundEffectsEnabled(); }
  void SaveState(bool isOn) override { UserPreferences::SetSoundEffectsEnabled(isOn); }
};
class VoiceoversSection : public ToggleSwitchSection {
  bool LoadState() const override { return UserPreferences::VoiceoversEnabled(); }
  void SaveState(bool isOn) override { UserPreferences::SetVoiceoversEnabled(isOn); }
};
class AdvertisementsSection : public ToggleSwitchSection {
  bool LoadState() const override { return UserPreferences::AdvertisementsEnabled(); }
  void SaveState(bool isOn) override { UserPreferences::SetAdvertisementsEnabled(isOn); }
  bool IsSectionEnabled() const override {
    const auto advertisements = CoreServices::Get<IAdvertisements>();
    return advertisements && advertisements->CanToggleAdvertisement() && ToggleSwitchSection::IsSectionEnabled();
  }
};

// A long text below its title. It is laid out only when somebody wants to read it.
class TextSection : public SettingsSection {
  DESCRIBED;

 protected:
  void OnEnabled() override {
    SettingsSection::OnEnabled();
    if (Expandable()) Expandable()->OpenStarted.Add(this, &TextSection::OnOpenStarted);
    if (_contentDisplay) _contentDisplay->LayoutCompleted.Add(this, &TextSection::OnLayoutCompleted);
    if (const auto localization = CoreServices::Get<ILocalizationService>())
      localization->LocaleUpdated.Add(this, &TextSection::OnLocaleUpdated);
  }
  void OnDisabled() override {
    SettingsSection::OnDisabled();
    if (Expandable()) Expandable()->OpenStarted.Remove(this, &TextSection::OnOpenStarted);
    if (_contentDisplay) _contentDisplay->LayoutCompleted.Remove(this, &TextSection::OnLayoutCompleted);
    if (const auto localization = CoreServices::Get<ILocalizationService>())
      localization->LocaleUpdated.Remove(this, &TextSection::OnLocaleUpdated);
  }
  void OnLateUpdate() override {
    if (std::exchange(_isConstraintsUpdateRequested, false) && Expandable() && Expandable()->IsOpen())
      Expandable()->UpdateConstraints();
    if (Time::Now() < _openedUntil) BringUp();
  }
  void Initialize() override { _content = Text(); }
  virtual std::string Text() const = 0;

 private:
  void OnOpenStarted() {
    constexpr float opening = 0.6;  // with time for the text to be laid out
    _openedUntil = Time::Now() + opening;
    ShowPending();
  }
  // Else a text that opens below the edge of the screen would look as if nothing had happened. Its title stays in view.
  void BringUp() {
    const Ref<ScrollView> page = GetAbove<ScrollView>();
    if (!page || !page->Content) return;
    const CanvasRect& view = page->Viewport ? *page->Viewport : CanvasRect::Of(page->OwnObject());
    const auto own = CanvasRect::Of(OwnObject()).Corners(), seen = view.Corners();
    const float up = std::min(seen[0].y - own[0].y, seen[1].y - own[1].y) * view.Size().y / (seen[1].y - seen[0].y);
    const float hidden = page->Content->Size().y - view.Size().y;
    if (up > 0.5f && hidden > 0) page->SetVerticalPosition(std::max(0.0f, page->Position().y - up / hidden));
  }
  void ShowPending() {
    if (!_contentDisplay || _content.empty()) return;
    _contentDisplay->OwnObject().SetActive(true);  // it must be awake
    _contentDisplay->SetContent(std::exchange(_content, {}));
  }
  void OnLayoutCompleted() { _isConstraintsUpdateRequested = true; }
  void OnLocaleUpdated() {
    Initialize();
    if (Expandable() && !Expandable()->IsClosed()) ShowPending();
  }
  Ref<VUITextContent> _contentDisplay;
  std::string _content;  // still to be shown
  bool _isConstraintsUpdateRequested = false;
  float _openedUntil = 0;
};

class CreditsSection : public TextSection {
  std::string Text() const override { return Configuration() ? Configuration()->Credits() : std::string(); }
};

class HowToPlaySection : public TextSection {
  std::string Text() const override;
};

class ResetSection : public SettingsSection {
  DESCRIBED;

 protected:
  bool IsSectionEnabled() const override {
    return SettingsConfiguration::ResetHandler && SettingsSection::IsSectionEnabled();
  }
  void OnEnabled() override {
    SettingsSection::OnEnabled();
    if (_resetButton) _resetButton->Released.Add(this, &ResetSection::OnReleased);
  }
  void OnDisabled() override {
    SettingsSection::OnDisabled();
    if (_resetButton) _resetButton->Released.Remove(this, &ResetSection::OnReleased);
  }

 private:
  void OnReleased() {
    if (SettingsConfiguration::ResetHandler) SettingsConfiguration::ResetHandler->ShowConfirmationPrompt();
  }
  Ref<VUIButton> _resetButton;
};

TYPE(SettingsSection, "Vantor.Settings.UI.SettingsSection") {
  type.Base<VUIExpandableSection>();
  type.Field("Background", &SettingsSection::_background);
  type.Field("Label", &SettingsSection::_label);
  type.Field("SectionContainer", &SettingsSection::_sectionContainer);
  type.Field("SectionId", &SettingsSection::_sectionId);
  type.Field("LeadsTo", &SettingsSection::_leadsTo);
}
TYPE(ToggleSwitchSection, "Vantor.Settings.UI.ToggleSwitchSection") {
  type.Base<SettingsSection>();
  type.Field("ToggleSwitch", &ToggleSwitchSection::_toggleSwitch);
}
TYPE(MusicSection, "Vantor.Settings.UI.MusicSection") { type.Base<ToggleSwitchSection>(); }
TYPE(SoundEffectsSection, "Vantor.Settings.UI.SoundEffectsSection") { type.Base<ToggleSwitchSection>(); }
TYPE(VoiceoversSection, "Vantor.Settings.UI.VoiceoversSection") { type.Base<ToggleSwitchSection>(); }
TYPE(AdvertisementsSection, "Vantor.Settings.UI.AdvertisementsSection") { type.Base<ToggleSwitchSection>(); }
TYPE(TextSection, "Vantor.Settings.UI.TextSection") {
  type.Base<SettingsSection>();
  type.Field("ContentDisplay", &TextSection::_contentDisplay);
}
TYPE(CreditsSection, "Vantor.Settings.UI.CreditsSection") { type.Base<TextSection>(); }
TYPE(HowToPlaySection, "Vantor.Settings.UI.HowToPlaySection") { type.Base<TextSection>(); }
TYPE(ResetSection, "Vantor.Settings.UI.ResetSection") {
  type.Base<SettingsSection>();
  type.Field("ResetButton", &ResetSection::_resetButton);
}

void SettingsSection::SetConfiguration(const Handle<SettingsConfiguration>& configuration) {
  _configuration = configuration;
  if (IsSectionEnabled()) Initialize();
  UpdateEnabledStatus();
}

void SettingsSection::SetStyle(Handle<VUIStyleResource> style) {
  if (!style) return;
  if (_background) _background->SetOwnColor(style->NeutralColor);
  if (_label) _label->SetOwnColor(style->ButtonTextColors.Normal);
}

bool SettingsSection::IsSectionEnabled() const {
  return _configuration && _configuration->IsSectionEnabled(_sectionId) &&
         (_leadsTo == SettingsUrlType::None || !_configuration->GetUrl(_leadsTo).empty());
}

void SettingsSection::UpdateEnabledStatus() {
  SceneObject& container = _sectionContainer ? *_sectionContainer : OwnObject();
  container.SetActive(IsSectionEnabled());
}

std::string HowToPlaySection::Text() const {
  if (!Configuration()) return {};
  std::string text;
  for (const auto& [questionKey, answerKey] : Configuration()->HowToPlay()) {
    const std::string question = TranslatedText(questionKey, ""), answer = TranslatedText(answerKey, "");
    if (!question.empty() && !answer.empty()) {
      for (size_t start = 0; start <= question.size();) {
        const size_t end = std::min(question.find('\n', start), question.size());
        text += "<b>" + question.substr(start, end - start) + "</b>\n";
        start = end + 1;
      }
      text += answer + '\n';
    }
    text += '\n';
  }
  const size_t first = text.find_first_not_of('\n');
  return first == text.npos ? "" : text.substr(first, text.find_last_not_of('\n') + 1 - first);
}
