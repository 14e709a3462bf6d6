#include "assets/assets.h"

#include <malloc.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>
#include <map>

#include "assets/arrival.h"
#include "assets/bundle_opening.h"
#include "assets/catalogue.h"
#include "assets/loader.h"
#include "assets/template.h"
#include "assets/unused_assets.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "loop/tasks.h"
#include "object/guard.h"
#include "object/type.h"
#include "scene/component.h"
#include "scene/scenes.h"

TYPE(BackgroundPriority, "Vantor.Engine.BackgroundPriority") {
  type.Member("Low", BackgroundPriority::Low);
  type.Member("BelowNormal", BackgroundPriority::BelowNormal);
  type.Member("Normal", BackgroundPriority::Normal);
  type.Member("High", BackgroundPriority::High);
}

namespace {
// Each living instance keeps its template's count, and its request valid.
struct Instance {
  Ref<SceneObject> Root;
  Handle<Template> Source;
  Request<Ref<SceneObject>> Made;
};
std::vector<Instance> s_instances;
std::map<StoredAsset*, Handle<Asset>> s_packaged;  // what Packaged keeps loaded

void DropDeadInstances() {
  for (size_t i = 0; i < s_instances.size();) {
    if (s_instances[i].Root) {
      ++i;
      continue;
    }
    const Instance dead = std::move(s_instances[i]);
    s_instances[i] = std::move(s_instances.back());
    s_instances.pop_back();
    dead.Made.Release();
  }
}

std::vector<Promise<>> s_releases;  // of unused assets, for the destruction step
bool s_returnsMemory = false;

void FreeUnused() {
  if (s_releases.empty()) return;
  std::unordered_set<const Asset*> kept, dropped;
  for (const auto& [stored, asset] : s_packaged) kept.insert(asset.Get());
  const std::vector<Handle<Asset>> unused = UnusedAssets::Find(kept);
  for (const Handle<Asset>& asset : unused) dropped.insert(asset.Get());
  std::erase_if(s_packaged, [&](auto& entry) { return !entry.second || dropped.count(entry.second.Get()); });
  UnusedAssets::Free(unused);
  for (const Promise<>& release : std::exchange(s_releases, {})) release.Succeed();
}

// What the heap has taken from the system, with all that is free in it.
size_t OwnBytes() {
  size_t pages = 0, resident = 0, shared = 0;
  std::ifstream("/proc/self/statm") >> pages >> resident >> shared;
  return (resident - std::min(shared, resident)) * size_t(sysconf(_SC_PAGESIZE));
}

// The heap keeps what is freed, and each room leaves other gaps in it. As much as a room takes may stay.
void ReturnMemory() {
#ifdef __GLIBC__
  constexpr size_t most = 220 << 20;
  if (std::exchange(s_returnsMemory, false) && OwnBytes() > most) malloc_trim(0);
#endif
}

// On another thread. What is free in the heap already counts.
void TakeMemory() {
#ifdef __GLIBC__
  constexpr size_t room = 120 << 20, block = 1 << 20, page = 4 << 10;
  const size_t free = mallinfo2().fordblks;
  std::vector<std::unique_ptr<char[]>> blocks;
  for (size_t taken = free; taken < room; taken += block) {
    blocks.emplace_back(new char[block]);
    for (size_t i = 0; i < block; i += page) const_cast<volatile char&>(blocks.back()[i]) = 0;
  }
#endif
}

struct UnusedEntry {};
const EngineEntry s_unused(typeid(Phases::Destruction), EngineOrder::DropUnused, typeid(UnusedEntry), &FreeUnused);
struct MemoryEntry {};
const EngineEntry s_memory(typeid(Phases::Destruction), EngineOrder::ReturnMemory, typeid(MemoryEntry), &ReturnMemory);
struct InstancesEntry {};
const EngineEntry s_assetsEntry(typeid(Phases::Destruction), EngineOrder::DropInstances, typeid(InstancesEntry),
                                &DropDeadInstances);
const EnginePart s_assetsPart(
    PartOrder::Instances, [] {}, [] { s_instances.clear(), s_packaged.clear(), s_releases.clear(); });

std::exception_ptr Unknown(std::string_view key, const WantedAsset& wanted) {
  const Catalogue* catalogue = Catalogue::Get();
  const StoredAsset* other = catalogue ? catalogue->Find(key, WantedAsset::Of<Asset>()) : nullptr;
  const std::string name = '"' + std::string(key) + '"';
  if (!other) return std::make_exception_ptr(KeyNotFoundError("There is no asset " + name));
  return std::make_exception_ptr(InvalidCastError(name + " is a " + std::string(other->Type->Name()) + ", no " +
                                                  std::string(Types::Of(wanted.Type).Name())));
}

// Where the instance goes was settled when it was asked for; if that is gone by then, it goes nowhere.
struct InstancePlace {
  Placement At;
  bool HadParent;
  Scene ActiveScene = Scenes::Active();

  void Check() const {
    if (HadParent ? !At.Parent : !ActiveScene)
      throw MissingObjectError(HadParent ? "The parent of the instance is gone" : "The scene of the instance is gone");
  }
};
}  // namespace

