#include <algorithm>

#include "assets/arrival.h"
#include "assets/assets.h"
#include "assets/catalogue.h"
#include "assets/loader.h"
#include "assets/packed_reader.h"
#include "assets/scene_source.h"
#include "assets/template.h"
#include "data/files.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "object/guard.h"
#include "object/type.h"
#include "scene/object_tree.h"

TYPE(Template, "Vantor.Engine.Template") {}
TYPE(SceneSource, "Vantor.Engine.SceneSource") {}

std::vector<std::unique_ptr<SceneObject>> SceneSource::Build() const {
  return PackedReader(Path, Held).BuildScene(*Data);
}

namespace {
const AssetFormat s_templates = AssetFormat::For<Template>([](PackedData& data) {
  return [path = data.Path, node = std::make_shared<Node>(Node::Unpack(data.Content))](Template& asset,
                                                                                       const HeldAssets& held) {
    asset.SetRoot(PackedReader(path, held).Build(*node, asset.Name()));
  };
});
const AssetFormat s_sources = AssetFormat::For<SceneSource>([](PackedData& data) {
  return [path = data.Path, node = std::make_shared<Node>(Node::Unpack(data.Content))](SceneSource& asset,
                                                                                       const HeldAssets& held) {
    asset.Path = path;
    asset.Data = node;
    asset.Held = held;
  };
});

struct OpenScene {
  Scene Opened;
  Request<Scene> Load;
};
std::vector<OpenScene> s_open;  // those that were loaded

struct Unloading {
  Scene Going;
  Promise<> Done;
};
std::vector<Unloading> s_unloading;

int BuildIndexOf(const std::string& path) {
  const std::vector<std::string>& scenes = Catalogue::Get()->Scenes();
  const auto found = std::find(scenes.begin(), scenes.end(), path);
  return found == scenes.end() ? -1 : int(found - scenes.begin());
}

Scene Open(const SceneSource& source, SceneMode mode) {
  auto roots = source.Build();
  const std::vector<Scene> others = mode == SceneMode::Replace ? Scenes::All() : std::vector<Scene>();
  const Scene opened = ObjectTree::Open(source.Name(), BuildIndexOf(source.Path));
  for (const Scene& other : others) ObjectTree::Close(other);  // the newest becomes the active one
  ObjectTree::Plant(opened, std::move(roots));
  ObjectTree::Finish(opened);
  Guarded({}, [&] { Arrival::Told({opened.Roots(), source.Held}); });
  return opened;
}

Request<Scene> BeginLoad(std::string_view key, SceneMode mode, int priority) {
  const Promise<Scene> promise;
  const Request<Scene> request = promise.Get();
  const auto opened = std::make_shared<Scene>();
  const detail::PendingLoad pending =
      detail::BeginLoad(key, WantedAsset::Of<SceneSource>(), priority,
                        [promise, request, opened, mode](const Handle<Asset>& asset, std::exception_ptr error) {
                          if (error) return promise.Fail(error);
                          *opened = Open(*asset.As<SceneSource>(), mode);
                          s_open.push_back({*opened, request});
                          if (!request.IsValid()) Scenes::Unload(*opened);  // released by what woke there
                          promise.Succeed(*opened);
                        });
  promise.WhenReleased([pending, opened] {
    pending.Cancel();
    if (*opened) Scenes::Unload(*opened);
  });
  promise.WhenWaited([] { throw InvalidOperationError("A scene cannot be waited for inside a call"); });
  return request;
}

std::string PathOfScene(std::string_view name) {
  const Catalogue* catalogue = Catalogue::Get();
  if (catalogue)
    for (const std::string& path : catalogue->Scenes())
      if (path == name || (path.ends_with(name) && path[path.size() - name.size() - 1] == '/')) return path;
  return std::string(name);
}

const Catalogue& NeedCatalogue() {
  if (const Catalogue* catalogue = Catalogue::Get()) return *catalogue;
  throw InvalidOperationError("There are no assets in " + Files::Path(Folder::Packaged) +
                              " that this program can read: build the target \"data\"");
}

void CloseUnloading() {
  while (!s_unloading.empty()) {
    const std::vector<Unloading> going = std::exchange(s_unloading, {});
    for (const Unloading& one : going) {
      ObjectTree::Close(one.Going);
      one.Done.Succeed();
    }
  }
  for (const OpenScene& one : std::vector(s_open))
    if (!one.Opened) one.Load.Release();
  std::erase_if(s_open, [](const OpenScene& one) { return !one.Opened; });
}

struct UnloadEntry {};
const EngineEntry s_sceneLoadingEntry(typeid(Phases::Destruction), EngineOrder::CloseScenes, typeid(UnloadEntry),
                                      &CloseUnloading);
const EngineEntry s_last(typeid(Phases::EndOfFrame), EngineOrder::CloseLastScenes, typeid(UnloadEntry),
                         &CloseUnloading);
const EnginePart s_sceneLoadingPart(
    PartOrder::SceneLoads, [] {}, [] { s_open.clear(), s_unloading.clear(); });
}  // namespace

namespace Scenes {
void LoadNow(std::string_view name, SceneMode mode) {
  const Catalogue& catalogue = NeedCatalogue();
  const std::string path = PathOfScene(name);
  StoredAsset* source = catalogue.Find(path, WantedAsset::Of<SceneSource>());
  if (!source) throw ArgumentError("name", "There is no scene " + std::string(name));
  const Handle<Asset> untilItStands = Loader::LoadNow(*source);
  BeginLoad(path, mode, Loader::AtOnce);
}

void LoadNow(int buildIndex, SceneMode mode) {
  const std::vector<std::string>& scenes = NeedCatalogue().Scenes();
  if (buildIndex < 0 || size_t(buildIndex) >= scenes.size()) throw RangeError("buildIndex", "There is no such scene");
  LoadNow(scenes[size_t(buildIndex)], mode);
}

Request<Scene> Load(std::string_view name, SceneMode mode, int priority) {
  return name.empty() ? Request<Scene>() : BeginLoad(PathOfScene(name), mode, priority);
}

Request<Scene> LoadByKey(std::string_view key, int priority) {
  return key.empty() ? Request<Scene>() : BeginLoad(key, SceneMode::Add, priority);
}

Request<> Unload(Scene scene) {
  const Promise<> promise;
  const Request<> request = promise.Get();
  const bool isGoing =
      std::any_of(s_unloading.begin(), s_unloading.end(), [&](auto& one) { return one.Going == scene; });
  if (!scene || isGoing) {
    promise.Succeed();
    request.Wait();  // finished from the start
  } else {
    s_unloading.push_back({scene, promise});
  }
  return request;
}

Request<> Unload(std::string_view name) {
  for (const Scene& scene : All())
    if (scene.Name() == name) return Unload(scene);
  return Unload(Scene());
}
}  // namespace Scenes
