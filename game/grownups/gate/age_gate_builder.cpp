#include "game/grownups/gate/age_gate_builder.h"

#include <functional>

#include "game/ui/flow/flow_manager.h"
#include "object/type.h"

TYPE(AgeGateChallengeType, "Vantor.AgeGates.AgeGateChallengeType") {
  using enum AgeGateChallengeType;
  type.Member("Default", Default);
  type.Member("Age", Age);
  type.Member("BirthYear", BirthYear);
  type.Member("Multiplication", Multiplication);
  type.Member("Sequence", Sequence);
  type.Member("Shape", Shape);
  type.Member("CustomMixedAudienceGate", CustomMixedAudienceGate);
  type.Member("ShapeImage", ShapeImage);
  type.Member("AccessCode", AccessCode);
  type.Member("ExitGate", ExitGate);
  type.Member("ExitShapeImage", ExitShapeImage);
  type.Member("YearDropdownGate", YearDropdownGate);
}
TYPE(AgeGateChallengeResult, "Vantor.AgeGates.AgeGateChallengeResult") {
  type.Member("Cancelled", AgeGateChallengeResult::Cancelled);
  type.Member("Failed", AgeGateChallengeResult::Failed);
  type.Member("Success", AgeGateChallengeResult::Success);
}
TYPE(AgeGateChallengeResponse, "Vantor.AgeGates.Challenges.AgeGateChallengeResponse") {
  type.Member("None", AgeGateChallengeResponse::None);
  type.Member("Fail", AgeGateChallengeResponse::Fail);
  type.Member("Success", AgeGateChallengeResponse::Success);
  type.Member("Retry", AgeGateChallengeResponse::Retry);
}

FlowParameters AgeGateBuilder::CreateFlowParameters() const {
  const auto onClosed = [kept = _kept, listeners = Closed](AgeGateChallengeResult result) {
    if (result == AgeGateChallengeResult::Success) kept->Succeeded();
    if (result == AgeGateChallengeResult::Failed) kept->Failed();
    if (result == AgeGateChallengeResult::Cancelled) kept->Cancelled();
    listeners(result);
  };
  FlowParameters parameters = {
      {"STYLE", Style},
      {"CLOSED_ACTION", std::function<void(AgeGateChallengeResult)>(onClosed)},
      {"OPENED_ACTION", std::function<void()>([kept = _kept] { kept->Opened(); })},
      {"MAX_ATTEMPTS", MaxAttempts},
      {"SAVE_BIRTHYEAR", SaveBirthYear},
      {"SHOW_CHALLENGE_MESSAGE", ShowChallengeMessage},
      {"SHOW_TITLE", ShowTitle},
      {"SHOW_CLOSE_MESSAGE", ShowCloseButton},
      {"SHOW_RESULT_MESSAGE", ShowResultMessage},
      {"SHOW_NOTE_MESSAGE", ShowLeavingAgeGate},
      {"FULL_SCREEN_CLOSE_BUTTON", FullScreenCloseButtonEnabled},
      // The builder's own, which may still change.
      {"CHALLENGE_PARAMETERS", std::shared_ptr<const FlowParameters>(_kept, &_kept->ChallengeParameters)},
      {"NOTE_MESSAGE", NoteMessage},
      {"FORCE_BUILDER_CHALLENGE_TYPE", ForceBuilderChallengeType},
      {"TITLE_MESSAGE", TitleMessage},
      {"CHALLENGE_OBSERVER", ChallengeObserver},
  };
  if (ChallengeType != AgeGateChallengeType::Default) parameters.Set("CHALLENGE_TYPE", ChallengeType);
  for (const auto& [key, value] : Parameters) parameters.Set(key, value);
  return parameters;
}

void AgeGateBuilder::ShowAgeGate(const FlowParameters& parameters) const {
  if (!FlowAction.empty()) FlowManager::Instance().TriggerAction(FlowAction, parameters);
}
