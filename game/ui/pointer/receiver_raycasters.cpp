/*
 * Gives a finger one fixed object to land on, whatever it points at. The base class's Raycast
 * chooses the camera, turns the finger's position into a ray and asks the derived class's Find for
 * a point; when there is one, it adds a single hit that names EventReceiver rather than what was
 * met there. FarClipPlaneRaycaster looks for that point on the far plane, NavMeshRaycaster on
 * terrain near the ground plane.
 */
#include "game/ui/pointer/receiver_raycasters.h"

#include <array>

#include "authored/authoring.h"
#include "game/core/house_layers.h"
#include "game/ui/pointer/room_raycaster.h"
#include "object/type.h"
#include "physics/collider.h"
#include "render/camera.h"

TYPE(ReceiverRaycaster, "Vantor.EventSystems.ReceiverRaycaster") {
  type.Base<Component>();
  type.Field("Eye", &ReceiverRaycaster::Eye);
  type.Field("EventReceiver", &ReceiverRaycaster::EventReceiver);
  type.Field("SortingLayer", &ReceiverRaycaster::_sortLayer);
  type.Field("SortingOrder", &ReceiverRaycaster::_sortOrder);
  type.Authoring(&ReceiverRaycaster::Author);
}
TYPE(FarClipPlaneRaycaster, "Vantor.EventSystems.FarClipPlaneRaycaster") {
  type.Base<ReceiverRaycaster>();
  type.Field("Layers", &FarClipPlaneRaycaster::_layers);
  type.Field("OnTriggers", &FarClipPlaneRaycaster::_onTriggers);
}
TYPE(NavMeshRaycaster, "Vantor.EventSystems.NavMeshRaycaster") {
  type.Base<ReceiverRaycaster>();
  type.Field("SampleDistance", &NavMeshRaycaster::_sampleDistance);
}

namespace {
// How far along the ray it meets the plane; none when it never does.
std::optional<float> Meet(const Ray& ray, Vec3 point, Vec3 normal) {
  // A slope near zero means that the ray runs along the plane, and the division below would blow
  // up. From a height of 2 straight down to the plane y = 0, the slope is -1 and the distance is
  // -2 / -1 = 2.
  const float slope = glm::dot(ray.Direction, normal);
  if (std::abs(slope) < 1e-6f) return std::nullopt;
  const float distance = glm::dot(point - ray.Origin, normal) / slope;
  // Zero or less means that the plane lies behind the ray's origin or passes through it.
  return distance > 0 ? std::optional(distance) : std::nullopt;
}
}  // namespace

void ReceiverRaycaster::Author(Authoring& authoring) {
  authoring.Default(EventReceiver, Ref<SceneObject>(OwnObject()));
}

Ref<Camera> ReceiverRaycaster::EventCamera() const {
  if (Eye) return Eye;
  const Ref<Camera> beside = GetComponent<Camera>();
  return beside ? beside : Camera::Main();
}

void ReceiverRaycaster::Raycast(const PointerPtr& event, std::vector<PointerHit>& hits) {
  const Ref<Camera> camera = EventCamera();
  // A finger outside this camera's part of the screen finds nothing, nor does one without a
  // receiver to report.
  if (!EventReceiver || !camera || !camera->PixelRect().Contains(event->Position)) return;
  const std::optional<Found> found = Find(*camera, camera->ScreenRay(event->Position));
  if (!found) return;
  PointerHit& hit = hits.emplace_back();
  hit.Object = EventReceiver;
  hit.Source = this;
  hit.Distance = found->Distance;
  hit.SortLayer = _sortLayer;
  hit.SortOrder = _sortOrder;
  hit.CameraDepth = camera->Depth;
  hit.Point = found->Point;
  hit.Normal = found->Normal;
  hit.Screen = event->Position;
}

std::optional<ReceiverRaycaster::Found> FarClipPlaneRaycaster::Find(const Camera& camera, const Ray& ray) const {
  // A collider within reach means that the finger has met something, so the receiver stays out of
  // it. The search stops at a wall between rooms, so colliders beyond it do not count.
  if (Physics::Raycast(ray, {_layers, _onTriggers}, std::min(camera.Far, ReachInRoom(ray)))) return std::nullopt;
  const Vec3 forward = camera.OwnObject().Rotation() * Vec3(0, 0, 1);
  // Far is measured along the camera's forward axis, so a slanted ray travels farther to reach the
  // plane: at 45 degrees and a Far of 100, about 141. The normal faces back to the camera.
  const std::optional<float> distance = Meet(ray, camera.OwnObject().Position() + forward * camera.Far, -forward);
  if (!distance) return std::nullopt;
  return Found{ray.Origin + ray.Direction * *distance, -forward, *distance};
}

std::optional<ReceiverRaycaster::Found> NavMeshRaycaster::Find(const Camera&, const Ray& ray) const {
  const Vec3 up(0, 1, 0);
  // The ground is taken to be the plane y = 0, whatever the height of the terrain.
  const std::optional<float> distance = Meet(ray, Vec3(0), up);
  if (!distance) return std::nullopt;
  const Vec3 ground = ray.Origin + ray.Direction * *distance;
  std::array<Ref<Collider>, 16> near;
  std::optional<Found> nearest;
  for (const Ref<Collider>& floor : Physics::OverlapSphere({ground, _sampleDistance}, near, {HouseLayers::Terrain})) {
    const Vec3 point = floor->ClosestPoint(ground);
    const float away = glm::distance(point, ground);
    // Keeps the closest terrain collider; on a tie the first one stays. With none inside the
    // sphere the result is empty and Raycast adds no hit.
    if (!nearest || away < nearest->Distance) nearest = Found{point, up, away};
  }
  return nearest;
}
