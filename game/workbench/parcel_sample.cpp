#include <map>

#include "assets/template.h"
#include "canvas/canvas_rect.h"
#include "canvas/label.h"
#include "game/content/downloads/asset_bundle_info.h"
#include "game/content/downloads/asset_downloader.h"
#include "game/content/downloads/asset_files.h"
#include "game/content/downloads/asset_locator.h"
#include "game/content/downloads/bundle_location.h"
#include "game/content/downloads/content_layout.h"
#include "game/content/downloads/manifest_manager.h"
#include "game/content/downloads/progress_bar.h"
#include "game/touch/pointer_trigger.h"
#include "game/visuals/sprites/vantor_sprite.h"
#include "object/type.h"
#include "render/renderer.h"
#include "video/video_player.h"

// For trying downloads by hand: a mat and a bar for each parcel that the tables name. A tap on a mat fetches what
// belongs there, another one takes it away; "All" fetches whatever is unfinished or out of date.
class ParcelSample : public Component {
  DESCRIBED;

 public:
  void Tap(const std::string& name);  // below "Parcels" in DLCStructure, and of the mat
  void All();
  void SwitchLocation();  // where bundles come from: the server, or a folder of this machine

 protected:
  void OnStart() override;
  void OnUpdate() override;

 private:
  struct Parcel {
    std::string Path, Failure;
    int64_t Size = 0;    // kilobytes on the server; 0: unknown
    bool IsNew = false;  // the server has another one than this device
    float Progress = 0;
    Ref<AssetBundle> Bundle;
    Ref<SceneObject> Mat, Shown;
  };
  void AddMats();
  void PlaceMats();
  void ShowLocation();
  void OnListed();
  void Ask(const std::string& name);
  Routine FetchAll();
  void OnStarted(AssetDownloadRequest& file);
  void OnFetched(AssetDownloadRequest& file);
  void Show(const std::string& name);
  void Await(const std::string& name, const Request<Handle<Texture>>& picture);
  void ShowBundle(const std::string& name, const std::string& file);
  void ShowPicture(const std::string& name, const Handle<Texture>& picture);
  static void Hide(Parcel& parcel);
  static void ShowUnfinished(Parcel& parcel);
  void CountBundles();

  Handle<Template> _mat;
  Handle<Texture> _noneYet;  // in place of a picture that the server does not have
  Ref<SceneObject> _location;
  std::map<std::string, Parcel> _parcels;
  size_t _bundleCount = 0;
  bool _isAllWanted = false;
};

TYPE(ParcelSample, "Vantor.Downloads.ParcelSample") {
  type.Base<Component>();
  type.Field("Mat", &ParcelSample::_mat);
  type.Field("NoneYet", &ParcelSample::_noneYet);
  type.Field("Location", &ParcelSample::_location);
  type.Method("Tap", &ParcelSample::Tap);
  type.Method("All", &ParcelSample::All);
  type.Method("SwitchLocation", &ParcelSample::SwitchLocation);
}

namespace {
bool IsPicture(const std::string& path) { return KindOfFile(path) == RequestKind::Texture; }

// Of this machine, and not from the server.
bool IsOfFolder(const std::string& path) {
  return AssetDownloaderPlayerSettings::Get() == BundleLocation::Config && !IsPicture(path);
}
}  // namespace

void ParcelSample::OnStart() {
  FileManager::Load();
  ShowLocation();
  ManifestManager::Instance().Initialized.Add(this, &ParcelSample::OnListed);
  ManifestManager::Instance().InitializeManifest();
}

// The server's tables may come at any time, and name more.
void ParcelSample::AddMats() {
  constexpr std::string_view Parcels = "Parcels.";
  const size_t known = _parcels.size();
  for (const std::string& key : FileManager::GetContentKeys()) {
    if (!key.starts_with(Parcels)) continue;
    const std::string name = key.substr(Parcels.size()), path = FileManager::GetPath(key);
    if (path.empty() || _parcels.contains(name)) continue;
    Parcel& parcel = _parcels[name];
    parcel.Path = IsPicture(path) ? AssetDownloader::GetLocalizedBundleName(path) : AssetLocator::GetBundlePath(path);
    SceneObject& mat = Copy(_mat->Root(), {.Parent = OwnObject()});
    mat.SetName(name);
    mat.GetComponent<PointerTrigger>()->Clicked.Add(this, [this, name] { Tap(name); });
    parcel.Mat = mat;
    if (ManifestManager::Instance().IsInitialized()) Ask(name);
  }
  if (_parcels.size() > known) PlaceMats();
}

