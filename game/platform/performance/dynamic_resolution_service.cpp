#include "game/platform/performance/dynamic_resolution_service.h"

#include "data/preferences.h"
#include "data/text.h"
#include "game/platform/performance/benchmarking_service.h"
#include "input/input.h"
#include "loop/frame_loop.h"
#include "loop/time.h"
#include "object/log.h"
#include "render/camera.h"
#include "render/quality.h"
#include "render/screen.h"
#include "scene/scene_object.h"

namespace {
std::optional<float> HeldScale() {
  const Value held = Preferences::Find(DynamicResolutionService::RatioKey);
  const float* ratio = held.Get<float>();
  return ratio ? std::optional(*ratio) : std::nullopt;
}

// Whoever starts the game again finds a room moving as smoothly, too.
std::string KeyOf(const std::string& room) { return "DynamicResolutionService.Scale." + room; }
}  // namespace

DynamicResolutionService::DynamicResolutionService(Handle<DynamicResolutionSettings> settings)
    : _settings(settings), _limits(settings), _rule(settings) {
  Enter(Scenes::Active().Name());
  Scenes::ActiveChanged.Add(this, &DynamicResolutionService::OnActiveSceneChanged);
  const auto follow = [self = Ref(this)] {
    if (self) self->Follow();
  };
  // As soon as the view has moved, and before it is drawn.
  FrameLoop::Find(typeid(Phases::PostLateUpdate))->Entries.push_back({typeid(RenderScale), follow});
}

void DynamicResolutionService::SetScale(float scale) {
  _wanted = _rule.Within(scale);
  Draw();
}

void DynamicResolutionService::SetLimits(Handle<DynamicResolutionSettings> settings) {
  if (!settings) settings = _settings;
  if (settings == _limits) return;
  _limits = settings;
  _rule = RenderScale(settings);
  SetScale(_wanted);
}

void DynamicResolutionService::Draw() {
  const float scale = _rule.Within(HeldScale().value_or(_wanted));
  if (_limits->IsBuiltinDynamicResolutionEnabled && Quality::RenderScale() != Vec2(scale))
    Quality::SetRenderScale(scale, scale);
  if (std::exchange(_scale, scale) != scale) ScaleChanged(this);
}

void DynamicResolutionService::OnActiveSceneChanged(Scene scene) {
  _scales[_room] = _wanted;
  Enter(scene.Name());
}

void DynamicResolutionService::Enter(const std::string& room) {
  _room = room;
  _rule.BeginAnew();
  _seconds = 0;
  if (GivenPerformanceLevel() == PerformanceLevel::None) return;
  if (const Value kept = Preferences::Find(KeyOf(_room)); const float* scaleThen = kept.Get<float>()) {
    _glides.insert(_room);
    _scales.try_emplace(_room, *scaleThen);
  }
  const auto known = _scales.find(_room);
  SetScale(known != _scales.end() ? known->second : 1);
}

bool DynamicResolutionService::HasViewMoved() {
  for (const Ref<Camera>& camera : Camera::AllEnabled())
    if (camera && camera->FollowsScale && !camera->Target()) {
      const Pose eye = camera->OwnObject().WorldPose();  // it nods when a tray opens
      return std::exchange(_eye, eye) != eye;
    }
  return false;
}

void DynamicResolutionService::Follow() {
  const bool isHeld = HeldScale().has_value();
  if (std::exchange(_isHeld, isHeld) || isHeld) return Draw();    // once more when it is let go
  if (GivenPerformanceLevel() == PerformanceLevel::None) return;  // the same picture on every machine
  // Behind a loading screen nothing jerks, and what a room still prepares when that goes is over in a moment.
  constexpr double settled = 1;
  _seconds = Screen::IsChangingRooms ? 0 : _seconds + double(Time::RawDelta());
  // A part is quickly drawn at any scale, and a whole picture now and then does not jerk: only a movement does. Where
  // the view glides, it is what moves most.
  constexpr int movement = 3;
  const bool hasMoved = HasViewMoved(), isMoving = hasMoved || !_glides.contains(_room);
  // Where the view rests, only what changes is drawn: that is quicker than the whole picture at any scale, and sharp. A
  // finger that holds it may pull on at any moment; without one, what was blurred by its movement is sharp at once.
  const int framesUntilRest = Input::Primary().Held ? 30 : 2;
  _stoodInARow = hasMoved ? 0 : _stoodInARow + 1;
  _isResting = !hasMoved && (_isResting || _stoodInARow >= framesUntilRest);
  if (_glides.contains(_room) && !Quality::HasGraphicsChip() && _limits->IsBuiltinDynamicResolutionEnabled) {
    const float scale = _isResting ? 1 : _scale;
    if (Quality::RenderScale() != Vec2(scale)) Quality::SetRenderScale(scale, scale);
  }
  _movedInARow = Screen::DrawnShare() < 1 || !isMoving ? 0 : _movedInARow + 1;
  if (_seconds < settled || _movedInARow < movement) return;
  if (hasMoved && _glides.insert(_room).second && Quality::SparesPixels()) {
    SetScale(0);  // the first glide would jerk until it is measured
    Preferences::Set(KeyOf(_room), _scale);
  }
  _rule.Count(double(Time::RawDelta()));
  const float before = _scale, next = _rule.Next(before);
  if (next == before) return;
  Log::Message(_room + " is drawn at " + FixedText(next, 2) + " of its size, after " +
               FixedText(float(_rule.FrameRate()), 0) + " frames a second at " + FixedText(before, 2));
  SetScale(next);
  if (_glides.contains(_room)) Preferences::Set(KeyOf(_room), next);
}
