#include "game/dollhouse/prop_arrangement.h"

#include <algorithm>
#include <deque>

#include "authored/authoring.h"
#include "game/core/scene/scene_objects.h"
#include "game/interaction/attachments/anchor.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/scene/proxies/object_proxy.h"
#include "object/guard.h"
#include "object/type.h"

// Takes only what was made at its anchor: what has been taken away does not come back.
class PropArrangementAttachingHandler : public IAttachingHandler {
  DESCRIBED;

 public:
  std::optional<AttachmentPlace> CanAttach(IAnchor& anchor, IAttachment& attachment) const override {
    const Ref<SceneObject> place = anchor.Root();
    if (!attachment.Root() || !attachment.Root()->IsBelow(*place)) return {};
    return AttachmentPlace{place->Position(), place->Rotation()};
  }
  void Attach(IAnchor& anchor, IAttachment& attachment) override {
    attachment.Root()->SetParent(anchor.Root(), Keep::World);
    attachment.Root()->SetPosition(anchor.Root()->Position());
    attachment.Root()->SetRotation(anchor.Root()->Rotation());
  }
  void Detach(IAnchor&, IAttachment& attachment) override {
    const Ref<SceneObject> root = attachment.Root();
    if (!root) return;
    if (_resetOrientationOnDetach) root->SetAngles(attachment.DefaultRotation());
    root->SetParent({}, Keep::World);
  }

 private:
  bool _resetOrientationOnDetach = true;
};

TYPE(PropArrangementAttachingHandler, "Vantor.VIX.PropArrangements.PropArrangementAttachingHandler") {
  type.Field("ResetOrientationOnDetach", &PropArrangementAttachingHandler::_resetOrientationOnDetach);
}
TYPE(PropArrangement::AnchorSet, "Vantor.VIX.PropArrangements.AnchorSet") {
  type.Field("AssetReference", &PropArrangement::AnchorSet::AssetReference);
  type.Field("Anchors", &PropArrangement::AnchorSet::Anchors);
  type.Field("FixedReleaseOrder", &PropArrangement::AnchorSet::FixedReleaseOrder);
}
TYPE(PropArrangement, "Vantor.VIX.PropArrangements.PropArrangement") {
  type.Base<Component>();
  type.Field("DragAndDroppable", &PropArrangement::_dragAndDroppable);
  type.Field("ActivateProxiesImmediately", &PropArrangement::_activateProxiesImmediately);
  type.Field("AnchorSets", &PropArrangement::_anchorSets);
  type.Method("ActivateProxies", &PropArrangement::ActivateProxies);
  type.Method("SimulateDragAndDrop", &PropArrangement::SimulateDragAndDrop);
  type.Event("ProxiesLoaded", &PropArrangement::ProxiesLoaded);
  type.Event("ProxiesActivated", &PropArrangement::ProxiesActivated);
  type.Event("Emptied", &PropArrangement::Emptied);
  type.Authoring(&PropArrangement::Author);
}

void PropArrangement::Author(Authoring& authoring) {
  authoring.Default(_dragAndDroppable, GetComponent<DragAndDroppable>());
  for (const AnchorSet& set : _anchorSets)
    for (const Ref<Anchor>& anchor : set.Anchors)
      if (!anchor || !dynamic_cast<PropArrangementAttachingHandler*>(anchor->AttachingHandler()))
        authoring.Mistake("AnchorSets",
                          "The assigned anchor must have PropArrangementAttachingHandler as its _attachingHandler.");
}

void PropArrangement::OnEnabled() {
  for (const AnchorSet& set : _anchorSets)
    for (const Ref<Anchor>& anchor : set.Anchors)
      anchor->AttachmentRemoved.Add(this, &PropArrangement::OnAttachmentRemoved);
  if (_data && _data->HasKey(IsInitializedKey)) {
    _isComplete = true;
    if (_dragAndDroppable) _dragAndDroppable->SetEnabled(false);
    return;
  }
  if (_dragAndDroppable) _dragAndDroppable->DropEnded.Add(this, &PropArrangement::OnDropEnded);
  StartRoutine(Fill());
}

void PropArrangement::OnDisabled() {
  for (const AnchorSet& set : _anchorSets)
    for (const Ref<Anchor>& anchor : set.Anchors)
      if (anchor) anchor->AttachmentRemoved.Remove(this, &PropArrangement::OnAttachmentRemoved);
  if (_dragAndDroppable) _dragAndDroppable->DropEnded.Remove(this, &PropArrangement::OnDropEnded);
  if (_isComplete) return;
  _things.clear();
}

