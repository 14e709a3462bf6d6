#pragma once
// Assets: everything authored, found by its identity, loaded without stalling a frame, shared, and freed when nobody
// holds it.
//
//   Request<Handle<Texture>> load = Assets::Load<Texture>("props/mug/mug");
//   Handle<Texture> picture = co_await load;                                   // empty if it failed
//   Handle<Mesh> shape = Packaged::Find<Mesh>("props/mug/mug.glb#Mug");        // inside the call
//
// A key is a GUID in either spelling, or a path below assets/ without the ending that says its kind. Only model files
// are written out: "mug.glb", and "mug.glb#Mug" for a part. Several assets may have one key: the type asked for picks.
#include <string>
#include <string_view>
#include <vector>

#include "assets/asset_ref.h"
#include "assets/wanted_asset.h"

struct Placement;
struct AssetLocation;

// How much of a frame the main thread may spend on finishing loads: 2, 4, 8 or 16 ms.
enum class BackgroundPriority { Low = 0, BelowNormal = 1, Normal = 2, High = 4 };

// For tests and play scripts. Unpaced: each frame waits for all that earlier ones asked for, so that runs repeat.
struct LoadTiming {
  bool Paced = true;
  int Latency = 1;       // frames
  uint32_t Shuffle = 0;  // a seed: loads arrive up to 3 frames later, in another order
};

struct LoadedAsset {
  std::string Path, Type;
};

namespace Assets {
bool IsAvailable();      // there is a catalogue
Request<> Initialize();  // reads it, unless that has been done

// An empty key is an invalid request. An unknown key, damaged data or another type are one that fails.
template <class T>
Request<Handle<T>> Load(std::string_view key, int priority = 0);
// One request for all, with results in this order. An empty reference gives an empty result.
template <class T>
Request<std::vector<Handle<T>>> LoadAll(const std::vector<AssetRef<T>>& references);

// A copy of a template. Once it stands the request has it as its result; releasing that destroys it.
Request<Ref<SceneObject>> Instantiate(std::string_view key);
Request<Ref<SceneObject>> Instantiate(std::string_view key, const Placement& at);
Request<Ref<SceneObject>> Existing(Ref<SceneObject> object);  // succeeds with it; releasing leaves it alone

// Ends after all members have, and their own listeners. It owns nothing.
Request<> WhenAll(std::vector<Request<>> members);

// Frees packaged resources that nobody else holds, and assets that only hold each other. Giving the freed memory back
// to the system takes some 20 ms: for moments when a curtain is down.
enum class FreedMemory { Kept, Returned };
Request<> ReleaseUnused(FreedMemory memory = FreedMemory::Kept);

// Takes as much memory from the system as a room needs, while nobody waits for one: fresh memory costs as much time as
// filling it.
void ExpectRoom();

// Where the assets of a key lie; none when it is unknown.
Request<std::vector<AssetLocation>> Locate(std::string_view key);

void SetBackgroundPriority(BackgroundPriority priority);
void SetTiming(const LoadTiming& timing);  // lasts until the session ends
std::vector<LoadedAsset> Report();         // all that is loaded now, by path
}  // namespace Assets

// Packaged resources: there at once, even before the first scene wakes. They stay loaded until ReleaseUnused finds no
// other holder, so a sound that is played again and again costs a look-up.
namespace Packaged {
template <class T = Asset>
Handle<T> Find(std::string_view path);  // empty if there is none of that type; T = Asset: the file's main asset
template <class T>
std::vector<Handle<T>> FindAll(std::string_view folder);  // and below, in ordinal order of their paths
void Forget(const Asset& asset);                          // as ReleaseUnused does, for this one
}  // namespace Packaged

namespace detail {
Handle<Asset> FindPackaged(std::string_view path, const WantedAsset& wanted);
std::vector<Handle<Asset>> FindAllPackaged(std::string_view folder, const WantedAsset& wanted);

template <class T>
struct GroupLoad {
  Promise<std::vector<Handle<T>>> Done;
  std::vector<Handle<T>> Results;
  size_t Missing = 1;  // the caller counts until all have begun
  std::exception_ptr Error;

  void Arrived() {
    if (--Missing > 0) return;
    Error ? Done.Fail(Error) : Done.Succeed(std::exchange(Results, {}));
  }
};
}  // namespace detail

template <class T>
Request<Handle<T>> Assets::Load(std::string_view key, int priority) {
  return detail::Load<T>(key, priority);
}

template <class T>
Request<std::vector<Handle<T>>> Assets::LoadAll(const std::vector<AssetRef<T>>& references) {
  auto group = std::make_shared<detail::GroupLoad<T>>();
  group->Results.resize(references.size());
  const auto request = group->Done.Get();
  std::vector<detail::PendingLoad> members;
  for (size_t i = 0; i < references.size(); ++i) {
    if (!references[i].HasKey()) continue;
    ++group->Missing;
    members.push_back(
        detail::BeginLoad(*references[i].Text(), WantedAsset::Of<T>(), 0, [group, i](auto& asset, auto error) {
          group->Results[i] = asset.template As<T>();
          if (error) group->Error = error;
          group->Arrived();
        }));
  }
  group->Done.WhenReleased([members] {
    for (const detail::PendingLoad& member : members) member.Cancel();
  });
  group->Done.WhenWaited([members] {
    for (const detail::PendingLoad& member : members) member.Finish();
  });
  group->Arrived();
  return request;
}

template <class T>
Handle<T> Packaged::Find(std::string_view path) {
  return detail::FindPackaged(path, WantedAsset::Of<T>()).template As<T>();
}

template <class T>
std::vector<Handle<T>> Packaged::FindAll(std::string_view folder) {
  std::vector<Handle<T>> found;
  for (const Handle<Asset>& asset : detail::FindAllPackaged(folder, WantedAsset::Of<T>()))
    found.push_back(asset.As<T>());
  return found;
}
