#include "game/grownups/gate/age_gate_view.h"

#include "game/content/localization/localization_service.h"
#include "game/core/scene/scene_objects.h"
#include "game/grownups/gate/age_gate.h"
#include "game/grownups/gate/age_gate_configuration.h"
#include "game/grownups/gate/picture_challenges.h"
#include "game/persistence/saves/save_manager.h"
#include "game/touch/touch_manager.h"
#include "game/ui/flow/flow_manager.h"
#include "object/date_time.h"
#include "object/type.h"

TYPE(AgeGateView, "Vantor.AgeGates.AgeGateView") {
  type.Base<VUIView>();
  type.Field("AgeGate", &AgeGateView::_ageGate);
}

void AgeGateView::OnWake() {
  VUIView::OnWake();
  _ui = GetBelow<IAgeGateViewUi>(Inactive::Include);
  _oneFinger.Hold();
  TouchManager::Instance().CancelAllTouches();
}

void AgeGateView::OnViewLoaded(const FlowParameters& parameters) {
  VUIView::OnViewLoaded(parameters);
  // Whoever knows the play so far must not know the question.
  _randomState = Random::GetState();
  Random::Seed(uint32_t(DateTime::Now().ToLocal().Ticks));
  _opened = parameters.Get<std::function<void()>>("OPENED_ACTION");
  _closed = parameters.Get<std::function<void(AgeGateChallengeResult)>>("CLOSED_ACTION");
  _location = FromViewKey;
  if (const std::any* kept = parameters.Find("PARAMETER")) _viewLoadedParameters = *kept;
  TakeOptions(parameters);

  _ageGate->ChallengeType = DetermineAgeGateType(parameters);
  _ageGate->ActivateChallenge();
  if (const int limit = parameters.Get("MAX_ATTEMPTS", MaxAttempts()); limit > 0) _ageGate->SetMaxRetryCount(limit);
  const std::string kind(Types::NameOf(_ageGate->ChallengeType));
  VantorTelemetry::LogEvent((_firingLocation.empty() ? "" : _firingLocation + ".") + "AgeGate." + kind + ".Open", {},
                            true);
  _ageGate->ResultReceived.Add(this, &AgeGateView::OnAgeGateResultReceived);
  if (_ui) _ui->CloseButtonAction.Add(this, &AgeGateView::OnCloseButtonReleased);
}

void AgeGateView::TakeOptions(const FlowParameters& parameters) {
  AgeGate& gate = *_ageGate;
  if (const auto* observer = parameters.Find<Ref<IAgeGateChallengeObserver>>("CHALLENGE_OBSERVER"))
    gate.ChallengeObserver = *observer;
  if (const auto* values = parameters.Find<std::shared_ptr<const FlowParameters>>("CHALLENGE_PARAMETERS")) {
    gate.ChallengeParameters = *values;
    if (const auto* layer = *values ? (*values)->Find<std::string>(AgeGateParameters::ChangeToLayer) : nullptr)
      ChangeLayersRecursively(OwnObject(), *layer);
  }
  gate.SaveBirthYear = parameters.Get("SAVE_BIRTHYEAR", gate.SaveBirthYear);
  gate.ShowResultMessage = parameters.Get("SHOW_RESULT_MESSAGE", gate.ShowResultMessage);
  _firingLocation = parameters.Get<std::string>("AGE_GATE_FIRING_LOCATION");
  if (const std::string title = parameters.Get<std::string>("TITLE_MESSAGE"); !title.empty())
    gate.LocalizedTitle = TranslatedText(title, "");
  if (gate.Labels()) {
    constexpr const char* LeavingApp = "AGEGATE_LEAVING_APP";
    const std::string* note = parameters.Find<std::string>("NOTE_MESSAGE");
    gate.Labels()->Set(AgeGateLabel::BottomTitle,
                       AgeGateUtilities::GetLocalizedText(note ? *note : LeavingApp, note ? LeavingApp : ""));
  }
  if (!_ui) return;
  const auto take = [&](const char* key, void (IAgeGateViewUi::*set)(bool)) {
    if (parameters.Find(key)) ((*_ui).*set)(parameters.Get<bool>(key));
  };
  take("SHOW_CHALLENGE_MESSAGE", &IAgeGateViewUi::SetShowChallengeMessage);
  take("SHOW_CLOSE_MESSAGE", &IAgeGateViewUi::SetShowCloseButton);
  take("FULL_SCREEN_CLOSE_BUTTON", &IAgeGateViewUi::SetFullScreenCloseButtonEnabled);
  take("SHOW_NOTE_MESSAGE", &IAgeGateViewUi::SetShowLeavingAppDisclaimer);
  take("SHOW_TITLE", &IAgeGateViewUi::SetShowTitle);
}

