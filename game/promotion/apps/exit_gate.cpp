/*
 * Leads one age gate at a time from the question to its result, with the reports on both ends.
 * Show fills in the report, builds the gate and lets Watch run on each update. The gate's own
 * answer and Watch giving up both arrive in OnClosed, where _isOpen lets only the first one
 * through.
 */
#include "game/promotion/apps/exit_gate.h"

#include <algorithm>

#include "data/text.h"
#include "device/app.h"
#include "game/core/time/update_runner.h"
#include "game/grownups/gate/age_gate_telemetry.h"
#include "game/ui/flow/flow_manager.h"
#include "loop/time.h"
#include "object/type.h"

namespace {
constexpr const char* GateView = "AGE_GATE";
constexpr float LongestWayToTheGate = 1;  // seconds in which no other screen is on its way
}  // namespace

void ExitGate::Show(const Question& question) {
  if (_isOpen) return;
  using namespace AgeGateTelemetry;
  AddProperty(EntryPoint, question.EntryPoint);
  AddProperty(EntryPointDetails, question.EntryPointDetails);
  AddProperty(HubType, question.HubType);
  AddProperty(AppName, question.AppName);
  AddProperty(CreativeName, question.CreativeName);
  for (const char* ofPictures : {FirstAttemptCorrectAnswer, FirstAttemptImagesShown, SecondAttemptCorrectAnswer,
                                 SecondAttemptImagesShown})  // digits say nothing of these
    AddProperty(ofPictures, "NoAttempt");

  AgeGateBuilder gate;
  gate.ChallengeType = AgeGateChallengeType::ExitShapeImage;
  if (question.Icon) gate.ChallengeParameters.Set(AgeGateParameters::Image, question.Icon);
  gate.ChallengeParameters.Set(AgeGateParameters::AppName, question.Title);
  if (question.MessageDelay >= 0) gate.ChallengeParameters.Set(AgeGateParameters::MessageDelay, question.MessageDelay);
  if (question.IsAddress) gate.ChallengeParameters.Set("EXTERNAL_URL", true);
  if (!question.Layer.empty()) gate.ChallengeParameters.Set(AgeGateParameters::ChangeToLayer, question.Layer);
  if (!question.FiringLocation.empty()) gate.Parameters.Set("AGE_GATE_FIRING_LOCATION", question.FiringLocation);
  gate.Opened.Add(this, [this] { Opened(); });
  gate.Closed.Add(this, &ExitGate::OnClosed);

  // Set before ShowAgeGate, as is the watch: a result that came inside that call would otherwise
  // find _isOpen false and be dropped by OnClosed.
  _isOpen = true;
  _isClosing = false;
  _secondsWithout = 0;
  OpenExitGate();
  _duration.Begin();
  UpdateRunner::UpdateCallback.Add(this, &ExitGate::Watch);
  gate.ShowAgeGate();
}

void ExitGate::Close() {
  if (!_isOpen) return;
  // Only a wish, which Watch tries at once and again on each update until the gate is in front and
  // the flow is free.
  _isClosing = true;
  Watch();
}

void ExitGate::SuppressUntilLeft(bool isSuppressed) {
  _isSuppressed = isSuppressed;
  App::Paused.Add(this, &ExitGate::OnAppPaused);
}

// _isOpen falls first and Closed is raised last, so a listener may call Show again from inside the
// event. Duration and reason are added before CloseExitGate, so that they are there when it is
// called.
void ExitGate::OnClosed(AgeGateChallengeResult result) {
  if (!_isOpen) return;
  _isOpen = false;
  UpdateRunner::UpdateCallback.Remove(this, &ExitGate::Watch);
  AgeGateTelemetry::AddProperty(AgeGateTelemetry::Duration, NumberText(_duration.End()));
  AgeGateTelemetry::AddProperty(AgeGateTelemetry::CloseReason, Upper(Types::NameOf(result)));
  AgeGateTelemetry::CloseExitGate();
  Closed(result);
}

// A busy flow drops what it is asked, and a gate that could not be loaded says nothing.
void ExitGate::Watch() {
  // Without a flow no gate can answer any more, so whoever waits for Closed gets it here.
  if (FlowManager::IsInstanceNull()) return OnClosed(AgeGateChallengeResult::Cancelled);
  FlowManager& flow = FlowManager::Instance();
  // While the flow is busy no time is counted, so a slow change of screens does not cancel the
  // gate.
  if (flow.IsBusy()) return;
  if (flow.IsViewOnTheStack(GateView)) {
    const Ref<View> front = flow.CurrentView();
    // Only with the gate in front, so that CLOSE is not triggered while another view covers it. A
    // gate on the stack has no time limit.
    if (_isClosing && front && front->Key == GateView) flow.TriggerAction("CLOSE");
    return;
  }
  // One long frame counts for at most 0.1 seconds, so a halt of 3 seconds cannot cancel the gate
  // by itself; it takes about ten updates. Only Show resets the sum: time before the gate appeared
  // and after it has gone adds up.
  _secondsWithout += std::min(Time::RawDelta(), 0.1f);
  if (_secondsWithout > LongestWayToTheGate) OnClosed(AgeGateChallengeResult::Cancelled);
}