void ParcelSample::PlaceMats() {
  constexpr float Widest = 0.8f, Room = 3, Edge = 0.02f, MatWidth = 0.65f;
  const float count = float(_parcels.size()), step = std::min(Widest, Room / count), width = (1 - 2 * Edge) / count;
  float place = 0;
  for (const auto& [name, parcel] : _parcels) {
    parcel.Mat->SetLocalScale(Vec3(std::min(1.0f, step / MatWidth)));
    parcel.Mat->SetLocalPosition({step * (place - (count - 1) / 2), 0.005f, 0});
    parcel.Mat->GetComponent<ProgressBar>()->SetPlace({Edge + width * place, 0.04f}, width - Edge / 2);
    ++place;
  }
}

void ParcelSample::ShowLocation() {
  constexpr const char* Names[] = {"Server", "Config", "Ask"};
  const auto place = [](AssetDownloaderEditorAnchor low, AssetDownloaderEditorAnchor high) {
    const int anchor = int(AssetDownloaderConfiguration::ButtonAnchor());
    return anchor & int(high) ? 1 : anchor & int(low) ? 0 : 0.5f;
  };
  using enum AssetDownloaderEditorAnchor;
  const Vec2 corner(place(Left, Right), place(Bottom, Top));
  CanvasRect& rect = CanvasRect::Of(*_location);
  rect.SetAnchorMin(corner);
  rect.SetAnchorMax(corner);
  rect.SetPivot(corner);
  rect.SetAnchoredPosition({0, 0});
  _location->SetActive(AssetDownloaderConfiguration::ShowButton());
  _location->GetBelow<Label>()->SetText("Bundles: " + std::string(Names[int(AssetDownloaderPlayerSettings::Get())]));
}

void ParcelSample::SwitchLocation() {
  const bool isServer = AssetDownloaderPlayerSettings::Get() == BundleLocation::Server;
  AssetDownloaderPlayerSettings::Set(isServer ? BundleLocation::Config : BundleLocation::Server);
  ShowLocation();
  for (auto& [name, parcel] : _parcels) {
    if (IsPicture(parcel.Path)) continue;
    Hide(parcel);
    Ask(name);
  }
}

void ParcelSample::OnListed() {
  AddMats();
  for (auto& [name, parcel] : _parcels) Ask(name);
  CountBundles();
  if (std::exchange(_isAllWanted, false)) StartRoutine(FetchAll());
}

void ParcelSample::Ask(const std::string& name) {
  Parcel& parcel = _parcels[name];
  if (!parcel.Shown && !IsOfFolder(parcel.Path) && AssetFiles::Exists(parcel.Path)) Show(name);
  ShowUnfinished(parcel);
  const auto request = AssetDownloadRequest::CreateRequest(parcel.Path);
  request->RequestContentLength().Completed().Add(this, [this, name](const Request<>& answer) {
    _parcels[name].Size = (answer.As<std::optional<int64_t>>().Result().value_or(0) + 1023) / 1024;
  });
  request->ValidateUpToDate().Completed().Add(this, [this, name](const Request<>& answer) {
    _parcels[name].IsNew = answer.As<bool>().Result() && AssetFiles::Exists(_parcels[name].Path);
  });
}

void ParcelSample::Tap(const std::string& name) {
  const auto known = _parcels.find(name);
  if (known == _parcels.end() || AssetDownloader::Instance().GetRequest(known->second.Path)) return;
  Parcel& parcel = known->second;
  ManifestManager& manifests = ManifestManager::Instance();
  if (IsOfFolder(parcel.Path)) {
    constexpr std::string_view Scheme = "file://";
    if (parcel.Shown) return Hide(parcel);
    ShowBundle(name, EditorUtils::GetBundleUrl(parcel.Path).substr(Scheme.size()));
    if (!parcel.Shown) parcel.Failure = "it is not in the folder";
    return;
  }
  if (!manifests.IsInitialized() || AssetFiles::StreamingAssets.Exists(parcel.Path)) return;  // that one stays
  if (!AssetFiles::Exists(parcel.Path)) {
    manifests.UpdateFile(parcel.Path, {this, &ParcelSample::OnStarted});
    return;
  }
  Hide(parcel);
  manifests.Remove(parcel.Path);
  CountBundles();
}

void ParcelSample::All() {
  ManifestManager& manifests = ManifestManager::Instance();
  if (!manifests.IsInitialized()) return;
  if (manifests.IsInitializing()) return void(StartRoutine(FetchAll()));
  _isAllWanted = true;  // once we know what the server has by now
  manifests.InitializeManifest();
}

// What broke off counts as current as long as it is meant to come.
Routine ParcelSample::FetchAll() {
  ManifestManager& manifests = ManifestManager::Instance();
  manifests.UpdateFiles(manifests.GetActiveDownloads(), {this, &ParcelSample::OnStarted});
  co_await manifests.WaitForFileSynchronization();
  manifests.UpdateAllOutdated({this, &ParcelSample::OnStarted});
}

