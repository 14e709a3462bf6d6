/*
 * Moves a content behind a window by finger, wheel, scroll bars or code, and lets it glide on
 * after a drag. The input methods work out a wanted position, Beyond says how far that leaves the
 * edges, MoveContent writes it, and TellMoves passes the result to bars, layouts and listeners.
 * OnLateUpdate measures the speed during a drag and hands it to Glide afterwards. For that,
 * _contentBefore must hold the position of the last frame, so a jump that is no throw has to shift
 * it as well.
 */
#include "canvas/scroll_view.h"

#include <algorithm>
#include <cmath>

#include "input/event_system.h"
#include "loop/time.h"
#include "object/type.h"
#include "render/camera.h"

TYPE(Movement, "Vantor.Engine.Movement") {
  type.Member("Unrestricted", Movement::Unrestricted);
  type.Member("Elastic", Movement::Elastic);
  type.Member("Clamped", Movement::Clamped);
}
TYPE(ScrollView, "Vantor.Engine.ScrollView") {
  type.Base<Component>();
  type.Order(100);  // after those who move its content
  type.Field("Content", &ScrollView::Content);
  type.Field("Viewport", &ScrollView::Viewport);
  type.Field("HorizontalBar", &ScrollView::HorizontalBar);
  type.Field("VerticalBar", &ScrollView::VerticalBar);
  type.Field("Horizontal", &ScrollView::Horizontal);
  type.Field("Vertical", &ScrollView::Vertical);
  type.Field("Kind", &ScrollView::Kind);
  type.Field("Elasticity", &ScrollView::Elasticity);
  type.Field("Inertia", &ScrollView::Inertia);
  type.Field("Deceleration", &ScrollView::Deceleration);
  type.Field("WheelStep", &ScrollView::WheelStep);
  type.Event("ValueChanged", &ScrollView::ValueChanged);
  type.Method("SetHorizontalPosition", &ScrollView::SetHorizontalPosition);
  type.Method("SetVerticalPosition", &ScrollView::SetVerticalPosition);
  type.Method("StopMovement", &ScrollView::StopMovement);
  type.Method("OnPotentialDrag", &ScrollView::OnPotentialDrag);
  type.Method("OnBeginDrag", &ScrollView::OnBeginDrag);
  type.Method("OnDrag", &ScrollView::OnDrag);
  type.Method("OnEndDrag", &ScrollView::OnEndDrag);
  type.Method("OnScroll", &ScrollView::OnScroll);
}

CanvasRect& ScrollView::View() const { return Viewport ? *Viewport : CanvasRect::Of(OwnObject()); }

Rect ScrollView::ViewBounds() const { return View().Local(); }

