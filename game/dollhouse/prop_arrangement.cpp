#include "game/dollhouse/prop_arrangement.h"

#include <algorithm>
#include <deque>

#include "authored/authoring.h"
#include "game/core/scene/scene_objects.h"
#include "game/interaction/attachments/anchor.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/scene/composites/composite_object.h"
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
        authoring.Mistake("AnchorSets", "each anchor needs a PropArrangementAttachingHandler");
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
  for (const Request<Ref<SceneObject>>& one : std::exchange(_coming, {})) one.Release();
  for (const Ref<ObjectProxy>& proxy : std::exchange(_proxies, {}))
    if (proxy) proxy->Dispose();
}

// ---- New ----

Request<Ref<SceneObject>> PropArrangement::Bring(const AnchorSet& set, const Anchor& anchor) const {
  const SceneObject& place = *anchor.Root();
  return set.AssetReference.Instantiate(
      {.Parent = anchor.Root(), .Position = place.Position(), .Rotation = place.Rotation()});
}

void PropArrangement::Take(SceneObject& placeholder) {
  const auto proxy = placeholder.GetComponent<ObjectProxy>();
  if (!proxy) return;
  proxy->SetIsPersistent(false);
  proxy->SetParent(GetAbove<ObjectProxy>());
  proxy->LoadAssets();
  _proxies.push_back(proxy);
}

Routine PropArrangement::Fill() {
  for (const AnchorSet& set : _anchorSets)
    for (const Ref<Anchor>& anchor : set.Anchors) _coming.push_back(Bring(set, *anchor));
  for (size_t i = 0; i < _coming.size(); ++i) {
    const Request<Ref<SceneObject>> one = _coming[i];
    co_await one;
    if (one.Result()) Take(*one.Result());
    if (one.Error()) Log::Exception(one.Error(), this);
  }
  RoutineWait loaded = Until(
      [this] { return std::ranges::all_of(_proxies, [](const auto& proxy) { return !proxy || proxy->IsLoaded(); }); });
  co_await loaded;
  std::erase_if(_proxies, [](const auto& proxy) { return !proxy || !proxy->AssetInstance(); });
  for (const Ref<ObjectProxy>& proxy : _proxies)
    if (const auto held = proxy->AssetInstance()->GetComponent<DragAndDroppable>()) held->Cancel();
  Guarded(this, [this] { ProxiesLoaded(this); });

  RoutineWait allowed = Until([this] { return _activateProxiesImmediately || _mayActivate; });
  co_await allowed;
  for (const Ref<ObjectProxy>& proxy : _proxies) proxy->Activate();
  // While the whole is being put away, what comes now would be saved by nobody.
  RoutineWait shown = Until([this, own = GetAbove<ObjectProxy>()] {
    return !(own && own->IsUnloading()) && std::ranges::all_of(_proxies, [](const auto& proxy) {
      return !proxy || proxy->AssetInstance()->IsActive();
    });
  });
  co_await shown;
  for (const Ref<ObjectProxy>& proxy : _proxies)
    if (proxy) Attach(*proxy);
  if (_data) _data->Set(IsInitializedKey, true);
  _isComplete = true;
  Guarded(this, [this] { ProxiesActivated(this); });
}

void PropArrangement::Attach(ObjectProxy& proxy) const {
  SceneObject& thing = *proxy.AssetInstance();
  const auto composite = thing.GetComponent<CompositeObject>();
  const auto output = composite ? composite->GetCachedComponent<ITransferOutput>() : nullptr;
  if (output)
    for (const auto& data : _transferDatas) Guarded(&thing, [&] { output->ProcessData(data); });
  const auto attachment = thing.GetComponent<IAttachment>();
  if (const auto anchor = thing.GetAbove<IAnchor>(); anchor && attachment) anchor->AddAttachment(*attachment);
  proxy.SetIsPersistent(true);
  proxy.SetDirty(true, true);
}

void PropArrangement::SimulateDragAndDrop() const {
  for (const Ref<ObjectProxy>& proxy : std::vector(_proxies))
    if (proxy && proxy->AssetInstance()) SimulateEventSystemDragAndDrop(proxy->AssetInstance());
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
    for (const Ref<Anchor>& anchor : set.Anchors) count += anchor->Attachments().size();
  }
  if (count == 0) Emptied(this);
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
