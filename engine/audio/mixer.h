#pragma once
// AudioMixer: groups that sources play into, with volumes for players and rooms. Authored as *.mixer.json:
//
//   { "groups":     { "Master": { "StageSFX": {}, "Music": { "Dance0": {}, "Dance1": {} } } },
//     "levels":     { "Music": -10 },                    // always, whatever else turns it up and down
//     "parameters": { "SFXVolume": "StageSFX" },
//     "snapshots":  { "Dance0": { "Dance0": 0, "Dance1": -80 } } }
//
//   source.Output = mixer->FindGroup("StageSFX");
//   mixer->SetParameter("SFXVolume", -80);               // silent, whatever the snapshots say
//   mixer->TransitionTo("Dance0", 0.5f);
//
// Data names a group as FILE#GROUP: in a source's "Output", and in the "output" of a mixer that feeds another.
// Volumes are decibels; -80 and below is silence.
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "assets/asset.h"
#include "object/described.h"
#include "object/error.h"

class AudioMixer;
class NamedAudioGroup;
class Node;

// What is wrong in an authored mixer, and in which line.
class MixerError : public FormatError {
 public:
  MixerError(const Node& where, const std::string& message);
  const int Line;
};

class AudioGroup : public Object {
 public:
  AudioGroup(std::string name, const AudioMixer& mixer, const AudioGroup* parent);

  const std::string Name;
  bool Contains(const AudioGroup& other) const;  // itself, or any below it
  float Gain() const;                            // with all above it

 private:
  friend class AudioMixer;
  float Level() const;  // of the snapshots, at this moment of the sound clock

  const AudioMixer& _mixer;
  const AudioGroup* const _parent;
  float _authored = 1, _parameter = 1;
  // A transition, linear in gain; _from is how loud the group was when its frame began.
  float _from = 1, _to = 1;
  double _start = 0, _seconds = 0;
  int _frame = -1;
};

class AudioMixer : public Asset {
  DESCRIBED;

 public:
  static Handle<AudioMixer> Make(std::string name, const Node& authored);  // throws a MixerError
  AudioMixer();
  ~AudioMixer() override;
  void Fill(const Node& authored);            // by loaders; throws a MixerError
  void Feed(Handle<NamedAudioGroup> output);  // by loaders: SetOutput, and the other mixer stays loaded

  // The group of another mixer that this one feeds; none: nothing is above it.
  Ref<AudioGroup> Output() const { return _output; }
  void SetOutput(Ref<AudioGroup> output);

  Ref<AudioGroup> FindGroup(std::string_view name) const;    // parents come first; empty if there is none
  bool SetParameter(std::string_view name, float decibels);  // false: no such parameter
  bool HasSnapshot(std::string_view name) const;
  // Groups that the snapshot does not name stay as they are. Of several in one frame the last counts.
  void TransitionTo(std::string_view snapshot, float seconds);

 private:
  struct Parameter {
    std::string Name;
    float Gain = 1;
    AudioGroup* Group;
  };
  struct Level {
    AudioGroup* Group;
    float Gain;
  };
  struct Snapshot {
    std::string Name;
    std::vector<Level> Levels;
  };
  void AddGroups(const Node& authored, const AudioGroup* parent);
  std::vector<Level> ReadLevels(const Node& authored, const char* part) const;
  AudioGroup& Named(const Node& where, std::string_view name) const;

  std::vector<std::unique_ptr<AudioGroup>> _groups;  // parents first
  std::vector<Parameter> _parameters;
  std::vector<Snapshot> _snapshots;
  Ref<AudioGroup> _output;
  Handle<NamedAudioGroup> _namedOutput;
};

// What FILE#GROUP stands for in data. It keeps the group's mixer loaded.
class NamedAudioGroup : public Asset {
  DESCRIBED;

 public:
  Ref<AudioGroup> Group() const { return _mixer ? _mixer->FindGroup(_group) : nullptr; }

 private:
  Handle<AudioMixer> _mixer;
  std::string _group;
};
