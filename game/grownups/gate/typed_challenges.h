#pragma once
// Questions that are answered with digits, or with a year from a list.
#include "game/grownups/gate/age_gate_challenge.h"

// Digits that are spelled out: who can read them is no small child.
class SequenceChallenge : public AgeGateChallenge {
 public:
  int Length = 4;
  explicit SequenceChallenge(const AgeGateChallenges::Setup& setup);
  void Reset(int keys) override;
  std::string Answer() const override { return _answer; }

 private:
  std::string _answer;
};

class MultiplicationChallenge : public AgeGateChallenge {
 public:
  explicit MultiplicationChallenge(const AgeGateChallenges::Setup& setup) : AgeGateChallenge(AgeGateLayout::Digits) {}
  void Reset(int keys) override;
  std::string Answer() const override { return _answer; }

 private:
  std::string _answer;
};

class AccessCodeChallenge : public AgeGateChallenge {
 public:
  explicit AccessCodeChallenge(const AgeGateChallenges::Setup& setup) : AgeGateChallenge(AgeGateLayout::Digits) {}
  void Reset(int keys) override;
  std::string Answer() const override;
};

// Asks for the year, and takes the years of grown-ups; or of everybody, and keeps it.
class BirthYearChallenge : public AgeGateChallenge {
 public:
  int MinAge = 18;
  explicit BirthYearChallenge(const AgeGateChallenges::Setup& setup);
  void Reset(int keys) override;
  bool IsComplete(const std::string& input) const override { return int(input.size()) == MaxInputLength; }
  bool IsValidResponse(const std::string& input) const override;

 protected:
  void OnValidResponse(const std::string& input) override;

 private:
  const bool _savesYear;
  const int _maxAge;
};

class DropdownChallenge : public AgeGateChallenge {
 public:
  explicit DropdownChallenge(const AgeGateChallenges::Setup& setup);
  void Reset(int keys) override;
  bool IsComplete(const std::string& input) const override { return !input.empty(); }
  bool IsValidResponse(const std::string& input) const override;

 private:
  int _minimumAge;
};

// Asks for the age, of anybody. A wrong one ends the gate.
class MixedAudienceChallenge : public AgeGateChallenge {
 public:
  int MinAge;
  explicit MixedAudienceChallenge(const AgeGateChallenges::Setup& setup);
  void Reset(int keys) override;
  bool IsComplete(const std::string& input) const override;
  bool IsValidResponse(const std::string& input) const override;
  AgeGateChallengeResponse Attempt(const std::string& input) override;

 private:
  const int _maxAge;
};
