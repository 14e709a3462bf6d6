#pragma once
// SoundMix: voices become one stereo signal, in blocks.
//
// The main thread writes down all that shall sound and hands it over in one swap; the mixing thread works by the latest
// list. It frees nothing: lists that it has done with are cleared when the main thread writes the next one.
#include <atomic>
#include <memory>
#include <span>
#include <vector>

#include "audio/audio_clip.h"
#include "audio/filter_order.h"
#include "audio/pace.h"

// The mixing thread's side of one start of a clip.
class VoiceFeed {
 public:
  explicit VoiceFeed(const ClipSound& sound);

 private:
  friend class SoundMix;
  // `count` samples from `first` on, interleaved; valid until the next call.
  const float* Window(int64_t first, int count, bool loops);
  void Copy(int64_t first, std::span<float> to);

  ClipSound _sound;
  std::unique_ptr<SoundReader> _reader;
  std::vector<float> _window;
  float _left = 0, _right = 0;  // volumes at the end of the last block
  int64_t _next = -1;           // where that ended; -1: none yet
};

struct VoiceOrder {
  std::shared_ptr<VoiceFeed> Feed;
  int Filter = -1;   // index in MixOrders::Filters
  Pace Before, Now;  // Before: until Now.At
  int64_t Start = 0, End = Never;
  bool FadesIn = false;
  float Left = 1, Right = 1;
};

struct MixOrders {
  std::vector<VoiceOrder> Voices;
  std::vector<FilterOrder> Filters;
  float Volume = 1;
};

class SoundMix {
 public:
  SoundMix();

  // Main thread.
  MixOrders& Next();
  void HandOver();
  void SkipTo(int64_t sample) { _position = sample; }  // only while nobody mixes

  int64_t Position() const { return _position; }  // the first sample not yet mixed

  void Mix(std::span<float, 2 * BlockFrames> stereo);

 private:
  void Add(const VoiceOrder& voice, int64_t position, float* stereo);
  void Render(const VoiceOrder& voice, const Pace& pace, int64_t from, int64_t to, float* stereo);
  void Limit(std::span<float> stereo, float volume);

  static constexpr int Fresh = 4;
  MixOrders _orders[3];
  std::atomic<int> _waiting = 1;
  int _written = 0, _read = 2;

  std::atomic<int64_t> _position = 0;
  std::vector<float> _voice;  // one voice of this block
  float _volume = 1, _limit = 1;
};
