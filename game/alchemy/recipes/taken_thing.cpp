#include "game/alchemy/recipes/taken_thing.h"

#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/scene/composites/composite_object.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/proxies/proxy_asset_sync.h"
#include "game/scene/things.h"
#include "physics/collider.h"

TakenThing::TakenThing(CombinableBehaviour& thing, bool keepsStack) : _thing(thing), _keepsStack(keepsStack) {
  if (!keepsStack) _load = UnloadThing(thing.OwnObject());
  SceneObject& object = thing.OwnObject();
  thing.SetIsTaken(true);
  if (const auto held = object.GetComponent<DragAndDroppable>()) held->CancelDrop();
  const auto sync = object.GetComponent<ProxyAssetSync>();
  if (sync) _proxy = sync->Proxy();
  if (_proxy) {
    _proxy->KeepData(true);
    _wasAutonomous = _proxy->GetData()->IsAutonomous;
    _proxy->SetIsAutonomous(true);
  }
  _pose = object.LocalPose();
  // Nothing lands on it any more.
  if (const auto composite = object.GetComponent<CompositeObject>())
    composite->ForEachCachedComponent<IAnchor>([&](const Ref<IAnchor>& anchor) {
      if (!anchor->IsEnabled()) return;
      anchor->SetEnabled(false);
      _anchors.push_back(anchor);
    });
  for (const Ref<Collider>& collider : object.GetAllBelow<Collider>())
    if (&collider->OwnObject() != &object && collider->GetAbove<ProxyAssetSync>() == sync) SwitchOff(collider);
  SwitchOff(object.GetComponent<DragAndDroppable>());  // a finger may have pressed it already
}

void TakenThing::SwitchOff(Ref<Component> part) {
  if (!part || !part->IsEnabled()) return;
  part->SetEnabled(false);
  _off.push_back(part);
}

void TakenThing::PutDownLoad() { DropThings(_load); }

bool TakenThing::IsThere() const { return _thing && !(_proxy && (_proxy->IsDestroyed() || _proxy->IsUnloading())); }

void TakenThing::MakeWay() {
  if (!_thing) return;
  UnloadThing(_thing->OwnObject());
  for (const Ref<Collider>& collider : _thing->OwnObject().GetAllBelow<Collider>()) collider->SetEnabled(false);
}

void TakenThing::UseUp() {
  if (_thing) UseUpThing(_thing->OwnObject());
}

void TakenThing::GiveBack() {
  if (!IsThere()) return;
  SceneObject& object = _thing->OwnObject();
  object.SetLocalPose(_pose);
  for (const Ref<Component>& part : _off)
    if (part) part->SetEnabled(true);
  for (const Ref<IAnchor>& anchor : _anchors)
    if (anchor) anchor->SetEnabled(true);
  if (_proxy) {
    _proxy->KeepData(false);
    _proxy->SetIsAutonomous(_wasAutonomous);
  }
  _thing->SetIsTaken(false);
  if (!_keepsStack) PutDownThing(object);
}
