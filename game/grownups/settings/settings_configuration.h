#pragma once
// SettingsConfiguration: what a server may change about the settings screen, as "Settings", and the texts that it
// shows.
//
//   { "DisabledSections": ["SOCIAL"], "PrivacyPolicyUrl": { "DEFAULT": "https://..." }, "ShouldUseAgeGate": true }
#include <set>
#include <string>
#include <vector>

#include "assets/template.h"
#include "game/grownups/settings/external_logo.h"
#include "game/grownups/settings/reset_handler.h"
#include "game/grownups/settings/text_configurations.h"
#include "object/described.h"

enum class SettingsUrlType {
  None = 0,
  Vantor = 1,
  Facebook = 2,
  MoreApps = 3,
  MoreFaq = 4,
  PrivacyPolicy = 5,
  UserAgreement = 6,
  Youtube = 7
};

class SettingsConfiguration : public FilterableConfiguration {
  DESCRIBED;

 public:
  static inline std::unique_ptr<::ResetHandler> ResetHandler;    // a game that can begin anew brings one
  static inline std::set<std::string> CustomDisabledSectionIds;  // by the game's own code

  std::string Key() const override { return "Settings"; }
  void Load() override;

  bool IsSectionEnabled(const std::string& id) const;  // "CREDITS"; an empty one always is
  std::string GetUrl(SettingsUrlType type) const;      // empty if it leads nowhere
  bool ShouldUseAgeGate() const { return _shouldUseAgeGate; }
  bool ShowESRB() const { return _showESRB; }
  const ExternalLogo& ESRBLogo() const { return _esrbLogo; }
  const std::string& AgeGateFlowAction() const { return _ageGateFlowAction; }
  const std::string& HomeButtonFlowAction() const { return _homeButtonFlowAction; }
  void SetHomeButtonFlowAction(std::string action) { _homeButtonFlowAction = std::move(action); }
  const std::vector<Handle<Template>>& CustomButtons() const { return _customButtons; }

  // Texts, as far as the configuration has them.
  HelpConfiguration::Questions HowToPlay() const;
  std::string Credits() const;
  const Handle<PrivacyPolicyConfiguration>& PrivacyPolicy() const { return _privacyPolicyConfiguration; }
  const Handle<UserAgreementConfiguration>& UserAgreement() const { return _userAgreementConfiguration; }
  const Handle<HelpAndFaqConfiguration>& HelpAndFaq() const { return _helpAndFaqConfiguration; }

 protected:
  void LoadFromJsonFile(const JsonFile& json) override;

 private:
  template <class T>
  void LoadText(Handle<T>& configuration);
  void OnTextUpdated(Ref<DynamicConfiguration> text) { InvokeUpdatedEvent(*text); }

  std::string _ageGateFlowAction = "GO_TO_AGE_GATE", _homeButtonFlowAction = "CLOSE";
  PlatformSpecificUrl _moreAppsUrl, _vantorUrl;
  std::string _facebookUrl, _youtubeUrl;
  LocalizedUrl _privacyPolicyUrl, _userAgreementUrl;
  std::string _mobileDataPreferenceKey = "MobileDataEnabled", _musicPreferenceKey = "MusicEnabled",
              _soundEffectsPreferenceKey = "SoundEffectsEnabled", _voiceoversPreferenceKey = "VoiceoversEnabled";
  std::vector<Handle<Template>> _customButtons;
  Handle<CreditsConfiguration> _creditsConfiguration;
  Handle<HelpConfiguration> _helpConfiguration;
  Handle<PrivacyPolicyConfiguration> _privacyPolicyConfiguration;
  Handle<UserAgreementConfiguration> _userAgreementConfiguration;
  Handle<HelpAndFaqConfiguration> _helpAndFaqConfiguration;
  bool _shouldUseAgeGate = true, _showESRB = true;
  ExternalLogo _esrbLogo;
  std::set<std::string> _disabledSectionIds;
};
