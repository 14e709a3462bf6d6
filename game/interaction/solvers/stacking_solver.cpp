#include "game/interaction/solvers/stacking_solver.h"

#include <algorithm>

#include "animation/camera_rig.h"
#include "game/core/services/core_services.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/dragdrop/sight.h"
#include "game/interaction/dragdrop/stack_boxes.h"
#include "game/interaction/solvers/placement_blocker.h"
#include "game/interaction/solvers/placement_lock_service.h"
#include "game/interaction/solvers/raycast_helper.h"
#include "game/interaction/solvers/solver_callback_receiver.h"
#include "game/interaction/solvers/stage_services.h"
#include "game/interaction/surfaces/toys_in_the_way.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/things.h"
#include "game/visuals/outlines/visual_handler.h"
#include "object/type.h"
#include "physics/body.h"
#include "physics/collider.h"
#include "render/camera.h"

TYPE(StackingSolver, "Vantor.VIX.Stacking.StackingSolver") {
  type.Field("SurfaceLayerMask", &StackingSolver::_surfaceLayerMask);
  type.Field("CollisionLayerMask", &StackingSolver::_collisionLayerMask);
  type.Field("ValidationMode", &StackingSolver::_validationMode);
  type.Field("CallbackReceiver", &StackingSolver::_callbackReceiver);
  type.Field("SitsAbove", &StackingSolver::_sitsAbove);
}

namespace {
constexpr float ContactOffset = Physics::ContactOffset;
constexpr float Unmoved = 0.001f;       // metres: a thing that has not moved stays exactly where it was
constexpr float StackMargin = 0.0025f;  // by which things that have stood there before may touch

// When a room opens, what a finger held when it was left hangs in the air, and makes way for what stood there.
bool IsStillToCome(const Collider& other) {
  const auto thing = other.GetAbove<DollhouseDragAndDroppable>();
  return thing && !thing->HasAppeared();
}
// A cake in a hand goes with the doll, and what fell on it would stay behind in the air.
bool IsInHand(const Collider& surface) {
  const auto top = surface.GetAbove<DollhouseDragAndDroppable>();
  for (Ref<SceneObject> thing = top ? Ref(top->OwnObject()) : nullptr; thing; thing = SupportOf(*thing))
    if (IsHeldByDoll(*thing)) return true;
  return false;
}
// Nobody sits on a plate.
RayHit TableBelow(RayHit top) {
  constexpr float Thickness = 0.02f;
  while (top) {
    const auto thing = top.Hit->GetAbove<DollhouseDragAndDroppable>();
    if (!thing || HasTag(thing->OwnObject(), PropTags::FloorBound)) break;
    top = Physics::Raycast({top.Point - Vec3(0, Thickness, 0), {0, -1, 0}}, {.Layers = HouseLayers::Surfaces});
  }
  return top;
}
// On a block in a drawer a mug would be too tall: it comes to stand on the drawer's floor, beside the block.
RayHit UnderRoof(const RayHit& top, float height) {
  constexpr float Thickness = 0.02f;
  for (RayHit floor = top; floor && Surface::WallsAround(floor.Hit->OwnObject());
       floor = Physics::Raycast({floor.Point - Vec3(0, Thickness, 0), {0, -1, 0}}, {.Layers = HouseLayers::Surfaces}))
    if (height <= Surface::HeadroomOn(floor.Hit->OwnObject(), floor.Hit->WorldBounds().Center.y)) return floor;
  return top;
}
}  // namespace

void StackingSolver::Initialize(SceneObject& root, Ref<VisualHandler> visuals) {
  _root = root;
  _visuals = visuals;
  _rootCollider = root.GetComponent<Collider>();
  _droppable = root.GetComponent<DollhouseDragAndDroppable>();
}

void StackingSolver::ClearInformation() {
  _collidersInStack.clear();
  _lastValidated.reset();
}

std::unique_ptr<IPlacementSolver> StackingSolver::Trial() const {
  auto trial = std::make_unique<StackingSolver>(*this);
  trial->OnlyTry();
  return trial;
}

