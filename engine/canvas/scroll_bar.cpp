/*
 * Turns presses, drags and navigation moves into a value along a track, and shows that value by
 * moving anchors. Both controls work in shares of the track from 0 to 1: ShareAt reads one from a
 * pointer, Span writes one to a rectangle, and both handle turned directions, so the rest need
 * not. Input goes through SetValue, which raises ValueChanged on a real change; SetQuietly stores
 * and shows without it. While a control is inactive its value is stored but not shown, and
 * OnEnabled catches up.
 */
#include "canvas/scroll_bar.h"

#include <algorithm>
#include <cmath>

#include "object/type.h"
#include "render/camera.h"

TYPE(Direction, "Vantor.Engine.Direction") {
  type.Member("LeftToRight", Direction::LeftToRight);
  type.Member("RightToLeft", Direction::RightToLeft);
  type.Member("BottomToTop", Direction::BottomToTop);
  type.Member("TopToBottom", Direction::TopToBottom);
}
TYPE(Slider, "Vantor.Engine.Slider") {
  type.Base<Selectable>();
  type.Field("Fill", &Slider::Fill);
  type.Field("Knob", &Slider::Knob);
  type.Field("Way", &Slider::Way);
  type.Field("Minimum", &Slider::Minimum, &Slider::SetMinimum);
  type.Field("Maximum", &Slider::Maximum, &Slider::SetMaximum);
  type.Field("Whole", &Slider::IsWhole, &Slider::SetWhole);
  // Value is clamped to the limits in force when it is written. With Maximum still at 1, a 5 would
  // be stored as 1, so the limits have to be set first.
  type.Field("Value", &Slider::Value, &Slider::SetQuietly);
  type.Event("ValueChanged", &Slider::ValueChanged);
  type.Method("SetValue", &Slider::SetValue);
  type.Method("SetQuietly", &Slider::SetQuietly);
  type.Method("SetMinimum", &Slider::SetMinimum);
  type.Method("SetMaximum", &Slider::SetMaximum);
  type.Method("OnDrag", &Slider::OnDrag);
}
TYPE(ScrollBar, "Vantor.Engine.ScrollBar") {
  type.Base<Selectable>();
  type.Field("Knob", &ScrollBar::Knob);
  type.Field("Way", &ScrollBar::Way);
  type.Field("Size", &ScrollBar::Size, &ScrollBar::SetSize);
  type.Field("Value", &ScrollBar::Value, &ScrollBar::SetQuietly);
  type.Event("ValueChanged", &ScrollBar::ValueChanged);
  type.Method("SetValue", &ScrollBar::SetValue);
  type.Method("SetQuietly", &ScrollBar::SetQuietly);
  type.Method("SetSize", &ScrollBar::SetSize);
  type.Method("OnDrag", &ScrollBar::OnDrag);
}

namespace {
int AxisOf(Direction way) { return way == Direction::LeftToRight || way == Direction::RightToLeft ? 0 : 1; }
bool IsTurned(Direction way) { return way == Direction::RightToLeft || way == Direction::TopToBottom; }

// A part of the rectangle above it, from one share to another.
void Span(Ref<CanvasRect> rect, Direction way, float from, float to) {
  if (!rect) return;
  // In a turned direction 0 to 0.3 becomes 0.7 to 1. The swap keeps the low anchor below the high
  // one.
  if (IsTurned(way)) std::swap(from, to), from = 1 - from, to = 1 - to;
  int axis = AxisOf(way);
  Vec2 low = rect->AnchorMin(), high = rect->AnchorMax();
  low[axis] = from, high[axis] = to;
  rect->SetAnchorMin(low);
  rect->SetAnchorMax(high);
}

// Where the finger is along the rectangle in which the handle moves.
std::optional<float> ShareAt(const PointerPtr& event, const Ref<CanvasRect>& track, Direction way) {
  std::optional<Vec2> at = track ? track->ToLocal(event->Position, event->PressCamera()) : std::nullopt;
  if (!at) return {};
  Rect area = track->Local();
  float length = AxisOf(way) == 0 ? area.Width : area.Height;
  // A track without length has no shares; this also avoids a division by zero. The result is not
  // clamped: a finger outside the track gives less than 0 or more than 1, and the callers limit
  // it.
  if (length <= 0) return {};
  float share = (AxisOf(way) == 0 ? at->x - area.X : at->y - area.Y) / length;
  return IsTurned(way) ? 1 - share : share;
}
}  // namespace

// Equal limits count as the start instead of dividing by zero. Limits in reverse order work as
// well: from 10 to 0, a value of 0 gives -10 / -10 = 1.
float Slider::Share() const { return _maximum == _minimum ? 0 : (_value - _minimum) / (_maximum - _minimum); }

float Slider::Allowed(float value) const {
  // This comes before the clamp, which would let a value that is not a number through. The limits
  // are sorted next because std::clamp needs the lower one first.
  if (!std::isfinite(value)) value = _minimum;
  value = std::clamp(value, std::min(_minimum, _maximum), std::max(_minimum, _maximum));
  return _isWhole ? std::round(value) : value;
}

void Slider::SetQuietly(float value) {
  _value = Allowed(value);
  if (IsActiveAndEnabled()) Show();
}
void Slider::SetValue(float value) {
  // Compares what would be stored, not what was asked for: at a maximum of 1, writing 1.5 over 1
  // raises nothing.
  if (Allowed(value) == _value) return;
  SetQuietly(value);
  ValueChanged(_value);
}
void Slider::SetMinimum(float minimum) {
  _minimum = minimum;
  KeepInRange();
}
void Slider::SetMaximum(float maximum) {
  _maximum = maximum;
  KeepInRange();
}
void Slider::SetWhole(bool whole) {
  _isWhole = whole;
  KeepInRange();
}

