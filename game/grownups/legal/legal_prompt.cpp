// The notice itself, and what can be pressed on it.
#include <algorithm>

#include "game/core/services/core_services.h"
#include "game/grownups/gate/age_gate_builder.h"
#include "game/grownups/gate/one_finger.h"
#include "game/grownups/legal/legal_requirements_manager.h"
#include "game/grownups/pages/native_web_view_manager.h"
#include "game/grownups/settings/reading_page.h"
#include "game/grownups/settings/settings_initializer.h"
#include "game/platform/system/platform_service.h"
#include "game/telemetry/vantor_telemetry.h"
#include "game/ui/buttons/vui_button_effect.h"
#include "game/ui/dialogs/dialog_builder.h"
#include "game/ui/dialogs/dialog_prompt_view.h"
#include "game/ui/flow/flow_manager.h"
#include "object/type.h"

namespace {
// The text that came with the game, for a link without an address.
template <class Text>
void Show(const Handle<Text>& text) {
  // A text that is not there opens no page.
  if (text) ShowReadingPage(text->Title(), text->Text());
}

// An Undefined tag matches neither case, so nothing is shown for it.
void ShowPackagedText(LinkTag tag) {
  const Handle<SettingsConfiguration>& settings = SettingsInitializer::Configuration();
  if (settings && tag == LinkTag::PrivacyPolicy) Show(settings->PrivacyPolicy());
  if (settings && tag == LinkTag::Eula) Show(settings->UserAgreement());
}
}  // namespace

// Opens a legal page: online, and behind a gate if it is to be.
class OpenLinkButtonEffect : public VUIButtonEffect {
  DESCRIBED;

 public:
  // Must run before the button is pressed, unless a derived class fills the three fields below by
  // itself.
  void SetUp(const PopupItem& item);

 protected:
  void OnButtonPressed(IVUIButton& button) override;
  // Called from OpenURL, after any gate has been passed, so presses that end at the gate are not
  // reported here.
  virtual void LogTelemetry() const {
    VantorTelemetry::LogEvent("Link", {{"Link", _label ? _label->GetValue() : std::string()}});
  }
  std::string _url;
  bool _useAgeGate = false;
  LinkTag _tag = LinkTag::Undefined;

 private:
  void OpenURL();
  // Any other result, such as Cancelled, leaves the page closed.
  void OnAgeGateClosed(AgeGateChallengeResult result) {
    if (result == AgeGateChallengeResult::Success) OpenURL();
  }
  Ref<VUIText> _label;
};

namespace Vantor::Legal {
// The logo of a rating board, as the notice's configuration has it.
class ESRBButtonEffect : public OpenLinkButtonEffect {
 protected:
  // Takes address and gate setting from the configuration at each press, so this button needs no
  // SetUp. Its tag stays Undefined, and so its presses are not counted as clicks on a legal link.
  void OnButtonPressed(IVUIButton& button) override {
    const Handle<LegalPopupConfiguration>& legal = LegalRequirementsManager::Configuration();
    if (!legal || !legal->EsrbLogo.CanTap) return;
    _url = legal->EsrbLogo.Url;
    _useAgeGate = legal->EsrbLogo.UseAgeGate;
    OpenLinkButtonEffect::OnButtonPressed(button);
  }
  void LogTelemetry() const override { VantorTelemetry::LogEvent("Logo", {{"Logo", "ESRB"}}); }
};
}  // namespace Vantor::Legal

// Links inside a message: <link=KEY>words</link>, where KEY is the "Text" of one of the configured links.
class LinkHandler : public Component, public IPointerClick {
  DESCRIBED;

 public:
  void OnPointerClick(const PointerPtr& event) override;

 private:
  void Open(const PopupItem& item) const;
  Ref<VUIText> _label;
  bool _useNativeWebView = true;  // else the system's browser
};

// Only its own buttons end it: a tap beside it, or whatever covered it for a while, do not.
class LegalPromptView : public DialogPromptView {
  DESCRIBED;

 public:
  void OnViewLoaded(const FlowParameters& parameters) override;
  void OnViewClosed() override;
  // Closing is left to the flow, which is told by this action; the view does not remove itself.
  void OnCloseButtonReleased() override { FlowManager::Instance().TriggerAction("CLOSE_LEGAL_PROMPT"); }

 protected:
  void OnDestroyed() override;

