#include "canvas/canvas_rect.h"

#include <cmath>

#include "canvas/canvas.h"
#include "canvas/graphic.h"
#include "canvas/layout.h"
#include "object/guard.h"
#include "object/type.h"
#include "render/camera.h"
#include "scene/object_tree.h"

TYPE(CanvasRect, "Vantor.Engine.CanvasRect") {
  type.Base<Component>();
  type.Field("AnchorMin", &CanvasRect::AnchorMin, &CanvasRect::SetAnchorMin);
  type.Field("AnchorMax", &CanvasRect::AnchorMax, &CanvasRect::SetAnchorMax);
  type.Field("Pivot", &CanvasRect::Pivot, &CanvasRect::SetPivot);
  type.Field("AnchoredPosition", &CanvasRect::HeldPosition, &CanvasRect::SetAnchoredPosition);
  type.Field("SizeDelta", &CanvasRect::SizeDelta, &CanvasRect::SetSizeDelta);
  type.Field("PlacedAt", &CanvasRect::_placedAt);  // so that a copy knows whether it was moved since
  type.Method("SetAnchorMin", &CanvasRect::SetAnchorMin);
  type.Method("SetAnchorMax", &CanvasRect::SetAnchorMax);
  type.Method("SetPivot", &CanvasRect::SetPivot);
  type.Method("SetAnchoredPosition", &CanvasRect::SetAnchoredPosition);
  type.Method("SetSizeDelta", &CanvasRect::SetSizeDelta);
  type.Method("SetOffsetMin", &CanvasRect::SetOffsetMin);
  type.Method("SetOffsetMax", &CanvasRect::SetOffsetMax);
}

CanvasRect& CanvasRect::Of(SceneObject& object) {
  Ref<CanvasRect> known = object.GetComponent<CanvasRect>();
  return known ? *known : object.AddComponent<CanvasRect>();
}

Ref<CanvasRect> CanvasRect::Above() const {
  Ref<SceneObject> parent = OwnObject().Parent();
  return parent ? parent->GetComponent<CanvasRect>() : nullptr;
}

Vec2 CanvasRect::Reference() const {
  Ref<CanvasRect> above = Above();
  if (!above) return {};
  Vec2 anchor = glm::mix(_anchorMin, _anchorMax, _pivot);
  return above->_size * (anchor - above->_pivot);
}

// Templates, and what is still being filled, only hold their values.
void CanvasRect::Sync() const {
  CanvasRect& self = const_cast<CanvasRect&>(*this);
  Ref<SceneObject> parent = OwnObject().Parent();
  int32_t parentId = parent.InstanceId();
  Vec2 at = OwnObject().LocalPosition();
  if (_isPlaced && parentId == _parentId) {
    if (at == _placedAt) return;
    self._anchoredPosition = at - Reference();
    self._placedAt = at;
    return;
  }
  if (!_isPlaced && !ObjectTree::IsInScene(OwnObject())) return;
  Ref<CanvasRect> above = Above();
  if (above) above->Sync();
  if (at != _placedAt) self._anchoredPosition = at - Reference();
  if (!_isPlaced) self._toldSize = SizeIn(above);  // what it begins with is no change
  self._isPlaced = true;
  self._parentId = parentId;
  self.Update();
}

Vec2 CanvasRect::SizeIn(const Ref<CanvasRect>& above) const {
  return (above ? above->_size * (_anchorMax - _anchorMin) : Vec2()) + _sizeDelta;
}

void CanvasRect::Update() {
  if (!_isPlaced) return;
  Changed changed;
  Place(changed);
  Tell(changed);
}

