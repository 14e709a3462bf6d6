// The tab "Age Gate": opens a gate of any kind with any options, and says how it ended.
#include "canvas/drop_down.h"
#include "canvas/text_field.h"
#include "canvas/toggle.h"
#include "data/text.h"
#include "game/dashboard/dashboard.h"
#include "game/dashboard/popup_message.h"
#include "game/grownups/gate/age_gate.h"
#include "game/grownups/gate/age_gate_builder.h"
#include "object/type.h"
#include "scene/scenes.h"

// Puts one gate together from what stands in the tab. OpenGate copies the toggles, inputs and
// chosen type into a builder, and the builder's two events lead back here: OnOpened may reveal the
// answer, and ShowResult reports the end in the popup.
class AgeGatesTabLayout : public Component {
  DESCRIBED;

 public:
  void OnTypeChosen(int type);
  void OpenGate();

 protected:
  void OnWake() override;

 private:
  void OnOpened();
  void ShowResult(AgeGateChallengeResult result);

  Ref<DropDown> _typeDropdown;
  Ref<PopupMessage> _popup;
  Ref<Toggle> _saveBirthYearToggle, _showChallengeMessageToggle, _showTitleToggle, _showCloseButtonToggle,
      _showResultMessageToggle, _showLeavingAgeGateToggle, _showFullScreenCloseButtonToggle,
      _dashboardHiddenOnAgeGateCompleteToggle, _showAnswerToggle;
  Ref<TextField> _maxAttemptsInput, _noteMessageInput;
  // Holds the last number that could be used. If the input holds no usable number, OpenGate falls
  // back on this value, which is 2 until a number has been accepted.
  int _maxAttempts = 2;
};

TYPE(AgeGatesTabLayout, "Vantor.AgeGates.Debugging.Dashboard.AgeGatesTabLayout") {
  type.Base<Component>();
  type.Field("TypeDropdown", &AgeGatesTabLayout::_typeDropdown);
  type.Field("Popup", &AgeGatesTabLayout::_popup);
  type.Field("SaveBirthYearToggle", &AgeGatesTabLayout::_saveBirthYearToggle);
  type.Field("ShowChallengeMessageToggle", &AgeGatesTabLayout::_showChallengeMessageToggle);
  type.Field("ShowTitleToggle", &AgeGatesTabLayout::_showTitleToggle);
  type.Field("ShowCloseButtonToggle", &AgeGatesTabLayout::_showCloseButtonToggle);
  type.Field("ShowResultMessageToggle", &AgeGatesTabLayout::_showResultMessageToggle);
  type.Field("ShowLeavingAgeGateToggle", &AgeGatesTabLayout::_showLeavingAgeGateToggle);
  type.Field("ShowFullScreenCloseButtonToggle", &AgeGatesTabLayout::_showFullScreenCloseButtonToggle);
  type.Field("DashboardHiddenOnAgeGateCompleteToggle", &AgeGatesTabLayout::_dashboardHiddenOnAgeGateCompleteToggle);
  type.Field("ShowAnswerToggle", &AgeGatesTabLayout::_showAnswerToggle);
  type.Field("MaxAttemptsInput", &AgeGatesTabLayout::_maxAttemptsInput);
  type.Field("NoteMessageInput", &AgeGatesTabLayout::_noteMessageInput);
  type.Field("MaxAttempts", &AgeGatesTabLayout::_maxAttempts);
  type.Method("OnTypeChosen", &AgeGatesTabLayout::OnTypeChosen);
  type.Method("OpenGate", &AgeGatesTabLayout::OpenGate);
}

// The options are the names of the enum's members, and the index chosen is later cast straight
// back to AgeGateChallengeType. That works as long as the enum's values run 0, 1, 2 and so on in
// the order of Members(). The call at the end makes the birth year toggle fit the type that is
// selected at the start.
void AgeGatesTabLayout::OnWake() {
  std::vector<std::string> names;
  for (const TypeInfo::Member& member : Types::Of<AgeGateChallengeType>().Members()) names.push_back(member.Name);
  _typeDropdown->SetOptions(names);
  OnTypeChosen(_typeDropdown->Value());
}

