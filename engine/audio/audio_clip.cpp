/*
 * Makes clips from packed or encoded sound and decides which of them stay decoded. Open gives a
 * voice its own copy of the clip's sound and, for a short clip, starts decoding in the background;
 * until TakeDecoded has stored the result, voices read from the file. One list for all clips,
 * ordered by last play, limits what they keep.
 */
#include "audio/audio_clip.h"

#include <atomic>
#include <cstring>

#include "assets/asset_format.h"
#include "loop/tasks.h"
#include "object/error.h"
#include "object/type.h"

TYPE(AudioClip, "Vantor.Engine.AudioClip") {}

namespace {
constexpr int LongestDecoded = 10;       // seconds
constexpr size_t MostKept = 16'000'000;  // bytes of decoded sound
// Atomic, as decoded sounds are made on background threads. It also counts those that only voices
// still hold.
std::atomic<size_t> s_decodedBytes = 0;
std::vector<Ref<AudioClip>> s_kept;  // the one that was played last comes last

const AssetFormat s_audioClipFormat = AssetFormat::For<AudioClip>([](PackedData& data) {
  ClipSound sound;
  if (data.Content.empty()) {  // music; no check sum guards what is read in place, so it is looked into
    sound.File = MediaFile::Open(data.Place.Path, data.Place.Offset, data.Place.Size);
    sound.Info = SoundReader(sound.File).Info();
  } else {
    sound = ClipSound::Unpack(std::move(data.Content));
  }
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

Bytes ClipSound::Pack(Bytes oggVorbis) {
  const SoundInfo info = Of(oggVorbis).Info;
  // Appended as it lies in memory, so Pack and Unpack must agree on the layout of SoundInfo.
  const auto* const bytes = reinterpret_cast<const uint8_t*>(&info);
  oggVorbis.insert(oggVorbis.end(), bytes, bytes + sizeof info);
  return oggVorbis;
}

ClipSound ClipSound::Unpack(Bytes packed) {
  SoundInfo info;
  // Equal size is refused too: that would be the info with no sound before it.
  if (packed.size() <= sizeof info) throw FormatError("A sound that ends too early");
  std::memcpy(&info, &packed[packed.size() - sizeof info], sizeof info);
  if (!info.IsSound()) throw FormatError("A sound without length or channels");
  packed.resize(packed.size() - sizeof info);
  return {info, nullptr, MediaFile::Of(std::move(packed))};
}

void AudioClip::Unload() {
  _decoding.Release();
  _decoding = {};
  // Gives up the clip's share only; voices hold their own pointer to the samples.
  _sound.Decoded = nullptr;
}

ClipSound AudioClip::Open() {
  // At 48 kHz, up to 480,000 samples count as short.
  const bool isShort = Samples() <= int64_t(LongestDecoded) * Frequency();
  // While a decoding runs, further plays start no second one.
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
  // Drops clips that are gone or no longer decoded, which the loop below could not dereference,
  // and this one, so that it stands in the list once.
  std::erase_if(s_kept,
                [&](const Ref<AudioClip>& clip) { return !clip || !clip->_sound.Decoded || clip.Get() == this; });
  s_kept.push_back(this);
  size_t bytes = 0;
  // From the latest back: with 7, 6 and 5 MB the sum reaches 18, so the third is unloaded, and so
  // is each older one. Their entries stay until the next call, which keeps the iterators valid.
  for (auto clip = s_kept.rbegin(); clip != s_kept.rend(); ++clip) {
    bytes += (*clip)->_sound.Decoded->Samples.size() * sizeof(float);
    if (bytes > MostKept) (*clip)->Unload();
  }
}

size_t AudioClip::DecodedInUse() { return s_decodedBytes; }
