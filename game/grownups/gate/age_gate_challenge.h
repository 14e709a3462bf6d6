#pragma once
// AgeGateChallenge: one question of a gate. A plain object that knows its words, its keys and its answer; the panel
// shows them.
//
//   const auto question = AgeGateChallenges::Make(AgeGateChallengeType::Sequence, setup);
//   question->Reset(0);                                 // a new one; Prompt is "FIVE, ZERO, SEVEN, TWO"
//   question->Attempt("5072");                          // Success
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/grownups/gate/age_gate_builder.h"
#include "game/platform/clock/timestamp.h"
#include "render/texture.h"

class AgeGateConfiguration;

// What a question is answered with; the panel shows nothing else.
enum class AgeGateLayout { Digits, Shapes, Shirts, Years };

struct AgeGateKey {
  std::string Text;     // is what it answers
  std::string Picture;  // a packaged path
  Color Tint;
};

struct AgeGateExitTitle {
  std::string FirstPart, AppName, MiddlePart, EndPart;
};

class AgeGateChallenge {
 public:
  explicit AgeGateChallenge(AgeGateLayout layout) : Layout(layout) { _attemptDurationTracker.Begin(); }
  virtual ~AgeGateChallenge() = default;

  const AgeGateLayout Layout;
  std::string Title, Prompt, TopTitle, MiddleTitle;  // the empty ones are not shown
  std::vector<AgeGateKey> Keys;                      // with pictures
  int MostKeys = std::numeric_limits<int>::max();    // that can be told apart: more of them would all be right
  std::vector<std::string> Years;                    // to choose from
  Handle<Texture> Image, Mask;                       // above the keys
  std::optional<AgeGateExitTitle> ExitTitle;
  bool EnableOkButton = false, EnableResetInputButton = false;
  bool ChallengeOnButtonPress = true;      // else the OK key hands the answer in
  int MaxInputLength = -1;                 // -1: any
  float MessageDisplayDelayDuration = -1;  // seconds; -1: as ever

  int AttemptsCount = 0, FailedAttemptsCount = 0;
  virtual int MaxRetryCount() const { return _maxRetryCount; }  // the wrong answer that ends the gate
  bool HasAccepted(AgeGateChallengeResponse response) const;    // the last answer, though another question may follow
  void SetMaxRetryCount(int count) { _maxRetryCount = count; }

  virtual void Reset(int keys) = 0;                  // another question, for so many keys with pictures
  virtual std::string Answer() const { return {}; }  // where one text alone is right
  virtual bool IsComplete(const std::string& input) const;
  virtual bool IsValidResponse(const std::string& input) const { return input == Answer(); }
  virtual AgeGateChallengeResponse Attempt(const std::string& input);  // None: that was no answer yet

 protected:
  virtual void OnValidResponse(const std::string& input) {}
  virtual bool IsEnough() const { return true; }  // else another question follows the right answer

 private:
  void LogAttemptGateTelemetry(AgeGateChallengeResponse response);
  int _maxRetryCount = 2;
  DurationTracker _attemptDurationTracker;
};

namespace AgeGateChallenges {
struct Setup {
  const AgeGateConfiguration& Configuration;
  const FlowParameters& Parameters;  // AgeGateParameters
  bool SaveBirthYear = false;
};
// Without the parameters that it needs a kind throws.
std::unique_ptr<AgeGateChallenge> Make(AgeGateChallengeType type, const Setup& setup);
AgeGateChallengeType Named(const std::string& name);  // in configurations and parameters; Default if there is none
}  // namespace AgeGateChallenges

namespace AgeGateUtilities {
std::string GetLocalizedText(const std::string& key, const std::string& defaultValue);  // in capitals
}
