#include "game/grownups/settings/settings_configuration.h"

#include "game/grownups/settings/user_preferences.h"
#include "game/serialization/json/typed_reads.h"
#include "loop/session.h"
#include "object/type.h"

TYPE(SettingsConfiguration, "Vantor.Settings.Configurations.SettingsConfiguration") {
  type.Field("AgeGateFlowAction", &SettingsConfiguration::_ageGateFlowAction);
  type.Field("HomeButtonFlowAction", &SettingsConfiguration::_homeButtonFlowAction);
  type.Field("MobileDataPreferenceKey", &SettingsConfiguration::_mobileDataPreferenceKey);
  type.Field("MusicPreferenceKey", &SettingsConfiguration::_musicPreferenceKey);
  type.Field("SoundEffectsPreferenceKey", &SettingsConfiguration::_soundEffectsPreferenceKey);
  type.Field("VoiceoversPreferenceKey", &SettingsConfiguration::_voiceoversPreferenceKey);
  type.Field("CustomButtons", &SettingsConfiguration::_customButtons);
  type.Field("CreditsConfiguration", &SettingsConfiguration::_creditsConfiguration);
  type.Field("HelpConfiguration", &SettingsConfiguration::_helpConfiguration);
  type.Field("PrivacyPolicyConfiguration", &SettingsConfiguration::_privacyPolicyConfiguration);
  type.Field("UserAgreementConfiguration", &SettingsConfiguration::_userAgreementConfiguration);
  type.Field("HelpAndFaqConfiguration", &SettingsConfiguration::_helpAndFaqConfiguration);
}

namespace {
const SessionReset s_settingsReset([] {
  SettingsConfiguration::ResetHandler = nullptr;
  SettingsConfiguration::CustomDisabledSectionIds.clear();
});

void Refill(UrlMap& urls, const ValueMap& values, const char* key) {
  const Value* value = values.Find(key);
  if (value && value->Get<ValueMap>()) urls.Load(*value->Get<ValueMap>());
}
}  // namespace

// Whatever changes in one of its texts is a change of the settings.
template <class T>
void SettingsConfiguration::LoadText(Handle<T>& configuration) {
  if (!configuration) return;
  configuration->Updated.Add(this, &SettingsConfiguration::OnTextUpdated);
  configuration->Load();
}

void SettingsConfiguration::Load() {
  FilterableConfiguration::Load();
  if (!_creditsConfiguration) _creditsConfiguration = Create<CreditsConfiguration>();
  if (!_helpConfiguration) _helpConfiguration = Create<HelpConfiguration>();
  LoadText(_creditsConfiguration);
  LoadText(_helpConfiguration);
  LoadText(_privacyPolicyConfiguration);
  LoadText(_userAgreementConfiguration);
  LoadText(_helpAndFaqConfiguration);
  UserPreferences::MobileDataEnabledKey = _mobileDataPreferenceKey;
  UserPreferences::MusicEnabledKey = _musicPreferenceKey;
  UserPreferences::SoundEffectsEnabledKey = _soundEffectsPreferenceKey;
  UserPreferences::VoiceoversEnabledKey = _voiceoversPreferenceKey;
}

void SettingsConfiguration::LoadFromJsonFile(const JsonFile& json) {
  const ValueMap& values = json.Values();
  Refill(_privacyPolicyUrl, values, "PrivacyPolicyUrl");
  Refill(_userAgreementUrl, values, "UserAgreementUrl");
  Refill(_vantorUrl, values, "VantorUrl");
  _facebookUrl = GetValue(values, "FacebookUrl", _facebookUrl);
  _youtubeUrl = GetValue(values, "YoutubeUrl", _youtubeUrl);
  Refill(_moreAppsUrl, values, "MoreAppsUrl");
  _shouldUseAgeGate = GetValue(values, "ShouldUseAgeGate", true);
  _showESRB = GetValue(values, "ShowESRB", true);
  _esrbLogo = ExternalLogo::Read(values, {.Show = true, .CanTap = true});
  _disabledSectionIds.clear();
  for (const std::string& id : GetValue(values, "DisabledSections", std::vector<std::string>()))
    _disabledSectionIds.insert(id);
}

bool SettingsConfiguration::IsSectionEnabled(const std::string& id) const {
  return id.empty() || (!_disabledSectionIds.contains(id) && !CustomDisabledSectionIds.contains(id));
}

std::string SettingsConfiguration::GetUrl(SettingsUrlType type) const {
  switch (type) {
    case SettingsUrlType::Vantor: return _vantorUrl.Url();
    case SettingsUrlType::Facebook: return _facebookUrl;
    case SettingsUrlType::MoreApps: return _moreAppsUrl.Url();
    case SettingsUrlType::MoreFaq: return _helpConfiguration ? _helpConfiguration->HelpAndFaqUrl() : "";
    case SettingsUrlType::PrivacyPolicy: return _privacyPolicyUrl.Url();
    case SettingsUrlType::UserAgreement: return _userAgreementUrl.Url();
    case SettingsUrlType::Youtube: return _youtubeUrl;
    default: return "";
  }
}

HelpConfiguration::Questions SettingsConfiguration::HowToPlay() const {
  return _helpConfiguration ? _helpConfiguration->HowToPlay() : HelpConfiguration::Questions();
}

std::string SettingsConfiguration::Credits() const {
  return _creditsConfiguration ? _creditsConfiguration->Content() : std::string();
}
