#pragma once
// AudioSource: plays one clip, and one-shots over it. A 3D sound moves with its object, and ends with it.
//
//   intro->Play();
//   loop->PlayDelayed(intro->Clip()->Length());     // no gap, no overlap
//
// What one frame asks for begins together, at one sample. Whether a source plays, and where it is, comes from the sound
// clock alone: the same with and without a sound card.
#include <cstdint>
#include <memory>
#include <vector>

#include "assets/asset.h"
#include "scene/component.h"

class AudioClip;
class AudioGroup;
class NamedAudioGroup;
struct Voice;

enum class FalloffKind { Inverse, Linear };

// One value, so that a template's settings are copied in one assignment.
struct SourceSettings {
  float Volume = 1, Pitch = 1;
  float Pan = 0;           // -1 left, 1 right
  float SpatialBlend = 0;  // 1: loudness and direction come from the place in the room
  float MinDistance = 1;   // full loudness up to here
  float MaxDistance = 20;  // no further loss beyond
  FalloffKind Falloff = FalloffKind::Inverse;
  bool Spatialize = false;       // only marks a template as 3D
  bool PlayOnActivation = true;  // each time the source becomes active
};

class AudioSource : public Component {
  DESCRIBED;

 public:
  SourceSettings Settings;  // these fields are read once a frame
  bool Loop = false;        // switched off, the running pass ends
  bool Mute = false;
  Ref<AudioGroup> Output;  // none: straight to the listener's ears. In data: "sounds/main#StageSFX"

  AudioSource();
  ~AudioSource() override;

  Handle<AudioClip> Clip() const;
  void SetClip(Handle<AudioClip> clip);  // another one stops the old one; one-shots ring on

  void Play();  // paused: goes on; playing: again from the start
  void PlayOneShot(Handle<AudioClip> clip, float volume = 1);
  void PlayAt(double time);  // on the sound clock; a time gone by means now
  void PlayDelayed(double seconds);
  void StopAt(double time);  // the running clip; a new start forgets it
  void Stop();               // one-shots and scheduled starts too
  void Pause();              // a start still to come is put off
  void Unpause();

  bool IsPlaying() const;  // from the starting call to the end, for scheduled starts and one-shots too

  // Kept while paused, 0 after any end. A stopped source keeps what is set for its next start.
  double Time() const;
  void SetTime(double seconds);
  int64_t Sample() const;
  void SetSample(int64_t sample);

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend struct VoiceGuide;
  struct Loudness {
    float Left, Right;
  };
  Handle<NamedAudioGroup> NamedOutput() const { return _namedOutput; }
  void SetNamedOutput(Handle<NamedAudioGroup> output);
  Loudness Hear() const;
  double StepOf(int frequency) const;  // of the clip's samples with each of the clock
  bool MayPlay(const Handle<AudioClip>& clip) const;
  bool IsRunning() const;   // the clip
  double Position() const;  // in samples of the clip
  void Begin(int64_t start);
  void LetGo(std::shared_ptr<Voice>& voice);
  void EndPauseIfIdle();

  Handle<AudioClip> _clip;
  Handle<NamedAudioGroup> _namedOutput;
  std::shared_ptr<Voice> _voice;  // the latest start of the clip
  std::vector<std::shared_ptr<Voice>> _oneShots;
  double _rest = 0;  // where a stopped source will start
  bool _isPaused = false;
};

// The ears; the last one that was switched on counts. Without one all sounds are 2D.
class AudioListener : public Component {
  DESCRIBED;

 public:
  // How far to the side a place is heard, as a source's Pan. Ears on a camera hear things where its picture shows them:
  // at its edge two thirds to that side, and never more, so that the far ear always hears something.
  static float PanOf(Vec3 place);
  static bool Sees(Vec3 place);  // between the picture's left and right edge

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
};
