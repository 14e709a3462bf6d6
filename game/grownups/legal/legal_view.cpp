/*
 * Decides, when the view opens, whether a legal notice is due, and passes on to the action given
 * as NEXT_ACTION once that is settled. There are three ways through: nothing is due and the view
 * is done at once, the notice opens directly, or a multiplication gate comes first and its success
 * opens the notice. Closing or confirming the notice only sets a flag; the per-frame update sees
 * it and triggers the next action when the flow is free. The gate's observer takes no part in
 * these decisions and just reports telemetry.
 */
#include <algorithm>

#include "game/grownups/gate/age_gate.h"
#include "game/grownups/legal/legal_requirements_manager.h"
#include "game/telemetry/vantor_telemetry.h"
#include "game/ui/dialogs/dialog_builder.h"
#include "game/ui/flow/flow_manager.h"
#include "loop/time.h"
#include "object/date_time.h"
#include "object/log.h"
#include "object/type.h"

// Reports how grown-ups come through the gate before the notice.
class LegalAgeGateChallengeObserver : public Object, public IAgeGateChallengeObserver {
 public:
  std::string InstructionKey;

  void OnChallengePresented(const AgeGate& gate) override;
  void OnChallengeAttempted(const AgeGate& gate, const std::string& input) override;
  void OnChallengeResponseReceived(const AgeGate& gate, AgeGateChallengeResponse response) override;

 private:
  void Report(const char* event, const AgeGate& gate, TelemetryParameters parameters) const;
  // Grows with each attempt and is not set back, so it also tells a first presentation from a
  // later one.
  int _attemptCount = 0;
  std::string _attemptInput;
  DateTime _initialChallengeTime;
};

// Stands between the start and the first screen. With a notice due it leads through that; otherwise nobody sees it.
class LegalView : public View {
  DESCRIBED;

 public:
  void OnViewOpened() override;

 protected:
  void OnUpdate() override;

 private:
  void AskFirst();
  void ShowNotice();
  void OnConfirmed();
  void OnClose() { _isDone = true; }
  void LeadOn();

  // AskFirst hands out its address, so it is a member of the view and not a local of that method.
  LegalAgeGateChallengeObserver _observer;
  std::string _actionKey;
  float _internalStartTime = 0;
  // _isDone means that no notice is needed or that it is over; _hasLedOn keeps the next action
  // from being triggered again by later frames.
  bool _isDone = false, _hasLedOn = false;
  int _idleFrames = 0;
};

TYPE(LegalView, "Vantor.Legal.Views.LegalView") { type.Base<View>(); }

void LegalView::OnViewOpened() {
  View::OnViewOpened();
  _actionKey = Parameters().Get<std::string>("NEXT_ACTION");
  _internalStartTime = Time::Now();
  const Handle<LegalPopupConfiguration>& legal = LegalRequirementsManager::Configuration();
  const bool isNew = legal && legal->UseNewPopup;
  // Each kind of popup has its own test of being due. With UseNewPopup set only ShouldShowUpdate
  // counts here, otherwise only ShouldShowPopup.
  if (isNew ? !LegalRequirementsManager::ShouldShowUpdate() : !LegalRequirementsManager::ShouldShowPopup()) {
    OnClose();
    // A first try without waiting for a frame. If the flow is still busy, OnUpdate repeats it.
    LeadOn();
  } else if (isNew && legal->UseAgeGate) {
    AskFirst();
  } else {
    ShowNotice();
  }
}

// Only the right answer leads on, so it must have one, whatever other gates are configured to ask. The back key asks
// whether to leave the game.
void LegalView::AskFirst() {
  // The same key serves as the gate's title and as text_string_id in the telemetry, so both name
  // the same text.
  _observer.InstructionKey = LegalRequirementsManager::HasSeenLegalPrompt() ? "UPDATE_MESSAGE_GROWNUP_REQUIRED"
                                                                            : "FIRST_MESSAGE_GROWNUP_REQUIRED";
  AgeGateBuilder gate;
  gate.FlowAction = "GO_TO_LEGAL_GATE";
  gate.ChallengeObserver = &_observer;
  gate.TitleMessage = _observer.InstructionKey;
  gate.ChallengeType = AgeGateChallengeType::Multiplication;
  gate.ForceBuilderChallengeType = true;
  // The largest int puts the limit out of reach: a wrong answer leads to another try, not to the
  // end of the gate.
  gate.MaxAttempts = std::numeric_limits<int>::max();
  gate.ShowCloseButton = gate.FullScreenCloseButtonEnabled = gate.ShowLeavingAgeGate = false;
  gate.Succeeded.Add(this, &LegalView::ShowNotice);
  gate.ShowAgeGate();
}

// The first that has words: nobody can agree to an empty sheet.
static std::string Wording(const LegalPopupConfiguration& legal) {
  // Keys in order of preference. The old popup tries MessageKey, then ModernMessageKey. The new
  // one turns this round, and if ShouldShowPopup is false it puts the update key in front: update,
  // modern, plain. If none has a localized string, the result is empty.
  std::vector<std::string> keys{legal.MessageKey, legal.ModernMessageKey};
  if (legal.UseNewPopup) {
    std::ranges::reverse(keys);
    // Must follow the reversal, or the update key would end up last.
    if (!LegalRequirementsManager::ShouldShowPopup()) keys.insert(keys.begin(), legal.GetUpdateMessageKey());
  }
  const auto found = std::ranges::find_if(keys, LegalRequirementsManager::HasLocalizedString);
  return found == keys.end() ? "" : *found;
}

