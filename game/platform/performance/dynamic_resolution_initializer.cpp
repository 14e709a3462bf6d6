// The module that draws rooms coarser where they would jerk.
#include <map>
#include <set>

#include "data/preferences.h"
#include "data/text.h"
#include "game/core/startup/module_initializer.h"
#include "game/platform/performance/benchmarking_service.h"
#include "game/platform/performance/render_scale.h"
#include "loop/frame_loop.h"
#include "loop/time.h"
#include "object/log.h"
#include "object/type.h"
#include "render/camera.h"
#include "render/quality.h"
#include "render/screen.h"
#include "scene/scene_object.h"
#include "scene/scenes.h"

class DynamicResolutionInitializer : public ModuleInitializer<DynamicResolutionSettings> {
 protected:
  void InitializeModule() override;
  bool IsModuleInitialized() const override { return bool(_scale); }
  void OnUnloaded() override;

 private:
  void OnActiveSceneChanged(Scene scene);
  void Enter(const std::string& room);
  void Follow();
  void Change(float from, float to);
  bool HasViewMoved();
  std::optional<RenderScale> _scale;
  std::string _room;
  double _seconds = 0;                   // since the loading screen has gone
  int _movedInARow = 0;                  // pictures
  Vec3 _eye;                             // where the room was seen from
  std::map<std::string, float> _scales;  // by room: whoever comes back finds it moving as smoothly as it did
  std::set<std::string> _glides;         // rooms whose view moves
};

TYPE(DynamicResolutionInitializer, "Vantor.DynamicResolution.DynamicResolutionInitializer") {
  type.Base<ModuleInitializer<>>();
}

namespace {
// Testers hold it at a value, from launch to launch.
std::optional<float> HeldScale() {
  const Value held = Preferences::Find("DynamicResolutionService.ScaleRatio");
  const float* ratio = held.Get<float>();
  return ratio ? std::optional(*ratio) : std::nullopt;
}

// Whoever starts the game again finds a room moving as smoothly, too.
std::string KeyOf(const std::string& room) { return "DynamicResolutionService.Scale." + room; }

void Draw(float scale) {
  if (Quality::RenderScale() != Vec2(scale)) Quality::SetRenderScale(scale, scale);
}
}  // namespace

void DynamicResolutionInitializer::InitializeModule() {
  _scale.emplace(Handle<DynamicResolutionSettings>(&Settings()));
  Enter(Scenes::Active().Name());
  Scenes::ActiveChanged.Add(this, &DynamicResolutionInitializer::OnActiveSceneChanged);
  FrameLoop::Find(typeid(Phases::Update))->Entries.push_back({typeid(RenderScale), [self = Ref(this)] {
                                                                if (self && self->_scale) self->Follow();
                                                              }});
  OnSuccess();
}

void DynamicResolutionInitializer::OnUnloaded() {
  ModuleInitializer<DynamicResolutionSettings>::OnUnloaded();
  _scale.reset();
  _scales.clear();
  _glides.clear();
}

void DynamicResolutionInitializer::OnActiveSceneChanged(Scene scene) {
  if (!_scale) return;
  _scales[_room] = Quality::RenderScale().x;
  Enter(scene.Name());
}

void DynamicResolutionInitializer::Enter(const std::string& room) {
  _room = room;
  _scale->BeginAnew();
  _seconds = 0;
  if (HeldScale() || GivenPerformanceLevel() == PerformanceLevel::None) return;
  if (const Value kept = Preferences::Find(KeyOf(_room)); const float* scaleThen = kept.Get<float>()) {
    _glides.insert(_room);
    _scales.try_emplace(_room, _scale->Within(*scaleThen));
  }
  const auto known = _scales.find(_room);
  Draw(known != _scales.end() ? known->second : _scale->Within(1));
}

bool DynamicResolutionInitializer::HasViewMoved() {
  for (const Ref<Camera>& camera : Camera::AllEnabled())
    if (camera && camera->FollowsScale && !camera->Target()) {
      const Vec3 eye = camera->OwnObject().Position();
      return std::exchange(_eye, eye) != eye;
    }
  return false;
}

void DynamicResolutionInitializer::Follow() {
  if (const std::optional<float> held = HeldScale()) return Draw(_scale->Within(*held));
  if (GivenPerformanceLevel() == PerformanceLevel::None) return;  // the same picture on every machine
  // Behind a loading screen nothing jerks, and what a room still prepares when that goes is over in a moment.
  constexpr double settled = 1;
  _seconds = Screen::IsChangingRooms ? 0 : _seconds + double(Time::RawDelta());
  // A part is quickly drawn at any scale, and a whole picture now and then does not jerk: only a movement does. Where
  // the view glides, it is what moves most.
  constexpr int movement = 5;
  const bool hasMoved = HasViewMoved(), isMoving = hasMoved || !_glides.contains(_room);
  _movedInARow = Screen::DrawnShare() < 1 || !isMoving ? 0 : _movedInARow + 1;
  if (_seconds < settled || _movedInARow < movement) return;
  if (hasMoved) _glides.insert(_room);
  _scale->Count(double(Time::RawDelta()));
  const float scale = Quality::RenderScale().x;
  if (const float next = _scale->Next(scale); next != scale) Change(scale, next);
}

void DynamicResolutionInitializer::Change(float from, float to) {
  Log::Message(_room + " is drawn at " + FixedText(to, 2) + " of its size, after " +
               FixedText(float(_scale->FrameRate()), 0) + " frames a second at " + FixedText(from, 2));
  Draw(to);
  if (_glides.contains(_room)) Preferences::Set(KeyOf(_room), to);
}
