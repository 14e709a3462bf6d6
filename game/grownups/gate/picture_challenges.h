#pragma once
// Questions that are answered by a tap on one of several pictures. Whoever cannot read them taps anywhere: so one right
// picture is not enough, one wrong picture ends the gate, and for a while after it digits are asked for.
#include "game/grownups/gate/age_gate_challenge.h"

class PictureChallenge : public AgeGateChallenge {
 public:
  using AgeGateChallenge::AgeGateChallenge;
  bool IsComplete(const std::string& input) const override { return !_answer.empty() && !input.empty(); }
  bool IsValidResponse(const std::string& input) const override { return input == _answer; }
  int MaxRetryCount() const override { return 1; }
  AgeGateChallengeResponse Attempt(const std::string& input) override;

  static bool Asks(AgeGateChallengeType type);
  // After a wrong picture: 5 minutes, then 10, 20, and so on, and as long after each start of the game. Right ones end
  // it.
  static bool ArePaused();

 protected:
  bool IsEnough() const override;
  void ChooseAnswer();  // among the keys, another one than before
  std::string _answer;  // the text of the right key
};

// One of four shapes: "GreyHeart".
class ShapeChallenge : public PictureChallenge {
 public:
  explicit ShapeChallenge(const AgeGateChallenges::Setup& setup);
  void Reset(int keys) override;
  std::string Answer() const override { return _answer; }

 protected:
  virtual void SetLocalizedShapeQuestion(const std::string& colourShape);
};

class ShapeImageChallenge : public ShapeChallenge {
 public:
  explicit ShapeImageChallenge(const AgeGateChallenges::Setup& setup);

 protected:
  void SetLocalizedShapeQuestion(const std::string& colourShape) override;
};

// One of several shirts.
class ExitGateChallenge : public PictureChallenge {
 public:
  explicit ExitGateChallenge(const AgeGateChallenges::Setup& setup);
  void Reset(int keys) override;

 protected:
  virtual void SetLocalizedChallengeGraphicQuestion(const std::string& name);

 private:
  std::vector<std::string> _graphics;  // that are configured
};

class ExitGateImageChallenge : public ExitGateChallenge {
 public:
  explicit ExitGateImageChallenge(const AgeGateChallenges::Setup& setup);

 protected:
  void SetLocalizedChallengeGraphicQuestion(const std::string& name) override;

 private:
  std::string _appName;
};
