#include "audio/voice.h"

#include <cmath>

#include "audio/audio_source.h"
#include "audio/mixer.h"

Voice::Voice(AudioSource& source, const ClipSound& sound)
    : Source(source),
      Sound(sound),
      Feed(std::make_shared<VoiceFeed>(sound)),
      ObjectId(source.OwnObject().InstanceId()) {}

void Voice::Begin(int64_t start, double position, double step, bool loops) {
  Start = start;
  IsStartNew = true;
  Before = Now = {start, position, step, loops};
}

double Voice::PositionAt(int64_t sample) const {
  sample = std::max(std::min(sample, Held), Start);
  const Pace& pace = sample < Now.At ? Before : Now;
  const double position = pace.PositionAt(sample), length = double(Sound.Info.Samples);
  // Asked for a moment just before its pace was set, a loop that has wrapped since lies below 0.
  return pace.Loops ? position - length * std::floor(position / length) : std::clamp(position, 0.0, length);
}

void Voice::Quiet(int64_t now) {
  if (End() <= now) return;
  Held = now;
  IsHeldNew = true;
}

std::shared_ptr<Voice> Voice::Continued(int64_t now) const {
  auto next = std::make_shared<Voice>(*this);
  const int64_t pause = now - Held;
  next->Feed = std::make_shared<VoiceFeed>(Sound);
  next->FadesIn = Start < Held;
  next->Begin(std::max(Start, Held) + pause, PositionAt(Held), Now.Step, Now.Loops);
  next->IsCutNew = Cut != Never;
  if (next->IsCutNew) next->Cut += pause;
  next->Held = Never;
  next->IsHeldNew = false;
  return next;
}

void Voice::SetPace(int64_t from, double step, bool loops) {
  if (step == Now.Step && loops == Now.Loops) return;
  from = std::max(from, Start);
  const double position = PositionAt(from);
  if (from > Start) Before = Now;
  Now = {from, position, step, loops};
  if (from == Start) Before = Now;
}

void Voice::Delay(int64_t samples) {
  if (IsStartNew) {
    Start += samples;
    Before.At += samples;
    Now.At += samples;
  }
  if (IsCutNew && Cut != Never) Cut += samples;
  if (IsHeldNew) Held += samples;
  IsStartNew = IsCutNew = IsHeldNew = false;
}
