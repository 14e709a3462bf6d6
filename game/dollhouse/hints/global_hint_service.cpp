// GlobalHintService: looks around all that fingers hold, and shows the nearest hints that fit. One stands in each
// floor. Solvers switch it off while they show what a drop would do.
//
//   "GlobalHintService": { "MaxHintsAtOnce": 3, "HoldTime": 0.5 }        // quick hands see none
#include <algorithm>

#include "game/core/house_layers.h"
#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/dollhouse/hints/hint.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/solvers/stage_services.h"
#include "game/scene/composites/composite_object.h"
#include "game/scene/registry/registry_service.h"
#include "game/scene/tags/tagged_locator.h"
#include "loop/time.h"
#include "object/type.h"
#include "physics/collider.h"
#include "render/camera.h"

class GlobalHintService : public Component, public IGlobalHintService {
  DESCRIBED;

 public:
  void SetEnabled(bool isEnabled) override { Component::SetEnabled(isEnabled); }

 protected:
  void OnWake() override {
    CoreServices::Set<IGlobalHintService>(this);
    GameEventDispatcher::AddEventHandler<DragAndDropGameEvent>(this, &GlobalHintService::OnDragAndDropGameEvent);
  }
  void OnLateUpdate() override;
  void OnDisabled() override {
    for (const Ref<HintBehaviour>& hint : std::exchange(_activeHints, {}))
      if (hint) hint->StopHint();
  }
  void OnDestroyed() override { CoreServices::Remove<IGlobalHintService>(this, false); }

 private:
  struct Source {
    Ref<SceneObject> Held;
    float Since;
  };
  struct Candidate {
    Ref<HintBehaviour> Hint;
    Vec2 Place;  // on the screen
    float Distance;
  };
  void OnDragAndDropGameEvent(const DragAndDropGameEvent& event);
  int ChooseAround(const SceneObject& held, const Camera& camera, int most);  // how many
  static bool IsInSight(const HintBehaviour& hint, const Camera& camera);
  bool HasRoom(const Candidate& candidate, const Camera& camera) const;

  float _worldHintRadius = 15, _screenHintRadius = 320;  // the latter in pixels of a screen that is 768 high
  bool _useScreenRadius = false;
  int _maxActiveHints = 5;   // for each thing that is held
  int _maxHintsAtOnce = 50;  // for all of them
  float _holdTime = 0;       // before it has any

  std::vector<Source> _hintSources;  // held now
  std::vector<Ref<HintBehaviour>> _activeHints, _hintsToActivate;
  std::vector<Candidate> _nearbyHints;
  std::vector<Vec2> _places;  // of those to activate
  TaggedComponentLocator<HintBehaviour> _locator;
};

TYPE(GlobalHintService, "Vantor.VIX.Hints.GlobalHintService") {
  type.Base<Component>();
  type.Field("WorldHintRadius", &GlobalHintService::_worldHintRadius).NonNegative();
  type.Field("ScreenHintRadius", &GlobalHintService::_screenHintRadius).NonNegative();
  type.Field("UseScreenRadius", &GlobalHintService::_useScreenRadius);
  type.Field("MaxActiveHints", &GlobalHintService::_maxActiveHints).NonNegative();
  type.Field("MaxHintsAtOnce", &GlobalHintService::_maxHintsAtOnce).NonNegative();
  type.Field("HoldTime", &GlobalHintService::_holdTime).NonNegative();
}

void GlobalHintService::OnDragAndDropGameEvent(const DragAndDropGameEvent& event) {
  if (event.Status == DragAndDropStatus::DragStart) _hintSources.push_back({event.SceneObjectDragged, Time::Now()});
  if (event.Status != DragAndDropStatus::DragEnd) return;
  const auto held = std::ranges::find(_hintSources, event.SceneObjectDragged, &Source::Held);
  if (held != _hintSources.end()) _hintSources.erase(held);
}

