/*
 * Keeps two lists side by side, what the server offers and what this device has asked for, and
 * compares their hashes to find what to fetch. LoadManifests fills both and sets _isInitialized;
 * before that UpdateFiles and Remove throw. UpdateFiles marks files as downloading and starts one
 * bulk request for them, and OnRequestEnded notes how a file ended. Each of these changes is saved
 * at once.
 */
#include "game/content/downloads/manifest_manager.h"

#include <algorithm>

#include "game/content/downloads/asset_downloader.h"
#include "game/content/downloads/asset_files.h"
#include "game/content/downloads/asset_locator.h"
#include "game/platform/network/internet_reachability.h"
#include "game/telemetry/vantor_telemetry.h"
#include "loop/tasks.h"
#include "object/type.h"

TYPE(ManifestManager, "Vantor.Downloads.ManifestManager") { type.Base<Component>(); }

namespace {
std::string ManifestPath(const char* name) { return AssetFiles::PersistentAssets.RelativeToAbsolutePath(name); }

// Long ones take longer than a frame may.
Request<std::shared_ptr<Manifest>> LoadManifest(const char* name) {
  // The path is worked out before the work moves to another thread. A missing file gives an empty
  // manifest and no error.
  return RunInBackground([path = ManifestPath(name)] {
    return std::make_shared<Manifest>(Manifest::FromJson(Files::ReadText(path).value_or("")));
  });
}

bool IsFileForCurrentPlatform(std::string_view path) {
  // What is no bundle passes on each platform.
  return !AssetLocator::IsBundle(path) || AssetLocator::BundleIsForCurrentPlatform(path);
}
}  // namespace

void ManifestManager::InitializeManifest() {
  // The old value is read as the flag is set, so a second call during a load starts no second
  // routine.
  if (!std::exchange(_isInitializing, true)) StartRoutine(LoadManifests());
}

Routine ManifestManager::LoadManifests() {
  const bool isFirst = !_isInitialized;
  if (isFirst) {  // later the file is never ahead of us
    const auto local = LoadManifest(AssetFiles::LocalManifest);
    co_await local;
    if (local.Result()) _localManifest = *local.Result();
  }

  const bool isOnline = VantorInternetReachability::Instance().IsInternetReachable();
  if (isOnline) {
    const auto request = AssetDownloader::Instance().Download(AssetFiles::ServerManifest);
    co_await request->Ended();
    // A server that answered with a refusal is there; only silence is reported.
    if (request->FailReason() != FailReason::None && !request->HasServerAnswered())
      VantorTelemetry::LogEvent("ServerNotAvailable", {{"RemoteHost", AssetDownloaderConfiguration::RemoteHost()},
                                                       {"RemoteUri", request->RemoteUri()}});
  } else {
    VantorTelemetry::LogEvent("InternetNotAvailable");
  }
  // Read whether or not the download came, so that a copy from earlier still serves.
  const auto server = LoadManifest(AssetFiles::ServerManifest);
  co_await server;
  // The old list goes with its last owner, so a reference from ServerManifest() should not be kept
  // across a reload.
  if (server.Result()) _serverManifest = server.Result();
  if (!Files::Exists(ManifestPath(AssetFiles::ServerManifest))) VantorTelemetry::LogEvent("ServerManifestMissing");
  _isInitialized = true;
  // Offline on the first load this is true and true: the flag stays up, and InitializeManifest
  // starts nothing more. In the other cases it goes down and a reload is possible. Both flags are
  // set before the event, so a listener may call UpdateFiles at once.
  _isInitializing = isFirst && !isOnline;
  Initialized();
}

RoutineWait ManifestManager::ServerListed() const {
  // This also ends if the manager is gone or no load was started. During a reload it ends at once,
  // with the earlier list.
  return Until([self = Ref(this)] { return !self || self->_isInitialized || !self->_isInitializing; });
}

std::vector<std::string> ManifestManager::GetOutdatedFiles() const {
  std::vector<std::string> paths;
  for (const auto& [path, data] : _localManifest.Files) {
    const ManifestData* served = _serverManifest->Find(path);
    // A file the server does not list counts as current, since nothing could replace it. Local
    // "a1" against served "b2" is outdated; with equal hashes a file is outdated only if it
    // neither exists nor is on its way.
    const bool isCurrent = !served || ((data.Exists || data.Downloading) && data.Hash == served->Hash);
    if (!isCurrent && IsFileForCurrentPlatform(path)) paths.push_back(path);
  }
  return paths;
}

