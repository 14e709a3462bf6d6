#include "game/dollhouse/painting/painter.h"

#include <array>

#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/scene/registry/registry_service.h"
#include "game/touch/pointer_trigger.h"
#include "game/visuals/paint/paintable.h"
#include "object/log.h"
#include "object/type.h"
#include "physics/collider.h"
#include "physics/physics.h"
#include "render/camera.h"

TYPE(IDollhouseTool, "Vantor.VIX.IDollhouseTool") {}
TYPE(PainterComponent, "Vantor.VIX.Painting.PainterComponent") {
  type.Base<Component>();
  type.Field("ClearPaint", &PainterComponent::_clearPaint);
  type.Field("RaycastLayerMask", &PainterComponent::_raycastLayerMask);
  type.Field("RaycastCameraRegistryId", &PainterComponent::_raycastCameraRegistryId);
  type.Field("TagComparison", &PainterComponent::_tagComparison);
  type.Field("SpawningDepth", &PainterComponent::_spawningDepth);
  type.Field("PaintAppliedVfx", &PainterComponent::_paintAppliedVfx);
  type.Event("PaintApplied", &PainterComponent::PaintApplied);
  type.Event("OnPreview", &PainterComponent::OnPreview);
  type.Method("OnDragStarted", &PainterComponent::OnDragStarted);
  type.Method("OnDragEnd", &PainterComponent::OnDragEnd);
}

void PainterComponent::OnWake() {
  const auto registry = CoreServices::Get<IRegistryService>();
  const Ref<SceneObject> eye = registry ? registry->Get<SceneObject>(_raycastCameraRegistryId) : nullptr;
  if (eye) _raycastCamera = eye->GetComponent<Camera>();
  if (!_raycastCamera) Log::Error("Unable to raycast a paintable target as the camera to use is null.", this);
}

void PainterComponent::Initialize(const std::string& inventoryID) {
  if (!TakeUp(inventoryID)) return Log::Error("Nothing says what " + inventoryID + " paints with", this);
  Announce(true);
  _isInitialized = true;
}

void PainterComponent::SetTexture(const std::optional<std::string>& guid) {
  if (guid && !guid->empty()) _textureReference = AssetRef<Texture>(guid);
  _textureReference.Load();
}

// The trays make room for it, and come back after it.
void PainterComponent::Announce(bool hasBegun) {
  GameEventDispatcher::DispatchEvent(
      DragAndDropGameEvent{.SceneObjectDragged = OwnObject(),
                           .Status = hasBegun ? DragAndDropStatus::DragStart : DragAndDropStatus::DragEnd,
                           .PointerEventData = nullptr,
                           .CreatedFromTray = hasBegun});
}

void PainterComponent::OnDragStarted(Ref<PointerTrigger>, const PointerPtr& event) {
  if (!event) throw NullArgumentError("pointerEventData");
  if (_eventData && _eventData->Id != event->Id) return;
  _eventData = event;
  Follow();  // before it is seen anywhere else
}

void PainterComponent::Follow() {
  if (_raycastCamera)
    OwnObject().SetPosition(_raycastCamera->ScreenToWorld(Vec3(_eventData->Position, _spawningDepth)));
}

void PainterComponent::OnLateUpdate() {
  if (!_eventData) return;
  Follow();
  if (!_isInitialized || (_textureReference && !_textureReference.Loaded())) return;
  const Ref<IPaintable> found = RaycastPaintableTarget(_eventData->Position);
  const Ref<PaintableTarget> surface = found ? found->RootPaintable() : nullptr;
  if (surface == _paintableTarget) return;
  EndPreview();
  _paintableTarget = surface;
  if (!surface) return;
  surface->PreviewPaint(_clearPaint ? nullptr : _textureReference.Loaded(), _clearPaint ? Color{0, 0, 0, 0} : _color);
  OnPreview(this);
}

void PainterComponent::EndPreview() {
  if (const Ref<PaintableTarget> surface = std::exchange(_paintableTarget, nullptr)) surface->ClearPreview();
}

// Dolls and toys stand in front of what can be painted, by the dozen.
Ref<IPaintable> PainterComponent::RaycastPaintableTarget(Vec2 pointed) const {
  if (!_raycastCamera) return {};
  const Ray ray = _raycastCamera->ScreenRay(pointed);
  Ref<IPaintable> nearest;
  float distance = Unlimited;
  for (uint32_t left = _raycastLayerMask.Bits; left; left &= left - 1) {
    const LayerMask layer{left & -left};
    std::array<RayHit, 32> buffer;
    for (const RayHit& hit : Physics::RaycastAll(ray, buffer, {.Layers = layer}, distance)) {
      const auto surface = hit.Hit->GetComponent<IPaintable>();
      if (!surface || !surface->RootPaintable() || !_tagComparison.AreTagsMatching(surface->Tags())) continue;
      nearest = surface;
      distance = hit.Distance;
      break;
    }
  }
  return nearest;
}

void PainterComponent::OnDragEnd(Ref<PointerTrigger>, const PointerPtr& event) {
  if (!event) throw NullArgumentError("pointerEventData");
  if (_isInitialized && !event->WasCanceled) {
    if (!_paintableTarget)
      if (const Ref<IPaintable> found = RaycastPaintableTarget(event->Position))
        _paintableTarget = found->RootPaintable();
    if (const Ref<PaintableTarget> surface = std::exchange(_paintableTarget, nullptr)) Apply(*surface);
  }
  EndPreview();
  _eventData = nullptr;
  Released(this);
  if (std::exchange(_isInitialized, false)) Announce(false);
}

void PainterComponent::Apply(PaintableTarget& surface) {
  constexpr float VfxDestroyDelay = 3;
  // A reference of its own: this one goes with the brush.
  _clearPaint
      ? surface.ClearPaint()
      : surface.SetPaint(_textureReference ? AssetRef<Texture>(_textureReference.Text()) : AssetRef<Texture>(), _color);
  if (_paintAppliedVfx) {
    _paintAppliedVfx->SetParent(OwnObject().Parent(), Keep::World);  // it stays where the brush was
    _paintAppliedVfx->SetActive(true);
    DestroyLater(_paintAppliedVfx, VfxDestroyDelay);
  }
  PaintApplied(this);
}
