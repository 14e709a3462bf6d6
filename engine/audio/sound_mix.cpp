/*
 * Mixes the latest orders into stereo blocks of 512 frames, and passes those orders between two
 * threads without a lock. Three order lists go round by index: the main thread fills one between
 * Next and HandOver, the mixing thread reads another, and the third waits. Mix takes a fresh list
 * if there is one, adds each voice to the output or to its filter's block, applies the filters,
 * limits the sum and moves the position on. What must carry over from block to block lies in each
 * VoiceFeed and in the mix's volume and limit.
 */
#include "audio/sound_mix.h"

#include <algorithm>
#include <cmath>

#include "object/error.h"

VoiceFeed::VoiceFeed(const ClipSound& sound) : _sound(sound) {
  // Room for a block at up to double speed with the curve's neighbours, so that the mixing thread
  // need not allocate for it.
  _window.reserve(size_t(2 * BlockFrames + 4) * size_t(_sound.Info.Channels));
}

void VoiceFeed::Copy(int64_t first, std::span<float> to) {
  if (_sound.Decoded) {
    // Here first counts sample frames, while the size of the span counts the values of all
    // channels.
    std::copy_n(_sound.Decoded->Samples.begin() + first * _sound.Info.Channels, to.size(), to.begin());
    return;
  }
  try {
    if (!_reader) _reader = std::make_unique<SoundReader>(_sound.File, _sound.Track);
    _reader->Read(first, to);
  } catch (const FormatError&) {  // a foreign pack has promised a sound that is none
    std::fill(to.begin(), to.end(), 0.0f);
  }
}

const float* VoiceFeed::Window(int64_t first, int count, bool loops) {
  const int channels = _sound.Info.Channels;
  const int64_t length = _sound.Info.Samples;
  if (loops) {
    first %= length;
    // The remainder of a negative number is negative: -1 in a clip of 100 becomes 99. Render asks
    // for one sample before its place, so this happens at the start of a loop.
    if (first < 0) first += length;
  }
  // A stretch that lies wholly in a decoded clip is lent without a copy.
  if (_sound.Decoded && first >= 0 && first + count <= length) return &_sound.Decoded->Samples[first * channels];

  _window.assign(size_t(count * channels), 0);
  // What lies outside an unlooped clip stays zero. A loop is put together in parts: length 100,
  // first 98 and count 5 copy 2 samples from 98 and then 3 from 0.
  for (int64_t i = first < 0 ? -first : 0; i < count;) {
    int64_t place = first + i;
    if (loops) place %= length;
    if (place >= length) break;
    const int64_t part = std::min(count - i, length - place);
    Copy(place, std::span(_window).subspan(size_t(i * channels), size_t(part * channels)));
    i += part;
  }
  return _window.data();
}

SoundMix::SoundMix() : _voice(2 * BlockFrames) {}

MixOrders& SoundMix::Next() {
  MixOrders& next = _orders[_written];
  // Clearing drops the feeds and filters of an old list, here on the main thread. Volume is not
  // reset and still has the value from the list's last use.
  next.Voices.clear();
  next.Filters.clear();
  return next;
}

// The exchange leaves the new list marked Fresh and takes back the one that waited: at first 0
// goes in as 4 and 1 comes out. If the mix never took the previous list, that one returns to be
// overwritten, so only the newest counts.
void SoundMix::HandOver() { _written = _waiting.exchange(_written | Fresh) & ~Fresh; }

void SoundMix::Mix(std::span<float, 2 * BlockFrames> stereo) {
  // Without the flag the waiting list is an older one, so the current list is kept and its voices
  // play on.
  if (_waiting.load() & Fresh) _read = _waiting.exchange(_read) & ~Fresh;
  const MixOrders& orders = _orders[_read];
  const int64_t position = _position;

  std::fill(stereo.begin(), stereo.end(), 0.0f);
  for (const FilterOrder& filter : orders.Filters) filter.State->Block.fill(0);
  for (const VoiceOrder& voice : orders.Voices)
    Add(voice, position, voice.Filter < 0 ? stereo.data() : orders.Filters[voice.Filter].State->Block.data());
  for (const FilterOrder& filter : orders.Filters) {
    filter.Apply();
    for (size_t i = 0; i < stereo.size(); ++i) stereo[i] += filter.State->Block[i];
  }
  Limit(stereo, orders.Volume);
  _position = position + BlockFrames;
}

