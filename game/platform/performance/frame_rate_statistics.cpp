#include "game/platform/performance/frame_rate_statistics.h"

#include "canvas/label.h"
#include "data/text.h"
#include "game/core/services/format.h"
#include "loop/time.h"
#include "object/type.h"

TYPE(FrameRateStatistics, "Vantor.Benchmarking.FrameRateStatistics") { type.Base<Component>(); }

namespace {
std::string FrameRateText(const char* label, float frameRate) {
  const float milliseconds = frameRate > 0 ? 1000 / frameRate : 0;
  return Format("<b>{0}</b>: {1} FPS ({2} ms)", label, FixedText(frameRate, 2), FixedText(milliseconds, 2));
}
}  // namespace

void FrameRateStatistics::Count(double seconds) {
  if (seconds <= 0) return;
  _frames = _frames % 60 + 1;
  InstantaneousFrameRate = float(1 / seconds);
  AverageFrameRate += (InstantaneousFrameRate - AverageFrameRate) / float(_frames);
}

void FrameRateStatistics::OnUpdate() { Count(double(Time::RawDelta())); }

std::string FrameRateStatistics::Text() const {
  return FrameRateText("Average", AverageFrameRate) + '\n' + FrameRateText("Instantaneous", InstantaneousFrameRate);
}

// Shows them on a label.
class FrameRateStatisticsUI : public Component {
  DESCRIBED;

 protected:
  void OnUpdate() override {
    if (_statistics && _text) _text->SetText(_statistics->Text());
  }

 private:
  Ref<FrameRateStatistics> _statistics;
  Ref<Label> _text;
};
TYPE(FrameRateStatisticsUI, "Vantor.Benchmarking.FrameRateStatisticsUI") {
  type.Base<Component>();
  type.Field("Statistics", &FrameRateStatisticsUI::_statistics);
  type.Field("Text", &FrameRateStatisticsUI::_text);
}
