#pragma once
// FrameRateStatistics: pictures a second, the last one's and the mean of up to 60. Switched on, it counts the game's.
#include "scene/component.h"

class FrameRateStatistics : public Component {
 public:
  float AverageFrameRate = 60, InstantaneousFrameRate = 60;

  void Count(double seconds);  // that a picture took
  std::string Text() const;    // "<b>Average</b>: 59.50 FPS (16.81 ms)", and a second line

 protected:
  void OnUpdate() override;

 private:
  int _frames = 0;
};
