#pragma once
// For benchmarks: what rounds of the same thing leave behind in the whole game. What is too much is named.
#include <malloc.h>

#include <algorithm>
#include <cstdio>
#include <iterator>
#include <typeinfo>

#include "assets/assets.h"
#include "assets/catalogue.h"
#include "audio/audio_clip.h"
#include "audio/audio_source.h"
#include "device/recording_host.h"
#include "game/audio_video/service/mixer_audio_service.h"
#include "game/audio_video/sounds/audio_asset.h"
#include "render/shader.h"
#include "scene/component.h"
#include "scene/scenes.h"
#include "tests/screens/packed_game.h"
#include "tools/bench/bench.h"

// But for sounds that have been decoded: those have a limit of their own.
inline double UsedMemory() {
  RecordingHost& host = RecordingHost::Current();
  host.Calls = decltype(host.Calls)();  // what only the device of tests remembers
  host.Events = decltype(host.Events)();
  const struct mallinfo2 heap = mallinfo2();
  return double(heap.uordblks + heap.hblkhd) - double(AudioClip::DecodedInUse());
}

// Of things: sources for as many sounds at once as there ever were.
inline constexpr int SoundSources = 8;

using SortedNames = std::vector<std::string>;

inline SortedNames ThingsInScenes() {
  SortedNames names;
  for (const Scene scene : Scenes::All()) names.push_back(scene.Name());
  for (const Ref<Component>& component : Scenes::FindAll<Component>(Inactive::Include)) {
    const Component& one = *component;
    names.push_back(one.OwnObject().Name() + ": " + typeid(one).name());
  }
  std::ranges::sort(names);
  return names;
}

inline SortedNames LoadedAssets() {
  SortedNames names;
  for (const LoadedAsset& asset : Assets::Report()) names.push_back(asset.Path + " " + asset.Type);
  std::ranges::sort(names);
  return names;
}

inline void CompareNames(Bench& bench, int budget, const char* unit, const SortedNames& before,
                         const SortedNames& after) {
  const double more = double(after.size()) - double(before.size());
  bench.Amount(budget, unit, more);
  if (more <= budget || bench.IsOnce()) return;
  SortedNames left;
  std::ranges::set_difference(after, before, std::back_inserter(left));
  for (const std::string& name : left) std::fprintf(stderr, "left: %s\n", name.c_str());
}

template <class T>
void LoadAllOf(const char* folder, std::vector<Handle<Asset>>& loaded) {
  for (const StoredAsset* asset : Catalogue::Get()->FindAll(folder, WantedAsset::Of<T>())) {
    const Request<Handle<T>> load = Assets::Load<T>(asset->Packed->Path);
    load.Wait();
    loaded.push_back(load.Result());
  }
}

// What is loaded when it is first needed, and then stays: all that dolls and the narrator say, and how things glow.
inline std::vector<Handle<Asset>> LoadWhatStays() {
  std::vector<Handle<Asset>> loaded;
  LoadAllOf<AudioAsset>("voices", loaded);
  LoadAllOf<AudioClip>("voices", loaded);
  LoadAllOf<Shader>("shaders", loaded);
  return loaded;
}

// A source that has ended keeps its clip until it gets the next one.
inline void EmptySources() {
  for (const Ref<AudioService>& service : Scenes::FindAll<AudioService>())
    for (const Ref<AudioSource>& source : service->GetAllBelow<AudioSource>())
      if (!source->IsPlaying()) source->SetClip(nullptr);
  PackedGame::Frames(30);
}

// After a few rounds everything that is made once has been made, but for so many things. Tells by what part the used
// memory has grown. Who runs it once sees that it runs.
template <class Round>
double CountLeftovers(Bench& bench, int rounds, Round round, int late = 0) {
  const std::vector<Handle<Asset>> stays = bench.IsOnce() ? std::vector<Handle<Asset>>() : LoadWhatStays();
  for (int i = 0; i < (bench.IsOnce() ? 0 : 3); ++i) round();
  EmptySources();
  const SortedNames things = ThingsInScenes(), loaded = LoadedAssets();
  const double memory = UsedMemory();
  for (int i = 0; i < (bench.IsOnce() ? 1 : rounds); ++i) round();
  EmptySources();
  const double more = UsedMemory() / memory - 1;
  CompareNames(bench, late, "things", things, ThingsInScenes());
  CompareNames(bench, 0, "loaded assets", loaded, LoadedAssets());
  return more;
}

template <class Round>
void MeasureLeftovers(Bench& bench, int rounds, Round round, int late = 0) {
  bench.Amount(2, "% more", CountLeftovers(bench, rounds, round, late) * 100);
}
