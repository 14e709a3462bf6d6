#pragma once
// Tutorial hints: short animations that show what to do: a hand that draws a thing out of the tray. The hint only
// plays; its handle decides when, and is what screens hold:
//
//   _hint->HintStarting.Add(this, &Tray::PlaceHint);
//   _hint->Activate();                                   // after the handle's delay, then again and again
//   _hint->Deactivate();
#include <string>

#include "object/event.h"

class SceneObject;

class ITutorialHint {
 public:
  virtual ~ITutorialHint() = default;
  Event<Ref<ITutorialHint>> HintCompleted;  // at its natural end, not when it is stopped

  virtual Ref<SceneObject> HintTransform() const = 0;
  virtual const std::string& ID() const = 0;
  virtual void Play() = 0;  // from its beginning
  virtual void Stop(bool stopImmediate = false) = 0;
};

class ITutorialHintHandle {
 public:
  virtual ~ITutorialHintHandle() = default;
  Event<Ref<ITutorialHintHandle>> HintStarting;  // each time, before the hint plays
  Event<Ref<ITutorialHintHandle>> HintCompleted;

  virtual const std::string& HintID() const = 0;
  virtual Ref<SceneObject> HintTransform() const = 0;  // what may be moved before the hint plays
  virtual void Activate(bool skipDelay = false) = 0;
  virtual void Deactivate(bool stopImmediate = false) = 0;
};