namespace detail {
PendingLoad BeginLoad(std::string_view key, const WantedAsset& wanted, int priority, LoadAnswer answer) {
  const Catalogue* catalogue = Catalogue::Get();
  StoredAsset* asset = catalogue ? catalogue->Find(key, wanted) : nullptr;
  const std::weak_ptr<LoadOrder> order = asset ? Loader::Begin(*asset, priority, std::move(answer))
                                               : Loader::BeginFailed(Unknown(key, wanted), std::move(answer));
  return {[order] { Loader::Cancel(order); }, [order] { Loader::FinishNow(order); }};
}

Handle<Asset> FindPackaged(std::string_view path, const WantedAsset& wanted) {
  const Catalogue* catalogue = Catalogue::Get();
  StoredAsset* asset = catalogue ? catalogue->Find(path, wanted) : nullptr;
  if (!asset) return nullptr;
  if (const auto kept = s_packaged.find(asset); kept != s_packaged.end() && kept->second) return kept->second;
  try {
    return s_packaged[asset] = Loader::LoadNow(*asset);
  } catch (const std::exception& error) {
    Log::Error(std::string(path) + ": " + error.what());
    return nullptr;
  }
}

std::vector<Handle<Asset>> FindAllPackaged(std::string_view folder, const WantedAsset& wanted) {
  const Catalogue* catalogue = Catalogue::Get();
  std::vector<Handle<Asset>> found;
  if (catalogue)
    for (const StoredAsset* asset : catalogue->FindAll(folder, wanted))
      if (Handle<Asset> one = FindPackaged(asset->Packed->Path, wanted)) found.push_back(std::move(one));
  return found;
}
}  // namespace detail

void Packaged::Forget(const Asset& asset) {
  std::erase_if(s_packaged, [&](auto& kept) { return kept.second.Get() == &asset; });
}

namespace Assets {
bool IsAvailable() { return Catalogue::Get(); }

Request<> Initialize() {
  const Promise<> promise;
  const Request<> request = promise.Get();
  if (IsAvailable()) {
    promise.Succeed();
  } else {
    promise.Fail(std::make_exception_ptr(InvalidOperationError("There is no catalogue of assets")));
  }
  return request;
}

Request<Ref<SceneObject>> Instantiate(std::string_view key) { return Instantiate(key, {}); }

Request<Ref<SceneObject>> Instantiate(std::string_view key, const Placement& at) {
  if (key.empty()) return {};
  const Promise<Ref<SceneObject>> promise;
  const Request<Ref<SceneObject>> request = promise.Get();
  const auto made = std::make_shared<Ref<SceneObject>>();
  const InstancePlace place{at, bool(at.Parent)};
  const auto create = [promise, made, place, request](const Handle<Asset>& asset, std::exception_ptr error) {
    if (error) return promise.Fail(error);
    try {
      place.Check();
      const Handle<Template> source = asset.As<Template>();
      *made = Copy(source->Root(), place.At);
      const auto isAlike = [&](const Instance& other) { return other.Source == source; };
      if (*made && std::none_of(s_instances.begin(), s_instances.end(), isAlike))
        Guarded({}, [&] { Arrival::Told({{*made}, {}}); });
      s_instances.push_back({*made, source, request});
      if (!request.IsValid()) DestroyLater(*made);  // released by what woke there
      promise.Succeed(*made);
    } catch (...) {
      promise.Fail(std::current_exception());
    }
  };
  const detail::PendingLoad pending = detail::BeginLoad(key, WantedAsset::Of<Template>(), 0, create);
  promise.WhenReleased([pending, made] {
    pending.Cancel();
    DestroyLater(*made);
  });
  promise.WhenWaited(pending.Finish);
  return request;
}

Request<Ref<SceneObject>> Existing(Ref<SceneObject> object) {
  const Promise<Ref<SceneObject>> promise;
  promise.Succeed(object);
  return promise.Get();
}

Request<> WhenAll(std::vector<Request<>> members) { return Requests::WhenAll(std::move(members)); }

Request<std::vector<AssetLocation>> Locate(std::string_view key) {
  std::vector<AssetLocation> locations;
  if (const Catalogue* catalogue = Catalogue::Get())
    for (const StoredAsset* asset : catalogue->FindEach(key))
      locations.push_back({.InternalId = asset->Packed->Path,
                           .PrimaryKey = asset->Packed->Identity.Id.Digits(),
                           .Dependencies = {BundleOpening::LocationOf(*asset->Home)}});
  const Promise<std::vector<AssetLocation>> promise;
  const auto request = promise.Get();
  promise.Succeed(std::move(locations));
  return request;
}

void SetBackgroundPriority(BackgroundPriority priority) { Loader::SetBackgroundPriority(priority); }
void SetTiming(const LoadTiming& timing) { Loader::SetTiming(timing); }

Request<> ReleaseUnused(FreedMemory memory) {
  s_returnsMemory |= memory == FreedMemory::Returned;
  s_releases.emplace_back();
  return s_releases.back().Get();
}

void ExpectRoom() {
  static bool s_isExpected = false;  // later ones find what the first one leaves
  if (!Session::IsStepped() && !std::exchange(s_isExpected, true)) RunInBackground(&TakeMemory);
}

std::vector<LoadedAsset> Report() {
  std::vector<LoadedAsset> loaded;
  if (const Catalogue* catalogue = Catalogue::Get())
    for (const StoredAsset* asset : catalogue->FindAll("", WantedAsset::Of<Asset>()))
      if (asset->Loaded) loaded.push_back({asset->Packed->Path, std::string(asset->Type->Name())});
  return loaded;
}
}  // namespace Assets
