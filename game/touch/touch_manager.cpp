/*
 * Once a frame the fingers and the mouse are gathered into one list and dispatched in turn. A
 * finger that goes down is offered to the handlers under it, and whoever accepts keeps the claim
 * inside the handler itself. Later phases go to the holders alone, not to whatever lies under the
 * finger by then. Handlers may come, go or be destroyed while they are being called, so the loops
 * that call them run over copies and look at the references again afterwards.
 */
#include "game/touch/touch_manager.h"

#include <algorithm>
#include <array>
#include <optional>
#include <ranges>

#include "game/core/house_layers.h"
#include "physics/collider.h"
#include "physics/collider_2d.h"
#include "render/camera.h"
#include "render/screen.h"

TYPE(TouchManager, "Vantor.TouchInput.TouchManager") { type.Base<SubjectObserver>(); }

namespace {
// Room for the hits of one query through one camera; it sizes the fixed arrays in HitsOf.
constexpr size_t MostHits = 32;
constexpr int MouseFinger = 1000;  // no other has that many before it

// T is deduced from the list alone, so a plain TouchHandler& or Camera& can be passed and converts
// to a Ref.
template <class T>
bool Has(const std::vector<Ref<T>>& list, const std::type_identity_t<Ref<T>>& wanted) {
  return std::ranges::find(list, wanted) != list.end();
}

// The ray of a finger. A camera that draws into a texture stands for one that fills the screen; only a flat view can.
std::optional<Ray> RayThrough(const Camera& camera, Vec2 position) {
  if (!camera.Target()) return camera.ScreenRay(position);
  if (!camera.IsOrthographic) return std::nullopt;
  const Vec2 screen(Screen::Size()), fromCenter = position / screen - 0.5f;
  // On a screen of 400 by 300 with OrthographicSize 1.5 the view is 3 high and 4 wide, so a finger
  // at x 300 is a quarter of the width from the center and its ray starts 1 to the right.
  const float height = camera.OrthographicSize * 2;
  const Pose& pose = camera.OwnObject().WorldPose();
  return Ray{pose.ToWorld({fromCenter.x * height * screen.x / screen.y, fromCenter.y * height, 0}),
             pose.Rotation * Vec3(0, 0, 1)};
}

// The mouse as a finger; none while its button is up. Real ones take over from it.
std::optional<TouchEvent> MouseTouch(Vec2 before) {
  const PointerButton& mouse = Input::Mouse();
  // The frame of the release still yields a touch, or its holders would not hear the end.
  if (!mouse.Held && !mouse.WentUp) return std::nullopt;
  const bool isTakenOver = mouse.WasCanceled || !Input::Touches().empty();
  TouchEvent event;
  event.Finger = MouseFinger;
  event.Position = mouse.Position;
  event.Delta = mouse.WentDown ? Vec2() : mouse.Position - before;
  // The first condition that fits wins. Taking over stands before going down, so a press while a
  // real finger is there arrives as canceled and is not offered.
  event.Phase = isTakenOver             ? TouchPhase::Canceled
                : mouse.WentDown        ? TouchPhase::Began
                : mouse.WentUp          ? TouchPhase::Ended
                : event.Delta != Vec2() ? TouchPhase::Moved
                                        : TouchPhase::Stationary;
  return event;
}
}  // namespace

void TouchManager::Initialize() {
  SingletonComponent::Initialize();
  // A camera that was registered earlier keeps the main one out.
  if (const Ref<Camera> main = Camera::Main(); main && _cameras.empty()) AddCamera(*main);
}

void TouchManager::SetHandlingTouches(bool handles) {
  // Only the change from true to false cancels; a second false does nothing.
  if (_isHandlingTouches && !handles) CancelAllTouches();
  _isHandlingTouches = handles;
}

void TouchManager::CancelAllTouches() {
  for (const Ref<TouchHandler>& handler : std::vector(_touchHandlers))
    if (handler) handler->CancelAllTouches();
}

