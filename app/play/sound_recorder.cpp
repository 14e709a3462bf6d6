#include "app/play/sound_recorder.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "audio/audio.h"
#include "audio/audio_clip.h"
#include "data/files.h"
#include "data/text.h"

namespace {
constexpr uint32_t Rate = 48000, Channels = 2, SampleBytes = 2;

void Append(std::vector<uint8_t>& file, uint32_t value, int bytes) {
  for (int i = 0; i < bytes; ++i) file.push_back(uint8_t(value >> (8 * i)));
}

void Append(std::vector<uint8_t>& file, std::string_view text) { file.insert(file.end(), text.begin(), text.end()); }

std::vector<uint8_t> WaveFile(const std::vector<float>& heard) {
  const uint32_t size = uint32_t(heard.size()) * SampleBytes;
  std::vector<uint8_t> file;
  file.reserve(size + 44);
  Append(file, "RIFF");
  Append(file, size + 36, 4);
  Append(file, "WAVEfmt ");
  Append(file, 16, 4);
  Append(file, 1, 2);  // plain numbers
  Append(file, Channels, 2);
  Append(file, Rate, 4);
  Append(file, Rate * Channels * SampleBytes, 4);
  Append(file, Channels * SampleBytes, 2);
  Append(file, 8 * SampleBytes, 2);
  Append(file, "data");
  Append(file, size, 4);
  for (const float sample : heard)
    Append(file, uint32_t(std::lround(std::clamp(sample, -1.0f, 1.0f) * 32767)), int(SampleBytes));
  return file;
}
}  // namespace

SoundRecorder::SoundRecorder(std::string path, Ref<AudioGroup> only) : _path(std::move(path)), _start(Audio::Now()) {
  Audio::StartCapture(only);
}

SoundRecorder::~SoundRecorder() {
  Files::Write(_path + ".wav", WaveFile(Audio::StopCapture()));
  Files::WriteText(_path + ".txt", _begun);
}

void SoundRecorder::EndFrame() {
  for (const Ref<AudioClip>& clip : Audio::Begun())
    _begun += FixedText(Audio::Now() - _start, 3) + " " + clip->Name() + "\n";
}