void CanvasRect::Place(Changed& changed) {
  if (!_isDriven) {
    Vec2 size = SizeIn(Above());
    Vec3 at = OwnObject().LocalPosition();
    Vec2 place = Reference() + _anchoredPosition;
    if (Vec2(at) != place) OwnObject().SetLocalPosition({place, at.z});
    _placedAt = OwnObject().LocalPosition();
    if (size == _size && _pivot == _placedPivot && _size == _toldSize) return;
    _size = size;
  }
  _placedPivot = _pivot;
  changed.emplace_back(this);
  SceneObject& object = OwnObject();
  for (int i = 0; i < object.ChildCount(); ++i) {
    Ref<CanvasRect> child = object.Child(i).GetComponent<CanvasRect>();
    if (!child) continue;
    if (child->_isPlaced) {
      Vec2 moved = object.Child(i).LocalPosition();
      // What was moved since stays where it is relative to its anchors.
      if (moved != child->_placedAt) child->_anchoredPosition += moved - child->_placedAt;
      child->Place(changed);
    } else {
      child->Sync();
    }
  }
}

void CanvasRect::Tell(const Changed& changed) {
  for (const Ref<CanvasRect>& rect : changed) {
    if (!rect) continue;
    if (rect->_graphic) rect->_graphic->PlaceChanged();
    if (rect->_rectMask) Canvas::TreeChanged(rect->OwnObject());
    if (rect->_size == rect->_toldSize) continue;  // its pivot moved, or a handler has been here
    rect->_toldSize = rect->_size;
    Layout::SizeChanged(*rect);
    for (const Ref<ISizeListener>& listener : rect->OwnObject().GetComponents<ISizeListener>()) {
      Ref<Component> component = listener.As<Component>();
      if (component && component->IsActiveAndEnabled()) Guarded(component, [&] { listener->OnSizeChanged(); });
    }
  }
}

void CanvasRect::Drive(Vec2 size) {
  _isDriven = true;
  _isPlaced = true;
  _parentId = OwnObject().Parent().InstanceId();
  _placedAt = OwnObject().LocalPosition();
  if (size == _size && _size == _toldSize) return;
  _size = size;
  Changed changed;
  Place(changed);
  Tell(changed);
}

Vec2 CanvasRect::Sound(Vec2 value) const {
  if (std::isfinite(value.x) && std::isfinite(value.y)) return value;
  Log::Error("A place on a canvas was set to something that is no number", this);
  return {std::isfinite(value.x) ? value.x : 0, std::isfinite(value.y) ? value.y : 0};
}

Vec2 CanvasRect::AnchoredPosition() const {
  Sync();
  return _anchoredPosition;
}
// For whoever copies it: that must not find its place, since the copy has the object's position already.
Vec2 CanvasRect::HeldPosition() const { return _isPlaced ? AnchoredPosition() : _anchoredPosition; }
Vec2 CanvasRect::Size() const {
  Sync();
  if (_isPlaced) return _size;
  Ref<CanvasRect> above = Above();
  return (above ? above->Size() * (_anchorMax - _anchorMin) : Vec2()) + _sizeDelta;
}
Vec2 CanvasRect::OffsetMin() const { return AnchoredPosition() - _sizeDelta * _pivot; }
Vec2 CanvasRect::OffsetMax() const { return AnchoredPosition() + _sizeDelta * (Vec2(1) - _pivot); }

void CanvasRect::Set(Vec2& field, Vec2 value) {
  Sync();
  field = Sound(value);
  Update();
}

void CanvasRect::SetAnchorMin(Vec2 anchor) { Set(_anchorMin, anchor); }
void CanvasRect::SetAnchorMax(Vec2 anchor) { Set(_anchorMax, anchor); }
void CanvasRect::SetPivot(Vec2 pivot) { Set(_pivot, pivot); }
void CanvasRect::SetAnchoredPosition(Vec2 position) { Set(_anchoredPosition, position); }
void CanvasRect::SetSizeDelta(Vec2 delta) { Set(_sizeDelta, delta); }

void CanvasRect::SetOffsetMin(Vec2 offset) {
  Vec2 high = OffsetMax();
  offset = Sound(offset);
  _sizeDelta = high - offset;
  _anchoredPosition = offset + _sizeDelta * _pivot;
  Update();
}