void StackingSolver::OnlyTry() {
  _onlyTries = true;
  _visuals = {};
  _callbackReceiver = {};
}

void StackingSolver::StartPreview() {
  if (_callbackReceiver) _callbackReceiver->StartPreview();
}

void StackingSolver::EndPreview() {
  StageServices::SetHintsEnabled(true);
  if (_callbackReceiver) _callbackReceiver->EndPreview();
}

void StackingSolver::SetCameraBrainUpdateMethod() { StageServices::SetCameraPhase(CameraPhase::PhysicsStep); }

// Just above the highest thing under its middle, so that the ray down begins outside of that.
float StackingSolver::FindDownwardHeight(const Bounds& bounds, const RayHit& hit) const {
  std::array<RayHit, 8> buffer;
  const Box foot{{bounds.Center.x, hit.Point.y, bounds.Center.z}, bounds.Extents, {}};
  const float way = bounds.Center.y - hit.Point.y;
  float best = bounds.Min().y, height = best;
  for (const RayHit& met : Physics::BoxCastAll(foot, {0, 1, 0}, buffer, {.Layers = _collisionLayerMask}, way)) {
    if (met.Hit->OwnObject().IsBelow(*_root)) continue;
    const float top = met.Hit->WorldBounds().Max().y;
    if (bounds.Center.y < top) continue;
    best = std::max(best, top);
    height = best + ContactOffset;
  }
  return height;
}

bool StackingSolver::FindSurface(Vec3 origin) {
  _surfaceHit = RaycastHelper::RaycastExceptSelf(*_root, origin, RaycastHelper::Down(),
                                                 {.Layers = _surfaceLayerMask | _collisionLayerMask});
  return bool(_surfaceHit);
}

bool StackingSolver::IsCompatible(const SolverInput& input) {
  if (!_rootCollider || !_droppable || !input.Hit) return false;
  const Bounds bounds = _rootCollider->WorldBounds();
  const float height = std::max(ContactOffset, FindDownwardHeight(bounds, input.Hit));
  _rayOrigin = {bounds.Center.x, height, bounds.Center.z};
  return FindSurface(_rayOrigin);
}

bool StackingSolver::Overlaps(const Collider& collider, Vec3 center, Toys toys) const {
  const auto* box = dynamic_cast<const BoxCollider*>(&collider);
  Vec3 half = box ? box->Size() * collider.OwnObject().Scale() / 2.0f : collider.WorldBounds().Extents;
  const Vec3 inner = glm::max(half - StackMargin, Vec3());
  if (_droppable->IsSimulatingStartTouch()) half = inner;
  std::array<Ref<Collider>, 64> buffer;  // a table meets all that stands on it, too
  const Quat rotation = collider.OwnObject().Rotation();
  // What was pushed out of a wall still touches it.
  if (!Physics::OverlapBox({center, inner, rotation}, buffer,
                           {.Layers = HouseLayers::Walls, .OnTriggers = Triggers::Skip})
           .empty())
    return true;
  const auto found = Physics::OverlapBox({center, half, rotation}, buffer, {.Layers = _collisionLayerMask});
  return std::any_of(found.begin(), found.end(), [&](const Ref<Collider>& other) {
    if (other->OwnObject().IsBelow(*_root)) return false;
    if (_droppable->IsSimulatingStartTouch() && IsStillToCome(*other)) return false;
    const auto toy = toys == Toys::MakeWay ? other->GetAbove<DollhouseDragAndDroppable>() : nullptr;
    return !toy || !MakesWayFor(*_root, toy->OwnObject());
  });
}

bool StackingSolver::IsBlocked(Vec3 place) const {
  const Vec3 origin(place.x, _rayOrigin.y, place.z);
  const RayHit above = RaycastHelper::RaycastExceptSelf(*_root, origin, RaycastHelper::Down(),
                                                        {.Layers = HouseLayers::PlacementBlockers});
  const auto blocker = above ? above.Hit->GetComponent<PlacementBlocker>() : nullptr;
  return blocker && above.Point.y > place.y && blocker->IsPlacementBlocked(*_root);
}

