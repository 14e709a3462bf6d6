// The module that draws rooms coarser where they would jerk.
#include "data/preferences.h"
#include "game/core/startup/module_initializer.h"
#include "game/platform/performance/benchmarking_service.h"
#include "game/platform/performance/render_scale.h"
#include "loop/frame_loop.h"
#include "loop/time.h"
#include "object/type.h"
#include "render/quality.h"
#include "render/screen.h"
#include "scene/scenes.h"

class DynamicResolutionInitializer : public ModuleInitializer<DynamicResolutionSettings> {
 protected:
  void InitializeModule() override;
  bool IsModuleInitialized() const override { return bool(_scale); }
  void OnUnloaded() override;

 private:
  void Follow();
  std::optional<RenderScale> _scale;
};

TYPE(DynamicResolutionInitializer, "Vantor.DynamicResolution.DynamicResolutionInitializer") {
  type.Base<ModuleInitializer<>>();
}

void DynamicResolutionInitializer::InitializeModule() {
  _scale.emplace(Handle<DynamicResolutionSettings>(&Settings()));
  Scenes::ActiveChanged.Add(this, [this] { _scale->BeginAnew(); });
  FrameLoop::Find(typeid(Phases::Update))->Entries.push_back({typeid(RenderScale), [self = Ref(this)] {
                                                                if (self && self->_scale) self->Follow();
                                                              }});
  OnSuccess();
}

void DynamicResolutionInitializer::OnUnloaded() {
  ModuleInitializer<DynamicResolutionSettings>::OnUnloaded();
  _scale.reset();
}

void DynamicResolutionInitializer::Follow() {
  const auto draw = [](float scale) {
    if (Quality::RenderScale() != Vec2(scale)) Quality::SetRenderScale(scale, scale);
  };
  // Testers hold it at a value, from launch to launch.
  const Value held = Preferences::Find("DynamicResolutionService.ScaleRatio");
  if (const float* ratio = held.Get<float>()) return draw(_scale->Within(*ratio));
  if (GivenPerformanceLevel() == PerformanceLevel::None) return;  // the same picture on every machine
  if (Screen::DrawnEvery > 1) return;                             // behind the curtain nothing jerks
  if (Screen::DrawnShare() < 1) return;                           // a part is quickly drawn at any scale
  _scale->Count(double(Time::RawDelta()));
  draw(_scale->Next(Quality::RenderScale().x));
}
