/*
 * Scrolls a row of tiles that can go round without end. UpdateContent measures the tiles and
 * decides whether the row loops; if it does, a change of the scroll value runs Wrap, which carries
 * tiles from one end to the other and corrects the position by their length, so that nothing seems
 * to jump. After the base class has had its turn, OnLateUpdate moves the row by a ride or a snap,
 * then lays out the half circle. Positions are shares of the hidden length, distances are units.
 */
#include "game/items/carousel/vui_carousel_rect.h"

#include <algorithm>
#include <cmath>

#include "animation/smoothing.h"
#include "game/ui/elements/ui_element.h"
#include "loop/time.h"
#include "object/type.h"

TYPE(VUICarouselRect::ButtonPosition, "Vantor.Inventory.Carousel.ButtonPosition") {
  type.Field("ViewportRatio", &VUICarouselRect::ButtonPosition::ViewportRatio);
  type.Field("ButtonPivot", &VUICarouselRect::ButtonPosition::ButtonPivot);
}
TYPE(VUICarouselRect::VUICarouselProperties, "Vantor.Inventory.Carousel.VUICarouselProperties") {
  using Properties = VUICarouselRect::VUICarouselProperties;
  type.Field("AllowPopIn", &Properties::AllowPopIn);
  type.Field("MinLoopThreshold", &Properties::MinLoopThreshold);
  type.Field("MaxLoopThreshold", &Properties::MaxLoopThreshold);
  type.Field("IsSnapping", &Properties::IsSnapping);
  type.Field("SnapToButtonPosition", &Properties::SnapToButtonPosition);
  type.Field("SnapVelocityThreshold", &Properties::SnapVelocityThreshold);
  type.Field("SnapLerpSpeed", &Properties::SnapLerpSpeed);
  type.Field("AutoScrollStartButtonPosition", &Properties::AutoScrollStartButtonPosition);
  type.Field("AutoScrollEndButtonPosition", &Properties::AutoScrollEndButtonPosition);
  type.Field("IsDemiCircle", &Properties::IsDemiCircle);
  type.Field("DemiCircleRadius", &Properties::DemiCircleRadius);
}
TYPE(VUICarouselRect, "Vantor.Inventory.Carousel.VUICarouselRect") {
  type.Base<VUIScrollRect>();
  type.Field("Properties", &VUICarouselRect::_properties);
  type.Field("PanelSceneObject", &VUICarouselRect::_panelSceneObject);
  type.Method("InitializeAutoScroll", &VUICarouselRect::InitializeAutoScroll);
  type.Method("StartAutoScroll", &VUICarouselRect::StartAutoScroll);
  type.Method("SetSpacing", &VUICarouselRect::SetSpacing);
}

static float SpacingOf(const CanvasRect& content) {
  const Ref<LinearLayout> row = content.GetComponent<LinearLayout>();
  return row ? row->Spacing() : 0;
}

void VUICarouselRect::SetSpacing(float spacing) {
  const Ref<LinearLayout> row = Content ? Content->GetComponent<LinearLayout>() : nullptr;
  if (row) row->SetSpacing(spacing);
}

void VUICarouselRect::OnWake() {
  VUIScrollRect::OnWake();
  const auto panel = _panelSceneObject ? _panelSceneObject->GetComponent<IUIElement>() : nullptr;
  if (panel) panel->Shown.Add(this, [this] { SetEnabled(true); });
}

void VUICarouselRect::OnEnabled() {
  VUIScrollRect::OnEnabled();
  ValueChanged.Add(this, &VUICarouselRect::OnScrollValueChanged);
  // A half circle that snaps does so at once, without waiting for a drag, so that a tile lies at
  // its place from the start.
  _snapPending = _properties.IsDemiCircle && _properties.IsSnapping;
}

void VUICarouselRect::OnDisabled() {
  VUIScrollRect::OnDisabled();
  ValueChanged.Remove(this, &VUICarouselRect::OnScrollValueChanged);
  _snapToNormalizedPosition.reset();
}

