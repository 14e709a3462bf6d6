#pragma once
// Voice: one start of a clip, as the main thread knows it. A source points at its latest; the mixer goes on with those
// that it has let go until they have died away.
//
// Times are samples of the sound clock. What a frame's code asks for is counted from that frame's clock, and moves by
// the same delay for all of them when the frame's sounds begin.
#include <algorithm>
#include <memory>

#include "audio/sound_mix.h"

class AudioGroup;
class AudioSource;

struct Voice {
  Voice(AudioSource& source, const ClipSound& sound);

  int64_t End() const { return std::min({Held, Cut, Now.EndOf(Sound.Info.Samples)}); }
  double PositionAt(int64_t sample) const;  // within the clip

  void Begin(int64_t start, double position, double step, bool loops);
  void Quiet(int64_t now);  // unless it has ended by itself
  // The same from where it was held: a start still to come is put off.
  std::shared_ptr<Voice> Continued(int64_t now) const;
  void SetPace(int64_t from, double step, bool loops);
  bool IsNew() const { return IsStartNew || IsCutNew || IsHeldNew; }
  void Delay(int64_t samples);  // the frame's sounds begin

  Ref<AudioSource> Source;
  Handle<AudioClip> Clip;  // none: of a film
  ClipSound Sound;
  std::shared_ptr<VoiceFeed> Feed;
  FilterOrder Filter;
  int32_t ObjectId;  // whose filters it shares

  Pace Before, Now;
  int64_t Start = 0;
  int64_t Cut = Never;                                           // asked for beforehand
  int64_t Held = Never;                                          // stopped or paused
  bool IsStartNew = false, IsCutNew = false, IsHeldNew = false;  // said in this frame
  bool FadesIn = false;
  bool IsOfClip = true;   // and not a one-shot, which never loops
  bool IsOfFilm = false;  // keeps the pace of its pictures, whatever the source's pitch
  float Volume = 1;
  float Left = 0, Right = 0;  // as the source was heard last
  Ref<AudioGroup> Group;
};

// All that the mixer still has to do with.
namespace Voices {
int64_t Clock();                // this frame's, in samples
int64_t After(double seconds);  // counted from there; never before it
void Add(std::shared_ptr<Voice> voice);
}  // namespace Voices
