#include "game/interaction/solvers/anchoring_solver.h"

#include "game/interaction/attachments/attachments_extensions.h"
#include "game/interaction/solvers/solver_callback_receiver.h"
#include "game/interaction/solvers/stage_services.h"
#include "game/scene/composites/composite_object.h"
#include "game/scene/things.h"
#include "game/visuals/outlines/visual_handler.h"
#include "loop/time.h"
#include "object/type.h"
#include "physics/collider.h"

TYPE(AnchoringSolver, "Vantor.VIX.Anchoring.AnchoringSolver") {
  type.Field("PreviewLerpLength", &AnchoringSolver::_previewLerpLength);
  type.Field("CallbackReceiver", &AnchoringSolver::_callbackReceiver);
  type.Field("HighlightTarget", &AnchoringSolver::_highlightTarget);
  type.Field("HighlightVisualHandlerStack", &AnchoringSolver::_highlightVisualHandlerStack);
}

void AnchoringSolver::Initialize(SceneObject& root, Ref<VisualHandler> visuals) {
  _root = root;
  _visuals = visuals;
  _attachment = root.GetComponent<IAttachment>();
}

// Nobody comes to sit on a cushion that a friend holds: that would be before her face.
std::optional<IAnchoringContainer::Found> AnchoringSolver::FindAnchor(const RayHit& hit) const {
  const auto container = hit ? hit.Hit->GetComponent<IAnchoringContainer>() : nullptr;
  if (!container || !_attachment) return {};
  const auto found = container->GetNearestAttachableAnchor(hit.Point, *_attachment);
  const Ref<SceneObject> carrier = found ? ThingOf(*found->Anchor) : nullptr;
  return carrier && IsCarriedByDoll(*carrier) && CarriesDoll(*_root) ? std::nullopt : found;
}

bool AnchoringSolver::IsCompatible(const SolverInput& input) {
  const auto found = FindAnchor(input.Hit);
  _found = found.value_or(IAnchoringContainer::Found());
  return found.has_value();
}

// While one is shown at an anchor, no other thing is offered that.
void AnchoringSolver::Reserve(bool isReserved) {
  if (!_currentAnchor) return;
  if (isReserved) {
    _currentAnchor->SetPreviewAttachment(_attachment);
  } else if (_currentAnchor->PreviewAttachment() == _attachment) {
    _currentAnchor->SetPreviewAttachment({});
  }
}

void AnchoringSolver::SetCurrent(Ref<IAnchor> anchor) {
  Reserve(false);
  _currentAnchor = anchor;
  Reserve(true);
  _data->Set(CurrentAnchorKey, anchor);
}

Ref<AnchoringSolverCallbackReceiver> AnchoringSolver::ShowToReceiver() {
  const auto receiver = _callbackReceiver.As<AnchoringSolverCallbackReceiver>();
  if (receiver) receiver->Anchor = _currentAnchor;
  return receiver;
}

void AnchoringSolver::BeginGlide(Vec3 from) {
  _previewTime = 0;
  _glidePosition = _glideStart = from;
  _glideStartRotation = _root->Rotation();
}

void AnchoringSolver::StartPreview() {
  SetCurrent(_found.Anchor);
  HighlightTarget(true);
  BeginGlide(_root->Position());
  _previousRotation = _root->Rotation();
  ShowToReceiver();
  if (_callbackReceiver) _callbackReceiver->StartPreview();
}

bool AnchoringSolver::ValidateInteraction(const SolverInput&) {
  if (_currentAnchor && _currentAnchor != _found.Anchor) {
    SetCurrent(_found.Anchor);
    BeginGlide(_glidePosition);  // the drag has moved it back below the finger meanwhile
    if (const auto receiver = ShowToReceiver()) receiver->OnAnchorChanged();
    HighlightTarget(true);
  }
  if (_currentAnchor) {
    _previewTime += Time::Delta();
    const float share = _previewLerpLength > 0 ? std::min(_previewTime / _previewLerpLength, 1.0f) : 1;
    _glidePosition = glm::mix(_glideStart, _found.Place.Position, share);
    _root->SetPosition(_glidePosition);
    _root->SetRotation(glm::normalize(glm::lerp(
        _glideStartRotation,
        glm::dot(_glideStartRotation, _found.Place.Rotation) < 0 ? -_found.Place.Rotation : _found.Place.Rotation,
        share)));
  }
  if (_visuals) {
    _visuals->SetOutlineColor(InteractionColor::Anchorable, _highlightVisualHandlerStack);
    _visuals->SetShadowStatus(true);
  }
  StageServices::SetHintsEnabled(false);
  return true;
}

void AnchoringSolver::HighlightTarget(bool isOn) {
  Ref<VisualHandler> wanted;
  if (isOn && _highlightTarget && _currentAnchor) {
    const Ref<CompositeObject> thing = AttachmentsExtensions::GetCompositeObject(*_currentAnchor);
    if (thing) wanted = thing->GetCachedComponent<VisualHandler>();
  }
  if (wanted == _targetVisuals) return;
  if (_targetVisuals) _targetVisuals->EnableOutline(false, true);
  _targetVisuals = wanted;
  if (wanted) wanted->SetOutlineColor(InteractionColor::Mergeable, true);
}

void AnchoringSolver::EndPreview() {
  _root->SetRotation(_previousRotation);
  SetCurrent({});
  StageServices::SetHintsEnabled(true);
  if (_callbackReceiver) _callbackReceiver->EndPreview();
  ShowToReceiver();
  HighlightTarget(false);
}

void AnchoringSolver::ClearInformation() {
  SetCurrent({});
  ShowToReceiver();
}

bool AnchoringSolver::ConfirmInteraction() {
  HighlightTarget(false);
  _root->SetRotation(_previousRotation);
  Reserve(false);
  const bool fits = _currentAnchor && _currentAnchor->IsAttachable(*_attachment);
  if (fits) {
    _root->SetPosition(_currentAnchor->Root()->Position());
    _currentAnchor->AddAttachment(*_attachment);
  } else {
    SetCurrent({});
  }
  if (_callbackReceiver) _callbackReceiver->ConfirmInteraction(fits);
  return fits;
}

std::optional<RestingPlace> AnchoringSolver::FindRest(const PlaceToTry& place) const {
  const auto found = FindAnchor(place.Below);
  if (!found) return {};
  return RestingPlace{.Position = found->Place.Position, .Holder = found->Anchor};
}

std::optional<RestingPlace> AnchoringSolver::FindRest() const {
  const auto place = _currentAnchor ? _currentAnchor->IsAttachable(*_attachment) : std::nullopt;
  if (!place) return {};
  return RestingPlace{.Position = place->Position, .Holder = _currentAnchor};
}

bool AnchoringSolver::PutDown(const RestingPlace& place) {
  _found = {place.Holder, {place.Position, _root->Rotation()}};
  StartPreview();
  return ConfirmInteraction();
}