 private:
  // Makes one button for each item, and hides their parent if there are none.
  void SetupElements(const std::vector<PopupItem>& items);
  Ref<SceneObject> _linkParent, _linkAnchor, _esrbLogo;
  Ref<OpenLinkButtonEffect> _linkTemplate;
  Ref<VUIText> _richText;  // in place of the plain message
  OneFinger _oneFinger;
};

class TelemetryEventButtonEffect : public VUIButtonEffect {
  void OnButtonReleased(IVUIButton&) override { VantorTelemetry::LogEvent("LegalPopup.ConfirmPressed"); }
};

TYPE(OpenLinkButtonEffect, "Vantor.Legal.UI.OpenLinkButtonEffect") {
  type.Base<VUIButtonEffect>();
  type.Field("Label", &OpenLinkButtonEffect::_label);
}
TYPE(Vantor::Legal::ESRBButtonEffect, "Vantor.Legal.UI.ESRBButtonEffect") { type.Base<OpenLinkButtonEffect>(); }
TYPE(LinkHandler, "Vantor.Legal.UI.LinkHandler") {
  type.Base<Component>();
  type.Field("Label", &LinkHandler::_label);
  type.Field("UseNativeWebView", &LinkHandler::_useNativeWebView);
}
TYPE(LegalPromptView, "Vantor.Legal.UI.LegalPromptView") {
  type.Base<DialogPromptView>();
  type.Field("LinkParent", &LegalPromptView::_linkParent);
  type.Field("LinkAnchor", &LegalPromptView::_linkAnchor);
  type.Field("LinkTemplate", &LegalPromptView::_linkTemplate);
  type.Field("EsrbLogo", &LegalPromptView::_esrbLogo);
  type.Field("RichText", &LegalPromptView::_richText);
}
TYPE(TelemetryEventButtonEffect, "Vantor.Legal.UI.TelemetryEventButtonEffect") { type.Base<VUIButtonEffect>(); }

void OpenLinkButtonEffect::SetUp(const PopupItem& item) {
  if (_label) _label->SetLocalizationKey(item.TextKey);
  _url = item.UrlMap.Url();
  _useAgeGate = item.UseAgeGate;
  _tag = item.Tag;
}

// An empty address means packaged text, which needs neither a connection nor a gate. For an online
// page the connection is checked first, so that nobody solves a gate for a page that cannot load.
void OpenLinkButtonEffect::OnButtonPressed(IVUIButton&) {
  if (_url.empty()) return OpenURL();
  if (!NetworkReachabilityDialog::EvaluateConnectivity({})) return;
  if (!_useAgeGate) return OpenURL();
  AgeGateBuilder gate;
  // The page is opened from OnAgeGateClosed, once the gate has its result; this method does not
  // wait for it.
  gate.Closed.Add(this, &OpenLinkButtonEffect::OnAgeGateClosed);
  gate.ShowAgeGate();
}

void OpenLinkButtonEffect::OpenURL() {
  LogTelemetry();
  // Counted here and not at the press, so that a gate which was not passed adds no click.
  if (_tag != LinkTag::Undefined) LegalRequirementsManager::AddClick(_tag);
  _url.empty() ? ShowPackagedText(_tag) : NativeWebViewManager::Instance().OpenNativeWebView(_url);
}

// Finds the link under the pointer, looks up its key among the configured links and the two
// packaged ones, and opens it, behind a gate if need be. A tap on other words, or a link with an
// unknown key, does nothing.
void LinkHandler::OnPointerClick(const PointerPtr& event) {
  const Handle<LegalPopupConfiguration>& legal = LegalRequirementsManager::Configuration();
  const std::optional<std::string> link = _label ? _label->LinkAt(event->Position, event->PressCamera()) : std::nullopt;
  if (!legal || !link) return;
  // A copy, since two entries are added that must not get into the shared configuration.
  std::vector<PopupItem> links = legal->Links;
  // Added at the end, because the search takes the first match: a configured link with the same
  // key goes before the packaged text.
  links.push_back({.TextKey = "SETTINGS_USER_AGREEMENT_BUTTON", .Tag = LinkTag::Eula});  // came with the game
  links.push_back({.TextKey = "SETTINGS_PRIVACY_POLICY_BUTTON", .Tag = LinkTag::PrivacyPolicy});
  const auto item = std::ranges::find(links, *link, &PopupItem::TextKey);
  if (item == links.end()) return;
  const bool leavesTheGame = !item->UrlMap.Url().empty();
  if (leavesTheGame && !NetworkReachabilityDialog::EvaluateConnectivity({})) return;
  // Links inside the message follow this one setting of the notice, not the UseAgeGate of each
  // item.
  if (leavesTheGame && legal->LinksUseAgeGate) {
    AgeGateBuilder gate;
    // The item is captured by value: `links` is gone when this method returns, and the gate may be
    // answered later.
    gate.Succeeded.Add(this, [this, opened = *item] { Open(opened); });
    gate.ShowAgeGate();
  } else {
    Open(*item);
  }
  VantorTelemetry::LogEvent("Link", {{"Link", std::string(Types::NameOf(item->Tag))}});
}

