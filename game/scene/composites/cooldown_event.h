#pragma once
// CooldownEvent: passes on one event, then none until a while has gone by.
//
//   "CooldownEvent": { "Duration": 3 }
//   "wire": [{ "on": "PointerTrigger.Clicked", "call": "CooldownEvent.TriggerEvent" },
//            { "on": "CooldownEvent.EventTriggeredOutsideCooldown", "call": "Burp/AudioPlayer.PlayRandom" }]
#include "game/core/time/timer.h"
#include "scene/component.h"

class CooldownEvent : public Component {
  DESCRIBED;

 public:
  Event<> EventTriggeredOutsideCooldown, CooldownEnded;

  void TriggerEvent();
  void RefreshEvent();    // the same; during a cooldown that begins anew, without an event
  void CancelCooldown();  // without an event

 protected:
  void OnStart() override;
  void OnDisabled() override;

 private:
  void StartCooldown();
  void OnTimeElapsed();

  bool _triggerOnStart = false, _cancelOnDisable = true;
  bool _loop = false;  // the next event comes by itself when the cooldown ends
  float _duration = 2;
  bool _randomizeDuration = false;
  float _minDuration = 2, _maxDuration = 5;
  bool _inCooldown = false;
  std::unique_ptr<AutoTimer> _timer;
};
