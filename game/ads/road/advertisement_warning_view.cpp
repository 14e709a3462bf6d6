// AdvertisementWarningView: tells parents what may show, or asks how old the player is, or both, as the server's
// settings say ("WarningViewAction"). Every way through it ends on the map.
#include "game/ads/road/road_to_map.h"
#include "game/ads/services/advertisement_helper.h"
#include "game/core/startup/app_initializer.h"
#include "game/grownups/gate/age_gate_configuration.h"
#include "game/persistence/saves/save_manager.h"
#include "game/ui/dialogs/dialog_builder.h"
#include "game/ui/flow/flow_manager.h"
#include "object/log.h"
#include "object/type.h"

class AdvertisementWarningView : public View {
  DESCRIBED;

 public:
  void OnViewLoaded(const FlowParameters& parameters) override;
  void OnViewOpened() override;

 protected:
  void OnUpdate() override;

 private:
  using Step = void (AdvertisementWarningView::*)();
  void AskAge();
  void OnAgeAsked(AgeGateChallengeResult result);
  void ShowMessage();
  void OnMessageClosed();
  void LeadOn();

  std::string _dialogMessageKey = "AGEGATE_DISABLE_ADS", _nextSceneActionKey = RoadToMap::ToMap;
  Step _next = nullptr;  // once the flow can take it; none while something is open, or about to be
  // Frames in a row in which the flow was idle with this view on top; one busy frame sets it back
  // to 0.
  int _idleFrames = 0;
  bool _hasPassed = false;
};

TYPE(AdvertisementWarningView, "Vantor.Network.AdvertisementWarningView") {
  type.Base<View>();
  type.Field("DialogMessageKey", &AdvertisementWarningView::_dialogMessageKey);
  type.Field("NextSceneActionKey", &AdvertisementWarningView::_nextSceneActionKey);
}

void AdvertisementWarningView::OnViewLoaded(const FlowParameters& parameters) {
  View::OnViewLoaded(parameters);
  RoadToMap::HideCurtain();
}

void AdvertisementWarningView::OnViewOpened() {
  View::OnViewOpened();
  // Nothing opens from here: the choice is only noted, and OnUpdate carries it out when the flow
  // is idle.
  switch (RoadToMap::FirstWord()) {
    case RoadToMap::Word::Question: _next = &AdvertisementWarningView::AskAge; break;
    case RoadToMap::Word::Message: _next = &AdvertisementWarningView::ShowMessage; break;
    case RoadToMap::Word::None: _next = &AdvertisementWarningView::LeadOn; break;
  }
}

void AdvertisementWarningView::OnUpdate() {
  constexpr int Patience = 5;  // frames in which a gate or a message begins to open
  if (State() != ViewStateId::Opened || FlowManager::IsInstanceNull()) return;
  // An open gate or message is the current view instead of this one, so no step runs until it has
  // closed.
  const bool isIdle = !FlowManager::Instance().IsBusy() && FlowManager::Instance().CurrentView().Get() == this;
  _idleFrames = isIdle ? _idleFrames + 1 : 0;
  if (!isIdle) return;
  // After AskAge or ShowMessage there is no next step while the popup should be opening. If it
  // does not come, the idle frames go on counting: 5 are still tolerated, the 6th gives up and
  // leads on to the map, so that nobody is stuck here.
  if (!_next && _idleFrames > Patience) {
    Log::Error("What parents should know of advertisements cannot be shown");
    _next = &AdvertisementWarningView::LeadOn;
  }
  // The step is taken out before it is called, because it may set the next one itself, as LeadOn
  // does when it is refused. Clearing it afterwards would lose that.
  if (const Step next = std::exchange(_next, nullptr)) (this->*next)();
}

