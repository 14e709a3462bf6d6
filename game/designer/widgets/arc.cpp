#include "game/designer/widgets/arc.h"

#include <cmath>

#include "animation/smoothing.h"
#include "canvas/canvas_rect.h"
#include "loop/time.h"
#include "object/error.h"
#include "object/type.h"

TYPE(ClothingDesignerArcLayout, "Vantor.VIX.ClothingDesigner.ClothingDesignerArcLayout") {
  type.Base<Component>();
  type.Field("ActiveCount", &ClothingDesignerArcLayout::_activeCount).NonNegative();
  type.Field("Radius", &ClothingDesignerArcLayout::_radius);
  type.Field("Spacing", &ClothingDesignerArcLayout::_spacing);
}
TYPE(ClothingDesignerScrollArc, "Vantor.VIX.ClothingDesigner.ClothingDesignerScrollArc") {
  type.Base<Component>();
  type.Field("Layout", &ClothingDesignerScrollArc::_layout);
  type.Field("CursorAngle", &ClothingDesignerScrollArc::_cursorAngle);
  type.Field("DampingRatio", &ClothingDesignerScrollArc::_dampingRatio).NonNegative();
  type.Field("DragInputRatio", &ClothingDesignerScrollArc::_dragInputRatio);
  type.Field("Frequency", &ClothingDesignerScrollArc::_frequency).NonNegative();
  type.Field("MinVelocity", &ClothingDesignerScrollArc::_minVelocity).NonNegative();
}

// ---- The places ----

float ClothingDesignerArcLayout::LoopAngle() const {
  const int count = OwnObject().ChildCount();
  return count > 0 ? _spacing * float(count) : 360;
}

void ClothingDesignerArcLayout::SetRotation(float degrees) {
  if (degrees == _rotation) return;
  const float loop = LoopAngle();
  _rotation = loop > 0 ? std::fmod(degrees, loop) : degrees;
  Place();
}

void ClothingDesignerArcLayout::Place() {
  const int count = OwnObject().ChildCount();
  if (_spacing <= 0 || count == 0) return;
  const int first = int(std::floor(_rotation / _spacing));
  std::vector<bool> isSeen(size_t(count), false);
  for (int slot = 0; slot < _activeCount; ++slot) {
    const int index = ((first - slot) % count + count) % count;
    const float angle = glm::radians(_rotation + float(slot - first) * _spacing);
    CanvasRect::Of(OwnObject().Child(index)).SetAnchoredPosition(_radius * Vec2(std::sin(angle), std::cos(angle)));
    isSeen[size_t(index)] = true;
  }
  for (int i = 0; i < count; ++i) OwnObject().Child(i).SetActive(isSeen[size_t(i)]);
}

// ---- The finger ----

void ClothingDesignerScrollArc::OnPointerDown(const PointerPtr& event) {
  if (_finger) return;
  _finger = event->Id;
  _place = event->Position;
  _targetRotation = _rotation;
  _velocity = _speed = 0;
}

void ClothingDesignerScrollArc::OnPointerUp(const PointerPtr& event) {
  if (_finger != event->Id) return;
  _finger = {};
  _targetRotation = Snap(_targetRotation);
}

void ClothingDesignerScrollArc::OnPointerClick(const PointerPtr& event) {
  const std::optional<Vec2> finger = FromMiddle(*event, event->Position);
  if (!finger || _finger) return;
  const float angle = glm::degrees(std::atan2(finger->x, finger->y)), spacing = _layout->Spacing();
  const int count = _layout->OwnObject().ChildCount();
  if (spacing <= 0 || count == 0) return;
  const int index = int(std::round((_rotation - angle) / spacing)) % count;
  SetTargetAlignment(index < 0 ? index + count : index, _cursorAngle);
}

std::optional<Vec2> ClothingDesignerScrollArc::FromMiddle(const PointerEvent& event, Vec2 screen) const {
  return CanvasRect::Of(_layout->OwnObject()).ToLocal(screen, event.PressCamera());
}

void ClothingDesignerScrollArc::OnDrag(const PointerPtr& event) {
  if (_finger != event->Id) return;
  const std::optional<Vec2> now = FromMiddle(*event, event->Position);
  const std::optional<Vec2> before = FromMiddle(*event, std::exchange(_place, event->Position));
  if (!now || !before || glm::length(*now) * glm::length(*before) < 1e-15f) return;
  const float turn =
      _dragInputRatio * glm::degrees(std::atan2(before->y * now->x - before->x * now->y, dot(*now, *before)));
  _speed = Time::Delta() > 0 ? turn / Time::Delta() : 0;
  _dragTime = Time::Now();
  _targetRotation = _rotation += turn;
  _layout->SetRotation(_rotation);
}

// Let go while it turns, it goes on as far as it would turn within a second.
void ClothingDesignerScrollArc::OnEndDrag(const PointerPtr& event) {
  constexpr float Rest = 0.1f;
  if (!_finger && Time::Now() - _dragTime < Rest) _targetRotation = Snap(_rotation + _speed);
}

// ---- The way to the mark ----

float ClothingDesignerScrollArc::Snap(float rotation) const {
  const float spacing = _layout->Spacing();
  return spacing > 0 ? std::round((rotation - _cursorAngle) / spacing) * spacing + _cursorAngle : rotation;
}

// The shorter way round.
float ClothingDesignerScrollArc::Aligned(int index, float angle) const {
  if (index < 0) throw RangeError("index");
  return _rotation + std::remainder(_layout->Spacing() * float(index) + angle - _rotation, _layout->LoopAngle());
}

void ClothingDesignerScrollArc::SetTargetAlignment(int index, float angle) { _targetRotation = Aligned(index, angle); }

void ClothingDesignerScrollArc::SetAlignment(int index, float angle) {
  _targetRotation = _rotation = Aligned(index, angle);
  _velocity = 0;
  _layout->SetRotation(_rotation);
}

void ClothingDesignerScrollArc::OnLateUpdate() {
  if (_finger || _rotation == _targetRotation) return;
  SpringStep(_rotation, _velocity, _targetRotation, _frequency, _dampingRatio, Time::Delta());
  if (std::abs(_velocity) <= _minVelocity) {
    _rotation = _targetRotation = Snap(_targetRotation);
    _velocity = 0;
  }
  _layout->SetRotation(_rotation);
}
