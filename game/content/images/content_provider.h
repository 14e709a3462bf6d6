#pragma once
// ContentProvider: images from the web, each downloaded once and kept as a file.
//
//   _images.Download(uri, [this, uri] { _images.GetTextureForRemoteUri(uri).Completed().Add(this, &Hub::ShowIcon); });
//
// Files are named by the path of the address alone: two hosts with one path share a file. Once a run, those that nobody
// needs any more are deleted: each who keeps some here announces itself, and later names them all.
//
//   _images.RequiresCachedAssetCleanup();
//   ...
//   for (const std::string& uri : uris) _images.QueueCachedAssetsCleanup({.BaseUri = base, .Uri = uri});
//   _images.QueueCachedAssetsCleanup({.BaseUri = base});                 // that was all
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "game/content/images/cached_download_request.h"
#include "render/texture.h"

class ContentProvider : public Object {
 public:
  explicit ContentProvider(std::string cachePath = {});  // "": images/ among the persistent files

  Event<CachedDownloadRequest&> DownloadCompleted, DownloadFailed;

  struct CleanupCacheRequestInfo {
    std::string BaseUri;  // "https://example.org/prod/{0}": only what lies directly in that folder is ever deleted
    std::string Uri{};    // an image that is needed; empty: all have been named
  };

  // The callback comes once, however it ends; inside the call if the image is cached. `cleanup` names the image, too.
  void Download(const std::string& uri, std::function<void()> callback = {},
                std::optional<CleanupCacheRequestInfo> cleanup = {});

  void RequiresCachedAssetCleanup() { ++_cleanupRequestsRequired; }
  void QueueCachedAssetsCleanup(const CleanupCacheRequestInfo& request);

  Request<Handle<Texture>> GetTextureForUri(const std::string& uri) const;        // empty unless downloaded in this run
  Request<Handle<Texture>> GetTextureForRemoteUri(const std::string& uri) const;  // the same, also for an empty address
  bool IsAssetAvailable(const std::string& uri) const;                            // its file is there
  std::string LocalPath(const std::string& uri) const;  // "" unless it was downloaded in this run
  int TextureCount() const { return int(_pathsByUri.size()); }

  static Request<Handle<Texture>> LoadTexture(const std::string& filePath);  // one whose path says "mask" is one

 private:
  void OnDownloadFailed(const CachedDownloadRequest& request);
  void Forget(const CachedDownloadRequest& request);
  void CleanUp();

  std::string _cachePath;
  std::map<std::string, std::string> _pathsByUri;
  std::vector<std::unique_ptr<CachedDownloadRequest>> _requests;  // those under way
  bool _hasReportedFullDisk = false;

  int _cleanupRequestsRequired = 0, _cleanupRequestsCount = 0;  // who is to name images, and who has
  std::set<std::string> _cachedAssets, _cleanedFolders;         // files that are needed, and where others are not
  bool _hasCleanedUp = false;
};
