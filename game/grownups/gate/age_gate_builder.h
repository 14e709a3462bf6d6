#pragma once
// AgeGateBuilder: asks a question that only a grown-up can answer, before something that children should not reach.
//
//   AgeGateBuilder gate;
//   gate.ChallengeType = AgeGateChallengeType::Sequence;
//   gate.ShowLeavingAgeGate = false;                          // nothing leaves the game
//   gate.Succeeded.Add(this, &SettingsButton::Open);
//   gate.ShowAgeGate();
//
// What it asks for outlives the builder. The answer comes while the gate is still closing: a flow action that follows
// it needs queue="true".
#include <memory>
#include <string>

#include "game/ui/flow/flow_parameters.h"
#include "game/ui/styles/vui_style_resource.h"

class AgeGate;

// The kinds of questions.
enum class AgeGateChallengeType {
  Default = 0,  // as the configuration says, else Sequence
  Age = 1,      // how old the player is
  BirthYear = 2,
  Multiplication = 3,
  Sequence = 4,  // digits that are spelled out
  Shape = 5,     // a shape of a certain colour
  CustomMixedAudienceGate = 6,
  ShapeImage = 7,  // the same, below a picture
  AccessCode = 8,
  ExitGate = 9,         // a shirt with a certain picture
  ExitShapeImage = 10,  // the same, below the app that is about to open
  YearDropdownGate = 11
};

enum class AgeGateChallengeResult { Cancelled = 0, Failed = 1, Success = 2 };
enum class AgeGateChallengeResponse { None = 0, Fail = 1, Success = 2, Retry = 3 };  // to one answer

class IAgeGateChallengeObserver {
 public:
  virtual ~IAgeGateChallengeObserver() = default;
  virtual void OnChallengePresented(const AgeGate& gate) = 0;
  virtual void OnChallengeAttempted(const AgeGate& gate, const std::string& input) = 0;
  virtual void OnChallengeResponseReceived(const AgeGate& gate, AgeGateChallengeResponse response) = 0;
};

// What certain questions want to know, by these names in ChallengeParameters.
namespace AgeGateParameters {
constexpr const char* ChangeToLayer = "ChangeToLayer";  // std::string: the gate is shown on that layer
constexpr const char *Image = "IMAGE_SHAPE_GATE", *Mask = "MASK_SHAPE_GATE";  // Handle<Texture>
constexpr const char* AppName = "APP_NAME";                                   // std::string
constexpr const char* MessageDelay = "MESSAGE_DISPLAY_DELAY_DURATION";        // float, seconds
constexpr const char *AgeRange = "AgeRange", *MinimumAge = "MinimumAge";      // int, for YearDropdownGate
}  // namespace AgeGateParameters

class AgeGateBuilder {
  struct Kept {
    Event<> Cancelled, Failed, Opened, Succeeded;
    FlowParameters ChallengeParameters;
  };
  std::shared_ptr<Kept> _kept = std::make_shared<Kept>();

 public:
  AgeGateBuilder() = default;
  AgeGateBuilder(const AgeGateBuilder&) = delete;

  // One of three, then Closed with the same result.
  Event<>&Cancelled = _kept->Cancelled, &Failed = _kept->Failed, &Succeeded = _kept->Succeeded;
  Event<AgeGateChallengeResult> Closed;  // for those who listen when it is shown
  Event<>& Opened = _kept->Opened;

  Ref<IAgeGateChallengeObserver> ChallengeObserver;
  FlowParameters& ChallengeParameters = _kept->ChallengeParameters;
  FlowParameters Parameters;  // these come first; "AGE_GATE_FIRING_LOCATION" says who asks
  AgeGateChallengeType ChallengeType = AgeGateChallengeType::Default;
  bool ForceBuilderChallengeType = false;  // whatever the configuration says
  Handle<VUIStyleResource> Style;
  bool SaveBirthYear = false;  // BirthYear then takes any age, and keeps the year
  bool ShowTitle = true, ShowChallengeMessage = true, ShowResultMessage = true;
  bool ShowLeavingAgeGate = true;  // the note below
  bool ShowCloseButton = true, FullScreenCloseButtonEnabled = true;
  int MaxAttempts = 2;  // wrong answers that end it; some kinds have a limit of their own
  std::string FlowAction = "GO_TO_AGE_GATE";
  std::string NoteMessage = "AGEGATE_LEAVING_APP";
  std::string TitleMessage;  // in place of the question's own title

  void ShowAgeGate() const { ShowAgeGate(CreateFlowParameters()); }
  void ShowAgeGate(const FlowParameters& parameters) const;
  FlowParameters CreateFlowParameters() const;
};
