/*
 * Lets an event through and then holds further ones back until a timer has run out. _inCooldown
 * decides whether a trigger passes, and each start puts a new timer in place of the old. When time
 * is up the end is told first, and then the next event follows if the component loops.
 */
#include "game/scene/composites/cooldown_event.h"

#include "object/random.h"
#include "object/type.h"

void CooldownEvent::OnStart() {
  if (_triggerOnStart) TriggerEvent();
}

void CooldownEvent::OnDisabled() {
  if (_cancelOnDisable) CancelCooldown();
}

void CooldownEvent::TriggerEvent() {
  if (_inCooldown) return;
  // Set before the event is raised, so that a listener that triggers again is turned away.
  _inCooldown = true;
  EventTriggeredOutsideCooldown();
  // A listener may have cancelled; then no timer is started.
  if (_inCooldown) StartCooldown();
}

void CooldownEvent::RefreshEvent() { _inCooldown ? StartCooldown() : TriggerEvent(); }

void CooldownEvent::CancelCooldown() {
  _inCooldown = false;
  _timer.reset();
}

void CooldownEvent::StartCooldown() {
  _timer =
      std::make_unique<AutoTimer>(this, _randomizeDuration ? Random::Range(_minDuration, _maxDuration) : _duration);
  _timer->Completed.Add(this, &CooldownEvent::OnTimeElapsed);
  _timer->Start();
}

void CooldownEvent::OnTimeElapsed() {
  CooldownEnded();
  // The flag is tested first, because cancelling also drops the timer.
  if (!_inCooldown || _timer->IsStarted()) return;  // whoever heard it has cancelled it, or begun anew
  _inCooldown = false;
  if (_loop) TriggerEvent();
}

TYPE(CooldownEvent, "Vantor.Game.Timing.CooldownEvent") {
  type.Base<Component>();
  type.Field("TriggerOnStart", &CooldownEvent::_triggerOnStart);
  type.Field("CancelOnDisable", &CooldownEvent::_cancelOnDisable);
  type.Field("Duration", &CooldownEvent::_duration).NonNegative();
  type.Field("RandomizeDuration", &CooldownEvent::_randomizeDuration);
  type.Field("MinDuration", &CooldownEvent::_minDuration).NonNegative();
  type.Field("MaxDuration", &CooldownEvent::_maxDuration).NonNegative();
  type.Field("Loop", &CooldownEvent::_loop);
  type.Event("EventTriggeredOutsideCooldown", &CooldownEvent::EventTriggeredOutsideCooldown);
  type.Event("CooldownEnded", &CooldownEvent::CooldownEnded);
  type.Method("TriggerEvent", &CooldownEvent::TriggerEvent);
  type.Method("RefreshEvent", &CooldownEvent::RefreshEvent);
  type.Method("CancelCooldown", &CooldownEvent::CancelCooldown);
}
