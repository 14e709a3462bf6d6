/*
 * Turns measured frame times into the scale that rooms are drawn at. Count gathers times, Next
 * judges them in batches and empties the batch, and Moved maps the distance from the target rate
 * to a place between MinScale and MaxScale. A batch that is too slow acts at once, while a finer
 * scale waits for eight good batches in a row.
 */
#include "game/platform/performance/render_scale.h"

#include <algorithm>
#include <cmath>

#include "object/type.h"

TYPE(DynamicResolutionSettings, "Vantor.DynamicResolution.DynamicResolutionSettingsAsset") {
  type.Base<ModuleSettings>();
  type.Field("IsBuiltinDynamicResolutionEnabled", &DynamicResolutionSettings::IsBuiltinDynamicResolutionEnabled);
  type.Field("MinScale", &DynamicResolutionSettings::MinScale);
  type.Field("MaxScale", &DynamicResolutionSettings::MaxScale);
  type.Field("TargetFrameRate", &DynamicResolutionSettings::TargetFrameRate);
  type.Field("TargetFrameRateTolerance", &DynamicResolutionSettings::TargetFrameRateTolerance);
}

namespace {
constexpr float SmallestStep = 0.05f;
constexpr double Shown = 60;  // frames a second: one that follows a late one at once is no proof of speed
}  // namespace

void RenderScale::Count(double seconds) {
  if (seconds > 0) _frames.push_back(seconds);
}

void RenderScale::BeginAnew() {
  _frames.clear();
  _calmLooks = 0;
  _isNew = true;
}

float RenderScale::Next(float scale) {
  constexpr size_t interval = 30, first = 10;  // frames: a new room that jerks is not left so for a second
  constexpr int calm = 8;                      // looks
  if (_frames.size() < (_isNew ? first : interval)) return scale;
  _isNew = false;
  // Of 30 frames this is the fourth slowest, index 26 in order of time; of 10 it is the second
  // slowest.
  const auto slow = _frames.end() - 1 - ptrdiff_t(_frames.size() / 10);  // one in ten may be a hiccup
  std::nth_element(_frames.begin(), slow, _frames.end());
  _frameRate = std::min(1 / *slow, Shown);
  _frames.clear();
  if (_frameRate < _settings->TargetFrameRate) {
    _calmLooks = 0;
    return Moved(scale, _frameRate);
  }
  // The first calm look starts the minimum afresh, so an older low rate does not count.
  _leastFrameRate = _calmLooks++ == 0 ? _frameRate : std::min(_leastFrameRate, _frameRate);
  if (_calmLooks < calm) return scale;
  _calmLooks = 0;
  return Moved(scale, _leastFrameRate);
}

float RenderScale::Moved(float scale, double byFrameRate) const {
  const DynamicResolutionSettings& settings = *_settings;
  const float range = settings.MaxScale - settings.MinScale;
  const float place = range > 0 ? std::clamp((scale - settings.MinScale) / range, 0.0f, 1.0f) : 0;
  // With the defaults, 30 frames a second give -0.5, so scale 1 goes to 0.75; 60 give 1, halved to
  // 0.5, so 0.5 goes up to 0.75.
  double missing = (byFrameRate - settings.TargetFrameRate) / settings.TargetFrameRateTolerance;
  if (missing > 0) missing /= 2;  // rather too coarse than to and fro
  const float next = settings.MinScale + std::clamp(place + float(missing), 0.0f, 1.0f) * range;
  const bool isEnd = next == settings.MinScale || next == settings.MaxScale;
  return isEnd || std::abs(next - scale) >= SmallestStep ? next : scale;
}

float RenderScale::Within(float scale) const { return std::clamp(scale, _settings->MinScale, _settings->MaxScale); }
