#include "game/interaction/placing/sight.h"

#include <algorithm>
#include <array>

#include "canvas/canvas_raycaster.h"
#include "game/core/house_layers.h"
#include "game/core/scene/scene_objects.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/placing/kept_free.h"
#include "game/interaction/placing/placement_lock_service.h"
#include "game/interaction/placing/stack_boxes.h"
#include "game/scene/composites/composite_object.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/things.h"
#include "game/touch/pointer_trigger.h"
#include "input/event_system.h"
#include "physics/collider.h"
#include "render/camera.h"
#include "render/screen.h"

namespace {

// The nearest to that point of all that stands between it and the eye.
template <class Hides>
Ref<Collider> FirstBefore(Vec3 point, LayerMask layers, Hides hides) {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return {};
  const Vec3 way = camera->OwnObject().Position() - point;
  std::array<RayHit, 32> buffer;
  for (const RayHit& hit : Physics::RaycastAll({point, way}, buffer, {.Layers = layers}, glm::length(way)))
    if ((!hit.Hit->IsTrigger() || IsHanging(*hit.Hit)) && hides(*hit.Hit) && !IsStillComing(hit.Hit->OwnObject()))
      return hit.Hit;
  return {};
}

// What stays in the room and takes the finger that is meant for something behind it.
Ref<Collider> SceneryBefore(Vec3 point, LayerMask layers) {
  return FirstBefore(point, layers, [](const Collider& met) { return !met.GetAbove<DollhouseDragAndDroppable>(); });
}

// Of a crate the boards lift it, and the apples do not: they must not be all that can be seen past a rail.
Ref<Collider> OutOfReachBehind(const Collider& shape, Vec3 place, LayerMask layers) {
  const Vec3 eye = Camera::Main()->OwnObject().Position();
  const Bounds own = shape.WorldBounds();
  const Vec3 way = place - own.Center + Vec3(0, own.Extents.y, 0);
  const Vec3 front = own.Center + way - Vec3(0, 0, own.Extents.z);
  const Ref<Collider> scenery = SceneryBefore(front, layers);
  if (!scenery) return {};
  std::vector<Ref<Collider>> parts = shape.GetAllBelow<Collider>();
  std::erase_if(parts,
                [](const Ref<Collider>& part) { return part->IsTrigger() && !part->GetComponent<PointerTrigger>(); });
  for (const float height : {-0.6f, 0.0f, 0.6f, 0.9f})
    for (const float side : {-0.8f, -0.4f, 0.0f, 0.4f, 0.8f}) {
      const Vec3 look = glm::normalize(own.Center + way + own.Extents * Vec3(side, height, 0) - eye);
      RayHit nearest;
      for (const Ref<Collider>& part : parts)
        if (const RayHit hit = part->Raycast({eye - way, look}); hit && (!nearest || hit.Distance < nearest.Distance))
          nearest = hit;
      const bool isLifted = nearest && HandlerOf<IPointerDown>(nearest.Hit->OwnObject()) == shape.OwnObject();
      if (isLifted && !SceneryBefore(eye + look * nearest.Distance, layers)) return {};
    }
  return scenery;
}
}  // namespace

bool IsHanging(const Collider& trigger) {
  return trigger.GetComponent<PointerTrigger>() && !trigger.GetAbove<DollhouseDragAndDroppable>();
}

Ref<Collider> StandsBefore(Vec3 point, const SceneObject& thing, LayerMask layers,
                           const DollhouseDragAndDroppable* carrier) {
  return FirstBefore(point, layers, [&](const Collider& met) {
    return !met.OwnObject().IsBelow(thing) && (!carrier || met.GetAbove<DollhouseDragAndDroppable>().Get() != carrier);
  });
}

Ref<Collider> HiddenBehind(const Collider& shape, const RayHit& surface, LayerMask layers, Enough least) {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return {};
  const Vec3 half = shape.WorldBounds().Extents;
  const auto carrier = surface.Hit->GetAbove<DollhouseDragAndDroppable>();
  // Of nine points. A tall thing shows its upper third; models are a little broader than what hands know of them.
  constexpr float Small = 0.1f, Beside = 0.8f, Within = 0.6f;
  const bool isSmall = half.y < Small;
  const int enough = least == Enough::Corner ? 1 : isSmall ? 5 : 3;
  const float aside = isSmall ? Beside : Within;
  Ref<Collider> hiding;
  int seen = 0;
  for (const float height : {1.5f, 1.0f, 0.5f})
    for (const float side : {0.0f, -aside, aside}) {
      const Vec3 part = surface.Point + half * Vec3(side, height, 0);
      if (const Ref<Collider> before = StandsBefore(part, shape.OwnObject(), layers, carrier.Get())) {
        hiding = before;
      } else if (++seen == enough) {
        return OutOfReachBehind(shape, surface.Point, layers);
      }
    }
  return hiding;
}