// Hides or shows the toggle without touching its state. OpenGate reads that state for whatever
// type is chosen, so a toggle left on still sets SaveBirthYear while it is hidden.
void AgeGatesTabLayout::OnTypeChosen(int type) {
  _saveBirthYearToggle->OwnObject().SetActive(type == int(AgeGateChallengeType::BirthYear));
}

void AgeGatesTabLayout::OpenGate() {
  // The bound keeps the conversion to int within range, and NaN fails the comparison too. The
  // fraction is cut off: "2.9" gives 2. Text that is no number, or one as large as 3e9, leaves
  // _maxAttempts as it was.
  if (const std::optional<double> limit = ParseNumber(_maxAttemptsInput->Text()); limit && std::abs(*limit) < 1e9)
    _maxAttempts = int(*limit);
  AgeGateBuilder gate;
  gate.SaveBirthYear = _saveBirthYearToggle->IsOn();
  gate.ShowChallengeMessage = _showChallengeMessageToggle->IsOn();
  gate.ShowTitle = _showTitleToggle->IsOn();
  gate.ShowCloseButton = _showCloseButtonToggle->IsOn();
  gate.ShowResultMessage = _showResultMessageToggle->IsOn();
  gate.ShowLeavingAgeGate = _showLeavingAgeGateToggle->IsOn();
  gate.FullScreenCloseButtonEnabled = _showFullScreenCloseButtonToggle->IsOn();
  gate.MaxAttempts = _maxAttempts;
  gate.ForceBuilderChallengeType = true;  // also where digits take the place of pictures
  // An empty input leaves the builder's own NoteMessage in place instead of overwriting it with
  // nothing.
  if (const std::string& note = _noteMessageInput->Text(); !note.empty()) gate.NoteMessage = note;
  gate.ChallengeType = AgeGateChallengeType(_typeDropdown->Value());
  // For the other types FlowAction keeps what the builder starts with.
  if (gate.ChallengeType == AgeGateChallengeType::Age) gate.FlowAction = "GO_TO_MIXED_AUDIENCE_AGE_GATE";
  // The same three parameters go along with whichever type is chosen.
  gate.ChallengeParameters = {{AgeGateParameters::AgeRange, 100},
                              {AgeGateParameters::MinimumAge, 18},
                              {AgeGateParameters::AppName, "Doll House"}};
  // Both handlers are added before ShowAgeGate, so that an event raised during that call still
  // reaches them.
  gate.Opened.Add(this, &AgeGatesTabLayout::OnOpened);
  gate.Closed.Add(this, &AgeGatesTabLayout::ShowResult);
  // The counterpart is ResetLockState in ShowResult, so the two belong together when either is
  // changed. Both are skipped when there is no dashboard.
  if (Dashboard::Current()) Dashboard::Current()->OnLockedButtonFired();
  gate.ShowAgeGate();
}

// No reference to the opened gate is kept here, so the scenes are searched for it. If several
// gates are found, each shows its answer.
void AgeGatesTabLayout::OnOpened() {
  if (!_showAnswerToggle->IsOn()) return;
  for (const Ref<AgeGate>& gate : Scenes::FindAll<AgeGate>()) gate->ShowAnswer();
}

// What is neither Success nor Failed reads as Cancelled, and so would a value newly added to the
// enum. The lock state is reset at the end unless the tester has asked for the dashboard to stay
// hidden.
void AgeGatesTabLayout::ShowResult(AgeGateChallengeResult result) {
  const char* shown = result == AgeGateChallengeResult::Success  ? "<color=green>Success</color>"
                      : result == AgeGateChallengeResult::Failed ? "<color=red>Failure</color>"
                                                                 : "<color=yellow>Cancelled</color>";
  _popup->ActivatePopup(std::string("Age Gate ") + shown + "!\nClick to continue.");
  if (Dashboard::Current() && !_dashboardHiddenOnAgeGateCompleteToggle->IsOn()) Dashboard::Current()->ResetLockState();
}
