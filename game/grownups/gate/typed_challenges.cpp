/*
 * Makes up the questions of gates that are answered by typing or by choosing a year, and judges
 * the answers. Reset writes the title and, where there is one, the prompt. The sequence,
 * multiplication and access code questions offer an exact Answer, while those about age or year
 * override IsValidResponse and compare with age limits. What the player types goes through
 * WholeNumber, which turns unusable text into -1, so the checks have to rule that out. Two of the
 * questions can store the year of birth in UserInfo.
 */
#include "game/grownups/gate/typed_challenges.h"

#include "data/text.h"
#include "game/content/localization/localization_service.h"
#include "game/grownups/gate/access_code_age_gate.h"
#include "game/grownups/gate/age_gate_configuration.h"
#include "game/grownups/gate/age_gate_telemetry.h"
#include "game/grownups/gate/user_info.h"
#include "game/persistence/saves/save_manager.h"
#include "object/random.h"

using AgeGateUtilities::GetLocalizedText;

namespace {
// The key is its own fallback, so a missing translation shows up as the key and not as a gap.
std::string Localized(const std::string& key) { return GetLocalizedText(key, key); }

// The upper end of Random::Range has to be exclusive here, or the index could run past the list.
int PickOne(std::initializer_list<int> numbers) { return numbers.begin()[Random::Range(0, int(numbers.size()))]; }

// In the digits that the family reads.
std::string LocalizeNumber(int number) {
  std::string text;
  for (const char digit : std::to_string(number)) text += TranslatedText(std::string("AGEGATE_DIGIT_") + digit, "");
  // Without a translation for the digits, the ordinary ones are shown.
  return text.empty() ? std::to_string(number) : text;
}

// -1 if it is none.
int WholeNumber(const std::string& text) {
  // Numbers from 0 to below 10000 pass, and a fraction is cut off: 12.7 becomes 12.
  const std::optional<double> number = ParseNumber(text);
  return number && *number >= 0 && *number < 10000 ? int(*number) : -1;
}

// Counts calendar years, without regard to the birthday. Text that is no number gives next year's
// number as the age, so callers test WholeNumber first.
int AgeIn(const std::string& year) { return UserInfo::CurrentYear() - WholeNumber(year); }

void SaveBirthYear(int year) {
  UserInfo::Instance().BirthYear = year;
  UserInfo::Instance().Save(SaveManager::Instance());
}
}  // namespace

SequenceChallenge::SequenceChallenge(const AgeGateChallenges::Setup&) : AgeGateChallenge(AgeGateLayout::Digits) {
  AgeGateTelemetry::AddProperty(AgeGateTelemetry::GateType, "Sequence");
}

void SequenceChallenge::Reset(int) {
  _answer.clear();
  Prompt.clear();
  for (int i = 0; i < Length; ++i) {
    const std::string digit = std::to_string(Random::Range(0, 10));
    // The answer keeps the bare digits while the prompt spells them out: 4, 0, 7, 1 is answered
    // with "4071".
    _answer += digit;
    Prompt += (i > 0 ? ", " : "") + Localized("AGEGATE_" + digit);
  }
  Title = Localized("AGEGATE_NUMBERS");
}

void MultiplicationChallenge::Reset(int) {
  constexpr int MaxGenerationLoop = 200;
  const std::string previous = _answer;
  int first = 0, second = 0;
  // Draws again while the product equals the previous answer, so that a new question after 6 x 2
  // is not 12 once more. The limit ends the loop even if chance keeps repeating it; the last draw
  // then stands.
  for (int i = 0; i < MaxGenerationLoop && (i == 0 || _answer == previous); ++i) {
    first = PickOne({2, 3, 4, 6, 7, 8, 9});
    second = PickOne({2, 10});
    _answer = std::to_string(first * second);
  }
  // Swapped after the product is taken, which the order does not change: 7 x 10 may also be shown
  // as 10 x 7.
  if (Random::Range(0, 2) == 0) std::swap(first, second);
  Prompt = LocalizeNumber(first) + " x " + LocalizeNumber(second) + " = ?";
  Title = Localized("AGEGATE_MULTIPLICATION");
}

std::string AccessCodeChallenge::Answer() const { return AccessCodeAgeGate::AccessCode(); }

