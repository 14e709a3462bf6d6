#pragma once
// DollMeals: what a doll eats and drinks out of its hands: one thing at a time, then what was held to its mouth
// meanwhile. It also knows what the doll would eat, and what it refuses.
//
//   if (meals->CanEat(*apple)) meals->Start(*apple);        // the doll eats, until the state that shows it calls End
//   const std::shared_ptr<IConsumable> meal = meals->TakeLast();
#include <memory>
#include <optional>

#include "game/stage_characters/hands/hand_choice.h"
#include "object/event.h"
#include "scene/component.h"

class HeldThings;
class IAttachment;
class IConsumable;

class DollMeals : public Component {
  DESCRIBED;

 public:
  Event<> Changed;  // it begins to eat, or it has done

  bool CanEat(const IAttachment& thing) const;   // now
  bool Refuses(const IAttachment& thing) const;  // it, or something that lies on it
  std::optional<HandSide> HoldsRefused() const;  // the left one for what both hands have

  void Start(IAttachment& held);
  void SetNext(IAttachment& held);
  bool StartNext();   // false: there is nothing, or no longer
  void DropOthers();  // what its hands hold besides that
  void End();         // what is left, such as a cup, stays in the hand; no meal: nothing

  const std::shared_ptr<IConsumable>& Current() const { return _current; }           // none: it does not eat
  std::shared_ptr<IConsumable> TakeLast() { return std::exchange(_last, nullptr); }  // for who speaks of it afterwards
  bool IsDrinking() const;
  void TipBottle();  // in each frame, after the clips have moved its hands

 protected:
  void OnWake() override;
  void OnDisabled() override { End(); }

 private:
  HeldThings& Things() const;

  std::shared_ptr<IConsumable> _current, _last;
  Ref<IAttachment> _next;
  float _time = 0;  // seconds since it began
};
