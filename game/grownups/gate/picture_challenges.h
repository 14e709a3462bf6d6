#pragma once
// Questions that are answered by a tap on one of several pictures.
#include "game/grownups/gate/age_gate_challenge.h"

class PictureChallenge : public AgeGateChallenge {
 public:
  using AgeGateChallenge::AgeGateChallenge;
  bool IsComplete(const std::string& input) const override { return !_answer.empty() && !input.empty(); }
  bool IsValidResponse(const std::string& input) const override { return input == _answer; }

 protected:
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

// One of several shirts. The second wrong one always ends the gate.
class ExitGateChallenge : public PictureChallenge {
 public:
  explicit ExitGateChallenge(const AgeGateChallenges::Setup& setup);
  int MaxRetryCount() const override { return 2; }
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
