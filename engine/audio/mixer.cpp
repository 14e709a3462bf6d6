#include "audio/mixer.h"

#include <algorithm>
#include <cmath>

#include "audio/audio.h"
#include "data/value.h"
#include "loop/time.h"
#include "object/log.h"
#include "object/type.h"

TYPE(AudioMixer, "Vantor.Engine.AudioMixer") {}

namespace {
float ToGain(double decibels) { return decibels > -80 ? float(std::pow(10, decibels / 20)) : 0; }

const ValueMap& MapOf(const Value& value, const char* what) {
  const ValueMap* map = value.Get<ValueMap>();
  if (!map) throw FormatError(std::string("An object was expected in the mixer's ") + what);
  return *map;
}

const std::string& TextOf(const Value& value) {
  const std::string* text = value.Get<std::string>();
  if (!text) throw FormatError("A group's name was expected in the mixer");
  return *text;
}

double NumberOf(const Value& value) {
  if (const int64_t* whole = value.Get<int64_t>()) return double(*whole);
  if (const double* number = value.Get<double>()) return *number;
  throw FormatError("Decibels were expected in the mixer's snapshots");
}

template <class List>
auto FindNamed(List& list, std::string_view name) {
  return std::find_if(list.begin(), list.end(), [&](const auto& one) { return one.Name == name; });
}
}  // namespace

AudioGroup::AudioGroup(std::string name, const AudioMixer& mixer, const AudioGroup* parent)
    : Name(std::move(name)), _mixer(mixer), _parent(parent) {}

bool AudioGroup::Contains(const AudioGroup& other) const {
  const AudioGroup* group = &other;
  while (group && group != this) group = group->_parent;
  return group;
}

float AudioGroup::Level() const {
  const double passed = Audio::Now() - _start;
  return passed >= _seconds ? _to : _from + (_to - _from) * float(passed / _seconds);
}

float AudioGroup::Gain() const {
  float gain = Level() * _parameter;
  if (_parent) return gain * _parent->Gain();
  const Ref<AudioGroup> output = _mixer.Output();
  return output ? gain * output->Gain() : gain;
}

AudioMixer::AudioMixer() = default;
AudioMixer::~AudioMixer() = default;

Handle<AudioMixer> AudioMixer::Make(std::string name, const Value& authored) {
  Handle<AudioMixer> mixer = MakeAsset<AudioMixer>(std::move(name));
  mixer->Fill(authored);
  return mixer;
}

void AudioMixer::Fill(const Value& authored) {
  const ValueMap& parts = MapOf(authored, "file");
  if (const Value* groups = parts.Find("groups")) AddGroups(*groups, nullptr);
  if (const Value* parameters = parts.Find("parameters"))
    for (const auto& [name, group] : MapOf(*parameters, "parameters"))
      _parameters.push_back({TextOf(name), 1, &Named(group)});
  const Value* snapshots = parts.Find("snapshots");
  if (!snapshots) return;
  for (const auto& [name, levels] : MapOf(*snapshots, "snapshots")) {
    Snapshot& snapshot = _snapshots.emplace_back(Snapshot{TextOf(name), {}});
    for (const auto& [group, decibels] : MapOf(levels, "snapshots"))
      snapshot.Levels.push_back({&Named(group), ToGain(NumberOf(decibels))});
  }
}

void AudioMixer::AddGroups(const Value& authored, const AudioGroup* parent) {
  for (const auto& [name, below] : MapOf(authored, "groups")) {
    _groups.push_back(std::make_unique<AudioGroup>(TextOf(name), *this, parent));
    AddGroups(below, _groups.back().get());
  }
}

AudioGroup& AudioMixer::Named(const Value& name) const {
  const Ref<AudioGroup> group = FindGroup(TextOf(name));
  if (!group) throw FormatError("The mixer has no group \"" + TextOf(name) + "\"");
  return *group;
}

void AudioMixer::SetOutput(Ref<AudioGroup> output) {
  for (Ref<AudioGroup> above = output; above; above = above->_mixer.Output())
    if (&above->_mixer == this) throw ArgumentError("output", "A mixer cannot feed itself");
  _output = output;
}

Ref<AudioGroup> AudioMixer::FindGroup(std::string_view name) const {
  for (const auto& group : _groups)
    if (group->Name == name) return group;
  return {};
}

bool AudioMixer::SetParameter(std::string_view name, float decibels) {
  const auto parameter = FindNamed(_parameters, name);
  if (parameter == _parameters.end()) return false;
  parameter->Gain = ToGain(decibels);
  float gain = 1;  // several may work on one group
  for (const Parameter& other : _parameters)
    if (other.Group == parameter->Group) gain *= other.Gain;
  parameter->Group->_parameter = gain;
  return true;
}

bool AudioMixer::HasSnapshot(std::string_view name) const { return FindNamed(_snapshots, name) != _snapshots.end(); }

void AudioMixer::TransitionTo(std::string_view name, float seconds) {
  const auto snapshot = FindNamed(_snapshots, name);
  if (snapshot == _snapshots.end())
    return Log::Warning("The mixer has no snapshot \"" + std::string(name) + "\"", this);
  for (const auto& [group, gain] : snapshot->Levels) {
    if (group->_frame != Time::Frame()) group->_from = group->Level();
    group->_frame = Time::Frame();
    group->_to = gain;
    group->_start = Audio::Now();
    group->_seconds = std::max(seconds, 0.0f);
  }
}
