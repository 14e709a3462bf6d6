#include <array>
#include <atomic>

#include "audio/filters.h"
#include "object/type.h"

// Widens a sound: its right side comes one block late. On the object of the sources that it shall change.
class SimulatedStereoAudio : public Component {
 protected:
  void OnWake() override { OwnObject().AddComponent<AudioFilterSlot>().Filter = _filter; }
  void OnEnabled() override { _filter->IsEnabled = true; }
  void OnDisabled() override { _filter->IsEnabled = false; }

 private:
  DESCRIBED;
  struct Widening : IAudioFilter {
    std::atomic<bool> IsEnabled = true;
    std::array<float, 512> LastRight{};
    bool HasLast = false;

    void Process(std::span<float> stereo) override {
      if (!IsEnabled) return;
      for (size_t i = 0; i < LastRight.size(); ++i) {
        const float right = std::exchange(LastRight[i], stereo[2 * i + 1]);
        if (HasLast) stereo[2 * i + 1] = right;
      }
      HasLast = true;
    }
  };
  const std::shared_ptr<Widening> _filter = std::make_shared<Widening>();
};
TYPE(SimulatedStereoAudio, "Vantor.Audio.SimulatedStereoAudio") { type.Base<Component>(); }
