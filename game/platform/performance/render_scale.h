#pragma once
// Where rooms would jerk, they are drawn coarser; screens and texts stay sharp. RenderScale decides from how long
// frames take, DynamicResolutionService asks it in each frame.
#include <vector>

#include "game/core/startup/framework_settings.h"

class DynamicResolutionSettings : public ModuleSettings {
  DESCRIBED;

 public:
  bool IsBuiltinDynamicResolutionEnabled = true;  // false: the scale is only told
  float MinScale = 0.5f, MaxScale = 1;
  int TargetFrameRate = 40, TargetFrameRateTolerance = 20;  // that much below the target goes from one end to the other
};

class RenderScale {
 public:
  explicit RenderScale(Handle<DynamicResolutionSettings> settings) : _settings(std::move(settings)) {}

  void Count(double seconds);  // a frame that was drawn as a whole
  void BeginAnew();            // in another room all is different
  // The scale to draw with from now on, given that of now. Each change is seen: so it is at least 0.05, unless it
  // reaches an end, and a room is drawn finer only after all that was seen for a while would have allowed it. A view
  // that glides to and fro between a full room and an empty one stays as it is.
  float Next(float scale);
  float Within(float scale) const;
  double FrameRate() const { return _frameRate; }  // of the slow frames, when it looked last: these are what jerks

 private:
  float Moved(float scale, double byFrameRate) const;

  Handle<DynamicResolutionSettings> _settings;
  std::vector<double> _frames;  // seconds, since the last look
  double _frameRate = 0, _leastFrameRate = 0;
  int _calmLooks = 0;  // in a row
  bool _isNew = true;
};