// ---- New ----

// All are shown in the same frame.
Routine PropArrangement::Fill() {
  for (const AnchorSet& set : _anchorSets)
    for (const Ref<Anchor>& anchor : set.Anchors) {
      const SceneObject& place = *anchor->Root();
      _things.emplace_back(set.AssetReference, SpawnSettings{anchor->Root(), place.Position(), place.Rotation()});
    }
  if (!_activateProxiesImmediately) {
    for (const ComingThing& thing : _things) co_await thing.Made();
    ShowThings(false);  // the arrangement wakes all that stands on it
  }
  for (const ComingThing& thing : _things) co_await thing.Loaded();
  std::erase_if(_things, [](const ComingThing& thing) { return !thing.Thing(); });
  Guarded(this, [this] { ProxiesLoaded(this); });

  RoutineWait allowed = Until([this] { return _activateProxiesImmediately || _mayActivate; });
  co_await allowed;
  ShowThings(true);
  for (const ComingThing& thing : _things) co_await thing.Ready();
  // While the whole is being put away, what comes now would be saved by nobody.
  RoutineWait open = Until([own = GetAbove<ObjectProxy>()] { return !own || !own->IsUnloading(); });
  co_await open;
  for (ComingThing& thing : _things) Attach(thing);
  if (_data) _data->Set(IsInitializedKey, true);
  _isComplete = true;
  Guarded(this, [this] { ProxiesActivated(this); });
}

void PropArrangement::ShowThings(bool areShown) const {
  for (const ComingThing& thing : _things)
    if (thing.Root()) thing.Root()->SetActive(areShown);
}

void PropArrangement::Attach(ComingThing& coming) const {
  const Ref<SceneObject> thing = coming.Thing();
  if (!thing) return;
  HandOver(_transferDatas, *thing);
  const auto attachment = thing->GetComponent<IAttachment>();
  if (const auto anchor = thing->GetAbove<IAnchor>(); anchor && attachment) anchor->AddAttachment(*attachment);
  coming.Join("Props");
}

std::vector<Ref<ObjectProxy>> PropArrangement::ProxiesToActivate() const {
  std::vector<Ref<ObjectProxy>> proxies;
  for (const ComingThing& thing : _things)
    if (thing.Root()) proxies.push_back(thing.Root()->GetComponent<ObjectProxy>());
  return proxies;
}

void PropArrangement::SimulateDragAndDrop() const {
  for (const ComingThing& thing : _things)
    if (thing.Thing()) SimulateEventSystemDragAndDrop(thing.Thing());
}

// ---- In use ----

void PropArrangement::OnDropEnded() {
  const auto held = _dragAndDroppable.As<DollhouseDragAndDroppable>();
  if (held && held->IsSimulatingStartTouch()) return;
  _dragAndDroppable->DropEnded.Remove(this, &PropArrangement::OnDropEnded);
  _dragAndDroppable->SetEnabled(false);
}

void PropArrangement::OnAttachmentRemoved() {
  size_t count = 0;
  for (AnchorSet& set : _anchorSets) {
    if (set.FixedReleaseOrder) DoReleaseOrderCheck(set.Anchors);
    count += GetAttachmentCount(set.Anchors);
  }
  if (count == 0) Emptied(this);
}

size_t PropArrangement::GetAttachmentCount(const std::vector<Ref<Anchor>>& anchors) {
  size_t count = 0;
  for (const Ref<Anchor>& anchor : anchors) count += anchor->Attachments().size();
  return count;
}

void PropArrangement::DoReleaseOrderCheck(std::vector<Ref<Anchor>>& anchors) {
  std::deque<size_t> empty;
  for (size_t i = 0; i < anchors.size(); ++i) {
    if (anchors[i]->Attachments().empty()) {
      empty.push_back(i);
    } else if (!empty.empty()) {
      SceneObject &filled = anchors[i]->OwnObject(), &place = anchors[empty.front()]->OwnObject();
      const Pose free = place.WorldPose();
      place.SetWorldPose(filled.WorldPose());
      filled.SetWorldPose(free);
      std::swap(anchors[i], anchors[empty.front()]);
      empty.pop_front();
    }
  }
}
