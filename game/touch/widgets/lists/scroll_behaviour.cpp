/*
 * Moves a list along with a finger, or by itself over many frames. ScrollTo, ScrollLoop or a flick
 * set speed, direction and _isScrolling; Update then hands the frame's time to Advance, which
 * moves the list until it arrives or Move refuses. A touch runs through start, moved and end: the
 * start stops a scroll that is under way, and the end settles the list, turns a page or lets it
 * glide on, depending on the class.
 */
#include "game/touch/widgets/lists/scroll_behaviour.h"

#include <algorithm>
#include <cmath>

#include "game/touch/widgets/lists/scroll_item_controller.h"
#include "game/touch/widgets/lists/scroll_touch_controller.h"
#include "loop/time.h"

namespace {
float FingerOf(const ScrollItemController& list, const ScrollTouchController& area) {
  return list.Way().Along(area.Displacement());
}
}  // namespace

void FingerSamples::Begin() { _latest = _before = {0, Time::ExactNow()}; }
void FingerSamples::Add(float position) { _before = std::exchange(_latest, {position, Time::ExactNow()}); }
// Measured up to now, not to the latest sample, so a resting finger loses speed: 20 units within
// 0.02 s give 1000, but 100 if it is let go 0.18 s later.
float FingerSamples::Velocity() const {
  const auto seconds = float(Time::ExactNow() - _before.Time);
  return seconds > 0 ? (_latest.Position - _before.Position) / seconds : 0;
}

float ScrollBehaviour::ScrollVelocity() const { return _list.ScrollVelocity(); }

void ScrollBehaviour::ResetScrollState() { _isScrolling = _isScrollControllerMoved = _ignoresTarget = false; }

void ScrollBehaviour::Update() {
  if (!_isScrolling || Time::Delta() <= 0) return;
  _isScrollControllerMoved = true;
  Advance(Time::Delta());
}

// ---- By itself ----

int ScrollBehaviour::DirectionTo(int current, int target, int entries, bool isLoop, bool closest, int before) {
  constexpr int forward = -1;  // later entries come, as all move towards the beginning
  const int way = target - current;
  if (!isLoop) return way > 0 ? forward : -forward;
  if (!closest) return forward;
  // With 6 entries, 0 to 5 is 5 steps on, more than 3, so it goes back across the seam; 5 to 0
  // goes forward across it, as 10 > 6.
  if (way > 0) return way <= entries / 2 ? forward : -forward;
  if (-way * 2 == entries) return before;
  return -way * 2 < entries ? -forward : forward;
}

void ScrollBehaviour::ScrollTo(float velocity, int index, bool scrollToClosest, bool ignoreCurrentIndex) {
  const int entries = _list.EntryCount(), last = entries - 1;
  if (!_list.IsScrollable() || entries == 0) return;
  if (index < 0) index = _list.IsLoopable() ? last : 0;
  if (index > last) index = _list.IsLoopable() ? 0 : last;
  // Virtual, so a glide ends here too, even if the list already stands right and no new scroll
  // begins.
  ResetScrollState();
  const int current = _list.SelectedEntry();
  const float way = _list.DistanceToCenter(index);
  if (current == index && way == 0 && !ignoreCurrentIndex) return;
  _scrollToIndex = index;
  _ignoresTarget = ignoreCurrentIndex;
  _currentVelocity = std::abs(velocity);
  _direction = current != index ? DirectionTo(current, index, entries, _list.IsLoopable(), scrollToClosest, _direction)
               : way != 0       ? (way > 0 ? 1 : -1)
                                : _direction;
  _isScrolling = true;
  _list.Notified(ScrollItemNotifyState::ScrollStarted);
}

void ScrollBehaviour::ScrollLoop(float velocity, bool upward) {
  if (!_list.IsLoopable()) return;
  ResetScrollState();
  _scrollToIndex = -1;
  _currentVelocity = velocity == 0 ? ScrollVelocity() : std::abs(velocity);
  _direction = upward ? -1 : 1;
  _isScrolling = true;
}

void ScrollBehaviour::Advance(float seconds) {
  const float distance = _currentVelocity * seconds;
  if (_list.SelectedEntry() != _scrollToIndex) _ignoresTarget = false;
  // What is left, counted in the direction of the scroll: a distance of -30 with direction -1
  // leaves 30. Below 0 the target lies behind, and the list must come round to it.
  const float left = _scrollToIndex < 0 ? Unlimited : _list.DistanceToCenter(_scrollToIndex) * float(_direction);
  if (!_ignoresTarget && left >= 0 && left <= distance) {
    _list.Move(left * float(_direction));
    OnScrollFinished();
  } else if (!_list.Move(distance * float(_direction))) {
    OnScrollFinished();
  }
}

void ScrollBehaviour::OnScrollFinished() {
  if (_list.SnapItems()) {
    _list.Move(_list.DistanceToCenter(_list.SelectedEntry()));
    _list.Notified(ScrollItemNotifyState::ItemSnapped);
  }
  // Before the last notice, so that whoever answers ScrollFinished with a new scroll does not have
  // it wiped out here.
  ResetScrollState();
  _list.Notified(ScrollItemNotifyState::ScrollFinished);
}

// Without a snap speed OnScrollFinished puts the entry in the middle in one jump; otherwise a
// scroll of its own takes it there.
void ScrollBehaviour::Settle() {
  if (!_list.SnapItems() || _list.SnapSpeed() <= 0) return OnScrollFinished();
  ScrollTo(_list.SnapSpeed(), _list.SelectedEntry());
}