// Measured in the view's own space, so that it can be compared with ViewBounds. It is the box
// around all corners, which takes in a turned or scaled content completely.
Rect ScrollView::ContentBounds() const {
  if (!Content) return {};
  const Pose& view = View().OwnObject().WorldPose();
  Vec2 low(Unlimited), high(-Unlimited);
  for (Vec3 corner : Content->Corners()) {
    Vec2 at = view.ToLocal(corner);
    low = glm::min(low, at), high = glm::max(high, at);
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// The size asked for depends on the content along the axes that scroll, so TellMoves reports a
// layout change when that size changes.
LayoutSize ScrollView::Size(Axis axis) const {
  const bool isScrolled = axis == Axis::X ? Horizontal : Vertical;
  return {-1, isScrolled && Content ? Content->Size()[int(axis)] : -1, -1};
}

Vec2 ScrollView::Position() const {
  Rect content = ContentBounds(), view = ViewBounds();
  // 0 is the left or lower end, 1 the right or upper one. A content of 600 in a view of 100, seen
  // at its top, has 500 below the view: 500 / 500 = 1. If nothing is hidden the answer is 0. A
  // content pulled past its edge gives values outside 0 to 1.
  auto share = [](float before, float hidden) { return hidden > 0.01f ? before / hidden : 0; };
  return {share(view.X - content.X, content.Width - view.Width),
          share(view.Y - content.Y, content.Height - view.Height)};
}

void ScrollView::SetPosition(float position, Axis axis) {
  if (!Content || !std::isfinite(position)) return;
  Rect content = ContentBounds(), view = ViewBounds();
  Vec2 hidden(content.Width - view.Width, content.Height - view.Height);
  Vec2 before(view.X - content.X, view.Y - content.Y);
  int i = int(axis);
  if (hidden[i] <= 0.01f) return;
  const Vec2 at = Content->AnchoredPosition();
  Vec2 to = at;
  // Seen at its top, the content above has 500 before the view; position 0 wants none there, so it
  // moves up by 500.
  to[i] += before[i] - position * hidden[i];
  Velocity[i] = 0;
  MoveContent(to);
  // Shifts the last frame's position by the same amount, or a drag in progress would take the jump
  // for speed.
  _contentBefore += Content->AnchoredPosition() - at;  // nobody has thrown it
  TellMoves();
}

// Every move of the content in this class goes through here, which is what keeps a locked axis in
// place. The callers make sure that there is a Content.
void ScrollView::MoveContent(Vec2 anchoredPosition) {
  Vec2 now = Content->AnchoredPosition();
  if (!Horizontal) anchoredPosition.x = now.x;
  if (!Vertical) anchoredPosition.y = now.y;
  if (anchoredPosition != now) Content->SetAnchoredPosition(anchoredPosition);
}

// What it takes to bring the content back, if it is moved by `shift` first. One that is smaller than the window belongs
// to its upper left corner.
Vec2 ScrollView::Beyond(Vec2 shift) const {
  if (Kind == Movement::Unrestricted) return {};
  Rect content = ContentBounds(), view = ViewBounds();
  float left = content.X + shift.x - view.X, right = view.Right() - content.Right() - shift.x;
  float low = content.Y + shift.y - view.Y, top = view.Top() - content.Top() - shift.y;
  Vec2 back;
  if (left > 0) {
    back.x = -left;
  } else if (right > 0) {
    // Closing a gap on the right may not open one on the left. A content of 60 at -10 in a view of
    // 100 leaves 50 free on the right, but moves by the 10 that are hidden on the left. The
    // vertical case does the same with the top edge.
    back.x = std::min(right, -left);
  }
  if (top > 0) {
    back.y = top;
  } else if (low > 0) {
    back.y = -std::min(low, -top);
  }
  if (!Horizontal) back.x = 0;
  if (!Vertical) back.y = 0;
  return back;
}

// Where the finger was when it had gone far enough. How often it is looked at makes no difference then.
static Vec2 StartOf(const PointerEvent& event) {
  Ref<EventSystem> system = EventSystem::Current();
  float threshold = event.UseThreshold && system ? float(system->DragThreshold) : 0;
  float distance = glm::distance(event.Position, event.PressPosition);
  // At least 1, because with no threshold a finger that had not moved yet would already count as
  // having begun.
  bool beganBefore = glm::distance(event.Position - event.Delta, event.PressPosition) >= std::max(threshold, 1.0f);
  if (beganBefore || distance <= threshold) return event.Position;
  // With a threshold of 10 and a first event 40 away, the drag starts at 10 and the content makes
  // up for the other 30.
  return glm::mix(event.PressPosition, event.Position, threshold / distance);
}

// A finger laid on a gliding content stops it, whether or not a drag follows.
void ScrollView::OnPotentialDrag(const PointerPtr&) { Velocity = {}; }

// Makes this finger the one that leads. The former leader waits among the others, and the new one
// is taken out of them, so no finger is in both places. Pointer and content are noted together,
// since OnDrag adds the way of the one to the place of the other.
void ScrollView::Grip(const PointerEvent& event, Vec2 screen) {
  std::optional<Vec2> at = View().ToLocal(screen, event.PressCamera());
  if (!at) return;
  std::erase(_otherFingers, event.Id);
  if (_isDragging && _finger != event.Id) _otherFingers.push_back(_finger);
  _finger = event.Id;
  _pointerAtDragStart = *at;
  _contentAtDragStart = _contentBefore = Content->AnchoredPosition();
  _isDragging = true;
}

void ScrollView::OnBeginDrag(const PointerPtr& event) {
  if (!event) throw NullArgumentError("event");
  if (IsActiveAndEnabled() && Content) Grip(*event, StartOf(*event));
}

void ScrollView::OnDrag(const PointerPtr& event) {
  if (!event) throw NullArgumentError("event");
  if (!IsActiveAndEnabled() || !Content) return;
  if (std::find(_otherFingers.begin(), _otherFingers.end(), event->Id) != _otherFingers.end()) {
    if (_isDragging) return;
    // The leading finger has gone and a waiting one moves: it takes over from where it was before
    // this move, so the content does not jump to it.
    Grip(*event, event->Position - event->Delta);
  }
  if (!_isDragging) return;
  std::optional<Vec2> at = View().ToLocal(event->Position, event->PressCamera());
  if (!at) return;
  // Counted from the start of the drag and not from the last event, so the resistance below
  // depends on the whole pull and does not add up from event to event.
  Vec2 wanted = _contentAtDragStart + *at - _pointerAtDragStart;
  Vec2 back = Beyond(wanted - Content->AnchoredPosition());
  wanted += back;
  if (Kind == Movement::Elastic) {
    // The further it is pulled, the harder it gets.
    Vec2 view(ViewBounds().Width, ViewBounds().Height);
    for (int i = 0; i < 2; ++i)
      if (view[i] > 0)
        wanted[i] -= std::copysign(view[i] * (1 - 1 / (std::abs(back[i]) * 0.55f / view[i] + 1)), back[i]);
  }
  MoveContent(wanted);
  TellMoves();
}

void ScrollView::OnPressLost(const PointerPtr& event) { ScrollView::OnEndDrag(event); }

void ScrollView::OnEndDrag(const PointerPtr& event) {
  if (!event) throw NullArgumentError("event");
  // A waiting finger that lifts is just forgotten, and the leading one goes on dragging.
  if (std::erase(_otherFingers, event->Id) || !_isDragging) return;
  _isDragging = false;
  _hasJustEnded = true;  // it glides from the next frame on, whatever this one's length
}

void ScrollView::OnScroll(const PointerPtr& event) {
  if (!IsActiveAndEnabled() || !Content) return;
  Vec2 step = -event->Scroll;  // turned right or down, it shows what comes next
  // A list that scrolls sideways alone can be moved with an ordinary wheel: turning it down moves
  // the content left.
  if (!Vertical && step.x == 0) step = {-step.y, 0};
  Vec2 shift = step * WheelStep;
  // Unlike a drag, the wheel stops at the edge even if the movement is elastic.
  shift += Beyond(shift);
  Velocity = {};
  MoveContent(Content->AnchoredPosition() + shift);
  TellMoves();
}

void ScrollView::OnLateUpdate() {
  // After a long pause the glide goes on by a third of a second at most. A frame without length is
  // left out, as the speed is a division by it.
  float seconds = std::min(Time::RawDelta(), 1 / 3.0f);
  if (!Content || seconds <= 0) return;
  Vec2 at = Content->AnchoredPosition();
  if (_isDragging) {
    constexpr float memory = 10;  // how fast older moves are forgotten, per second
    // An average in which the older speed keeps a weight of exp(-10 * seconds). After a tenth of a
    // second that is 37 percent, in however many frames, so the throw does not depend on the rate.
    if (Inertia) Velocity = glm::mix((at - _contentBefore) / seconds, Velocity, std::exp(-memory * seconds));
  } else if (!std::exchange(_hasJustEnded, false)) {
    Glide(at, seconds);
  }
  _contentBefore = Content->AnchoredPosition();
  // Told in each frame, so that moves and new sizes made by others, such as a layout, reach the
  // bars and listeners too.
  TellMoves();
}

// Both movements are followed exactly, so that they end at the same place at any frame rate.
void ScrollView::Glide(Vec2 at, float seconds) {
  constexpr float slowest = 1;
  Vec2 back = Beyond({}), to = at;
  for (int i = 0; i < 2; ++i) {
    if (back[i] != 0 && Kind == Movement::Elastic) {
      // A spring that returns without swinging over when it starts at rest. `gone` is the distance
      // past the edge, `left` what remains of it. With an Elasticity of 0.1, pull is 20, and 30
      // past the edge at rest become (30 + 600 * 0.05) * exp(-1) = 22 after 0.05 seconds.
      float pull = 2 / std::max(Elasticity, 0.001f), gone = -back[i], fade = std::exp(-pull * seconds);
      float speed = Velocity[i] + pull * gone;
      float left = (gone + speed * seconds) * fade;
      Velocity[i] = (Velocity[i] - pull * speed * seconds) * fade;
      // The spring would come ever closer without arriving, so the last bit is cut off.
      if (std::abs(left) < 0.1f && std::abs(Velocity[i]) < slowest) left = Velocity[i] = 0;
      to[i] = at[i] + back[i] + left;
    } else if (Inertia && Velocity[i] != 0) {
      // Kept inside 0 and 1, because the logarithm of 1 is 0 and would be divided by. The way is
      // the sum of the fading speed over the frame: with 0.135 kept per second, a speed of 200
      // glides about 100 in all.
      float kept = std::clamp(Deceleration, 0.0001f, 0.9999f), fade = std::pow(kept, seconds);
      to[i] += Velocity[i] * (fade - 1) / std::log(kept);
      Velocity[i] *= fade;
      if (std::abs(Velocity[i]) < slowest) Velocity[i] = 0;
    } else {
      Velocity[i] = 0;
    }
  }
  if (Kind == Movement::Clamped) {
    const Vec2 held = Beyond(to - at);
    to += held;
    // An axis that ran into its edge loses its speed; the other glides on.
    Velocity = {held.x == 0 ? Velocity.x : 0, held.y == 0 ? Velocity.y : 0};
  }
  if (to != at) MoveContent(to);
}

void ScrollView::TellMoves() {
  if (!Content) return;
  Vec2 position = Position();
  Rect content = ContentBounds(), view = ViewBounds();
  auto show = [](const Ref<ScrollBar>& bar, float seen, float all, float at) {
    if (!bar) return;
    // A view of 100 on a content of 400 gives a handle of a quarter. The bars are set quietly, or
    // they would call OnBarMoved and move the content again.
    bar->SetSize(all > 0 ? seen / all : 1);
    bar->SetQuietly(at);
  };
  const Vec4 sizes(content.Width, content.Height, view.Width, view.Height);
  if (_told == position && _toldSizes == sizes) return;
  if (std::exchange(_toldSizes, sizes) != sizes) Layout::Changed(*this);
  show(HorizontalBar, view.Width, content.Width, position.x);
  show(VerticalBar, view.Height, content.Height, position.y);
  // The new position is stored before the listeners run, so one that calls SetPosition from here
  // does not get the same position told again.
  if (std::exchange(_told, position) != position) ValueChanged(position);
}

// It is not told which bar moved, so both are read. This also stops a glide along each axis that
// has a bar and something hidden.
void ScrollView::OnBarMoved() {
  if (HorizontalBar) SetPosition(HorizontalBar->Value(), Axis::X);
  if (VerticalBar) SetPosition(VerticalBar->Value(), Axis::Y);
}

void ScrollView::OnEnabled() {
  // Taking the present position as told keeps enabling by itself from counting as a move.
  _told = Position();
  for (const Ref<ScrollBar>& bar : {HorizontalBar, VerticalBar})
    if (bar) bar->ValueChanged.Add(this, &ScrollView::OnBarMoved);
}

// A drag or glide does not survive being disabled. The bars must be the same ones as in OnEnabled
// for their listeners to be removed.
void ScrollView::OnDisabled() {
  _isDragging = false;
  _otherFingers.clear();
  Velocity = {};
  for (const Ref<ScrollBar>& bar : {HorizontalBar, VerticalBar})
    if (bar) bar->ValueChanged.Remove(this, &ScrollView::OnBarMoved);
}
