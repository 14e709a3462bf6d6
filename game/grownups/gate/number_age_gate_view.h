#pragma once
// NumberAgeGateView: a gate whose keys and words stand in the room instead of on a sheet of paper. Its scene has,
// beside AgeGate, a LegacyAgeGateKeypad, LegacyAgeGateLabels and a LegacyAgeGateViewUi. Derived views say what
// follows its end.
//
//   "NumberAgeGateView": { "AgeGate": "Gate", "ChallengeType": "Sequence", "InputLength": 3 }
#include "game/grownups/gate/age_gate_view.h"

class AgeGateChallenge;

class NumberAgeGateView : public AgeGateView {
  DESCRIBED;

 protected:
  void OnWake() override;
  AgeGateChallengeType GetChallengeType() const override { return _challengeType; }
  int MaxAttempts() const override { return _numberOfFailsAllowed; }
  void OnResult(AgeGateChallengeResult result) override;
  virtual void OnCancelled() {}
  virtual void OnFailed() {}
  virtual void OnSuccess() {}

  AgeGateChallengeType _challengeType = AgeGateChallengeType::Sequence;

 private:
  void ConfigureChallenge(AgeGateChallenge& question) const;
  int _numberOfFailsAllowed = 1;
  int _inputLength = 4;  // of a sequence of digits
  int _minimumAge = 0;   // of whoever passes; 0: as the question has it
};

class BirthYearAgeGateView : public NumberAgeGateView {
 public:
  BirthYearAgeGateView() { _challengeType = AgeGateChallengeType::BirthYear; }
};
