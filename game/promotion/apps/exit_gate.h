#pragma once
// ExitGate: asks a grown-up before anything opens outside of the game, and reports how that went.
//
//   _gate.Closed.Add(this, &Hub::OnGateClosed);
//   _gate.Show({.EntryPoint = "HubButton", .AppName = "PUD", .Icon = icon, .Title = "Puddle Post"});
//
// One right answer may be enough for a while:
//
//   if (_gate.IsSuppressed()) return page.Open();
//   ...
//   if (result == AgeGateChallengeResult::Success) _gate.SuppressUntilLeft(settings.SuppressExitGate);
//
// Each Show ends in exactly one Closed, whatever happens: the back key, a flow that opens no gate, the end of whoever
// asked. Its owner leaves the back key to the gate meanwhile.
#include <string>

#include "game/grownups/gate/age_gate_builder.h"
#include "game/platform/clock/timestamp.h"

class ExitGate : public Object {
 public:
  struct Question {
    std::string EntryPoint, EntryPointDetails, HubType;  // for reports: who asks
    std::string AppName, CreativeName;                   // and what was tapped
    Handle<Texture> Icon;                                // may be none
    std::string Title;                                   // the app, for the family's eyes
    bool IsAddress = false;                              // no page of the store
    std::string Layer;                                   // that the gate is shown on; empty: as ever
    float MessageDelay = -1;                             // seconds; -1: as ever
    std::string FiringLocation;                          // the place that gates can be configured for
  };

  Event<> Opened;
  Event<AgeGateChallengeResult> Closed;

  void Show(const Question& question);  // nothing while it is open
  void Close();                         // as soon as the flow can
  bool IsOpen() const { return _isOpen; }

  bool IsSuppressed() const { return _isSuppressed; }
  void SuppressUntilLeft(bool isSuppressed);  // whoever comes back to the game may be the child

 private:
  void OnClosed(AgeGateChallengeResult result);
  void Watch();

  void OnAppPaused() { _isSuppressed = false; }

  bool _isOpen = false, _isClosing = false, _isSuppressed = false;
  float _secondsWithout = 0;  // the flow stands still, and there is no gate
  DurationTracker _duration;
};