// Applies changed limits to the stored value. With a value of 0.8, a maximum of 0.5 stores 0.5 and
// tells it; raising the maximum later does not bring the 0.8 back.
void Slider::KeepInRange() {
  const float before = _value;
  SetQuietly(_value);
  if (_value != before && IsActiveAndEnabled()) ValueChanged(_value);  // not while data fills it
}

void Slider::Show() {
  Span(Fill, Way, 0, Share());
  // Both anchors meet at the share, so the handle is moved and not stretched.
  Span(Knob, Way, Share(), Share());
}

void Slider::OnEnabled() {
  Selectable::OnEnabled();
  Show();
}

void Slider::Follow(const PointerPtr& event) {
  if (!IsActiveAndEnabled() || !IsInteractable()) return;
  Ref<CanvasRect> track = Knob ? Knob->Above() : Fill ? Fill->Above() : GetComponent<CanvasRect>();
  // The pointer is shared with whoever else gets this event, so the grip is taken off a copy. For
  // limits 0 and 10, a share of 0.25 then gives 2.5, or 3 for whole numbers.
  auto held = std::make_shared<PointerEvent>(*event);
  held->Position -= _grip;
  if (std::optional<float> share = ShareAt(held, track, Way))
    SetValue(_minimum + (_maximum - _minimum) * std::clamp(*share, 0.0f, 1.0f));
}

void Slider::OnPointerDown(const PointerPtr& event) {
  Selectable::OnPointerDown(event);
  _grip = {};
  if (Knob && Knob->Contains(event->Position, event->PressCamera())) {
    // Taken by its handle it does not jump.
    Vec3 middle = Knob->OwnObject().WorldPose().ToWorld(Vec3(Knob->Local().Center(), 0));
    Ref<Camera> camera = event->PressCamera();
    // Kept in screen units, since Follow subtracts it from the screen position. Without a camera
    // the world position is used as the screen position.
    _grip = event->Position - Vec2(camera ? camera->WorldToScreen(middle) : middle);
    return;
  }
  Follow(event);
}
void Slider::OnPotentialDrag(const PointerPtr& event) { event->UseThreshold = false; }
void Slider::OnDrag(const PointerPtr& event) { Follow(event); }

void Slider::OnMove(const MovePtr& event) {
  int axis = AxisOf(Way);
  float step = event->Vector[axis] * (IsTurned(Way) ? -1.0f : 1.0f);
  // Moves across the slider, and all moves with explicit links, go on to navigation. The others
  // change the value by 1 if it is whole, else by a tenth of the range.
  if (Links.Mode == NavigationMode::Explicit || step == 0) return Selectable::OnMove(event);
  if (IsInteractable()) SetValue(_value + step * (_isWhole ? 1 : (_maximum - _minimum) / 10));
}

void ScrollBar::SetQuietly(float value) {
  _value = std::isfinite(value) ? std::clamp(value, 0.0f, 1.0f) : 0;
  if (IsActiveAndEnabled()) Show();
}
void ScrollBar::SetValue(float value) {
  float before = _value;
  SetQuietly(value);
  if (_value != before) ValueChanged(_value);
}
void ScrollBar::SetSize(float size) {
  _size = std::isfinite(size) ? std::clamp(size, 0.0f, 1.0f) : 1;
  if (IsActiveAndEnabled()) Show();
}
void ScrollBar::Show() {
  // The handle has 1 - size of the bar to move in. With a value of 0.5 and a size of 0.2 it covers
  // 0.4 to 0.6; a value of 1 puts its end at the bar's end.
  float from = _value * (1 - _size);
  Span(Knob, Way, from, from + _size);
  if (Knob) Knob->OwnObject().SetActive(_size < 1);  // else nothing is hidden
}
void ScrollBar::OnEnabled() {
  Selectable::OnEnabled();
  Show();
}

// Without a handle there is no track, so presses and drags change nothing.
std::optional<float> ScrollBar::PlaceOf(const PointerPtr& event) const {
  return ShareAt(event, Knob ? Knob->Above() : nullptr, Way);
}

void ScrollBar::OnPointerDown(const PointerPtr& event) {
  Selectable::OnPointerDown(event);
  std::optional<float> at = PlaceOf(event);
  if (!at || !IsInteractable()) return;
  float from = _value * (1 - _size);
  bool isOnHandle = *at >= from && *at <= from + _size;
  // Here the grip is a share of the track, measured from the handle's start. A press beside the
  // handle brings its middle to the finger: at 0.7 with a size of 0.2 the value becomes (0.7 -
  // 0.1) / 0.8 = 0.75, and the handle covers 0.6 to 0.8.
  _grip = isOnHandle ? *at - from : _size / 2;
  if (!isOnHandle && _size < 1) SetValue((*at - _grip) / (1 - _size));
}
void ScrollBar::OnPotentialDrag(const PointerPtr& event) { event->UseThreshold = false; }
void ScrollBar::OnDrag(const PointerPtr& event) {
  std::optional<float> at = PlaceOf(event);
  // The reverse of Show. A handle that fills the bar has no way to go, and 1 - size would be a
  // zero divisor.
  if (at && IsActiveAndEnabled() && IsInteractable() && _size < 1) SetValue((*at - _grip) / (1 - _size));
}
