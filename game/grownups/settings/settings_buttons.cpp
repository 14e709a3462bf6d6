// The button that opens the settings, and what the buttons of the settings do.
#include "assets/data_asset.h"
#include "device/host.h"
#include "game/core/services/core_services.h"
#include "game/grownups/device/rate_this_app_manager.h"
#include "game/grownups/gate/age_gate_telemetry.h"
#include "game/grownups/pages/native_web_view_manager.h"
#include "game/grownups/settings/advertisements.h"
#include "game/grownups/settings/age_gate_button_effect.h"
#include "game/grownups/settings/reading_page.h"
#include "game/grownups/settings/settings_button.h"
#include "game/grownups/settings/settings_initializer.h"
#include "game/platform/system/authentication_service.h"
#include "game/platform/system/platform_service.h"
#include "game/touch/widgets/ui_button.h"
#include "game/ui/buttons/vantor_ui_configuration.h"
#include "game/ui/buttons/vui_button.h"
#include "game/ui/dialogs/dialog_builder.h"
#include "game/ui/flow/flow_manager.h"
#include "game/ui/text/vui_text.h"
#include "object/log.h"
#include "object/type.h"

// A settings button that stands in the room.
class InfoMenuButton : public UIButton, public SettingsDoor {
  DESCRIBED;

 public:
  void OnButtonFire() override {
    UIButton::OnButtonFire();
    AgeGateTelemetry::AddProperty(AgeGateTelemetry::EntryPoint, AgeGateTelemetry::SettingsName);
    AgeGateTelemetry::AddProperty(AgeGateTelemetry::AppName, AgeGateTelemetry::SettingsName);
    Knock(*this, ActionKey);
  }
};

// Opens a page of the web, over the game or in the system's browser.
class OpenUrlButtonEffect : public AgeGateButtonEffect {
  DESCRIBED;

 protected:
  bool ArePreconditionsSatisfied() override { return NetworkReachabilityDialog::EvaluateConnectivity({}); }
  void OnAgeGateSuccess() override { OpenUrl(Address()); }
  virtual std::string Address() const { return Configuration() ? Configuration()->GetUrl(_urlType) : std::string(); }
  virtual std::string ProcessJavascript(const std::string& text) const { return text; }

 private:
  void OpenUrl(const std::string& address) const;
  SettingsUrlType _urlType = SettingsUrlType::None;
  bool _useNativeWebView = false;
  Handle<DataAsset> _javascriptSource;  // runs on the page, if that is shown over the game
};

// Without an address it opens the text that came with the game. That needs neither a network nor another gate.
class UrlAltPopupButtonEffect : public OpenUrlButtonEffect {
 protected:
  bool ArePreconditionsSatisfied() override {
    return Address().empty() || OpenUrlButtonEffect::ArePreconditionsSatisfied();
  }
  bool UseAgeGate() const override { return !Address().empty() && OpenUrlButtonEffect::UseAgeGate(); }
  void OnAgeGateSuccess() override;
  virtual std::string Title() const = 0;
  virtual std::string Text() const = 0;
};

template <auto TextOf>
class LocalizedTextButtonEffect : public UrlAltPopupButtonEffect {
  auto Shown() const { return Configuration() ? ((*Configuration()).*TextOf)() : nullptr; }
  std::string Title() const override { return Shown() ? Shown()->Title() : std::string(); }
  std::string Text() const override { return Shown() ? Shown()->Text() : std::string(); }
};
class PrivacyPolicyButtonEffect : public LocalizedTextButtonEffect<&SettingsConfiguration::PrivacyPolicy> {};
class UserAgreementButtonEffect : public LocalizedTextButtonEffect<&SettingsConfiguration::UserAgreement> {};

// The page's script learns which device asks, so that a grown-up need not write it down.
class HelpAndFaqOpenUrlButtonEffect : public LocalizedTextButtonEffect<&SettingsConfiguration::HelpAndFaq> {
  std::string ProcessJavascript(const std::string& text) const override;
};

// The logo of a rating board, as the configuration has it.
class ESRBButtonEffect : public OpenUrlButtonEffect {
 public:
  void SetConfiguration(const Handle<SettingsConfiguration>& configuration) override {
    OpenUrlButtonEffect::SetConfiguration(configuration);
    OwnObject().SetActive(configuration->ESRBLogo().Show && !Address().empty());
  }

