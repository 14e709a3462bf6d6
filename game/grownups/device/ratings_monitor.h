#pragma once
// RatingsMonitor: finds the moment to ask for a rating: after some minutes of play, when the child comes to the title
// or back into the house, and never under a loading screen.
//
//   "RatingsMonitor": { "SelfInitializeAfterLoadingScreen": true }
#include <memory>

#include "game/core/time/timer.h"
#include "game/scene/contexts/stage_contexts.h"
#include "game/ui/flow/loading_screens_service.h"
#include "game/ui/flow/view_events.h"

// The minutes that count: of "RTAMinimumAppTime" and "RTAFireTime" in the configuration.
namespace VIXRatingsHelper {
bool TriggerRTA();  // whether grown-ups were asked
bool CanFireRTA();
float TimeUntilNextRTA();  // minutes
}  // namespace VIXRatingsHelper

class RatingsMonitor : public Component {
  DESCRIBED;

 public:
  bool Initialize();  // whether grown-ups were asked right away

 protected:
  void OnWake() override;
  void OnDestroyed() override;

 private:
  bool TriggerRta();
  void Restart(float seconds);
  void TryAgain();
  void OnTimerCompleted();
  void OnLoadingScreenHidden();
  void OnContextChanged(const StageContext& context, ContextChangeType change);
  void OnViewGameEvent(const ViewGameEvent& event);

  bool _selfInitializeAfterLoadingScreen = false;
  std::unique_ptr<AutoTimer> _fireTimer;
  bool _inBlockingContext = false;
};
