#include "game/alchemy/recipes/taken_thing.h"

#include <ranges>

#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/core/scene/scene_objects.h"
#include "game/core/services/core_services.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/composites/composite_object.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/proxies/proxy_asset_sync.h"
#include "physics/collider.h"

std::vector<Ref<SceneObject>> UnloadThing(const SceneObject& thing) {
  std::vector<Ref<SceneObject>> load;
  const auto composite = thing.GetComponent<CompositeObject>();
  if (!composite) return load;
  for (const Ref<IAnchor>& anchor : composite->GetCachedComponents<IAnchor>()) {
    const std::vector<Ref<IAttachment>> attachments = anchor->Attachments();
    for (const Ref<IAttachment>& attachment : attachments | std::views::reverse) {
      if (!attachment) continue;
      load.push_back(attachment->Root());
      anchor->RemoveAttachment(*attachment);
    }
  }
  return load;
}

void UseUpThing(SceneObject& thing) {
  const auto attachment = thing.GetComponent<IAttachment>();
  if (attachment && attachment->CurrentAnchor()) attachment->CurrentAnchor()->RemoveAttachment(*attachment);
  if (const auto service = CoreServices::Get<IDestructionService>()) service->HandleDestruction(thing, false);
}

void PutDownThing(SceneObject& thing) {
  constexpr float Here = 0.06f;  // metres
  const auto held = thing.GetComponent<DollhouseDragAndDroppable>();
  const auto attachment = thing.GetComponent<IAttachment>();
  if (!held || (attachment && attachment->CurrentAnchor())) return;
  const Pose before = thing.WorldPose();
  held->Settle();
  if (glm::length(thing.Position() - before.Position) < Here) return;
  if (attachment && attachment->CurrentAnchor()) attachment->CurrentAnchor()->RemoveAttachment(*attachment);
  thing.SetWorldPose(before);
  SimulateEventSystemDragAndDrop(thing);
}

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

void TakenThing::PutDownLoad() {
  for (const Ref<SceneObject>& lying : _load)
    if (lying) SimulateEventSystemDragAndDrop(lying);
}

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