std::vector<std::string> ManifestManager::GetActiveDownloads() const {
  std::vector<std::string> paths;
  for (const auto& [path, data] : _localManifest.Files)
    if (data.Downloading && !data.Exists && IsFileForCurrentPlatform(path)) paths.push_back(path);
  return paths;
}

int ManifestManager::ActiveDownloadCount() const {
  // Files for other platforms count here, unlike in GetActiveDownloads.
  return int(std::ranges::count_if(_localManifest.Files, [](const auto& file) { return file.second.Downloading; }));
}

float ManifestManager::UpdateProgress() const {
  if (!_list) return 0;
  return _list->IsComplete() ? 1 : _list->Progress();
}

RoutineWait ManifestManager::WaitForFileSynchronization() const {
  return Until([self = Ref(this)] { return !self || (self->_isInitialized && !self->IsUpdating()); });
}

std::shared_ptr<BulkRequest> ManifestManager::UpdateFiles(std::vector<std::string> paths,
                                                          const StartHandler& onFileStartDownload) {
  RequireInitialized();
  // Listeners hear DownloadComplete before this returns, and _list keeps the earlier request.
  if (paths.empty()) {
    DownloadComplete();
    return {};
  }
  // try_emplace leaves a known entry's hash alone, so a file with an older one stays outdated if
  // the app ends midway. Paths the server does not list are not entered, but are still requested.
  for (const std::string& path : paths)
    if (const ManifestData* served = _serverManifest->Find(path))
      _localManifest.Files.try_emplace(path, ManifestData{served->Hash, served->Date}).first->second.Downloading = true;
  Save();  // a kill from now on is a download to go on with
  _list = BulkRequest::CreateOrGetRequest("ManifestManagerBulkRequest", paths);
  _list->AbortOnChildRequestFailed = false;
  // The handlers are in place before StartDownload, so that even an early end is heard.
  _list->Failed.Add(this, &ManifestManager::OnListFailed);
  _list->Completed.Add(this, &ManifestManager::OnListCompleted);
  if (onFileStartDownload) _list->FileStartDownload.Add(onFileStartDownload);
  _list->StartDownload();
  return _list;
}

void ManifestManager::OnListFailed(AssetDownloadRequest& list) {
  if (const auto file = list.GetFailingRequest())
    VantorTelemetry::LogEvent("ServerMissingFile", {{"RemoteUri", file->RemoteUri()}});
}

void ManifestManager::RequireInitialized() const {
  if (!_isInitialized) throw InvalidOperationError("Nobody knows yet what is here");  // and would forget all of it
}

void ManifestManager::OnRequestEnded(const AssetDownloadRequest& request) {
  const auto local = _localManifest.Files.find(request.RelativePath());
  const ManifestData* served = _serverManifest->Find(request.RelativePath());
  if (local == _localManifest.Files.end()) return;
  ManifestData& data = local->second;
  // After a failure the old hash stays, and an older version goes on being outdated.
  if (request.FailReason() == FailReason::None && served) {
    data.Hash = served->Hash;
    data.Date = served->Date;
  }
  data.Downloading = false;
  // The disk is asked, since a failed update may leave the older version in place.
  data.Exists = AssetFiles::Exists(request.RelativePath());
  Save();
}

void ManifestManager::Remove(const std::string& path) {
  RequireInitialized();
  // Without its entry the path is not in GetOutdatedFiles, so UpdateAllOutdated does not bring it
  // back.
  _localManifest.Files.erase(path);
  Files::DeleteAsync(AssetFiles::PersistentAssets.RelativeToAbsolutePath(path));
  Files::DeleteAsync(AssetFiles::WorkingPath(path));
  Save();
}

void ManifestManager::Save() {
  // The text is made before the write goes off, so later changes cannot get into it halfway.
  const std::string text = _localManifest.ToJson();
  Files::WriteAsync(ManifestPath(AssetFiles::LocalManifest), Bytes(text.begin(), text.end()));
}