void VUICarouselRect::UpdateContent() {
  if (!Content) return;
  const int axis = int(ScrollAxis());
  const float spacing = SpacingOf(*Content);
  // Starts at minus one spacing, as gaps lie only between tiles: six tiles of 100 with a spacing
  // of 10 make 650.
  float length = -spacing, longest = 0;
  for (const Ref<SceneObject>& tile : Content->OwnObject().Children()) {
    if (!tile->IsActiveItself()) continue;
    const float size = CanvasRect::Of(*tile).Size()[axis];
    length += size + spacing;
    longest = std::max(longest, size);
  }
  const Rect view = ViewBounds();
  const float window = axis == 0 ? view.Width : view.Height;
  // The longest tile must fit beside the window, so that it can change ends out of sight. With a
  // window of 500 and tiles of 100, a length of 650 passes 600 and loops; 540 loops only with
  // AllowPopIn.
  _isLooping = length >= window + (_properties.AllowPopIn ? 0 : longest);
  Kind = _isLooping ? Movement::Unrestricted : Movement::Elastic;
}

// Negative when the content is shorter than the window, so callers check it before they divide by
// it.
float VUICarouselRect::ScrollLength() const {
  const Rect content = ContentBounds(), view = ViewBounds();
  return ScrollAxis() == Axis::X ? content.Width - view.Width : content.Height - view.Height;
}

void VUICarouselRect::SetPosition(float position, Axis axis) {
  const Vec2 before = Content ? Content->AnchoredPosition() : Vec2();
  VUIScrollRect::SetPosition(position, axis);
  if (Content) _contentAtDragStart += Content->AnchoredPosition() - before;  // a drag goes on from there
}

void VUICarouselRect::OnScrollValueChanged(Vec2 position) {
  if (Content && _isLooping && !_isWrapping) Wrap(position);
}

void VUICarouselRect::Wrap(Vec2 position) {
  const Axis axis = ScrollAxis();
  const float hidden = ScrollLength(), spacing = SpacingOf(*Content);
  float at = position[int(axis)];
  const bool isBackward = at < _previousScrollValue;
  const auto isAtEnd = [&] {
    return isBackward ? at <= _properties.MinLoopThreshold : at >= _properties.MaxLoopThreshold;
  };
  SceneObject& row = Content->OwnObject();
  const int last = row.ChildCount() - 1;
  const Ref<LinearLayout> places = Content->GetComponent<LinearLayout>();
  const bool isFirstAtStart = (axis == Axis::X) != (places && places->IsReversed());  // else right, or at the top
  // Going backward, the row nears position 0, so the tile from the far end has to fill in there;
  // whether that is the last child depends on the layout's direction.
  const bool takesLast = isBackward == isFirstAtStart;
  int turns = 0;
  for (; hidden > 0 && turns <= last && isAtEnd(); ++turns) {  // once round at most: tiles may all be hidden
    SceneObject& tile = row.Child(takesLast ? last : 0);
    tile.SetIndex(takesLast ? 0 : last);
    if (!tile.IsActiveItself()) continue;
    // Going back at 0.04 with 1100 hidden, a tile of 100 and a spacing of 10 shift the position by
    // 0.1; 0.14 is clear of a threshold of 0.05, and the loop ends.
    const float shift = (CanvasRect::Of(tile).Size()[int(axis)] + spacing) / hidden * (isBackward ? 1.0f : -1.0f);
    at += shift;
    // The target moves along, so that it still means the same tile.
    if (_snapToNormalizedPosition) *_snapToNormalizedPosition += shift;
  }
  if (turns > 0) {
    // SetPosition may report a new scroll value; the flag keeps that from starting Wrap again, and
    // the velocity is put back so that a flick runs on.
    _isWrapping = true;
    const Vec2 velocity = Velocity;
    SetPosition(at, axis);
    Velocity = velocity;
    _isWrapping = false;
  }
  // Kept after the shift, or the jump would count as a change of direction: once 0.04 has become
  // 0.14, a next value of 0.13 still reads as backward.
  _previousScrollValue = at;
}