// After the first question the gate's own limit counts no more: a second wrong code ends it.
void AccessCodeChallenge::Reset(int) {
  AttemptsCount = 1;
  SetMaxRetryCount(0);
  Title = "Please Enter Access Code";
}

BirthYearChallenge::BirthYearChallenge(const AgeGateChallenges::Setup& setup)
    : AgeGateChallenge(AgeGateLayout::Digits),
      _savesYear(setup.SaveBirthYear),
      _maxAge(setup.Configuration.MaximumAge) {
  const int adulthood = UserInfo::Instance().AdulthoodAge;
  // If the year is to be saved, the configured minimum applies, so that children can pass too.
  // Otherwise it is the age of adulthood, or the default of 18 while none is set.
  if (_savesYear || adulthood >= 1) MinAge = _savesYear ? setup.Configuration.MinimumAge : adulthood;
  MaxInputLength = 4;
  AgeGateTelemetry::AddProperty(AgeGateTelemetry::GateType, "BirthYear");
}

void BirthYearChallenge::Reset(int) { Title = Localized("AGEGATE_YOB"); }

bool BirthYearChallenge::IsValidResponse(const std::string& input) const {
  // In 2026 with a MinAge of 18, "2008" gives 18 and passes, "2009" gives 17 and fails. The upper
  // limit turns down years too long ago.
  return WholeNumber(input) >= 0 && AgeIn(input) >= MinAge && AgeIn(input) <= _maxAge;
}

void BirthYearChallenge::OnValidResponse(const std::string& input) {
  if (_savesYear) SaveBirthYear(WholeNumber(input));
}

DropdownChallenge::DropdownChallenge(const AgeGateChallenges::Setup& setup) : AgeGateChallenge(AgeGateLayout::Years) {
  // Both parameters are required: a missing one throws here, before a list with a wrong range or
  // limit can be shown.
  const auto need = [&](const char* name) {
    const int* value = setup.Parameters.Find<int>(name);
    if (value) return *value;
    throw KeyNotFoundError("No '" + std::string(name) + "' parameter was present for the DropdownChallenge Gate.");
  };
  const int range = need(AgeGateParameters::AgeRange);
  _minimumAge = need(AgeGateParameters::MinimumAge);
  // Newest year first: a range of 3 in 2026 lists 2026, 2025 and 2024.
  for (int i = 0; i < range; ++i) Years.push_back(std::to_string(UserInfo::CurrentYear() - i));
}

void DropdownChallenge::Reset(int) { Title = TranslatedText("PARENTS_BIRTHDAYGATE_DOB", ""); }

bool DropdownChallenge::IsValidResponse(const std::string& input) const {
  // The first test matters: unreadable text counts as -1, which would otherwise pass as an age of
  // more than 2000 years.
  return WholeNumber(input) >= 0 && AgeIn(input) >= _minimumAge;
}

MixedAudienceChallenge::MixedAudienceChallenge(const AgeGateChallenges::Setup& setup)
    : AgeGateChallenge(AgeGateLayout::Digits),
      MinAge(setup.Configuration.MinimumAge),
      _maxAge(setup.Configuration.MaximumAge) {
  EnableOkButton = EnableResetInputButton = true;
  ChallengeOnButtonPress = false;
  MaxInputLength = 3;
}

void MixedAudienceChallenge::Reset(int) {
  Title = Localized("AGEGATE_DISABLE_ADS");
  Prompt = Localized("AGEGATE_AGE");
}

bool MixedAudienceChallenge::IsComplete(const std::string& input) const {
  return !input.empty() && int(input.size()) <= MaxInputLength;
}

bool MixedAudienceChallenge::IsValidResponse(const std::string& input) const {
  const int age = WholeNumber(input);
  return age >= MinAge && age <= _maxAge;
}

// Empty or overlong input counts as no attempt. The year is saved only after the range check: an
// age of 10 in 2026 is kept as 2016.
AgeGateChallengeResponse MixedAudienceChallenge::Attempt(const std::string& input) {
  if (!IsComplete(input)) return AgeGateChallengeResponse::None;
  if (!IsValidResponse(input)) return AgeGateChallengeResponse::Fail;
  SaveBirthYear(UserInfo::CurrentYear() - WholeNumber(input));
  return AgeGateChallengeResponse::Success;
}