void SoundMix::Add(const VoiceOrder& voice, int64_t position, float* stereo) {
  if (voice.End <= voice.Start) return;
  const int64_t from = std::max(position, voice.Start);
  // Never is the largest int64_t, so adding the fade to it would overflow.
  const int64_t to = std::min(position + BlockFrames, voice.End == Never ? Never : voice.End + FadeFrames);
  if (from >= to) return;

  float* const samples = _voice.data();
  // Splits the block where the pace changes: from 1024 to 1536 with At 1100, 76 frames go by
  // Before and 436 by Now. An At outside the block leaves one part empty.
  const int64_t turn = std::clamp(voice.Now.At, from, to);
  Render(voice, voice.Before, from, turn, samples);
  Render(voice, voice.Now, turn, to, samples + 2 * (turn - from));

  VoiceFeed& feed = *voice.Feed;
  if (feed._next != position) {  // it begins, or a while went by that nobody mixed
    feed._left = voice.Left;
    feed._right = voice.Right;
  }
  feed._next = position + BlockFrames;
  // Volumes glide through the block, so that changes never click.
  const float count = float(to - from);
  const float left = feed._left, right = feed._right;
  const float leftWay = voice.Left - left, rightWay = voice.Right - right;
  float* target = stereo + 2 * (from - position);
  for (int64_t i = 0; i < to - from; ++i) {
    const int64_t sample = from + i;
    const float way = float(i + 1) / count;
    float fade = 1;
    // The fade-in starts at 0 on the first sample. After End the factor falls from 1, is a half
    // after 128 samples, and would reach 0 at the 256th, where the voice is over.
    if (voice.FadesIn && sample < voice.Start + FadeFrames) fade = float(sample - voice.Start) / FadeFrames;
    if (sample >= voice.End) fade *= 1 - float(sample - voice.End) / FadeFrames;
    target[2 * i] += samples[2 * i] * fade * (left + leftWay * way);
    target[2 * i + 1] += samples[2 * i + 1] * fade * (right + rightWay * way);
  }
  feed._left = voice.Left;
  feed._right = voice.Right;
}

void SoundMix::Render(const VoiceOrder& voice, const Pace& pace, int64_t from, int64_t to, float* stereo) {
  if (from >= to) return;
  const int count = int(to - from);
  // For a mono clip second is 0, so both ears read the same channel.
  const int channels = voice.Feed->_sound.Info.Channels, second = channels - 1;
  const double start = pace.PositionAt(from);
  const double whole = std::floor(start);

  if (pace.Step == 1 && start == whole) {  // the clip's own samples
    const float* window = voice.Feed->Window(int64_t(whole), count, pace.Loops);
    for (int i = 0; i < count; ++i, window += channels) {
      stereo[2 * i] = window[0];
      stereo[2 * i + 1] = window[second];
    }
    return;
  }

  // The last place needs itself, one neighbour before and two after. With start 10.5, step 1.5 and
  // 512 frames it lies at 767, reads window frames 767 to 770, and 771 are asked for.
  const int needed = int(std::floor(start - whole + (count - 1) * pace.Step)) + 4;
  const float* window = voice.Feed->Window(int64_t(whole) - 1, needed, pace.Loops);
  for (int i = 0; i < count; ++i) {
    const double place = start - whole + i * pace.Step;
    const int at = int(place);
    const float t = float(place - at);
    for (int c = 0; c < 2; ++c) {  // a curve through four neighbours
      const float* p = window + at * channels + c * second;
      const float a = p[0], b = p[channels], d = p[2 * channels], e = p[3 * channels];
      // A Catmull-Rom curve: it gives b at t = 0 and would reach d at t = 1, so neighbouring
      // pieces join without a jump.
      stereo[2 * i + c] = b + 0.5f * t * (d - a + t * (2 * a - 5 * b + 4 * d - e + t * (3 * (b - d) + e - a)));
    }
  }
}

// For children with headphones: what would come to full scale is turned down on the way there, so that its waves keep
// their shape, and comes back slowly.
void SoundMix::Limit(std::span<float> stereo, float volume) {
  // Recovery adds 1/9600 per frame, so the limit would need a fifth of a second to climb from 0 to
  // 1.
  constexpr float Recovery = 1.0f / (SoundRate / 5), Ceiling = 0.95f;
  const float from = _volume, way = volume - from;
  float peak = 0;
  size_t firstLoud = stereo.size();
  for (size_t i = 0; i < stereo.size(); ++i) {
    stereo[i] *= from + way * float(i / 2 + 1) / BlockFrames;
    peak = std::max(peak, std::abs(stereo[i]));
    if (firstLoud == stereo.size() && peak * _limit > Ceiling) firstLoud = i;
  }
  // In silence the peak is 0 and the quotient infinite, which leaves 1.
  const float lowest = std::min(1.0f, Ceiling / peak);
  // With a limit of 1, a peak of 1.9 and the first loud value at index 200, lowest is 0.5 and the
  // limit falls by 0.5/101 per frame, so it arrives just at frame 100, the loud one.
  const float change = lowest < _limit ? (lowest - _limit) / float(firstLoud / 2 + 1) : Recovery;
  for (size_t i = 0; i < stereo.size(); i += 2) {
    _limit = change < 0 ? std::max(lowest, _limit + change) : std::min(lowest, _limit + change);
    for (float* sample : {&stereo[i], &stereo[i + 1]}) *sample = std::clamp(*sample * _limit, -Ceiling, Ceiling);
  }
  _volume = volume;
}