bool StackingSolver::ValidateSurface() {
  if (_visuals) {
    _visuals->EnableOutline(false, true);
    _visuals->SetShadowStatus(true);
  }
  if (!_surfaceLayerMask.Has(_surfaceHit.Hit->OwnObject().Layer())) {
    _surfaceHit =
        RaycastHelper::RaycastExceptSelf(*_root, _rayOrigin, RaycastHelper::Down(), {.Layers = _surfaceLayerMask});
    if (!_surfaceHit) return false;
    return _droppable->MovesToys ? HasRoomAmongToys() : FindRoomAside() || HasRoomInside();
  }

  if (!_droppable->IsSimulatingStartTouch())
    _surfaceHit = UnderRoof(_surfaceHit, _rootCollider->WorldBounds().Size().y);
  if (IsBlocked(_surfaceHit.Point)) return false;

  // What has been there before may stay. Else there must be no place in sight.
  if (!_droppable->IsSimulatingStartTouch()) {
    if (IsInHand(*_surfaceHit.Hit)) return false;
    const bool isOnFloor = _surfaceHit.Hit->OwnObject().Layer() == HouseLayers::Terrain;
    if (isOnFloor && !_droppable->MovesToys && !HasRoom(_surfaceHit.Point)) return false;  // quicker than a look
    if (!_droppable->HasNoPlace && IsHidden(_surfaceHit.Point)) return false;
  }

  StageServices::SetHintsEnabled(true);
  if (_droppable->MovesToys) return HasRoomAmongToys();
  return HasRoom(_surfaceHit.Point) || FindRoomAside() || HasRoomInside();
}

// A few small things find another place; a pile of cushions with all that lies on it may not.
bool StackingSolver::HasRoomAmongToys() {
  constexpr size_t MostToys = 3;
  const Vec3 place = _surfaceHit.Point, half = _rootCollider->WorldBounds().Extents;
  if (IsBlocked(place) || IsHidden(place) || !HasRoom(place, Toys::MakeWay)) return false;
  const auto toys = ToysInTheWay({place + Vec3(0, half.y + ContactOffset, 0), half, {}}, *_root);
  return toys.size() <= MostToys && std::ranges::all_of(toys, [](const Ref<SceneObject>& toy) {
           const auto attachment = toy->GetComponent<IAttachment>();
           return attachment && AttachmentsExtensions::GetChildren(*attachment, true).empty();
         });
}

// The wall to the next room hides things, too: at the side of the picture one sees a strip of that.
bool StackingSolver::IsHidden(Vec3 place) const {
  RayHit there = _surfaceHit;
  there.Point = place;
  return bool(HiddenBehind(*_rootCollider, there, _collisionLayerMask | HouseLayers::Walls));
}

bool StackingSolver::HasRoomInside() {
  return !_droppable->IsSimulatingStartTouch() && Surface::WallsAround(_surfaceHit.Hit->OwnObject()) &&
         FindRoomInside(_surfaceHit.Point);
}

// A doll finds its place on a stage that is full of instruments, and at the edge of a laid table.
bool StackingSolver::FindRoomAside() {
  constexpr float Step = 0.08f, Reach = 0.4f;  // metres
  const bool isDoll = _sitsAbove < Unlimited;
  const bool isOnFloor = _surfaceHit.Hit->OwnObject().Layer() == HouseLayers::Terrain;
  if (!isDoll || isOnFloor || _droppable->IsSimulatingStartTouch()) return false;
  if (_surfaceHit.Point.y > _sitsAbove) return FindEdge().has_value();
  const Bounds top = _surfaceHit.Hit->WorldBounds();
  const Vec3 room = glm::max(top.Extents - _rootCollider->WorldBounds().Extents, Vec3());
  const Vec3 asked = _surfaceHit.Point;
  for (float way = Step; way <= Reach; way += Step)
    for (const Vec3& side :
         {Vec3(way, 0, 0), Vec3(-way, 0, 0), Vec3(0, 0, way), Vec3(way, 0, way), Vec3(-way, 0, way)}) {
      const Vec3 place = glm::clamp(asked + side, top.Center - room, top.Center + room);
      const Vec3 there(place.x, asked.y, place.z);
      if (IsBlocked(there) || !HasRoom(there) || IsHidden(there)) continue;
      _surfaceHit.Point = there;
      return true;
    }
  return false;
}

