#include "game/stage_characters/solvers/character_solver.h"

#include <algorithm>
#include <array>

#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/dragdrop/drag_targets.h"
#include "game/interaction/solvers/anchoring_solver.h"
#include "game/interaction/solvers/hover_solver.h"
#include "game/interaction/solvers/interaction_handler.h"
#include "game/interaction/solvers/solver_callback_receiver.h"
#include "game/interaction/solvers/stage_services.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/composites/composite_object.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/hands/rig_handler_vix.h"
#include "game/stage_characters/looks/character_look_at.h"
#include "game/stage_characters/meals/consumable.h"
#include "game/visuals/outlines/visual_handler.h"
#include "object/type.h"
#include "physics/collider.h"
#include "render/camera.h"

TYPE(CharacterSolver, "Vantor.VIX.Characters.Solver.CharacterSolver") {
  type.Field("InteractionLayerMask", &CharacterSolver::_interactionLayerMask);
  type.Field("IncludeAnchoredCharacter", &CharacterSolver::_includeAnchoredCharacter);
  type.Field("CallbackReceiver", &CharacterSolver::_callbackReceiver);
}

namespace {
bool CarriesDoll(const Collider& thing, const SceneObject& doll) {
  const auto whole = thing.GetAbove<CompositeObject>();
  return thing.OwnObject().IsBelow(doll) || (whole && doll.IsBelow(whole->OwnObject()));
}
// A table before a doll gets what is let go over it, and so does another doll. A microphone there takes nothing.
bool TakesThings(const Collider& thing) {
  const auto whole = thing.GetAbove<CompositeObject>();
  return !whole || whole->GetCachedComponent<IAnchor>();
}
// Tea goes into the mug on the table before a doll, not to the doll.
bool ActsThere(const SceneObject& held, const SolverInput& input) {
  const auto handler = held.GetComponent<InteractionHandler>();
  return handler && std::ranges::any_of(handler->Solvers(), [&](const auto& solver) {
           return dynamic_cast<HoverSolver*>(&solver->Acting()) && solver->IsCompatible(input);
         });
}
// Room above an open box (props/base/catch) belongs to the box, also where a doll stands behind it.
bool IsCaughtBefore(const SceneObject& doll, float distance, IAttachment& held, const SolverInput& input,
                    const Ray& finger) {
  std::array<RayHit, 8> buffer;
  const auto rooms = Physics::RaycastAll(finger, buffer, {HouseLayers::Proximity, Triggers::Find});
  const bool isOverBox = std::ranges::any_of(rooms, [&](const RayHit& room) {
    const auto box = room.Hit->GetComponent<IAnchoringContainer>();
    return box && room.Distance < distance && !CarriesDoll(*room.Hit, doll) &&
           box->GetNearestAttachableAnchor(room.Point, held);
  });
  const auto handler = isOverBox ? held.Root()->GetComponent<InteractionHandler>() : nullptr;
  return handler && std::ranges::any_of(handler->Solvers(), [&](const auto& solver) {
           return dynamic_cast<AnchoringSolver*>(&solver->Acting()) && solver->IsCompatible(input);
         });
}
bool IsAnchored(const RigHandlerVIX& hands) {
  const auto doll = hands.GetComponent<CharacterHandler>();
  return doll && doll->CurrentAnchor();
}
bool IsMouth(const RayHit& zone) {
  const auto hands = zone.Hit->GetAbove<RigHandlerVIX>();
  return hands && hands->IsMouth(*zone.Hit);
}
}  // namespace

void CharacterSolver::Initialize(SceneObject& root, Ref<VisualHandler> visuals) {
  _root = root;
  _visuals = visuals;
  _thing = root.GetComponent<IAttachment>();
  _shape = root.GetComponent<Collider>();
}

void CharacterSolver::SetHands(const Ref<RigHandlerVIX>& hands) {
  if (_hands && _hands != hands) _hands->EndPreview(*_thing);
  _hands = hands;
}

void CharacterSolver::SetWatcher(const Ref<CharacterLookAt>& watcher) {
  if (_watcher && _watcher != watcher) _watcher->ReleaseLookAt(*_root);
  _watcher = watcher;
  if (_watcher) _watcher->SetLookAtTarget(*_root);
}

void CharacterSolver::ShowPreview(bool isShown) {
  if (std::exchange(_isPreviewing, isShown) == isShown) return;
  ShowShadow(!isShown);
  if (!_callbackReceiver) return;
  isShown ? _callbackReceiver->StartPreview() : _callbackReceiver->EndPreview();
}

// What lands in a hand throws none on the floor.
void CharacterSolver::ShowShadow(bool isShown) const {
  if (_visuals) _visuals->SetShadowStatus(isShown);
}

void CharacterSolver::StartPreview() {
  ShowPreview(true);
  if (_visuals) _visuals->EnableOutline(false, true);
}

void CharacterSolver::EndPreview() {
  ShowPreview(false);
  SetHands({});
  StageServices::SetHintsEnabled(true);
}

