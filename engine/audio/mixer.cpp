#include "audio/mixer.h"

#include <algorithm>
#include <cmath>

#include "assets/asset_format.h"
#include "audio/audio.h"
#include "authored/node.h"
#include "loop/time.h"
#include "object/log.h"
#include "object/type.h"

TYPE(AudioMixer, "Vantor.Engine.AudioMixer") {}
TYPE(NamedAudioGroup, "Vantor.Engine.AudioGroup") {
  type.Field("Mixer", &NamedAudioGroup::_mixer);
  type.Field("Group", &NamedAudioGroup::_group);
}

namespace {
float ToGain(double decibels) { return decibels > -80 ? float(std::pow(10, decibels / 20)) : 0; }

const Node::Map& MapOf(const Node& node, const char* what) {
  if (!node.As<Node::Map>()) throw MixerError(node, std::string("An object was expected in the mixer's ") + what);
  return node.Entries();
}

const AssetFormat s_mixerFormat = AssetFormat::For<AudioMixer>([](PackedData& data) {
  return [authored = Node::Unpack(data.Content)](AudioMixer& mixer, const HeldAssets& held) {
    mixer.Fill(authored);
    if (!held.empty()) mixer.Feed(held[0].As<NamedAudioGroup>());
  };
});

template <class List>
auto FindNamed(List& list, std::string_view name) {
  return std::find_if(list.begin(), list.end(), [&](const auto& one) { return one.Name == name; });
}
}  // namespace

MixerError::MixerError(const Node& where, const std::string& message)
    : FormatError(message), Line(std::max(where.Line(), 1)) {}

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
  float gain = Level() * _authored * _parameter;
  if (_parent) return gain * _parent->Gain();
  const Ref<AudioGroup> output = _mixer.Output();
  return output ? gain * output->Gain() : gain;
}

AudioMixer::AudioMixer() = default;
AudioMixer::~AudioMixer() = default;

Handle<AudioMixer> AudioMixer::Make(std::string name, const Node& authored) {
  Handle<AudioMixer> mixer = MakeAsset<AudioMixer>(std::move(name));
  mixer->Fill(authored);
  return mixer;
}

void AudioMixer::Fill(const Node& authored) {
  constexpr std::string_view Keys[] = {"groups", "levels", "parameters", "snapshots", "output", "id"};
  for (const auto& part : MapOf(authored, "file"))
    if (std::find(std::begin(Keys), std::end(Keys), part.Key) == std::end(Keys))
      throw MixerError(part.Value, "A mixer has no \"" + part.Key + "\"");
  if (const Node* groups = authored.Find("groups")) AddGroups(*groups, nullptr);
  if (const Node* levels = authored.Find("levels"))
    for (const Level& level : ReadLevels(*levels, "levels")) level.Group->_authored = level.Gain;
  if (const Node* parameters = authored.Find("parameters"))
    for (const auto& entry : MapOf(*parameters, "parameters"))
      _parameters.push_back({entry.Key, 1, &Named(entry.Value, entry.Value.Text())});
  if (const Node* snapshots = authored.Find("snapshots"))
    for (const auto& entry : MapOf(*snapshots, "snapshots"))
      _snapshots.push_back({entry.Key, ReadLevels(entry.Value, "snapshots")});
}

std::vector<AudioMixer::Level> AudioMixer::ReadLevels(const Node& authored, const char* part) const {
  std::vector<Level> levels;
  for (const auto& level : MapOf(authored, part)) {
    const std::optional<double> decibels = level.Value.Number();
    if (!decibels)
      throw MixerError(level.Value, "Decibels were expected for \"" + level.Key + "\" in the mixer's " + part);
    levels.push_back({&Named(level.Value, level.Key), ToGain(*decibels)});
  }
  return levels;
}

void AudioMixer::AddGroups(const Node& authored, const AudioGroup* parent) {
  for (const auto& entry : MapOf(authored, "groups")) {
    _groups.push_back(std::make_unique<AudioGroup>(entry.Key, *this, parent));
    AddGroups(entry.Value, _groups.back().get());
  }
}

AudioGroup& AudioMixer::Named(const Node& where, std::string_view name) const {
  const Ref<AudioGroup> group = FindGroup(name);
  if (!group) throw MixerError(where, "The mixer has no group \"" + std::string(name) + "\"");
  return *group;
}

void AudioMixer::SetOutput(Ref<AudioGroup> output) {
  for (Ref<AudioGroup> above = output; above; above = above->_mixer.Output())
    if (&above->_mixer == this) throw ArgumentError("output", "A mixer cannot feed itself");
  _output = output;
}

void AudioMixer::Feed(Handle<NamedAudioGroup> output) {
  SetOutput(output ? output->Group() : nullptr);
  _namedOutput = std::move(output);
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
    group->_seconds = seconds > 0 ? seconds : 0;
  }
}
