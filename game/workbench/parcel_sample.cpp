#include <map>

#include "assets/template.h"
#include "game/content/downloads/asset_bundle_info.h"
#include "game/content/downloads/asset_downloader.h"
#include "game/content/downloads/asset_files.h"
#include "game/content/downloads/asset_locator.h"
#include "game/content/downloads/content_layout.h"
#include "game/content/downloads/manifest_manager.h"
#include "game/content/downloads/progress_bar.h"
#include "object/type.h"
#include "render/renderer.h"
#include "video/video_player.h"

// For trying downloads by hand: a toy, a picture and a film, each with its bar. A tap on a mat fetches what belongs
// there, another one takes it away; "All" fetches whatever is unfinished or out of date.
class ParcelSample : public Component {
  DESCRIBED;

 public:
  void Tap(const std::string& name);  // below "Parcels" in DLCStructure, and of the mat
  void All();

 protected:
  void OnStart() override;
  void OnUpdate() override;

 private:
  struct Parcel {
    std::string Path;
    float Progress = 0;
    std::string Failure;
    Ref<AssetBundle> Bundle;
    Ref<SceneObject> Shown;
  };
  void OnListed();
  void FetchAll();
  void Fetch(std::vector<std::string> paths);
  void OnFetched(const AssetDownloadRequest& request);
  void Show(const std::string& name, Parcel& parcel);
  static void Hide(Parcel& parcel);

  std::map<std::string, Parcel> _parcels;
  bool _isAllWanted = false;
};

TYPE(ParcelSample, "Vantor.Downloads.ParcelSample") {
  type.Base<Component>();
  type.Method("Tap", &ParcelSample::Tap);
  type.Method("All", &ParcelSample::All);
}

void ParcelSample::OnStart() {
  FileManager::Load();
  ManifestManager::Instance().Initialized.Add(this, &ParcelSample::OnListed);
  ManifestManager::Instance().InitializeManifest();
}

void ParcelSample::OnListed() {
  for (const char* name : {"Toy", "Picture", "Film"}) {
    Parcel& parcel = _parcels[name];
    parcel.Path = AssetLocator::GetBundlePath(FileManager::GetPath(std::string("Parcels.") + name));
    if (!parcel.Shown) Show(name, parcel);
    if (!parcel.Shown) parcel.Progress = AssetBundleInfo(AssetFiles::WorkingPath(parcel.Path)).Share();
  }
  if (std::exchange(_isAllWanted, false)) FetchAll();
}

void ParcelSample::Tap(const std::string& name) {
  const auto known = _parcels.find(name);
  if (known == _parcels.end() || AssetDownloader::Instance().GetRequest(known->second.Path)) return;
  Parcel& parcel = known->second;
  if (!AssetFiles::Exists(parcel.Path)) return Fetch({parcel.Path});
  Hide(parcel);
  parcel.Progress = 0;
  ManifestManager::Instance().Remove(parcel.Path);
}

void ParcelSample::All() {
  ManifestManager& manifests = ManifestManager::Instance();
  if (!manifests.IsInitialized()) return;
  if (manifests.IsInitializing()) return FetchAll();
  _isAllWanted = true;  // once we know what the server has by now
  manifests.InitializeManifest();
}

void ParcelSample::FetchAll() {
  const ManifestManager& manifests = ManifestManager::Instance();
  std::vector<std::string> paths = manifests.GetActiveDownloads();
  const std::vector<std::string> outdated = manifests.GetOutdatedFiles();
  paths.insert(paths.end(), outdated.begin(), outdated.end());
  Fetch(std::move(paths));
}

void ParcelSample::Fetch(std::vector<std::string> paths) {
  const std::shared_ptr<BulkRequest> list = ManifestManager::Instance().UpdateFiles(std::move(paths));
  if (!list) return;
  list->FileStartDownload.Add(
      this, [this](AssetDownloadRequest& file) { file.Completed.Add(this, &ParcelSample::OnFetched); });
}

void ParcelSample::OnFetched(const AssetDownloadRequest& request) {
  for (auto& [name, parcel] : _parcels) {
    if (parcel.Path != request.RelativePath()) continue;
    const bool isGood = request.FailReason() == FailReason::None;
    parcel.Failure = isGood ? "" : ErrorMessages::GetDownloadFailureErrorMessage(request.FailReason());
    if (!isGood) continue;
    Hide(parcel);  // an older one
    Show(name, parcel);
  }
}

void ParcelSample::Show(const std::string& name, Parcel& parcel) {
  parcel.Bundle = DownloadedContent::GetBundle(parcel.Path);
  const Handle<Template> content = parcel.Bundle ? parcel.Bundle->Load<Template>(name) : nullptr;
  if (!content) return;
  parcel.Progress = 1;
  parcel.Shown = Copy(content->Root(), {.Parent = OwnObject().Find(name)});
  if (const Ref<VideoPlayer> player = parcel.Shown->GetBelow<VideoPlayer>()) {
    player->ShowOnRenderer(player->GetComponent<Renderer>(), "_MainTex");
    player->Play();
  }
}

void ParcelSample::Hide(Parcel& parcel) {
  if (parcel.Shown) DestroyNow(*parcel.Shown);
  if (parcel.Bundle) parcel.Bundle->Unload(true);
}

void ParcelSample::OnUpdate() {
  for (auto& [name, parcel] : _parcels) {
    const auto request = AssetDownloader::Instance().GetRequest(parcel.Path);
    if (request) parcel.Progress = std::max(parcel.Progress, request->Progress());
    std::string text = name + " " + std::to_string(int(100 * parcel.Progress)) + " %";
    if (!request && !parcel.Failure.empty()) text += ": " + parcel.Failure;
    OwnObject().Find(name)->GetComponent<ProgressBar>()->Draw(parcel.Progress, text);
  }
}