// ---- With the finger ----

bool ScrollBehaviour::OnScrollTouchStart(const ScrollTouchController&) {
  ResetScrollState();
  _followed = 0;
  _isFollowing = false;
  return _list.IsScrollable();
}

void ScrollBehaviour::OnScrollTouchMoved(const ScrollTouchController& area) {
  const float finger = FingerOf(_list, area), across = _list.Way().Across(area.Displacement());
  // With a ratio of 1, a finger 30 across and 20 along does not move the list yet. Once it is 35
  // along, the list catches up on all 35, as _followed is still 0; at 50 it moves by the other 15.
  if (!_isFollowing && std::abs(across) > std::abs(finger) * _list.MaxScrollableAngleRatio()) return;
  _isFollowing = _isScrollControllerMoved = true;
  _list.Move(finger - std::exchange(_followed, finger));
}

void ScrollBehaviour::OnScrollTouchEnd(const ScrollTouchController&) {
  if (_isFollowing) Settle();
}

// ---- Page by page ----

bool OneSlideScrollBehaviour::OnScrollTouchStart(const ScrollTouchController& area) {
  _samples.Begin();
  _startEntry = _list.SelectedEntry();
  return ScrollBehaviour::OnScrollTouchStart(area);
}

void OneSlideScrollBehaviour::OnScrollTouchMoved(const ScrollTouchController& area) {
  _samples.Add(FingerOf(_list, area));
  ScrollBehaviour::OnScrollTouchMoved(area);
}

int OneSlideScrollBehaviour::PageFor(float way, float velocity, float space, float velocityThreshold,
                                     float scrollThreshold) {
  // A fast finger turns the page however short its way. A slow one must cover a part of the
  // entry's space: with 200 and 0.3, a way of -80 gives 1, and -50 gives 0.
  if (std::abs(velocity) >= velocityThreshold) return velocity < 0 ? 1 : -1;
  if (std::abs(way) < space * std::clamp(scrollThreshold, 0.01f, 0.5f)) return 0;
  return way < 0 ? 1 : -1;
}

void OneSlideScrollBehaviour::OnScrollTouchEnd(const ScrollTouchController& area) {
  if (!IsFollowing()) return;
  const int page = PageFor(FingerOf(_list, area), _samples.Velocity(), _list.SelectedItemSpace(),
                           _list.VelocityThreshold(), _list.ScrollThreshold());
  // If the finger itself has brought another entry to the middle, that one counts, and adding the
  // page would skip one. ScrollTo takes care of an index beyond either end.
  const bool isSlidAlready = _list.SelectedEntry() != _startEntry;
  ScrollTo(ScrollVelocity(), isSlidAlready ? _list.SelectedEntry() : _startEntry + page);
}

// ---- After a flick ----

void MomentumScrollBehaviour::ResetScrollState() {
  ScrollBehaviour::ResetScrollState();
  // Otherwise a ScrollTo during a glide would still be moved by the momentum branch of Advance and
  // miss its target.
  _isScrollingMomentum = false;
}

bool MomentumScrollBehaviour::OnScrollTouchStart(const ScrollTouchController& area) {
  _samples.Begin();
  return ScrollBehaviour::OnScrollTouchStart(area);
}

void MomentumScrollBehaviour::OnScrollTouchMoved(const ScrollTouchController& area) {
  _samples.Add(FingerOf(_list, area));
  ScrollBehaviour::OnScrollTouchMoved(area);
}

void MomentumScrollBehaviour::OnScrollTouchEnd(const ScrollTouchController& area) {
  const bool isFlick = area.TouchSubState() == ScrollTouchSubStates::TouchScroll && IsFollowing();
  if (!isFlick || _samples.Velocity() == 0) return ScrollBehaviour::OnScrollTouchEnd(area);
  ScrollAtMomemtumVelocity(_samples.Velocity());
}

void MomentumScrollBehaviour::ScrollAtMomemtumVelocity(float velocity) {
  _currentVelocity = std::abs(velocity);
  _direction = velocity > 0 ? 1 : -1;
  _isScrolling = _isScrollingMomentum = true;
}

void MomentumScrollBehaviour::Scroll360() {
  // Braking from v takes v * v / (2 * decceleration), so this speed covers just the length: 800
  // long at 400 gives 800. Below 0, as later entries are to come.
  if (_list.IsScrollable()) ScrollAtMomemtumVelocity(-std::sqrt(2 * _list.Length() * _list.Decceleration()));
}

// Where the list ends sooner it brakes harder, and comes to rest just there.
void MomentumScrollBehaviour::Advance(float seconds) {
  if (!_isScrollingMomentum) return ScrollBehaviour::Advance(seconds);
  const float room = _list.RoomToEnd(_direction > 0), before = _currentVelocity;
  // The braking that uses up the speed within the room: 600 with 100 left needs 1800. Worked out
  // anew in each step, it stays the same while it is the stronger one.
  const float toEnd = room > 0 ? before * before / (2 * room) : Unlimited;
  _currentVelocity = std::max(0.0f, before - std::max(_list.Decceleration(), toEnd) * seconds);
  // The last step takes the room itself, as the mean speed over a whole step would miss the end by
  // a little.
  const bool arrives = _currentVelocity == 0 && toEnd > _list.Decceleration();
  const float distance = arrives ? room : (before + _currentVelocity) / 2 * seconds;
  if (_list.Move(distance * float(_direction)) && _currentVelocity > 0) return;
  _isScrollingMomentum = _isScrolling = false;
  Settle();
}