void ParcelSample::OnStarted(AssetDownloadRequest& file) {
  if (IsPicture(file.RelativePath())) file.SetFallbackTexture(_noneYet);
  file.Completed.Add(this, &ParcelSample::OnFetched);
}

void ParcelSample::OnFetched(AssetDownloadRequest& file) {
  CountBundles();
  for (auto& [name, parcel] : _parcels) {
    if (parcel.Path != file.RelativePath()) continue;
    const bool isGood = file.FailReason() == FailReason::None;
    parcel.Failure = isGood ? "" : ErrorMessages::GetDownloadFailureErrorMessage(file.FailReason());
    if (!isGood) {
      ShowUnfinished(parcel);
      continue;
    }
    parcel.IsNew = false;
    IsPicture(parcel.Path) ? Await(name, DownloadedContent::GetTexture(file)) : Show(name);
  }
}

void ParcelSample::Show(const std::string& name) {
  const std::string& path = _parcels[name].Path;
  if (!IsPicture(path)) return ShowBundle(name, AssetFiles::GetLocalPath(path));
  Await(name, DownloadedContent::GetTexture(path));
}

void ParcelSample::Await(const std::string& name, const Request<Handle<Texture>>& picture) {
  picture.Completed().Add(
      this, [this, name](const Request<>& load) { ShowPicture(name, load.As<Handle<Texture>>().Result()); });
}

void ParcelSample::ShowUnfinished(Parcel& parcel) {
  if (!parcel.Shown) parcel.Progress = AssetBundleInfo(AssetFiles::WorkingPath(parcel.Path)).Share();
}

void ParcelSample::ShowBundle(const std::string& name, const std::string& file) {
  Parcel& parcel = _parcels[name];
  Hide(parcel);  // an older one
  parcel.Bundle = AssetBundle::Open(file);
  const Handle<Template> content = parcel.Bundle ? parcel.Bundle->Load<Template>(name) : nullptr;
  if (!content) return;
  parcel.Progress = 1;
  if (const auto atlas = AssetBundleExtensions::LoadAtlasData(*parcel.Bundle, name)) {
    parcel.Shown = SceneObject::Create(name, parcel.Mat);
    parcel.Shown->SetLocalPosition({0, 0.3f, 0});
    VantorSprite& sprite = parcel.Shown->AddComponent<VantorSprite>();
    sprite.SwitchCollection(content);
    sprite.SwitchSprite(atlas->Sprites.front());
    return;
  }
  parcel.Shown = Copy(content->Root(), {.Parent = parcel.Mat});
  if (const Ref<VideoPlayer> player = parcel.Shown->GetBelow<VideoPlayer>()) {
    player->ShowOnRenderer(player->GetComponent<Renderer>(), "_MainTex");
    player->Play();
  }
}

void ParcelSample::ShowPicture(const std::string& name, const Handle<Texture>& picture) {
  constexpr float Width = 0.56f;
  Parcel& parcel = _parcels[name];
  Hide(parcel);
  if (!picture) return;
  parcel.Progress = 1;
  parcel.Shown = SceneObject::Create(name, parcel.Mat);
  parcel.Shown->SetLocalPosition({0, 0.3f, 0});
  parcel.Shown->AddComponent<SpriteRenderer>().SetPicture(
      Sprite::Make(picture, {0.5f, 0.5f}, float(picture->Width()) / Width));
}

void ParcelSample::Hide(Parcel& parcel) {
  if (parcel.Shown) DestroyNow(*parcel.Shown);
  if (parcel.Bundle) parcel.Bundle->Unload(true);
  parcel.Progress = 0;
  parcel.Failure.clear();
}

void ParcelSample::CountBundles() {
  _bundleCount = AssetFiles::PersistentAssets.GetFileListing("Bundles", "*.bundle", true).size();
}

void ParcelSample::OnUpdate() {
  AddMats();
  for (auto& [name, parcel] : _parcels) {
    const auto request = AssetDownloader::Instance().GetRequest(parcel.Path);
    if (request) parcel.Progress = std::max(parcel.Progress, request->Progress());
    std::string text = name + " " + std::to_string(int(100 * parcel.Progress)) + " %";
    if (request) {
      text += ", " + std::to_string(int(request->EstimatedSpeed())) + " KB/s";
    } else if (!parcel.Failure.empty()) {
      text += ": " + parcel.Failure;
    } else if (!parcel.Shown && parcel.Size > 0) {
      text += " of " + std::to_string(parcel.Size) + " KB";
    }
    if (parcel.IsNew && !request) text += ", new";
    parcel.Mat->GetComponent<ProgressBar>()->Draw(parcel.Progress, text);
  }
  OwnObject().Find("All")->GetComponent<ProgressBar>()->Draw(
      ManifestManager::Instance().UpdateProgress(), "All. Bundles that are here: " + std::to_string(_bundleCount));
}
