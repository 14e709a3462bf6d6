#include "tests/screens/packed_game.h"

#include <filesystem>
#include <set>

#include "assets/assets.h"
#include "assets/catalogue.h"
#include "canvas/canvas.h"
#include "data/files.h"
#include "data/preferences.h"
#include "device/app.h"
#include "device/recording_host.h"
#include "game/core/startup/app_initializer.h"
#include "game/interaction/dragdrop/drag_and_droppable.h"
#include "game/persistence/records/record_store.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/ui/flow/flow_manager.h"
#include "input/input.h"
#include "loop/frame_loop.h"
#include "object/log.h"
#include "render/camera.h"
#include "render/screen.h"

namespace fs = std::filesystem;

namespace {
fs::path Data() { return fs::canonical("/proc/self/exe").parent_path() / "data"; }

// The same files under a catalogue that has lost an asset.
std::string DataWithout(const std::string& path, bool isInLostPack) {
  std::string folder = (fs::temp_directory_path() / "data-XXXXXX").string();
  if (!mkdtemp(folder.data())) throw IoError("There is no folder for the data");
  for (const fs::directory_entry& entry : fs::directory_iterator(Data()))
    if (entry.path().filename() != Catalogue::FileName) fs::create_symlink(entry, folder / entry.path().filename());

  const Session session;
  Files::UsePackaged(Data().string());
  std::set<const StoredBundle*> seen;
  std::vector<ListedBundle> bundles;
  ListedBundle lost{{.Name = "lost_scenes_all.bundle"}, "lost_bundle", "VantorAsyncAssetBundleProvider"};
  for (const StoredAsset* asset : Catalogue::Get()->FindAll("", WantedAsset::Of<Asset>())) {
    if (asset->Packed->Path == path) lost.Index.Assets.push_back(*asset->Packed);
    if (!seen.insert(asset->Home).second) continue;
    bundles.push_back({asset->Home->Index, asset->Home->Pack, asset->Home->Provider});
    std::erase_if(bundles.back().Index.Assets, [&](const PackedAsset& packed) { return packed.Path == path; });
  }
  if (lost.Index.Assets.empty()) throw ArgumentError("path", "There is no asset " + path);
  if (isInLostPack) bundles.push_back(std::move(lost));
  Catalogue::Write(folder, bundles, Catalogue::Get()->Scenes());
  return folder;
}

}  // namespace

PackedGame::PackedGame(const PackedGameOptions& options) {
  if (!options.Without.empty()) _changedData = DataWithout(options.Without, options.IsInLostPack);
  Files::UsePackaged(_changedData.empty() ? Data().string() : _changedData);
  _session.emplace();
  Log::Written.Add(&_listener.emplace(), [this](const LogLine& line) {
    if (line.Kind == LogKind::Error || line.Kind == LogKind::Exception) Errors.push_back(line.Text);
  });
  Screen::SetSize(options.Size);
  Screen::IsDrawn = false;
  BuildSettings settings;
  if (!options.StartScene.empty()) settings.Set("start_scene", options.StartScene);
  for (const auto& [name, value] : options.Settings) settings.Set(name, value);
  Host::Use(std::make_unique<RecordingHost>(settings));
  Host::Current().Device->Locale.Fix(options.Locale);
  Host::Current().Device->SafeArea.Fix(options.SafeArea);
  Preferences::Set("FirstLaunch", 0);  // else the first film comes before the map
  Preferences::Set("IsIntroVideoCompleted", 1);
  if (options.BeforeStart) options.BeforeStart();

  InitializationSceneLoader::OpenFirstScene();
  Settle();
}

PackedGame::~PackedGame() {
  _listener.reset();
  _session.reset();
  Screen::IsDrawn = true;
  if (!_changedData.empty()) fs::remove_all(_changedData);
}

void PackedGame::Frames(int count, float seconds) {
  for (int i = 0; i < count; ++i) FrameLoop::RunFrame(seconds);
}

std::string PackedGame::Settle() {
  constexpr int MostFrames = 600;
  for (int i = 0; i < MostFrames && !FlowManager::IsSettled(); ++i) Frames(1);
  return FlowManager::IsSettled() ? FlowManager::Instance().CurrentView()->Key : "";
}

Ref<SceneObject> PackedGame::Find(std::string_view path) {
  Ref<SceneObject> found;
  for (const Ref<CanvasRect>& rect : Scenes::FindAll<CanvasRect>())
    if (const Ref<SceneObject> object = rect->OwnObject().Find(path); object && object->IsActive()) found = object;
  return found;
}

Rect PackedGame::PlaceOf(const CanvasRect& rect) {
  const Ref<Camera> camera = Canvas::Above(rect.OwnObject())->EventCamera();
  const Vec2 low = camera->WorldToScreen(rect.Corners()[0]), high = camera->WorldToScreen(rect.Corners()[2]);
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

SceneObject& PackedGame::Put(const std::string& thing, Vec3 place) {
  const Request<Ref<SceneObject>> made = Assets::Instantiate(thing);
  while (!made.IsDone()) Frames(1);
  if (!made.Result()) throw InvalidOperationError("There is no " + thing);
  const Ref<ObjectProxy> proxy = made.Result()->GetComponent<ObjectProxy>();
  proxy->OwnObject().SetPosition(place);
  proxy->SetIsAutonomous(true);
  proxy->LoadAssets();
  while (!proxy->IsLoaded()) Frames(1);
  if (const auto held = proxy->AssetInstance()->GetComponent<DragAndDroppable>()) held->Cancel();
  proxy->Activate();
  while (!proxy->IsActive()) Frames(1);
  return *proxy->AssetInstance();
}

void PackedGame::Tap(std::string_view path) {
  const Ref<SceneObject> object = Find(path);
  if (!object) throw ArgumentError("path", "There is no " + std::string(path) + " to tap");
  const Rect place = PlaceOf(*object->GetComponent<CanvasRect>());
  TapAt({place.X + place.Width / 2, place.Y + place.Height / 2});
}

void PackedGame::TapAt(Vec2 pixel) {
  for (const DeviceEvent::Kind kind : {DeviceEvent::TouchBegan, DeviceEvent::TouchEnded}) {
    Input::Feed({.Is = kind, .Position = pixel, .Finger = 1});
    Frames(1);
  }
}

void PackedGame::Close() {
  App::Quit();
  Frames(1, 0);
  RecordStore::Finish();
  Files::Finish();
}