Sight::Sight() : _eye(Camera::Main()) {
  const auto middle = std::make_shared<PointerEvent>();
  middle->Position = Vec2(Screen::Size()) / 2.0f;
  for (const Ref<Raycaster>& raycaster : Raycaster::Enabled()) {
    const auto canvas = raycaster.As<CanvasRaycaster>();
    if (!canvas || !canvas->CanSee()) continue;
    std::vector<PointerHit> hits;
    canvas->Raycast(middle, hits);
    if (hits.empty()) _canvases.push_back(canvas);  // else it is the curtain of a room that is being opened
  }
}

bool Sight::IsBetweenSides(Vec3 place) const {
  constexpr float Margin = 0.03f;
  if (!_eye) return true;
  const float across = _eye->WorldToViewport(place).x;
  return across >= Margin && across <= 1 - Margin;
}

bool Sight::IsCovered(Vec3 place) const {
  if (!_eye) return false;
  const auto finger = std::make_shared<PointerEvent>();
  finger->Position = _eye->WorldToScreen(place);
  if (KeptFree::Covers(finger->Position)) return true;
  std::vector<PointerHit> hits;
  for (const Ref<CanvasRaycaster>& canvas : _canvases) canvas->Raycast(finger, hits);
  return !hits.empty();
}

bool Crosses(const Bounds& box, Vec3 from, Vec3 to) {
  const Vec3 way = to - from, low = (box.Min() - from) / way, high = (box.Max() - from) / way;
  const Vec3 in = glm::min(low, high), out = glm::max(low, high);
  return std::max({in.x, in.y, in.z, 0.0f}) <= std::min({out.x, out.y, out.z, 1.0f});
}

bool Covers(const Bounds& front, const Bounds& behind) {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return false;
  int hidden = 0;
  for (const float side : {-0.8f, 0.0f, 0.8f})
    for (const float height : {-0.8f, 0.0f, 0.8f})
      hidden += Crosses(front, camera->OwnObject().Position(), behind.Center + behind.Extents * Vec3(side, height, 0));
  return hidden > 2;
}

Bounds FaceOfUpright(const Bounds& body) {
  return {body.Center + Vec3(0, body.Extents.y * 0.35f, 0), body.Extents * Vec3(0.7f, 0.35f, 1)};
}

// Of whoever lies, that is the end where the head is: one may well stand before the cover. It reaches
// beyond the neck, since a pillow raises the head.
Bounds FaceOf(SceneObject& doll, const Bounds& body) {
  constexpr float Chin = 0.25f;
  const int along = body.Extents.x > body.Extents.z ? 0 : 2;
  if (body.Extents.y >= body.Extents[along]) return FaceOfUpright(body);
  const std::vector<Ref<SceneObject>> heads = FindChildrenByName(doll, "Head_skn");
  if (heads.empty()) return FaceOfUpright(body);
  const float neck = heads.front()->Position()[along];
  const bool isFirst = neck < body.Center[along];
  const float crown = isFirst ? body.Min()[along] : body.Max()[along], end = isFirst ? neck + Chin : neck - Chin;
  Bounds face = body;
  face.Center[along] = (end + crown) / 2;
  face.Extents[along] = std::abs(crown - end) / 2;
  return face;
}

std::vector<Ref<Collider>> BeforeFace(SceneObject& doll) {
  std::vector<Ref<Collider>> hiding;
  const auto shape = doll.GetComponent<Collider>();
  if (!shape) return hiding;
  const Bounds face = FaceOf(doll, shape->WorldBounds());
  for (const float side : {-0.8f, 0.0f, 0.8f})
    for (const float height : {-0.8f, 0.0f, 0.8f})
      if (const auto before = StandsBefore(face.Center + face.Extents * Vec3(side, height, 0), doll))
        hiding.push_back(before);
  return hiding;
}