AgeGateChallengeType AgeGateView::DetermineAgeGateType(const FlowParameters& parameters) const {
  const bool isForced = parameters.Get<bool>("FORCE_BUILDER_CHALLENGE_TYPE");
  const AgeGateChallengeType type = ConfiguredType(parameters, isForced);
  const bool isPaused = !isForced && PictureChallenge::Asks(type) && PictureChallenge::ArePaused();
  return isPaused ? AgeGateChallengeType::Sequence : type;
}

// What is configured for the place that asks, then for all places, then what the caller wants.
AgeGateChallengeType AgeGateView::ConfiguredType(const FlowParameters& parameters, bool isForced) const {
  const Handle<AgeGateConfiguration>& configuration = _ageGate->Configuration();
  if (configuration && !isForced) {
    const AgeGateChallengeType ofAll = configuration->AgeGateChallengeType;
    const AgeGateChallengeType ofPlace =
        _firingLocation.empty() ? ofAll : configuration->GetLocationOverride(_firingLocation);
    const AgeGateChallengeType configured = ofPlace != AgeGateChallengeType::Default ? ofPlace : ofAll;
    if (configured != AgeGateChallengeType::Default) return configured;
  }
  const std::string* name = parameters.Find<std::string>("CHALLENGE_TYPE");
  const AgeGateChallengeType asked =
      name ? AgeGateChallenges::Named(*name) : parameters.Get("CHALLENGE_TYPE", AgeGateChallengeType::Default);
  return asked != AgeGateChallengeType::Default ? asked : GetChallengeType();
}

void AgeGateView::OpenView(const FlowParameters& parameters) {
  VUIView::OpenView(parameters);
  if (_opened) _opened();
}

void AgeGateView::OnAgeGateResultReceived(AgeGateChallengeResult result) {
  _result = result;
  _isResultDue = true;
  if (result == AgeGateChallengeResult::Success && !_firingLocation.empty()) CountSuccess();
  OnResult(result);
  ReportResult();
}

// An action belongs to the screen in front: behind another one the gate waits until it is there again.
void AgeGateView::ReportResult() {
  if (!_isResultDue || FlowManager::IsInstanceNull()) return;
  FlowManager& flow = FlowManager::Instance();
  if (flow.IsBusy() || flow.CurrentView().Get() != this) return;
  const FlowParameters parameters = {{"PARAMETER", _viewLoadedParameters}, {"RESULT", _result}};
  _isResultDue = false;
  flow.TriggerAction(_result == AgeGateChallengeResult::Success ? "SUCCESS" : "CLOSE", parameters);
}

void AgeGateView::OnCloseButtonReleased() {
  OnResult(AgeGateChallengeResult::Cancelled);
  if (!FlowManager::IsInstanceNull()) FlowManager::Instance().TriggerAction("CLOSE");
}

void AgeGateView::CountSuccess() const {
  SaveManager& saves = SaveManager::Instance();
  const std::string key = "AGE_GATE_SUCCESSES_" + _firingLocation;
  const int count = saves.Load(key, 0) + 1;
  saves.Save(key, count);
  VantorTelemetry::SetUserProperties({{_firingLocation + "_AgeGateSuccess", std::to_string(count)}});
}

void AgeGateView::CloseView(const FlowParameters& parameters) {
  _ageGate->ResultReceived.Remove(this, &AgeGateView::OnAgeGateResultReceived);
  if (_ui) _ui->CloseButtonAction.Remove(this, &AgeGateView::OnCloseButtonReleased);
  _isResultDue = false;
  VUIView::CloseView(parameters);

  const AgeGateChallenge* question = _ageGate->Challenge();
  VantorTelemetry::LogEvent("AgeGate", {{"result", std::string(Types::NameOf(_ageGate->Result()))},
                                        {"type", std::string(Types::NameOf(_ageGate->ChallengeType))},
                                        {"location", _firingLocation.empty() ? _location : _firingLocation},
                                        {"failedAttempts", std::to_string(question ? question->AttemptsCount : 0)}});
  // First: what the caller opens may hold it again.
  _oneFinger.Release();
  if (_closed) _closed(_result);
}

void AgeGateView::OnViewClosed() {
  VUIView::OnViewClosed();
  RestoreRandom();
}

void AgeGateView::OnDestroyed() {
  VUIView::OnDestroyed();
  RestoreRandom();
  _oneFinger.Release();
}

void AgeGateView::RestoreRandom() {
  if (_randomState) Random::SetState(*_randomState);
  _randomState.reset();
}