void LegalView::ShowNotice() {
  const Handle<LegalPopupConfiguration>& legal = LegalRequirementsManager::Configuration();
  DialogBuilder notice;
  notice.FlowAction = "GO_TO_LEGAL_PROMPT";
  notice.IsLocalized = true;
  notice.IsBackgroundButtonEnabled = false;
  notice.IsCloseButtonActive = legal->ShowCloseButton;
  notice.TitleText =
      LegalRequirementsManager::HasLocalizedString(legal->TitleKey) ? legal->TitleKey : "LEGAL_POPUP_TITLE";
  notice.MessageText = Wording(*legal);
  notice.Parameters.Set("LEGAL_CONFIG", legal);
  if (!legal->UseNewPopup) notice.Parameters.Set("LEGAL_PROMPT_TEXT", true);
  notice.Closed.Add(this, &LegalView::OnClose);
  notice.Confirmed.Add(this, &LegalView::OnConfirmed);
  VantorTelemetry::LogEvent("LegalPopup.PopupShown");
  notice.ShowDialog();
}

void LegalView::OnConfirmed() {
  // A confirmation counts only while the notice is open. After a close, or a second time, nothing
  // is saved or reported.
  if (_isDone) return;
  // The only place that saves the notice as shown, so a notice that is merely closed is not
  // recorded here.
  LegalRequirementsManager::SaveLastShown();
  if (LegalRequirementsManager::Configuration()->UseNewPopup) {
    const auto clicks = [](LinkTag tag) { return std::to_string(LegalRequirementsManager::TimesLinkWasClicked(tag)); };
    // The duration runs from the opening of the view, so time spent at the gate is included. The
    // cast drops fractions: 12.9 is sent as 12.
    VantorTelemetry::LogEvent("CloseLegalPopup",
                              {{"nb_eula_tapped", clicks(LinkTag::Eula)},
                               {"nb_privacy_tapped", clicks(LinkTag::PrivacyPolicy)},
                               {"duration", std::to_string(int(Time::Now() - _internalStartTime))}},
                              true);
  }
  OnClose();
}

// What follows waits until the flow can take it.
void LegalView::LeadOn() {
  if (!_isDone || _hasLedOn || _actionKey.empty() || FlowManager::IsInstanceNull()) return;
  if (FlowManager::Instance().IsBusy()) return;
  // Set before the trigger, so that a call coming back here meanwhile does nothing.
  _hasLedOn = true;
  FlowManager::Instance().TriggerAction(_actionKey);
}

void LegalView::OnUpdate() {
  constexpr int Patience = 5;  // frames in which a gate or a notice begins to open
  // Idle means that the flow has nothing under way and this view is still the current one. Once a
  // gate or notice is current, the count goes back to 0.
  const bool isIdle = !FlowManager::IsInstanceNull() && !FlowManager::Instance().IsBusy() &&
                      FlowManager::Instance().CurrentView().Get() == this;
  _idleFrames = isIdle ? _idleFrames + 1 : 0;
  // Five idle frames are tolerated and the sixth gives up. That goes through OnClose, not
  // OnConfirmed, so nothing is saved as shown.
  if (!_isDone && _idleFrames > Patience) {
    Log::Error("The legal notice cannot be shown. It comes again at the next start");
    OnClose();
  }
  LeadOn();
}

void LegalAgeGateChallengeObserver::OnChallengePresented(const AgeGate& gate) {
  _attemptInput.clear();
  // After a wrong answer a new challenge only clears the old input. The clock and the opening
  // report belong to the time before the first attempt.
  if (_attemptCount > 0) return;
  _initialChallengeTime = DateTime::Now();
  Report("OpenMathGate", gate, {});
}

void LegalAgeGateChallengeObserver::OnChallengeAttempted(const AgeGate&, const std::string& input) {
  _attemptInput = input;
  // Counted before the response arrives, so the first response reports attempt_count 1.
  ++_attemptCount;
}

void LegalAgeGateChallengeObserver::OnChallengeResponseReceived(const AgeGate& gate,
                                                                AgeGateChallengeResponse response) {
  const bool isRight = response == AgeGateChallengeResponse::Success;
  Report("AttemptMathGate", gate,
         {{"attempt_count", std::to_string(_attemptCount)},
          {"attempt_success", isRight ? "TRUE" : "FALSE"},
          {"gate_value_input", _attemptInput}});
  // Responses other than Success and Fail are reported as attempts, but not as the closing of the
  // gate.
  if (!isRight && response != AgeGateChallengeResponse::Fail) return;
  Report("CloseMathGate", gate,
         {{"close_reason", std::string(Types::NameOf(response))},
          {"duration", std::to_string(int(DateTime::Now() - _initialChallengeTime))}});
}

void LegalAgeGateChallengeObserver::Report(const char* event, const AgeGate& gate,
                                           TelemetryParameters parameters) const {
  // The parameters come by value, so the entries common to all events are added to this call's own
  // copy.
  parameters["gate_type"] = "Eula";
  parameters["gate_value_shown"] = gate.Challenge() ? gate.Challenge()->Prompt : "";
  parameters["math_type"] = Types::NameOf(gate.ChallengeType);
  parameters["text_string_id"] = InstructionKey;
  VantorTelemetry::LogEvent(event, parameters);
}