namespace {
struct Doll {
  Bounds Body, Face;
};

std::vector<Doll> DollsAround(const SceneObject& thing, Vec3 place) {
  std::array<Ref<Collider>, 512> buffer;  // for all else that lies around, too
  std::vector<Doll> dolls;
  for (const Ref<Collider>& met : Physics::OverlapBox({place + Vec3(0, 0.5f, 0), {1.2f, 0.4f, 2.2f}, {}}, buffer,
                                                      {.Layers = HouseLayers::Things, .OnTriggers = Triggers::Skip})) {
    SceneObject& other = met->OwnObject();
    if (other.IsBelow(thing) || !HasTag(other, CharacterTags::Character)) continue;
    const Bounds body = BoundsAtRest(*met), face = FaceOf(other, body);
    if (StandsBefore(face.Center, other, HouseLayers::Walls)) continue;  // in the next room
    Doll& doll = dolls.emplace_back(Doll{body, face});
    // Behind the wall only the elevator's cage has room: who stands in it cannot step aside from wide ears.
    constexpr float BackWall = 2, Ear = 0.12f;
    if (doll.Body.Min().z > BackWall) doll.Face.Extents.x += Ear;
  }
  return dolls;
}

// `front` hides more of the face behind it than so many of ten points.
bool Hides(const Bounds& front, const Bounds& face, Vec3 eye, int most) {
  int hidden = 0;
  for (const float side : {-1.0f, -0.5f, 0.0f, 0.5f, 1.0f})  // a sleeper's is wider than who stands before it
    for (const float height : {-1, 1})
      hidden += Crosses(front, eye, face.Center + face.Extents * Vec3(side, height, -1));
  return hidden > most;
}

// Head and sleeves reach beyond what hands know of a doll.
Bounds AsSeen(Bounds doll) {
  constexpr Vec3 Beyond(0.1f, 0, 0.04f);
  doll.Extents += Beyond;
  return doll;
}

bool IsBehind(const Bounds& doll, const Bounds& thing, Vec3 eye) {
  for (const float side : {-0.5f, 0.0f, 0.5f})
    if (Crosses(doll, eye, thing.Center + thing.Extents * Vec3(side, 0, 0))) return true;
  return false;
}

// Neither another doll covers it, but for so many of six points, nor what stands on a table. What lies where she would
// stand hops aside.
bool IsFaceSeen(const SceneObject& doll, const Bounds& there, int most) {
  int hidden = 0;
  const auto hides = [&](const Collider& met) {
    const auto thing = met.GetAbove<DollhouseDragAndDroppable>();
    return thing && (HasTag(thing->OwnObject(), CharacterTags::Character) || SupportOf(thing->OwnObject())) &&
           !thing->OwnObject().IsBelow(doll) && !met.WorldBounds().Overlaps(there);
  };
  const Bounds face = FaceOfUpright(there);
  for (const float side : {-1, 0, 1})
    for (const float height : {-0.8f, 0.8f})
      if (FirstBefore(face.Center + face.Extents * Vec3(side, height, 0), HouseLayers::Things, hides) &&
          ++hidden > most)
        return false;
  return true;
}
}  // namespace

bool IsSeenBesideDolls(const Collider& shape, Vec3 place, Apart apart) {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return true;
  const SceneObject& thing = shape.OwnObject();
  const Vec3 eye = camera->OwnObject().Position(), half = shape.WorldBounds().Extents;
  const bool isDoll = HasTag(thing, CharacterTags::Character), isFurniture = HasTag(thing, PropTags::FloorBound);
  const Bounds there{place + Vec3(0, half.y, 0), half};
  const bool isCrowded = isDoll && apart == Apart::Crowded;
  const int most = isCrowded ? 2 : 0;
  std::vector<Bounds> hiding;
  for (const Ref<Collider>& part : CollidersInStack(thing)) {
    if (isFurniture && &part->OwnObject() == &thing) continue;  // stays where a child puts it
    const Bounds box = part->WorldBounds(), moved{there.Center + box.Center - shape.WorldBounds().Center, box.Extents};
    hiding.push_back(isDoll ? AsSeen(moved) : moved);
  }
  const bool hidesNobody = std::ranges::none_of(DollsAround(thing, place), [&](const Doll& doll) {
    const Bounds other = AsSeen(doll.Body);
    const bool meets = apart == Apart::Arms ? other.Overlaps(AsSeen(there)) : doll.Body.Overlaps(there);
    if (isDoll ? meets || Hides(other, FaceOfUpright(there), eye, most) : IsBehind(other, there, eye)) return true;
    return std::ranges::any_of(hiding, [&](const Bounds& part) { return Hides(part, doll.Face, eye, most); });
  });
  return hidesNobody && (!isDoll || IsFaceSeen(thing, there, isCrowded ? 1 : 0));
}

float HiddenOfFaces(const Collider& doll, Vec3 place) {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return 0;
  const Vec3 eye = camera->OwnObject().Position(), half = doll.WorldBounds().Extents;
  const Bounds there{place + Vec3(0, half.y, 0), half};
  const auto hidden = [&](const Bounds& front, const Bounds& face) {
    constexpr int Points = 9;  // from ear to ear
    int behind = 0;
    for (int i = 0; i < Points; ++i)
      behind += Crosses(front, eye, face.Center + face.Extents * Vec3(2.0f * float(i) / (Points - 1) - 1, 0, 0));
    return float(behind) / Points;
  };
  float most = 0;
  for (const Doll& other : DollsAround(doll.OwnObject(), place))
    most = std::max({most, hidden(AsSeen(there), other.Face), hidden(AsSeen(other.Body), FaceOfUpright(there))});
  return most;
}