void GlobalHintService::OnLateUpdate() {
  if (_hintSources.empty() && _activeHints.empty()) return;
  const Ref<Camera> camera = RoomCamera();
  _hintsToActivate.clear();
  _places.clear();
  const auto isDue = [&](const Source& source) {
    return source.Held && camera && Time::Now() - source.Since >= _holdTime;
  };
  // Several fingers share what may be shown at once; what one leaves, the next ones have.
  int hands = int(std::ranges::count_if(_hintSources, isDue)), left = _maxHintsAtOnce;
  for (const Source& source : _hintSources) {
    if (!isDue(source)) continue;
    left -= ChooseAround(*source.Held, *camera, std::min(_maxActiveHints, (left + hands - 1) / hands));
    --hands;
  }

  const auto isIn = [](const auto& hints, const Ref<HintBehaviour>& hint) {
    return std::ranges::find(hints, hint) != hints.end();
  };
  std::erase_if(_activeHints, [&](const Ref<HintBehaviour>& hint) {
    if (hint && isIn(_hintsToActivate, hint)) return false;
    if (hint) hint->StopHint();
    return true;
  });
  for (const Ref<HintBehaviour>& hint : _hintsToActivate) {
    if (isIn(_activeHints, hint)) continue;
    _activeHints.push_back(hint);
    hint->DisplayHint();
  }
  for (const Ref<HintBehaviour>& hint : _activeHints) hint->RefreshHint();
}

// Not what stands behind the door of a fridge.
bool GlobalHintService::IsInSight(const HintBehaviour& hint, const Camera& camera) {
  const Vec3 eye = camera.OwnObject().Position(), place = hint.OwnObject().Position();
  const RayHit before = Physics::Linecast(eye, place, {HouseLayers::Touchable, Triggers::Skip});
  return !before || before.Hit->GetAbove<CompositeObject>() == hint.GetAbove<CompositeObject>();
}

// No sign covers another one, nor what keeps signs away: the faces of dolls. One that is shown already may come a
// little nearer to those, since dolls breathe.
bool GlobalHintService::HasRoom(const Candidate& candidate, const Camera& camera) const {
  const float pixel = camera.PixelRect().Height / 768;
  const Vec2 place = candidate.Place;
  if (std::ranges::any_of(_places, [&](Vec2 other) { return glm::distance(place, other) < 76 * pixel; })) return false;
  const float air = std::ranges::find(_activeHints, candidate.Hint) == _activeHints.end() ? 12 : 0;
  const Vec2 low = place - Vec2(36 + air, 30 + air) * pixel, high = place + Vec2(36 + air, 92 + air) * pixel;
  bool isOver = false;
  Tag(GlobalHintsTags::NoHints).ForEach<Collider>([&](Ref<Collider> face) {
    const Bounds box = face->WorldBounds();
    const Vec3 a = camera.WorldToScreen(box.Min()), b = camera.WorldToScreen(box.Max());
    if (a.z <= 0 || b.z <= 0) return;  // behind the viewer
    isOver |= low.x < std::max(a.x, b.x) && high.x > std::min(a.x, b.x) && low.y < std::max(a.y, b.y) &&
              high.y > std::min(a.y, b.y);
  });
  return !isOver;
}

int GlobalHintService::ChooseAround(const SceneObject& held, const Camera& camera, int most) {
  static constexpr float Beside = 0.1f;  // the edge of the screen, in its widths: what is about to come into sight
  const Vec2 finger = camera.WorldToScreen(held.Position());
  const float reach =
      _useScreenRadius ? _screenHintRadius * camera.PixelRect().Height / 768 : std::numeric_limits<float>::infinity();
  _nearbyHints.clear();
  _locator.ForEachInRange(GlobalHintsTags::GlobalHint, held.Position(), _worldHintRadius, [&](Ref<HintBehaviour> hint) {
    if (!hint->IsActiveAndEnabled()) return;
    const Vec3 place = hint->OwnObject().Position();
    const Vec2 seen = camera.WorldToViewport(place);
    if (std::min(seen.x, seen.y) <= -Beside || std::max(seen.x, seen.y) >= 1 + Beside) return;
    const Vec2 onScreen = camera.WorldToScreen(place);
    const float distance = glm::distance(finger, onScreen);
    if (distance <= reach) _nearbyHints.push_back({hint, onScreen, distance});
  });
  std::ranges::sort(_nearbyHints, {}, &Candidate::Distance);
  int shown = 0;
  for (const Candidate& one : _nearbyHints) {
    if (shown == most) break;
    if (!HasRoom(one, camera) || !one.Hint->IsCompatible(held) || !IsInSight(*one.Hint, camera)) continue;
    _hintsToActivate.push_back(one.Hint);
    _places.push_back(one.Place);
    ++shown;
  }
  return shown;
}