// Both ways to open a link end here, with or without a gate. Without an address it shows the
// packaged text; otherwise the component's setting chooses between the web view and the system's
// browser.
void LinkHandler::Open(const PopupItem& item) const {
  LegalRequirementsManager::AddClick(item.Tag);
  const std::string address = item.UrlMap.Url();
  if (address.empty()) return ShowPackagedText(item.Tag);
  if (_useNativeWebView) return NativeWebViewManager::Instance().OpenNativeWebView(address);
  // Where no platform service is registered, the link does not open.
  if (const auto platform = CoreServices::Get<PlatformService>()) platform->UriHandler().Open(address);
}

// Sets the view up in one of two forms. With "LEGAL_PROMPT_TEXT" among the parameters it is plain:
// the ordinary message with separate link buttons. Without it, the rich text is shown, whose links
// LinkHandler serves, and no buttons are made.
void LegalPromptView::OnViewLoaded(const FlowParameters& parameters) {
  DialogPromptView::OnViewLoaded(parameters);
  // Held before the early return below, so it is in force even without a configuration;
  // OnViewClosed and OnDestroyed let go of it.
  _oneFinger.Hold();
  const Handle<LegalPopupConfiguration> legal = parameters.Get<Handle<LegalPopupConfiguration>>("LEGAL_CONFIG");
  if (!legal) return;
  const bool isPlain = parameters.Find("LEGAL_PROMPT_TEXT");
  std::vector<PopupItem> links = isPlain ? legal->Links : std::vector<PopupItem>();
  // A link without a translated label would be a button without readable words.
  std::erase_if(links,
                [](const PopupItem& link) { return !LegalRequirementsManager::HasLocalizedString(link.TextKey); });
  SetupElements(links);
  if (_esrbLogo) _esrbLogo->SetActive(legal->EsrbLogo.Show);
  if (_richText) _richText->OwnObject().SetActive(!isPlain);
  if (MessageText()) MessageText()->OwnObject().SetActive(isPlain);
  if (isPlain) return;
  if (_richText) _richText->SetLocalizationKey(parameters.Get<std::string>("MESSAGE"));
  // Asked while the notice is still open: once SaveLastShown has marked the update as seen, this
  // would be false and the date would not be reported.
  if (LegalRequirementsManager::ShouldShowUpdate())
    VantorTelemetry::SetUserProperty("EULA_NOTICE_DATE", legal->UpdateNoticeDate().Format("MM/dd/yyyy HH:mm:ss"));
  VantorTelemetry::LogEvent("OpenLegalPopup", {}, true);
}

void LegalPromptView::SetupElements(const std::vector<PopupItem>& items) {
  if (_linkParent) _linkParent->SetActive(!items.empty());
  // Without a template or a place for the copies there are no buttons, but the parent has been
  // switched already.
  if (!_linkTemplate || !_linkAnchor) return;
  for (const PopupItem& item : items) {
    SceneObject& link = Copy(_linkTemplate->OwnObject(), {.Parent = _linkAnchor});
    link.SetName(std::string(Types::NameOf(item.Tag)));
    link.GetComponent<OpenLinkButtonEffect>()->SetUp(item);
    // Switched on last, when label, address and tag are in place.
    link.SetActive(true);
  }
}

void LegalPromptView::OnViewClosed() {
  _oneFinger.Release();
  DialogPromptView::OnViewClosed();
}

// A view can be destroyed without having been closed, and the hold must not outlive it. After an
// ordinary close this is a second Release.
void LegalPromptView::OnDestroyed() {
  DialogPromptView::OnDestroyed();
  _oneFinger.Release();
}