void AdvertisementWarningView::AskAge() {
  const AdvertisementHelperConfiguration& settings = AdvertisementHelper::Configuration();
  // The mixed audience type is not handed to the gate as it is: it becomes an Age challenge with a
  // flow action of its own.
  const bool isForAllAges = settings.ChallengeType == AgeGateChallengeType::CustomMixedAudienceGate;
  AgeGateBuilder gate;
  gate.ChallengeType = isForAllAges ? AgeGateChallengeType::Age : settings.ChallengeType;
  // Default leaves the choice of the challenge to the gate; any other type is forced.
  gate.ForceBuilderChallengeType = gate.ChallengeType != AgeGateChallengeType::Default;
  if (isForAllAges) gate.FlowAction = "GO_TO_MIXED_AUDIENCE_AGE_GATE";
  if (const Handle<AgeGateConfiguration>& gates = AgeGateInitializer::Configuration())
    gate.FullScreenCloseButtonEnabled = gates->FullScreenCloseButtonEnabled;
  gate.MaxAttempts = 1;
  gate.SaveBirthYear = true;
  gate.ShowResultMessage = gate.ShowLeavingAgeGate = false;
  // Who comes from the message knows what this is about.
  const bool hasMessage = Types::NameOf(settings.WarningViewAction).find("MESSAGE_BOX") != std::string_view::npos;
  // The title goes only if both hold. Plain AGE_GATE has no MESSAGE_BOX in its name and so keeps
  // it.
  gate.ShowTitle = !(hasMessage && gate.ChallengeType == AgeGateChallengeType::Age);
  gate.Closed.Add(this, &AdvertisementWarningView::OnAgeAsked);
  gate.ShowAgeGate();
}

void AdvertisementWarningView::OnAgeAsked(AgeGateChallengeResult result) {
  const AdvertisementHelperConfiguration& settings = AdvertisementHelper::Configuration();
  const bool hasPassed = result == AgeGateChallengeResult::Success;
  // The map is the rule; the last condition below may replace it with the message.
  _next = &AdvertisementWarningView::LeadOn;
  // A cancelled gate saves nothing, so an earlier answer stays. A failed one saves false.
  if (result != AgeGateChallengeResult::Cancelled)
    SaveManager::Instance().Save("PASSED_ADVERTISEMENT_AGEGATE", hasPassed);
  if (result == AgeGateChallengeResult::Failed && settings.ExitOnAdvertisementAgeGateFail) AppInitializer::Quit();
  // An unknown year does not count as grown up, whatever IsUnderage says. With adulthood at 14 and
  // the year 2026, a player born in 2020 gets the message after AGE_GATE_MESSAGE_BOX, one born in
  // 2000 goes straight to the map.
  const bool isGrownUp = RoadToMap::KnowsYearOfBirth() && !AdvertisementHelper::IsUnderage();
  if (hasPassed && !isGrownUp && settings.WarningViewAction == WarningViewAction::AGE_GATE_MESSAGE_BOX)
    _next = &AdvertisementWarningView::ShowMessage;
}

void AdvertisementWarningView::ShowMessage() {
  DialogBuilder message;
  message.IsLocalized = true;
  message.MessageText = _dialogMessageKey;
  message.ConfirmButtonText = "CONFIRM_BUTTON_MSG";
  message.TextSizeOverride = 32;
  // The button does no more than close the dialog. What comes next is decided in OnMessageClosed.
  message.Confirmed.Add(DialogBuilder::Close());
  message.Closed.Add(this, &AdvertisementWarningView::OnMessageClosed);
  message.ShowDialog();
  AdvertisementHelper::OnAdPromptShown("ADVERTISEMENT_WARNING");
}

// Serves every setting that shows a message, but only MESSAGE_BOX_AGE_GATE goes on to the
// question, and only while no year is known. So a message that followed the gate does not lead
// back to it.
void AdvertisementWarningView::OnMessageClosed() {
  const bool asksNow =
      AdvertisementHelper::Configuration().WarningViewAction == WarningViewAction::MESSAGE_BOX_AGE_GATE &&
      !RoadToMap::KnowsYearOfBirth();
  _next = asksNow ? &AdvertisementWarningView::AskAge : &AdvertisementWarningView::LeadOn;
}

void AdvertisementWarningView::LeadOn() {
  // A refused LeadOn runs again in later frames, and the flag keeps the event to one for this
  // view. Listeners hear it before the flow is asked to move.
  if (!std::exchange(_hasPassed, true)) RoadToMap::OnDidPassAdWarningView();
  // OnUpdate has already emptied _next, so a refusal must put the step back or the view would wait
  // for its patience to run out.
  if (!RoadToMap::LeadOn(_nextSceneActionKey)) _next = &AdvertisementWarningView::LeadOn;
}
