#include "game/grownups/gate/age_gate_challenge.h"

#include "data/text.h"
#include "game/content/localization/localization_service.h"
#include "game/core/services/core_services.h"
#include "game/grownups/gate/age_gate_telemetry.h"
#include "game/grownups/gate/picture_challenges.h"
#include "game/grownups/gate/typed_challenges.h"

std::string AgeGateUtilities::GetLocalizedText(const std::string& key, const std::string& defaultValue) {
  return CoreServices::Get<ILocalizationService>() ? Upper(TranslatedText(key, defaultValue)) : defaultValue;
}

bool AgeGateChallenge::IsComplete(const std::string& input) const {
  return !input.empty() && input.size() == Answer().size();
}

AgeGateChallengeResponse AgeGateChallenge::Attempt(const std::string& input) {
  if (!IsComplete(input)) return AgeGateChallengeResponse::None;
  ++AttemptsCount;
  AgeGateChallengeResponse response = AgeGateChallengeResponse::Success;
  if (IsValidResponse(input)) {
    OnValidResponse(input);
    if (!IsEnough()) response = AgeGateChallengeResponse::Retry;
  } else {
    ++FailedAttemptsCount;
    response = FailedAttemptsCount < MaxRetryCount() ? AgeGateChallengeResponse::Retry : AgeGateChallengeResponse::Fail;
  }
  LogAttemptGateTelemetry(response);
  return response;
}

bool AgeGateChallenge::HasAccepted(AgeGateChallengeResponse response) const {
  return response == AgeGateChallengeResponse::Success ||
         (response == AgeGateChallengeResponse::Retry && FailedAttemptsCount == 0);
}

void AgeGateChallenge::LogAttemptGateTelemetry(AgeGateChallengeResponse response) {
  AgeGateTelemetry::AddProperty(AgeGateTelemetry::Duration,
                                std::to_string(int64_t(_attemptDurationTracker.CurrentTimeElapsed())));
  AgeGateTelemetry::AddProperty(AgeGateTelemetry::Attempts, std::to_string(AttemptsCount));
  if (response != AgeGateChallengeResponse::Retry) _attemptDurationTracker.End();
  AgeGateTelemetry::AddProperty(AgeGateTelemetry::AttemptResult, HasAccepted(response) ? "Succeed" : "Failed");
  AgeGateTelemetry::AttemptAgeGate();
}

namespace AgeGateChallenges {
namespace {
template <class T>
std::unique_ptr<AgeGateChallenge> New(const Setup& setup) {
  return std::make_unique<T>(setup);
}

const struct {
  AgeGateChallengeType Type;
  const char* Name;  // none: it cannot be configured
  std::unique_ptr<AgeGateChallenge> (*Make)(const Setup& setup);
} s_kinds[] = {
    {AgeGateChallengeType::Sequence, "Sequence", &New<SequenceChallenge>},
    {AgeGateChallengeType::Multiplication, "Multiplication", &New<MultiplicationChallenge>},
    {AgeGateChallengeType::AccessCode, "AccessCode", &New<AccessCodeChallenge>},
    {AgeGateChallengeType::BirthYear, "BirthYear", &New<BirthYearChallenge>},
    {AgeGateChallengeType::YearDropdownGate, "DropdownChallenge", &New<DropdownChallenge>},
    {AgeGateChallengeType::Age, "", &New<MixedAudienceChallenge>},
    {AgeGateChallengeType::Shape, "Shape", &New<ShapeChallenge>},
    {AgeGateChallengeType::ShapeImage, "ShapeImage", &New<ShapeImageChallenge>},
    {AgeGateChallengeType::ExitGate, "ExitGate", &New<ExitGateChallenge>},
    {AgeGateChallengeType::ExitShapeImage, "ExitShapeImage", &New<ExitGateImageChallenge>},
};
}  // namespace

std::unique_ptr<AgeGateChallenge> Make(AgeGateChallengeType type, const Setup& setup) {
  for (const auto& kind : s_kinds)
    if (kind.Type == type) return kind.Make(setup);
  return New<SequenceChallenge>(setup);
}

AgeGateChallengeType Named(const std::string& name) {
  for (const auto& kind : s_kinds)
    if (!name.empty() && kind.Name == name) return kind.Type;
  return AgeGateChallengeType::Default;
}
}  // namespace AgeGateChallenges
