#pragma once
// Pages that show by themselves, each from a part of a screen:
//
//   "EntryInterstitialComponent": { "TriggerOnViewOpen": false }          // who comes back to the screen
//   "TimeoutInterstitialComponent": { "InterstitialLocation": "Sandbox" } // after each while of play
//
// They never open under a finger: not before none has been down for a second. Once anything else has come in front of
// their screen, the moment has passed. Whether anything shows at all, and what, is the scheduler's business
// (advertisement_helper.h).
#include <string>

#include "game/ui/flow/view.h"

class AdStatusListener;

// Made ready, shown in a free moment, and everything given back: the same for all.
class InterstitialComponent : public ViewComponent {
  DESCRIBED;

 public:
  void LoseFocus(const FlowParameters&) override { Pass(); }
  void OnViewClosed() override { Cancel(); }

 protected:
  void Prepare(const std::string& location);  // a second time changes nothing
  void Cancel();
  virtual void OnEnded() {}  // it was shown and closed, or there is none
  bool IsInFront() const;

  void OnUpdate() override;
  void OnDestroyed() override;

  float _patience = 0;  // seconds within which it must be ready

 private:
  enum class Step { None, Loading, Ready, Showing };

  bool IsCovered() const;
  void Pass();
  void Ask();
  void OnPreloaded(bool isReady, const std::string& location);
  void Show();
  void OnAdStatus(Ref<AdStatusListener> listener);
  void OnShown();
  void GiveBack();
  void End();

  std::string _location;
  Step _step = Step::None;
  float _waited = 0, _rested = 0;  // seconds since it was asked for, and without a finger
  bool _hasTaken = false;          // the room's sounds, and its context
};

// When a screen is entered again: at "InterstitialLocation".
class EntryInterstitialComponent : public InterstitialComponent {
  DESCRIBED;

 public:
  EntryInterstitialComponent() { _patience = 3; }
  static bool HasEnteredView();  // and left it, in this run
  void PrepareAd();

  void OnViewOpened() override;
  void OnViewClosed() override;

 private:
  std::string _interstitialLocation = "ReturnWorldMap", _interstitialFirstEntryLocation = "EnterWorldMap";
  bool _skipFirstEntry = true, _triggerOnViewOpen = true;
};
