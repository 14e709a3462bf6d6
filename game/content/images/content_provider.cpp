#include "game/content/images/content_provider.h"

#include <algorithm>

#include "data/files.h"
#include "data/text.h"
#include "game/core/scene/pictures.h"
#include "game/core/services/free_later.h"
#include "game/telemetry/vantor_telemetry.h"
#include "net/url.h"

ContentProvider::ContentProvider(std::string cachePath) : _cachePath(std::move(cachePath)) {
  if (_cachePath.empty()) _cachePath = Files::Path(Folder::Persistent) + "/images";
}

void ContentProvider::Download(const std::string& uri, std::function<void()> callback,
                               std::optional<CleanupCacheRequestInfo> cleanup) {
  if (cleanup) {
    cleanup->Uri = uri;
    QueueCachedAssetsCleanup(*cleanup);
  }
  for (const std::unique_ptr<CachedDownloadRequest>& one : _requests) {
    if (one->RemoteUri() != uri) continue;  // else it is on its way already
    if (!callback) return;
    const auto then = [callback] { callback(); };
    one->Completed.Add(this, then);
    one->Failed.Add(this, then);
    return;
  }
  CachedDownloadRequest& request = *_requests.emplace_back(std::make_unique<CachedDownloadRequest>(uri, _cachePath));
  const auto end = [this, callback](const CachedDownloadRequest& ended) {
    Forget(ended);
    if (callback) callback();
  };
  request.Completed.Add(this, [this, end](CachedDownloadRequest& completed) {
    _pathsByUri[completed.RemoteUri()] = completed.LocalPath();
    end(completed);
    DownloadCompleted(completed);
  });
  request.Failed.Add(this, [this, end](CachedDownloadRequest& failed) {
    OnDownloadFailed(failed);
    end(failed);
    DownloadFailed(failed);
  });
  request.Send();
}

void ContentProvider::OnDownloadFailed(const CachedDownloadRequest& request) {
  if (!request.IsDiskError()) {
    VantorTelemetry::LogDebug("VantorNetworkHubImageDownloadFailed",
                              {{"Error", request.Error()},
                               {"ErrorCode", std::to_string(request.ResponseCode())},
                               {"Filename", request.RemoteUri()}});
  } else if (!std::exchange(_hasReportedFullDisk, true)) {
    VantorTelemetry::LogDebug("VantorNetworkHubImageDiskWriteFail",
                              {{"Error", "DiskFull"}, {"Filename", request.RemoteUri()}});
  }
}

void ContentProvider::Forget(const CachedDownloadRequest& request) {
  const auto known = std::find_if(_requests.begin(), _requests.end(), [&](auto& one) { return one.get() == &request; });
  FreeLater(std::move(*known));  // it is still telling
  _requests.erase(known);
  CleanUp();
}

void ContentProvider::QueueCachedAssetsCleanup(const CleanupCacheRequestInfo& request) {
  if (!request.Uri.empty()) {
    _cachedAssets.insert(CachedDownloadRequest::ToLocalPath(_cachePath, request.Uri));
    return;
  }
  ++_cleanupRequestsCount;
  const std::string folder = request.BaseUri.substr(0, request.BaseUri.rfind('/') + 1);
  const std::string inside = Url::Parse(folder) ? CachedDownloadRequest::ToLocalPath(_cachePath, folder + "_") : "";
  if (!inside.empty()) _cleanedFolders.insert(inside.substr(0, inside.rfind('/') + 1));
  CleanUp();
}

// What this run has shown may be shown again.
void ContentProvider::CleanUp() {
  const bool isKnown = _cleanupRequestsRequired > 0 && _cleanupRequestsCount >= _cleanupRequestsRequired;
  if (!isKnown || !_requests.empty() || std::exchange(_hasCleanedUp, true)) return;
  for (const auto& [uri, path] : _pathsByUri) _cachedAssets.insert(path);
  for (const std::string& folder : _cleanedFolders)
    for (const std::string& file : Files::List(folder))
      if (!_cachedAssets.contains(folder + file)) Files::DeleteAsync(folder + file);
}

Request<Handle<Texture>> ContentProvider::GetTextureForUri(const std::string& uri) const {
  if (uri.empty()) throw ArgumentError("uri");
  return GetTextureForRemoteUri(uri);
}

Request<Handle<Texture>> ContentProvider::GetTextureForRemoteUri(const std::string& uri) const {
  const std::string path = LocalPath(uri);
  if (!path.empty()) {
    const Request<Handle<Texture>> load = LoadTexture(path);
    load.Completed().Add(this, [path](const Request<>& loaded) {
      if (!loaded.As<Handle<Texture>>().Result()) Files::Delete(path);  // no picture: the next run fetches it anew
    });
    return load;
  }
  const Promise<Handle<Texture>> none;
  const Request<Handle<Texture>> request = none.Get();
  none.Succeed({});
  return request;
}

Request<Handle<Texture>> ContentProvider::LoadTexture(const std::string& filePath) {
  const bool isMask = Upper(filePath).find("MASK") != std::string::npos;
  return Pictures::Load(Files::ReadAsync(filePath), filePath.substr(filePath.rfind('/') + 1), isMask);
}

bool ContentProvider::IsAssetAvailable(const std::string& uri) const {
  const std::string path = LocalPath(uri);
  return !path.empty() && Files::Exists(path);
}

std::string ContentProvider::LocalPath(const std::string& uri) const {
  const auto known = _pathsByUri.find(uri);
  return known == _pathsByUri.end() ? "" : known->second;
}
