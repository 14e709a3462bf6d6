#pragma once
// Where rooms would jerk, they are drawn coarser; screens and texts stay sharp. RenderScale decides from the rate of
// frames, DynamicResolutionInitializer asks it in each frame.
#include "game/core/startup/framework_settings.h"

class DynamicResolutionSettings : public ModuleSettings {
  DESCRIBED;

 public:
  float MinScale = 0.5f, MaxScale = 1;
  int TargetFrameRate = 40, TargetFrameRateTolerance = 40;  // that much below the target goes from one end to the other
};

class RenderScale {
 public:
  explicit RenderScale(Handle<DynamicResolutionSettings> settings) : _settings(std::move(settings)) {}

  void Count(double seconds);  // a frame that was drawn as a whole
  void BeginAnew();            // in another room all is different
  // The scale to draw with from now on, given that of now. It changes after every 30th frame at most, and by 0.05 at
  // least, unless it reaches an end: each change is seen.
  float Next(float scale);
  float Within(float scale) const;
  double AverageFrameRate() const { return _averageFrameRate; }

 private:
  Handle<DynamicResolutionSettings> _settings;
  double _averageFrameRate = 0;
  int _counted = 0, _sinceLook = 0;
};