 protected:
  void OnButtonReleased(IVUIButton& button) override {
    if (Configuration() && Configuration()->ESRBLogo().CanTap) OpenUrlButtonEffect::OnButtonReleased(button);
  }
  bool UseAgeGate() const override { return Configuration()->ESRBLogo().UseAgeGate; }
  std::string Address() const override { return Configuration()->ESRBLogo().Url; }
};

class RateThisAppButtonEffect : public AgeGateButtonEffect {
 protected:
  bool ArePreconditionsSatisfied() override { return NetworkReachabilityDialog::EvaluateConnectivity({}); }
  void OnAgeGateSuccess() override { RateThisAppManager::Instance().HandleRateItPressed(); }
};

// Of older pages. What it led to is the shop window of the maker's other games now.
class MoreAppsButtonEffect : public AgeGateButtonEffect {
 protected:
  bool ArePreconditionsSatisfied() override { return NetworkReachabilityDialog::EvaluateConnectivity({}); }
  void OnAgeGateSuccess() override {
    Log::Error("MoreApps is no longer supported. Vantor Network code should be invoked here!", this);
  }
};

// Marks what a rating board has looked at.
class ESRBTag : public Component {
  DESCRIBED;

 protected:
  void OnWake() override {
    SettingsInitializer::ConfigurationUpdated.Add(this, &ESRBTag::Update);
    Update();
  }
  void OnDestroyed() override { SettingsInitializer::ConfigurationUpdated.Remove(this, &ESRBTag::Update); }

 private:
  void Update() {
    const Handle<SettingsConfiguration>& settings = SettingsInitializer::Configuration();
    if (_tag) _tag->SetActive(settings && settings->ShowESRB());
  }
  Ref<SceneObject> _tag;
};

// There only on devices of the studio's staff.
class InternalDeviceText : public Component {
  DESCRIBED;

 protected:
  void OnWake() override {
    if (_text && IsStaffDevice()) return _text->SetValue("This is an internal device");
    OwnObject().SetActive(false);
  }

 private:
  Ref<VUIText> _text;
};

TYPE(SettingsUrlType, "Vantor.Settings.SettingsUrlType") {
  using enum SettingsUrlType;
  type.Member("None", None);
  type.Member("Vantor", Vantor);
  type.Member("Facebook", Facebook);
  type.Member("MoreApps", MoreApps);
  type.Member("MoreFaq", MoreFaq);
  type.Member("PrivacyPolicy", PrivacyPolicy);
  type.Member("UserAgreement", UserAgreement);
  type.Member("Youtube", Youtube);
}
TYPE(SettingsDoor, "Vantor.Settings.UI.SettingsDoor") {
  type.Field("AgeGateChallengeType", &SettingsDoor::ChallengeType);
  type.Field("ShowLeavingAgeGate", &SettingsDoor::ShowLeavingAgeGate);
}
TYPE(VUISettingsButton, "Vantor.Settings.UI.VUISettingsButton") {
  type.Base<VUIButton>();
  type.Base<SettingsDoor>();
}
TYPE(InfoMenuButton, "Vantor.Settings.UI.InfoMenuButton") {
  type.Base<UIButton>();
  type.Base<SettingsDoor>();
}
TYPE(AgeGateButtonEffect, "Vantor.Settings.UI.AgeGateButtonEffect") {
  type.Base<VUIButtonEffect>();
  type.Field("AgeGateFlowAction", &AgeGateButtonEffect::AgeGateFlowAction);
  type.Field("ChallengeType", &AgeGateButtonEffect::_challengeType);
  type.Field("ShowLeavingAgeGate", &AgeGateButtonEffect::_showLeavingAgeGate);
  type.Field("UseAgeGate", &AgeGateButtonEffect::_useAgeGate);
}
TYPE(OpenUrlButtonEffect, "Vantor.Settings.UI.OpenUrlButtonEffect") {
  type.Base<AgeGateButtonEffect>();
  type.Field("UrlType", &OpenUrlButtonEffect::_urlType);
  type.Field("UseNativeWebView", &OpenUrlButtonEffect::_useNativeWebView);
  type.Field("JavascriptSource", &OpenUrlButtonEffect::_javascriptSource);
}
TYPE(PrivacyPolicyButtonEffect, "Vantor.Settings.UI.PrivacyPolicyButtonEffect") { type.Base<OpenUrlButtonEffect>(); }
TYPE(UserAgreementButtonEffect, "Vantor.Settings.UI.UserAgreementButtonEffect") { type.Base<OpenUrlButtonEffect>(); }
TYPE(HelpAndFaqOpenUrlButtonEffect, "Vantor.Settings.UI.HelpAndFaqOpenUrlButtonEffect") {
  type.Base<OpenUrlButtonEffect>();
}
TYPE(ESRBButtonEffect, "Vantor.Settings.UI.ESRBButtonEffect") { type.Base<OpenUrlButtonEffect>(); }
TYPE(RateThisAppButtonEffect, "Vantor.Settings.UI.RateThisAppButtonEffect") { type.Base<AgeGateButtonEffect>(); }
TYPE(MoreAppsButtonEffect, "Vantor.Settings.UI.MoreAppsButtonEffect") { type.Base<AgeGateButtonEffect>(); }
TYPE(ESRBTag, "Vantor.Settings.UI.ESRBTag") {
  type.Base<Component>();
  type.Field("Tag", &ESRBTag::_tag);
}
TYPE(InternalDeviceText, "Vantor.Settings.UI.InternalDeviceText") {
  type.Base<Component>();
  type.Field("Text", &InternalDeviceText::_text);
}