// For the thing and all that it carries.
bool StackingSolver::HasRoom(Vec3 place, Toys toys) {
  if (_collidersInStack.empty()) _collidersInStack = CollidersInStack(*_root);
  return std::none_of(_collidersInStack.begin(), _collidersInStack.end(), [&](const Ref<Collider>& collider) {
    if (!collider || !collider->OwnObject().IsActive()) return false;  // what still sleeps on it looks for itself
    const Vec3 way = collider->OwnObject().Position() - _root->Position();
    const float lift = ContactOffset + collider->WorldBounds().Extents.y;
    return Overlaps(*collider, place + way + Vec3(0, lift, 0), toys);
  });
}

// What would hang over the edge of a table slides onto it; what is broader than a plate stands in its middle.
Vec3 StackingSolver::SlideOnto(const Collider& surface, Vec3 place) {
  const Bounds top = surface.WorldBounds();
  const Vec3 room = glm::max(top.Extents - _rootCollider->WorldBounds().Extents, Vec3());
  const Vec3 within = glm::clamp(place, top.Center - room, top.Center + room);
  const Vec3 slid(within.x, place.y, within.z);
  return slid == place || HasRoom(slid) ? slid : place;
}

// Behind a door, and in a drawer, nothing reaches over the edge: it stands deeper or aside. Empty: it does not fit.
std::optional<Vec3> StackingSolver::FindRoomInside(Vec3 place) {
  const SceneObject& board = _surfaceHit.Hit->OwnObject();
  const std::optional<Bounds> inside = Surface::WallsAround(board);
  if (!inside) return place;
  const auto surface = board.GetComponent<Surface>();
  if (surface && !surface->HasRoomFor(*_root)) return {};
  constexpr float Step = 0.03f;
  const Bounds whole = WholeOf(*_root);
  const Vec3 room = glm::max(inside->Extents - whole.Extents, Vec3());
  const Vec3 middle = inside->Center - whole.Center + _rootCollider->WorldBounds().Center;
  const Vec3 nearest = glm::clamp(place, middle - room, middle + room);
  std::vector<Vec3> places{{nearest.x, place.y, nearest.z}};
  for (float x = -room.x; x <= room.x; x += Step)
    for (float z = -room.z; z <= room.z; z += Step) places.emplace_back(middle.x + x, place.y, middle.z + z);
  std::ranges::sort(places, {}, [&](Vec3 there) { return glm::distance(there, place); });
  const auto found = std::ranges::find_if(places, [&](Vec3 there) { return HasRoom(there) && !IsHidden(there); });
  return found == places.end() ? std::nullopt : std::optional(*found);
}

// As near as there is room between what stands there; without any, toys make way.
std::optional<Vec3> StackingSolver::FindEdge() {
  constexpr float Thigh = 0.15f, Step = 0.06f, Reach = 0.6f, Hips = 0.12f;  // metres
  const RayHit table = TableBelow(_surfaceHit);
  if (!table) return {};
  const Bounds top = table.Hit->WorldBounds();
  const float room = std::max(top.Extents.x - Hips, 0.0f);
  const float depth = top.Min().z + std::min(Thigh, top.Extents.z);
  for (const Toys toys : {Toys::Stay, Toys::MakeWay})
    for (float way = 0; way < Reach; way += Step)
      for (const float side : {way, -way}) {
        const float across = std::clamp(table.Point.x + side, top.Center.x - room, top.Center.x + room);
        const Vec3 edge(across, table.Point.y, depth);
        if (HasRoom(edge, toys)) return edge;
      }
  return {};
}