void TouchManager::AddTouchHandler(TouchHandler& handler) {
  if (!Has(_touchHandlers, handler) && !HandlerOf(handler.Owner())) _touchHandlers.emplace_back(handler);
}

void TouchManager::RemoveTouchHandler(TouchHandler& handler) {
  // _activeTouchHandlers is left alone here. That is how the handler still hears this frame, until
  // OnUpdate clears its claims after dispatching.
  std::erase(_touchHandlers, Ref<TouchHandler>(handler));
  RemoveFromAllowableTouches(handler);
}

void TouchManager::AddToAllowableTouches(TouchHandler& handler) {
  if (!Has(_allowedTouchHandlers, handler)) _allowedTouchHandlers.emplace_back(handler);
}
void TouchManager::RemoveFromAllowableTouches(TouchHandler& handler) {
  std::erase(_allowedTouchHandlers, Ref<TouchHandler>(handler));
}

void TouchManager::AddCamera(Camera& camera) {
  if (!HasCamera(camera)) _cameras.emplace_back(camera);
}
void TouchManager::RemoveCamera(Camera& camera) { std::erase(_cameras, Ref<Camera>(camera)); }
bool TouchManager::HasCamera(Camera& camera) const { return Has(_cameras, camera); }

std::span<const TouchHit> TouchManager::GetRaycastHitsList(int fingerId) const {
  // The span looks into the stored list, so it is good only until that finger's hits are written
  // again. An unknown finger gives an empty one.
  const auto found = _touchHits.find(fingerId);
  return found == _touchHits.end() ? std::span<const TouchHit>() : found->second;
}

Ref<TouchHandler> TouchManager::HandlerOf(const Ref<SceneObject>& object) const {
  const auto isOwn = [&](const Ref<TouchHandler>& handler) { return handler && handler->Owner() == object; };
  const auto found = object ? std::ranges::find_if(_touchHandlers, isOwn) : _touchHandlers.end();
  return found == _touchHandlers.end() ? Ref<TouchHandler>() : *found;
}

void TouchManager::OnUpdate() {
  // Kept up to date even while touches are held back, so that the first delta afterwards does not
  // span the whole pause.
  const Vec2 mouseBefore = std::exchange(_mousePosition, Input::Mouse().Position);
  _touches.clear();
  if (!_isHandlingTouches) return;
  // The limit applies to the device's fingers; the mouse is added on top of it.
  std::ranges::copy(Input::Touches() | std::views::take(MaxTouchesCount), std::back_inserter(_touches));
  if (const std::optional<TouchEvent> mouse = MouseTouch(mouseBefore)) _touches.push_back(*mouse);
  for (const TouchEvent& touch : _touches) Dispatch(touch);
  // Those that have left forget their fingers, so that they start afresh when they come back.
  for (const Ref<TouchHandler>& handler : _activeTouchHandlers)
    if (handler && !Has(_touchHandlers, handler)) handler->_claimedTouches.clear();
  // Whoever has let go of the last finger leaves the list, and joins at its end with the next
  // claim.
  std::erase_if(_activeTouchHandlers, [](const auto& handler) { return !handler || handler->_claimedTouches.empty(); });
}

// Works on a copy, because the phase may be rewritten; Touches() still shows the finger as Began.
void TouchManager::Dispatch(TouchEvent event) {
  // Such a finger raises no TouchBegan and is offered to nobody, but its later Moved and Ended
  // still raise their events.
  if (event.Phase == TouchPhase::Began && !IsOnScreen(event.Position)) event.Phase = TouchPhase::Canceled;
  if (event.Phase == TouchPhase::Began) {
    TouchBegan(event);
    Offer(event);
    return;
  }
  if (event.Phase == TouchPhase::Moved) TouchMoved(event);
  if (event.Phase == TouchPhase::Ended) TouchEnded(event);
  if (event.Phase != TouchPhase::Stationary) TellHolders(event);
}

bool TouchManager::IsOnScreen(Vec2 position) const {
  return std::ranges::any_of(_cameras, [&](const auto& eye) { return eye && eye->PixelRect().Contains(position); });
}

