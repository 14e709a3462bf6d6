#pragma once
// VoiceoverResource: a line that somebody speaks, and how it gets on with others. VoiceoverManager plays it.
//
//   { "type": "TimedAddressedVoiceover", "AudioClip": "voices/narrator/NarratorFridge_1", "Duration": 4 }
//   { "type": "RandomVoiceover", "RandomMode": "PreviousExcluded", "Voiceovers": ["Voiceovers/NarratorFridge_1", ...] }
//
// The build makes these of the narrator's clips; what is written by hand counts instead. A line's name, which is its
// file's, is what rules, outlines and saved values know it by: no two lines may share one.
#include <string>
#include <string_view>
#include <vector>

#include "assets/asset_ref.h"
#include "game/audio_video/manager/addressed_audio_clip.h"
#include "object/described.h"

// A higher one interrupts a lower one.
enum class VoiceoverInterruptPriority : int32_t {
  VeryLow = -2000,
  Low = -1000,
  Medium = 0,
  High = 1000,
  VeryHigh = 2000,
  Default = Medium
};

class VoiceoverResource : public Asset {
  DESCRIBED;

 public:
  // Seconds.
  float DelayDuration = 0;              // before the manager looks at the request
  float DisableDuration = 0;            // after its end, while the same line is refused
  float PostPlaybackDelayDuration = 0;  // after its end, while other lines wait
  float PlaybackDuration = 0;           // what it counts as; 0: the clip's length

  bool IsForced = false;     // interrupts, whatever the priorities
  bool IsQueueable = false;  // waits for the end of another line instead
  VoiceoverInterruptPriority Priority = VoiceoverInterruptPriority::Default;

  // Whether the manager takes both for the same line.
  virtual bool Equals(const VoiceoverResource& other) const;
  // A collection means its members too, and what is reported of it is a member.
  virtual bool Means(const VoiceoverResource& line) const { return Equals(line); }
  // What is heard; empty if there is nothing. A clip of the language `locale` counts first, if one is given.
  virtual Handle<AudioClip> FindClip(std::string_view locale = {}) = 0;
  // Begins to load it. Once it is ready, finding it holds no frame.
  virtual void Prepare(std::string_view) {}
  virtual bool IsReady() const { return true; }
  virtual void Release() {}  // nobody needs it any more
};

// One clip: at its path, or below Audio/VO and the languages there.
class Voiceover : public VoiceoverResource {
  DESCRIBED;

 public:
  Handle<AudioClip> FindClip(std::string_view locale = {}) override;
  bool Equals(const VoiceoverResource& other) const override;

 protected:
  const std::string& ClipName() const { return _audioClipName.empty() ? Name() : _audioClipName; }
  bool IsLocalized() const { return _isLocalized; }

 private:
  std::string _audioClipName;  // none: the line's own name
  bool _isLocalized = true;
};

// A clip that data names itself, so that the build knows whether there is one. Audio/VO/de/NAME counts instead where
// German is spoken. It is loaded while the line is asked for and heard.
class AddressedVoiceover : public Voiceover {
  DESCRIBED;

 public:
  void Prepare(std::string_view locale) override;
  bool IsReady() const override { return _coming.IsDone(); }
  Handle<AudioClip> FindClip(std::string_view locale = {}) override;
  void Release() override;
  // "ES_LA" is "es-419" today, "PT_BR" is "pt", and "zh_Hant" is "zh-hant".
  static std::string ConvertLegacyLocaleID(std::string_view id);
  // By its name alone, wherever its clip comes from.
  // NOLINTNEXTLINE(bugprone-parent-virtual-call)
  bool Equals(const VoiceoverResource& other) const override { return VoiceoverResource::Equals(other); }

 private:
  std::string KeyFor(std::string_view locale) const;

  AssetRef<AudioClip> _audioClip;
  Request<Handle<AudioClip>> _coming;
  AddressedAudioClip _voice;
};

// A line that points at something, and for how long that glows.
class TimedAddressedVoiceover : public AddressedVoiceover {
  DESCRIBED;

 public:
  float Duration = 0;  // seconds; 0: as long as the outline itself says
};

class VoiceoverResourceCollection : public VoiceoverResource {
  DESCRIBED;

 public:
  std::vector<Handle<VoiceoverResource>> Voiceovers;

  bool Equals(const VoiceoverResource& other) const override;
  bool Means(const VoiceoverResource& line) const override;
};

// Lines that follow one another, as one: it has one end, after the last. Whoever steps through them by hand stands at
// one of them, or before the first, or behind the last.
class VoiceoverSequence : public VoiceoverResourceCollection {
  DESCRIBED;

 public:
  bool IsLooping = false;

  Handle<VoiceoverResource> At(int index) const;  // a looping one begins again; empty behind its end
  Handle<VoiceoverResource> First() const { return Voiceovers.empty() ? nullptr : Voiceovers.front(); }
  Handle<VoiceoverResource> Last() const { return Voiceovers.empty() ? nullptr : Voiceovers.back(); }

  Handle<VoiceoverResource> Current() const;
  void SetCurrent(const VoiceoverResource& line);
  int CurrentIndex() const { return _currentIndex; }
  void SetCurrentIndex(int index);  // there has to be one
  bool IsCurrentFirst() const;
  bool IsCurrentLast() const;
  Handle<VoiceoverResource> Next();  // steps there; empty if there is none
  Handle<VoiceoverResource> Previous();

  Handle<AudioClip> FindClip(std::string_view locale = {}) override;
  void Prepare(std::string_view locale) override;
  void Release() override;
  bool Equals(const VoiceoverResource& other) const override;

 private:
  int _currentIndex = 0;
};

enum class RandomVoiceoverMode {
  Exhaustive,        // each once, then silence
  PreviousExcluded,  // in ever new rounds, never one twice in a row
  PreviousIncluded
};

enum class DisableDurationMode { All, Individual };  // always the one that was drawn; it only tells two lists apart

// Lines that take turns. The manager plays, reports and blocks the one that it draws; rules and outlines that name the
// collection mean all of them.
class RandomVoiceover : public VoiceoverResourceCollection {
  DESCRIBED;

 public:
  RandomVoiceoverMode RandomMode = RandomVoiceoverMode::Exhaustive;
  DisableDurationMode DisableMode = DisableDurationMode::All;

  Handle<VoiceoverResource> Next();
  const Handle<VoiceoverResource>& Current() const { return _currentVoiceover; }    // drawn last
  const Handle<VoiceoverResource>& Previous() const { return _previousVoiceover; }  // and before
  void Reset();                                                                     // all can be drawn again

  Handle<AudioClip> FindClip(std::string_view locale = {}) override;
  bool Equals(const VoiceoverResource& other) const override;

 protected:
  void OnLoaded() override { Reset(); }

 private:
  std::vector<Handle<VoiceoverResource>> _randomPool;
  Handle<VoiceoverResource> _currentVoiceover, _previousVoiceover;
};
