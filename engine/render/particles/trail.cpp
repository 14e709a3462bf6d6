#include "render/particles/trail.h"

#include <algorithm>

#include "loop/time.h"
#include "object/type.h"
#include "render/frame/plain_materials.h"
#include "render/painter.h"
#include "scene/scene_object.h"

TYPE(TrailRenderer, "Vantor.Engine.TrailRenderer") {
  type.Base<Renderer>();
  type.Field("Colors", &TrailRenderer::Colors);
  type.Field("Width", &TrailRenderer::Width);
  type.Field("Seconds", &TrailRenderer::Seconds);
  type.Field("Step", &TrailRenderer::Step);
  type.Field("Draws", &TrailRenderer::Draws);
  type.Method("Clear", &TrailRenderer::Clear);
}

void TrailRenderer::OnLateUpdate() {
  const double now = Time::ExactNow();
  while (!_points.empty() && now - _points.back().Time > double(Seconds)) _points.pop_back();
  if (!Draws) return;
  Vec3 place = OwnObject().Position();
  if (!IsFinite(place)) return;
  if (_points.size() < 2 || glm::distance(_points[1].Place, place) >= Step) {
    _points.push_front({place, now});
    if (_points.size() == 1) _points.push_front({place, now});
  } else {
    _points.front() = {place, now};
  }
}

void TrailRenderer::OnDisabled() {
  Renderer::OnDisabled();
  Clear();
}

Bounds TrailRenderer::WorldBounds() const {
  if (_points.empty()) return {OwnObject().Position(), {}};
  Vec3 low = _points.front().Place, high = low;
  for (const Point& point : _points) low = glm::min(low, point.Place), high = glm::max(high, point.Place);
  float widest = 0;
  for (const RampKey& key : Width) widest = std::max(widest, key.Value);
  return Bounds::FromCorners(low - Vec3(widest), high + Vec3(widest));
}

void TrailRenderer::Parts(std::vector<DrawItem>& into) {
  if (_points.size() < 2) return;
  if (!_mesh) {
    _mesh = MakeAsset<Mesh>("Trail");
    _mesh->StreamQuads({}, {});
  }
  MeshParts(*_mesh, PlainMaterials::Ribbon(), {}, into);
}

void TrailRenderer::Face(const ViewPoint& view) {
  if (_points.size() < 2) return;
  const double now = Time::ExactNow();
  std::vector<StreamVertex> corners;
  StreamVertex left, right;
  for (size_t i = 0; i < _points.size(); ++i) {
    Vec3 along = _points[std::max<size_t>(i, 1) - 1].Place - _points[std::min(i + 1, _points.size() - 1)].Place;
    Vec3 eye = view.IsPerspective ? _points[i].Place - view.Eye : view.Forward;
    float age = std::clamp(float(now - _points[i].Time) / std::max(Seconds, 1e-3f), 0.0f, 1.0f);
    Vec3 side = Normalized(glm::cross(eye, along)) * (RampAt(Width, age) / 2);
    uint32_t tint = StreamVertex::Pack(Colors.At(age));
    StreamVertex nextLeft{_points[i].Place - side, tint, {age, 0}}, nextRight{_points[i].Place + side, tint, {age, 1}};
    if (i > 0) corners.insert(corners.end(), {left, nextLeft, nextRight, right});
    left = nextLeft, right = nextRight;
  }
  _mesh->StreamQuads(corners, WorldBounds());
}
