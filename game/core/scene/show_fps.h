#pragma once
// The frame rate on top of everything: over the last half second, and since it began.
#include <string>

#include "object/maths.h"
#include "scene/component.h"

class Label;

class ShowFPS : public Component {
  DESCRIBED;

 public:
  static constexpr float UpdateInterval = 0.5f;
  const std::string& OutputText() const { return _outputText; }

 protected:
  void OnStart() override { _timeLeft = UpdateInterval; }
  void OnUpdate() override;

 private:
  void Show();

  bool _showFPS = true;
  double _accumulatedTime = 0, _totalAccumulated = 0;
  float _timeLeft = 0;
  int _frames = 0, _totalFrames = 0;
  std::string _outputText;
  Ref<Label> _label;
};
