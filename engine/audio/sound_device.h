#pragma once
// SoundDevice: the sound card, fed by the mix on a thread of its own.
#include <atomic>
#include <memory>

class SoundMix;

class SoundDevice {
 public:
  static std::unique_ptr<SoundDevice> Open(SoundMix& mix);  // none if there is no card
  static bool HasNewOne();                                  // one appeared since the last call
  ~SoundDevice();

  bool IsLost() const;
  void SetHeld(bool isHeld);
  int64_t Clock() const;  // samples delivered, and those since then, up to a block

 private:
  explicit SoundDevice(SoundMix& mix) : _mix(mix) {}
  void Deliver(float* stereo);

  SoundMix& _mix;
  uint32_t _device = 0;
  bool _isHeld = false;
  std::atomic<int64_t> _deliveredAt = 0;  // nanoseconds of the steady clock
};