void VUICarouselRect::OnBeginDrag(const PointerPtr& event) {
  VUIScrollRect::OnBeginDrag(event);
  _hasBegunDrag = true;
  _snapPending = _autoScrollPending = _isAutoScrolling = false;
  _snapToNormalizedPosition.reset();
}

void VUICarouselRect::OnEndDrag(const PointerPtr& event) {
  VUIScrollRect::OnEndDrag(event);
  _snapPending = _properties.IsSnapping;
}

void VUICarouselRect::GlideBack() {
  const float hidden = ScrollLength();
  if (!Content || hidden <= 0) return;
  const int axis = int(ScrollAxis());
  Velocity = {};
  _snapPending = false;
  if (!std::exchange(_hasBegunDrag, false)) return;  // a flick pulled it out at once: the row has not moved
  _snapToNormalizedPosition = Position()[axis] + (Content->AnchoredPosition() - _contentAtDragStart)[axis] / hidden;
}

void VUICarouselRect::OnLateUpdate() {
  VUIScrollRect::OnLateUpdate();
  if (!Content) return;
  // A ride set up but not begun holds Snap back, so that the row waits at its start.
  if (_isAutoScrolling) {
    AutoScroll();
  } else if (!_autoScrollPending) {
    Snap();
  }
  if (_properties.IsDemiCircle) UpdateDemiCircle();
}

// The tiles at the ends of a row that does not go round cannot come everywhere.
float VUICarouselRect::Reachable(float position) const {
  return _isLooping ? position : std::clamp(position, 0.0f, 1.0f);
}

// Positive when the tile's point lies right of or above the window's. With a window from 0 to 500
// and a tile from 300 to 400, both at 0.5, it is 350 - 250 = 100; scrolled by that much, the two
// meet.
float VUICarouselRect::DistanceTo(const CanvasRect& tile, const ButtonPosition& place) const {
  const std::array<Vec3, 4> corners = tile.Corners();
  const Vec3 point = glm::mix(corners[0], corners[2], std::clamp(place.ButtonPivot, 0.0f, 1.0f));
  const Rect view = ViewBounds();
  const Vec2 aim = Vec2(view.X, view.Y) + Vec2(view.Width, view.Height) * std::clamp(place.ViewportRatio, 0.0f, 1.0f);
  return (Vec2(View().OwnObject().WorldPose().ToLocal(point)) - aim)[int(ScrollAxis())];
}

float VUICarouselRect::GetViewportDistance(const CanvasRect& tile) const {
  return std::max(-DistanceTo(tile, {.ViewportRatio = 0, .ButtonPivot = 1}),
                  DistanceTo(tile, {.ViewportRatio = 1, .ButtonPivot = 0}));
}

void VUICarouselRect::Snap() {
  const Axis axis = ScrollAxis();
  const float now = Position()[int(axis)], hidden = ScrollLength();
  if (_snapPending && std::abs(Velocity[int(axis)]) < _properties.SnapVelocityThreshold) {
    _snapPending = false;
    Velocity = {};
    std::optional<float> nearest;
    for (const Ref<SceneObject>& tile : Content->OwnObject().Children()) {
      if (!tile->IsActiveItself()) continue;
      const float distance = DistanceTo(CanvasRect::Of(*tile), _properties.SnapToButtonPosition);
      if (!nearest || std::abs(distance) < std::abs(*nearest)) nearest = distance;
    }
    if (nearest) _snapToNormalizedPosition = Reachable(now + (hidden > 0 ? *nearest / hidden : 0));
  }
  if (!_snapToNormalizedPosition) return;
  // A share of the way still left, so the glide slows towards its end; held at 1, a long frame
  // cannot overshoot.
  const float share = std::clamp(_properties.SnapLerpSpeed * Time::Delta(), 0.0f, 1.0f);
  SetPosition(now + (*_snapToNormalizedPosition - now) * share, axis);
  if (_snapToNormalizedPosition && std::abs(*_snapToNormalizedPosition - Position()[int(axis)]) * hidden < 0.01f)
    _snapToNormalizedPosition.reset();
}

