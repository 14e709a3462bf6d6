#include "audio/audio_clip.h"

#include <atomic>

#include "assets/asset_format.h"
#include "loop/tasks.h"
#include "object/type.h"

TYPE(AudioClip, "Vantor.Engine.AudioClip") {}

namespace {
constexpr int LongestDecoded = 10;       // seconds
constexpr size_t MostKept = 16'000'000;  // bytes of decoded sound
std::atomic<size_t> s_decodedBytes = 0;
std::vector<Ref<AudioClip>> s_kept;  // the one that was played last comes last

const AssetFormat s_audioClipFormat = AssetFormat::For<AudioClip>([](PackedData& data) {
  const auto file = data.Content.empty() ? MediaFile::Open(data.Place.Path, data.Place.Offset, data.Place.Size)
                                         : MediaFile::Of(std::move(data.Content));
  const ClipSound sound{SoundReader(file).Info(), nullptr, file};
  return [sound](AudioClip& clip, const HeldAssets&) { clip.Fill(sound); };
});
}  // namespace

static std::vector<float> Decode(const ClipSound& sound) {
  std::vector<float> samples(size_t(sound.Info.Samples * sound.Info.Channels));
  SoundReader(sound.File, sound.Track).Read(0, samples);
  return samples;
}

DecodedSound::DecodedSound(const ClipSound& sound) : Samples(Decode(sound)) {
  s_decodedBytes += Samples.size() * sizeof(float);
}
DecodedSound::~DecodedSound() { s_decodedBytes -= Samples.size() * sizeof(float); }

AudioClip::AudioClip() = default;
AudioClip::~AudioClip() = default;

Handle<AudioClip> AudioClip::Make(std::string name, Bytes oggVorbis) {
  Handle<AudioClip> clip = MakeAsset<AudioClip>(std::move(name));
  clip->Fill(ClipSound::Of(std::move(oggVorbis)));
  return clip;
}

ClipSound ClipSound::Of(Bytes oggVorbis) {
  auto file = MediaFile::Of(std::move(oggVorbis));
  const SoundInfo info = SoundReader(file).Info();
  return {info, nullptr, std::move(file)};
}

void AudioClip::Unload() {
  _decoding.Release();
  _decoding = {};
  _sound.Decoded = nullptr;
}

ClipSound AudioClip::Open() {
  const bool isShort = Samples() <= int64_t(LongestDecoded) * Frequency();
  if (!_sound.Decoded && isShort && _decoding.IsDone()) {
    _decoding = RunInBackground([sound = _sound] { return std::make_shared<const DecodedSound>(sound); });
    _decoding.Completed().Add(this, &AudioClip::TakeDecoded);
  }
  if (_sound.Decoded) KeepAsLatest();
  return _sound;
}

void AudioClip::TakeDecoded() {
  _sound.Decoded = _decoding.Result();
  _decoding = {};
  if (_sound.Decoded) KeepAsLatest();
}

void AudioClip::KeepAsLatest() {
  std::erase_if(s_kept,
                [&](const Ref<AudioClip>& clip) { return !clip || !clip->_sound.Decoded || clip.Get() == this; });
  s_kept.push_back(this);
  size_t bytes = 0;
  for (auto clip = s_kept.rbegin(); clip != s_kept.rend(); ++clip) {
    bytes += (*clip)->_sound.Decoded->Samples.size() * sizeof(float);
    if (bytes > MostKept) (*clip)->Unload();
  }
}

size_t AudioClip::DecodedInUse() { return s_decodedBytes; }