void SettingsDoor::Knock(Object& owner, const std::string& action) const {
  const auto advertisements = CoreServices::Get<IAdvertisements>();
  if (advertisements && advertisements->IsAttemptingToShowAd()) return;
  if (FlowManager::IsInstanceNull() || FlowManager::Instance().IsBusy()) return;  // a second tap, too quick to be meant
  const Handle<SettingsConfiguration>& settings = SettingsInitializer::Configuration();
  if (settings && !settings->ShouldUseAgeGate()) {
    FlowManager::Instance().TriggerAction(action);
    return;
  }
  AgeGateBuilder gate;
  gate.ChallengeType = ChallengeType;
  gate.ShowLeavingAgeGate = ShowLeavingAgeGate;
  gate.Closed.Add(&owner, [action](AgeGateChallengeResult result) {
    if (result == AgeGateChallengeResult::Success) FlowManager::Instance().TriggerAction(action);
  });
  gate.ShowAgeGate();
}

void AgeGateButtonEffect::SetConfiguration(const Handle<SettingsConfiguration>& configuration) {
  _configuration = configuration;
  AgeGateFlowAction = configuration->AgeGateFlowAction();
  TakeConfiguration();
}

void AgeGateButtonEffect::OnConfigurationUpdated(const VantorUIConfiguration& configuration) {
  const ButtonEffectsSettings* settings = configuration.Find(ConfigID);
  if (!settings) return;
  settings->UseAgeGate(_useAgeGate);
  if (!settings->FlowAction().empty()) AgeGateFlowAction = settings->FlowAction();
}

void AgeGateButtonEffect::OnButtonReleased(IVUIButton&) {
  if (!ArePreconditionsSatisfied()) return;
  if (!UseAgeGate()) return OnAgeGateSuccess();
  AgeGateBuilder gate;
  gate.ChallengeType = _challengeType;
  gate.ShowLeavingAgeGate = _showLeavingAgeGate;
  gate.Succeeded.Add(this, &AgeGateButtonEffect::OnAgeGateSuccess);
  gate.ShowAgeGate();
}

void OpenUrlButtonEffect::OpenUrl(const std::string& address) const {
  if (address.empty()) return;
  if (_useNativeWebView) {
    const std::string script(_javascriptSource ? _javascriptSource->Text() : "");
    std::vector<NativeWebViewOption> options;
    if (!script.empty()) options.push_back(NativeWebViewOption::Javascript(ProcessJavascript(script)));
    return NativeWebViewManager::Instance().OpenNativeWebView(address, options);
  }
  if (const auto platform = CoreServices::Get<PlatformService>()) platform->UriHandler().Open(address);
}

std::string HelpAndFaqOpenUrlButtonEffect::ProcessJavascript(const std::string& text) const {
  const auto quoted = [](const std::string& plain) {
    std::string escaped;
    for (const char letter : plain) {
      if (letter == '\\' || letter == '\'') escaped += '\\';
      escaped += letter;
    }
    return escaped;
  };
  const Device& device = *Host::Current().Device;
  return "var vantorFormData='" + quoted(device.SystemText()) + "\\n" + quoted(device.Model()) + "';\n" + text;
}

void UrlAltPopupButtonEffect::OnAgeGateSuccess() {
  if (!Address().empty()) return OpenUrlButtonEffect::OnAgeGateSuccess();
  ShowReadingPage(Title(), Text());
}