void VUICarouselRect::SnapToItem(const CanvasRect& tile, const ButtonPosition& place) {
  const float hidden = ScrollLength(), now = Position()[int(ScrollAxis())];
  if (hidden > 0) SetPosition(Reachable(now + DistanceTo(tile, place) / hidden), ScrollAxis());
}

void VUICarouselRect::InitializeAutoScroll(int startIndex, int endIndex, float speed) {
  const int count = Content ? Content->OwnObject().ChildCount() : 0;
  if (count == 0) return;
  const auto tileAt = [&](int index) -> CanvasRect& {
    return CanvasRect::Of(Content->OwnObject().Child(std::clamp(index, 0, count - 1)));
  };
  _autoScrollPending = true;
  _isAutoScrolling = false;
  _autoScrollSpeed = speed;
  // Kept as a tile and not as an index, since Wrap changes the order of the children.
  _autoScrollEnd = tileAt(endIndex);
  _snapToNormalizedPosition.reset();
  SnapToItem(tileAt(startIndex), _properties.AutoScrollStartButtonPosition);
}

void VUICarouselRect::StartAutoScroll() {
  _autoScrollPending = false;
  _isAutoScrolling = true;
  _autoScrollCurrentVelocity = 0;
  _snapToNormalizedPosition.reset();
}

void VUICarouselRect::AutoScroll() {
  const float hidden = ScrollLength(), now = Position()[int(ScrollAxis())];
  _isAutoScrolling = _autoScrollEnd && hidden > 0;
  if (!_isAutoScrolling) return;
  // Measured anew each frame, so tiles that changed ends need no correction here.
  const float goal = now + DistanceTo(*_autoScrollEnd, _properties.AutoScrollEndButtonPosition) / hidden;
  float way = (Reachable(goal) - now) * hidden;
  const bool isBehind = way * _autoScrollSpeed < 0;
  if (isBehind && !_isLooping) {
    _isAutoScrolling = false;
    return;
  }
  const Rect content = ContentBounds();
  const float length = ScrollAxis() == Axis::X ? content.Width : content.Height;
  // With a length of 1000 and a speed above 0, a goal 300 behind becomes one 700 ahead.
  if (isBehind) way = std::copysign(length - std::abs(way), _autoScrollSpeed);  // round the other way
  float step = std::copysign(
      SmoothDamp(0.0f, std::abs(way), _autoScrollCurrentVelocity, 0.5f, Time::Delta(), std::abs(_autoScrollSpeed)),
      way);
  if (std::abs(step) < 0.01f) {
    _isAutoScrolling = false;
    step = way;
  }
  SetPosition(now + step / hidden, ScrollAxis());
}

void VUICarouselRect::UpdateDemiCircle() {
  constexpr float Pi = 3.1415927f;
  const float radius = _properties.DemiCircleRadius;
  // Wrap may just have reordered the tiles; their places must be up to date before they are
  // measured.
  Layout::Rebuild(*Content);
  for (const Ref<SceneObject>& tile : Content->OwnObject().Children()) {
    if (tile->ChildCount() == 0) continue;
    const float center = DistanceTo(CanvasRect::Of(*tile), {});
    Vec2 place;
    if (radius > 0 && std::abs(center) <= radius) {
      // Runs from Pi at the left end through Pi / 2 in the middle to 0 at the right. With a radius
      // of 100 and a center of 50 it is Pi / 4: the child moves 20.7 sideways and 70.7 up.
      const float angle = Pi * (1 - (center + radius) / (2 * radius));
      place = {radius * std::cos(angle) - center, radius * std::sin(angle)};
    }
    CanvasRect::Of(tile->Child(0)).SetAnchoredPosition(place);
  }
}
