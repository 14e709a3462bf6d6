// The oven: grids that cook, and what they have in common.
//
//   "Oven": {}                                                     // all grids below it
//   "wire": [{ "on": "Oven.CookingStarted", "call": "Door/Container.Close" },
//            { "on": "Oven.AllCookingStopped", "call": "Door/Container.Open" },
//            { "on": "Oven.FoodNear", "call": "Door/Container.Open" },              // of a kind that it can take
//            { "on": "Oven.FoundEmpty", "call": "Door/Container.Shut" }]
#include <algorithm>

#include "authored/authoring.h"
#include "game/core/time/timer.h"
#include "game/interaction/attachments/anchoring_handler.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/interaction/proximity/proximity_zone.h"
#include "game/props/cooking_station.h"
#include "game/touch/pointer_trigger.h"
#include "object/type.h"

class OvenGrid : public CookingStation {
  DESCRIBED;

 public:
  OvenGrid() : CookingStation("Oven.UnloadTimestamp") {}
};

class Oven : public Component {
  DESCRIBED;

 public:
  bool IsCooking() const {
    return std::ranges::any_of(_grids, [](const Ref<OvenGrid>& grid) { return grid && grid->IsCooking(); });
  }

  // What is held before the door comes and goes as a finger trembles.
  void OnFoodNear(Ref<ProximityZone>, Ref<ProximityTrigger> food) {
    const auto attachment = food->GetComponent<IAttachment>();
    const auto takes = [&](const Ref<OvenGrid>& grid) { return grid && grid->CanTake(*attachment); };
    if (!attachment || std::ranges::none_of(_grids, takes)) return;
    _foodLeft.Stop();
    _foodNear();
  }
  void OnFoodLeft() { _foodLeft.Start(); }

  void OnDoorOpened() { SetDoorOpen(true); }
  void OnDoorClosed() { SetDoorOpen(false); }

 protected:
  void OnWake() override {
    for (const Ref<OvenGrid>& grid : _grids) {
      grid->CookingStarted.Add(this, &Oven::OnCookingStarted);
      grid->CookingStopped.Add(this, &Oven::OnCookingStopped);
    }
    _foodLeft.Completed.Add(this, &Oven::OnFoodPassed);
  }
  // The last finger in the room may have been passing by with food.
  void OnStart() override {
    if (IsEmpty()) _foundEmpty();
  }

 private:
  void OnCookingStarted(Ref<CookingStation> grid) {
    _cookingStarted(grid);
    TendFire();
  }
  void OnCookingStopped(Ref<CookingStation> grid) {
    _cookingStopped(grid);
    TendFire();
    if (!IsCooking()) _allCookingStopped();
  }
  // Nothing bakes behind an open door; shut again, it goes on.
  void SetDoorOpen(bool isOpen) {
    _isDoorOpen = isOpen;
    for (const Ref<OvenGrid>& grid : _grids)
      if (grid) grid->SetResting(isOpen);
    TendFire();
  }
  void TendFire() {
    const bool burns = IsCooking() && !_isDoorOpen;
    if (std::exchange(_burns, burns) != burns) (burns ? _fireLit : _fireWentOut)();
  }
  void OnFoodPassed() {
    if (IsEmpty()) _foodPassed();
  }
  bool IsEmpty() const {
    return std::ranges::all_of(_grids, [](const Ref<OvenGrid>& grid) { return !grid || grid->IsEmpty(); });
  }
  void Author(Authoring& authoring) { authoring.Default(_grids, GetAllBelow<OvenGrid>(Inactive::Include)); }

  std::vector<Ref<OvenGrid>> _grids;
  Event<Ref<CookingStation>> _cookingStarted, _cookingStopped;
  Event<> _allCookingStopped, _foodNear, _foodPassed, _foundEmpty, _fireLit, _fireWentOut;
  bool _isDoorOpen = false, _burns = false;
  AutoTimer _foodLeft{this, 0.6f};
};

// Takes only what has nothing on it. In there, food hears no taps: they mean the oven.
class OvenAttachingHandler : public AnchoringHandler {
  DESCRIBED;

 public:
  std::optional<AttachmentPlace> CanAttach(IAnchor& anchor, IAttachment& attachment) const override {
    if (!AttachmentsExtensions::GetChildren(attachment, false).empty()) return {};
    return AnchoringHandler::CanAttach(anchor, attachment);
  }
  void Attach(IAnchor& anchor, IAttachment& attachment) override {
    AnchoringHandler::Attach(anchor, attachment);
    HearTaps(attachment, false);
  }
  void Detach(IAnchor& anchor, IAttachment& attachment) override {
    AnchoringHandler::Detach(anchor, attachment);
    HearTaps(attachment, true);
  }

 private:
  static void HearTaps(const IAttachment& attachment, bool hears) {
    const auto trigger = attachment.Root() ? attachment.Root()->GetComponent<PointerTrigger>() : nullptr;
    if (!trigger) return;
    const auto others = trigger->EventMask & ~PointerTriggerEventFlags::Clicked;
    trigger->EventMask = hears ? others | PointerTriggerEventFlags::Clicked : others;
  }
};

TYPE(OvenGrid, "Vantor.VIX.Content.Oven.Behaviours.OvenGrid") { type.Base<CookingStation>(); }
TYPE(Oven, "Vantor.VIX.Content.Oven.Behaviours.Oven") {
  type.Base<Component>();
  type.Field("Grids", &Oven::_grids);
  type.Event("CookingStarted", &Oven::_cookingStarted);
  type.Event("CookingStopped", &Oven::_cookingStopped);
  type.Event("AllCookingStopped", &Oven::_allCookingStopped);
  type.Event("FireLit", &Oven::_fireLit);
  type.Event("FireWentOut", &Oven::_fireWentOut);
  type.Event("FoodNear", &Oven::_foodNear);
  type.Event("FoodPassed", &Oven::_foodPassed);
  type.Event("FoundEmpty", &Oven::_foundEmpty);  // when the room opens
  type.Method("OnFoodNear", &Oven::OnFoodNear);
  type.Method("OnFoodLeft", &Oven::OnFoodLeft);
  type.Method("OnDoorOpened", &Oven::OnDoorOpened);
  type.Method("OnDoorClosed", &Oven::OnDoorClosed);
  type.Authoring(&Oven::Author);
}
TYPE(OvenAttachingHandler, "Vantor.VIX.Content.Oven.OvenAttachingHandler") { type.Base<AnchoringHandler>(); }