void CharacterSolver::ClearInformation() {
  if (_hands || _isPreviewing) EndPreview();  // it may have gone in mid hover
  SetWatcher({});
}

std::span<const RayHit> CharacterSolver::ZonesAt(const Camera& camera, Vec3 place, std::span<RayHit> buffer) const {
  const Vec3 seen = camera.WorldToScreen(place);
  return Physics::RaycastAll(camera.ScreenRay({seen.x, seen.y}), buffer, {_interactionLayerMask});
}

std::span<const RayHit> CharacterSolver::MouthAt(const Ray& finger, std::span<RayHit> buffer) const {
  if (!Consumables::AnimationOf(*_thing)) return {};
  const std::span<const RayHit> zones = Physics::RaycastAll(finger, buffer, {_interactionLayerMask});
  return std::ranges::any_of(zones, IsMouth) ? zones : std::span<const RayHit>();
}

Ref<CharacterLookAt> CharacterSolver::FindWatcher(const Camera& camera, std::span<const RayHit> behind) const {
  const auto among = [&](std::span<const RayHit> hits) {
    for (const RayHit& hit : hits) {
      const auto watcher = hit.Hit->GetAbove<CharacterLookAt>();
      if (watcher && !CarriesDoll(*hit.Hit, *_root)) return watcher;
    }
    return Ref<CharacterLookAt>();
  };
  if (const auto watcher = among(behind)) return watcher;
  constexpr Vec3 Near[] = {
      {0.3f, 0, 0}, {-0.3f, 0, 0}, {0, -0.35f, 0}, {0.25f, -0.3f, 0}, {-0.25f, -0.3f, 0}};  // metres
  std::array<RayHit, 16> buffer;
  for (const Vec3& aside : Near)
    if (const auto watcher = among(ZonesAt(camera, _shape->WorldBounds().Center + aside, buffer))) return watcher;
  return {};
}

bool CharacterSolver::IsCompatible(const SolverInput& input) {
  const Ref<Camera> camera = input.Pointer && _thing && _shape ? DragCamera(*input.Pointer) : nullptr;
  if (!camera) return false;
  const Bounds bounds = _shape->WorldBounds();
  std::array<RayHit, 16> buffer;
  std::span<const RayHit> behind = ZonesAt(*camera, bounds.Center, buffer);
  std::array<RayHit, 16> pointed;
  if (!std::ranges::any_of(behind, IsMouth))
    if (const auto mouth = MouthAt(camera->ScreenRay(input.Pointer->Position), pointed); !mouth.empty()) behind = mouth;
  SetWatcher(FindWatcher(*camera, behind));
  Ref<RigHandlerVIX> hands;
  _zones.clear();
  for (const RayHit& hit : behind) {
    const auto owner = hit.Hit->GetAbove<RigHandlerVIX>();
    if (!owner || (hands && owner != hands) || !IsWelcome(*owner, *hit.Hit)) continue;
    if (!_includeAnchoredCharacter && IsAnchored(*owner)) continue;
    if (!hands) {
      const bool isBehind = input.Hit && input.Hit.Distance < hit.Distance;
      if (isBehind && !CarriesDoll(*input.Hit.Hit, owner->OwnObject()) &&
          (TakesThings(*input.Hit.Hit) || ActsThere(*_root, input)))
        return false;
      if (IsCaughtBefore(owner->OwnObject(), hit.Distance, *_thing, input, camera->ScreenRay(input.Pointer->Position)))
        return false;
      hands = owner;
      _place = hit.Point + hit.Normal * (bounds.Extents + owner->FaceDepthAt(hit.Point.y + bounds.Extents.y));
    }
    _zones.push_back(hit.Hit);
  }
  if (hands) SetHands(hands);
  return bool(hands);
}

bool CharacterSolver::IsWelcome(const RigHandlerVIX& hands, const Collider& zone) const {
  return hands.IsCompatible(*_thing, zone);
}

bool CharacterSolver::ValidateInteraction(const SolverInput&) {
  if (!_hands->ValidateInteraction(*_thing, _zones)) return false;
  _place.y = std::min(_place.y, _hands->HighestPlace(*_thing));
  Place();
  return true;
}

void CharacterSolver::Place() {
  _root->SetPosition(_root->Position() + _place - _shape->WorldBounds().Center);
  StageServices::SetHintsEnabled(false);
}

bool CharacterSolver::ConfirmInteraction() {
  const bool isTaken = Confirm();
  _isPreviewing = false;  // this ends it
  ShowShadow(!isTaken);
  if (_callbackReceiver) _callbackReceiver->ConfirmInteraction(isTaken);
  return isTaken;
}

bool CharacterSolver::Confirm() {
  StageServices::SetHintsEnabled(true);
  const auto held = _root->GetComponent<DollhouseDragAndDroppable>();
  const bool isLetGo = !(held && held->EventData() && held->EventData()->WasCanceled);
  return isLetGo && _hands && _hands->ConfirmInteraction(*_thing, _zones);
}