bool StackingSolver::ValidateInteraction(const SolverInput& input) {
  _lastValidated.reset();
  if (!ValidateSurface()) return false;
  if (input.Pointer) _lastValidated = _rootCollider->WorldBounds().Center;
  return true;
}

// The table below it may have gone meanwhile, too.
bool StackingSolver::HasMoved() const {
  if (!_surfaceHit) return true;
  if (!_lastValidated) return false;
  const Vec3 way = glm::abs(_rootCollider->WorldBounds().Center - *_lastValidated);
  return way.x > 0.1f || way.z > 0.1f;
}

bool StackingSolver::ConfirmInteraction() {
  const Bounds bounds = _rootCollider->WorldBounds();
  if (HasMoved() && !(FindSurface({bounds.Center.x, bounds.Min().y, bounds.Center.z}) && ValidateSurface())) {
    if (_callbackReceiver) _callbackReceiver->ConfirmInteraction(false);
    return false;
  }
  const auto locks = CoreServices::Get<PlacementLockService>();
  const auto surface = _surfaceHit.Hit->GetComponent<ISurface>();
  if (surface && !surface->CanBePlaced(*_rootCollider, _validationMode)) return false;

  // The surface was found below the middle of the thing, which need not be where it has its origin.
  const Vec3 aside = bounds.Center - _root->Position();
  const bool slides = surface && !_droppable->IsSimulatingStartTouch();
  Vec3 place = slides ? SlideOnto(*_surfaceHit.Hit, _surfaceHit.Point) : _surfaceHit.Point;
  if (slides) {
    const std::optional<Vec3> inside = FindRoomInside(place);
    if (!inside) return false;
    place = *inside;
  }
  if (slides && place.y > _sitsAbove) {
    const std::optional<Vec3> edge = FindEdge();
    if (!edge) return false;
    place = *edge;
  } else if (!_droppable->IsSimulatingStartTouch() && _surfaceHit.Hit->OwnObject().Layer() == HouseLayers::Terrain) {
    if (!_droppable->HasNoPlace && !IsSeenBesideDolls(*_rootCollider, place)) return false;
  }
  // At the ends of a floor the view cannot glide on, and no finger would get it out from behind a button.
  const bool mustBeFree = !_droppable->IsSimulatingStartTouch();
  if (mustBeFree && place.z < 0) return false;  // on a cake at the edge of the floor: it would hang out of the house
  if (mustBeFree && Sight().IsCovered(place + Vec3(0, bounds.Extents.y, 0))) return false;
  const Bounds area{place, bounds.Extents};
  if (locks && locks->IsPlacementLocked(area)) return false;
  Vec3 target = place - Vec3(aside.x, 0, aside.z);
  // Some models begin a little above their origin: what does not touch a table stays behind when that is pulled away.
  if (surface) target.y -= std::clamp(bounds.Min().y - _root->Position().y, 0.0f, ContactOffset);
  const Vec3 before = _droppable->PositionBeforeDrag();
  if (_droppable->IsSimulatingStartTouch() && glm::length(target - before) < Unmoved) target = before;
  _droppable->DropTargetPosition = target;
  if (_onlyTries) return true;
  if (locks) locks->LockArea(_root->InstanceId(), area);
  const Box room{place + Vec3(0, bounds.Extents.y + ContactOffset, 0), bounds.Extents, {}};
  if (_droppable->MovesToys) {
    if (!FindOtherPlaces(ToysInTheWay(room, *_root), *_root)) {
      _droppable->MovesToys = false;  // the room is too full for that
      _droppable->DropTargetPosition.reset();
      if (_callbackReceiver) _callbackReceiver->ConfirmInteraction(false);
      return false;
    }
  } else if (slides && place.y > _sitsAbove) {
    HopAside(ToysInTheWay(room, *_root));
  }
  if (_callbackReceiver) _callbackReceiver->ConfirmInteraction(true);
  return true;
}
