#pragma once
// Filters change the sound of every source of their object.
//
//   SceneObject& radio = ...;
//   radio.AddComponent<LowPassFilter>().Cutoff = 900;              // as if behind a wall
//   radio.AddComponent<AudioFilterSlot>().Filter = std::make_shared<SmallSpeaker>();
//
// One of each kind on an object; the low pass comes first.
#include <memory>
#include <span>

#include "scene/component.h"

class LowPassFilter : public Component {
  DESCRIBED;

 public:
  float Cutoff = 22000;  // 0 to 22,000 Hz, where it lets everything through
  float Resonance = 1;   // 1 to 10
};

struct IAudioFilter {
  virtual ~IAudioFilter() = default;
  // On the audio thread: always 512 stereo frames, interleaved, changed in place. What the main thread sets meanwhile
  // has to be atomic.
  virtual void Process(std::span<float> stereo) = 0;
};

// The mixer shares the filter: one whose component is destroyed in mid-block finishes it.
class AudioFilterSlot : public Component {
  DESCRIBED;

 public:
  std::shared_ptr<IAudioFilter> Filter;
};