void TouchManager::Offer(const TouchEvent& event) {
  // Stored before anyone is asked, so a handler can already read the list through
  // GetRaycastHitsList.
  const std::vector<TouchHit> hits = _touchHits[event.Finger] = HitsOf(event);
  for (const TouchHit& hit : hits) {
    const Ref<TouchHandler> handler = HandlerOf(hit.Object);  // anew: an earlier one may have removed it
    if (!handler || (!_allowedTouchHandlers.empty() && !Has(_allowedTouchHandlers, handler))) continue;
    // An object can be hit twice, through two cameras for example, and is asked once if it
    // accepts. The last check is for a handler that was destroyed by its own callback.
    if (handler->_claimedTouches.contains(event.Finger) || !handler->TouchBegan(event) || !handler) continue;
    handler->_claimedTouches.emplace(event.Finger, event);
    if (!Has(_activeTouchHandlers, handler)) _activeTouchHandlers.push_back(handler);
    if (handler->SwallowsTouches) return;
  }
}

void TouchManager::TellHolders(const TouchEvent& event) {
  const std::vector<Ref<TouchHandler>> holders = _activeTouchHandlers;
  // Backwards: the latest to claim hears first.
  for (auto at = holders.rbegin(); at != holders.rend(); ++at) {
    const Ref<TouchHandler>& holder = *at;
    if (!holder || !holder->Delegate || !holder->_claimedTouches.contains(event.Finger)) continue;
    if (event.Phase == TouchPhase::Moved) {
      // Done again for each holder, since the one before may have moved things.
      _touchHits[event.Finger] = HitsOf(event);
      holder->Delegate->FingerMove(event);
      continue;
    }
    // Began and Stationary do not get here, so what is neither Moved nor Ended is Canceled.
    event.Phase == TouchPhase::Ended ? holder->Delegate->FingerEnd(event) : holder->Delegate->FingerCancel(event);
    if (holder) holder->_claimedTouches.erase(event.Finger);  // only now: it may ask which fingers are left
  }
}

std::vector<TouchHit> TouchManager::HitsOf(const TouchEvent& event) const {
  std::vector<TouchHit> hits;
  const auto add = [&](SceneObject& object, float distance) {
    if (const Ref<TouchHandler> handler = HandlerOf(object))
      hits.push_back({object, distance, event.Finger, handler->Priority});
  };
  for (const Ref<Camera>& camera : _cameras) {
    if (!camera || !camera->OwnObject().IsActive()) continue;
    const bool isOnScreen = !camera->Target();
    if (isOnScreen && !camera->PixelRect().Contains(event.Position)) continue;
    const std::optional<Ray> ray = RayThrough(*camera, event.Position);
    if (!ray) continue;
    std::array<RayHit, MostHits> solid;
    // A camera that draws into a texture does not use its own Mask here: its ray meets all layers
    // but the ignored one.
    const LayerMask layers = isOnScreen ? camera->Mask : LayerMask::AllBut(HouseLayers::IgnoredByRays);
    for (const RayHit& hit : Physics::RaycastAll(*ray, solid, {layers})) add(hit.Hit->OwnObject(), hit.Distance);
    if (!isOnScreen) continue;
    std::array<Ref<Collider2D>, MostHits> flat;
    const Vec2 point(camera->ScreenToWorld({event.Position, 0}));
    // A flat collider has no distance along a ray, so its depth from the camera takes that place:
    // at z 3, seen from z -10, it is 13.
    for (const Ref<Collider2D>& hit : Physics::OverlapPoint(point, flat, camera->Mask))
      add(hit->OwnObject(), hit->OwnObject().Position().z - camera->OwnObject().Position().z);
  }
  // Lower priority values come first, then smaller distances, each measured from its own camera.
  // On a tie the order of the cameras stands.
  std::ranges::stable_sort(hits, {}, [](const TouchHit& hit) { return std::pair(hit.Priority, hit.Distance); });
  return hits;
}
