#include "game/platform/performance/render_scale.h"

#include <algorithm>
#include <cmath>

#include "object/type.h"

TYPE(DynamicResolutionSettings, "Vantor.DynamicResolution.DynamicResolutionSettingsAsset") {
  type.Base<ModuleSettings>();
  type.Field("MinScale", &DynamicResolutionSettings::MinScale);
  type.Field("MaxScale", &DynamicResolutionSettings::MaxScale);
  type.Field("TargetFrameRate", &DynamicResolutionSettings::TargetFrameRate);
  type.Field("TargetFrameRateTolerance", &DynamicResolutionSettings::TargetFrameRateTolerance);
}

namespace {
constexpr int Interval = 30;  // frames
constexpr float SmallestStep = 0.05f;
constexpr double Shown = 60;  // frames a second: one that follows a late one at once is no proof of speed
}  // namespace

void RenderScale::Count(double seconds) {
  if (seconds <= 0) return;
  _counted = std::min(_counted + 1, Interval);
  _averageFrameRate += (std::min(1 / seconds, Shown) - _averageFrameRate) / _counted;
  ++_sinceLook;
}

void RenderScale::BeginAnew() { _counted = _sinceLook = 0; }

float RenderScale::Next(float scale) {
  if (_sinceLook < Interval) return scale;
  _sinceLook = 0;
  const DynamicResolutionSettings& settings = *_settings;
  const float range = settings.MaxScale - settings.MinScale;
  const float place = range > 0 ? std::clamp((scale - settings.MinScale) / range, 0.0f, 1.0f) : 0;
  const double missing = (_averageFrameRate - settings.TargetFrameRate) / settings.TargetFrameRateTolerance;
  const float next = settings.MinScale + std::clamp(place + float(missing), 0.0f, 1.0f) * range;
  const bool isEnd = next == settings.MinScale || next == settings.MaxScale;
  if (next == scale || (!isEnd && std::abs(next - scale) < SmallestStep)) return scale;
  _counted = 0;  // frames of the old scale tell nothing about the new one
  return next;
}

float RenderScale::Within(float scale) const { return std::clamp(scale, _settings->MinScale, _settings->MaxScale); }