void CanvasRect::SetOffsetMax(Vec2 offset) {
  Vec2 low = OffsetMin();
  _sizeDelta = Sound(offset) - low;
  _anchoredPosition = low + _sizeDelta * _pivot;
  Update();
}

void CanvasRect::SetSize(Axis axis, float size) {
  if (axis == Axis::Z) throw RangeError("axis");
  int i = int(axis);
  Vec2 delta = _sizeDelta;
  Ref<CanvasRect> above = Above();
  delta[i] = size - (above ? above->Size()[i] * (_anchorMax[i] - _anchorMin[i]) : 0);
  SetSizeDelta(delta);
}

void CanvasRect::PlaceInside(Axis axis, float position, float size) {
  Sync();
  int i = int(axis);
  float anchor = axis == Axis::X ? 0.0f : 1.0f;
  float at = axis == Axis::X ? position + size * _pivot.x : -position - size * (1 - _pivot.y);
  if (_anchorMin[i] == anchor && _anchorMax[i] == anchor && _sizeDelta[i] == size && _anchoredPosition[i] == at) return;
  _anchorMin[i] = _anchorMax[i] = anchor;
  _sizeDelta = Sound(axis == Axis::X ? Vec2(size, _sizeDelta.y) : Vec2(_sizeDelta.x, size));
  _anchoredPosition = Sound(axis == Axis::X ? Vec2(at, _anchoredPosition.y) : Vec2(_anchoredPosition.x, at));
  Update();
}

Rect CanvasRect::Local() const {
  Vec2 size = Size(), low = -_pivot * size;
  return {low.x, low.y, size.x, size.y};
}

std::array<Vec3, 4> CanvasRect::Corners() const {
  Rect local = Local();
  const Pose& pose = OwnObject().WorldPose();
  return {pose.ToWorld({local.X, local.Y, 0}), pose.ToWorld({local.X, local.Top(), 0}),
          pose.ToWorld({local.Right(), local.Top(), 0}), pose.ToWorld({local.Right(), local.Y, 0})};
}

std::optional<Vec3> CanvasRect::ToWorld(Vec2 screen, Ref<Camera> camera) const {
  Sync();
  constexpr float far = 1e6f;
  Ray ray = camera ? camera->ScreenRay(screen) : Ray{{screen, 0}, {0, 0, 1}};
  const Pose& pose = OwnObject().WorldPose();
  Vec3 normal = pose.Rotation * Vec3(0, 0, 1);
  float approach = glm::dot(ray.Direction, normal);
  if (std::abs(approach) < 1e-6f) return {};  // seen from its edge
  float distance = glm::dot(pose.Position - ray.Origin, normal) / approach;
  if ((camera && distance < 0) || std::abs(distance) > far) return {};
  return ray.At(distance);
}

std::optional<Vec2> CanvasRect::ToLocal(Vec2 screen, Ref<Camera> camera) const {
  std::optional<Vec3> world = ToWorld(screen, camera);
  if (!world) return {};
  return Vec2(OwnObject().WorldPose().ToLocal(*world));
}

bool CanvasRect::Contains(Vec2 screen, Ref<Camera> camera) const {
  std::optional<Vec2> local = ToLocal(screen, camera);
  return local && Local().Contains(*local);
}

void CanvasRect::OnWake() { Sync(); }
void CanvasRect::OnEnabled() {
  Sync();
  Canvas::TreeChanged(OwnObject());
  Layout::ChildrenChanged(Above());
}
void CanvasRect::OnDisabled() {
  Canvas::TreeChanged(OwnObject());
  Layout::ChildrenChanged(Above());
}
void CanvasRect::OnParentChanged() {
  Sync();
  CanvasGroup::TellBelow(OwnObject());
}
void CanvasRect::OnChildrenChanged() {
  Canvas::TreeChanged(OwnObject());
  Layout::ChildrenChanged(this);
}
