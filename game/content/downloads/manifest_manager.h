#pragma once
// ManifestManager: which files the server has, which of them are here, and which should be fetched again.
//
//   ManifestManager& manifests = ManifestManager::Instance();
//   manifests.InitializeManifest();                                          // asks for the server's list
//   manifests.UpdateFiles({AssetLocator::GetBundlePath("film.bundle")});     // once IsInitialized()
//
// Nobody calls it while a child plays.
#include <memory>
#include <string>
#include <vector>

#include "game/content/downloads/download_request.h"
#include "game/content/downloads/manifest.h"
#include "game/core/services/singleton.h"
#include "loop/routine.h"

class ManifestManager : public SingletonComponent<ManifestManager> {
  DESCRIBED;

 public:
  Event<> Initialized;
  Event<> DownloadComplete;  // of a list, however it went

  // Each time it is called. After a start without a network the last list counts until the next start.
  void InitializeManifest();
  bool IsInitialized() const { return _isInitialized; }
  bool IsInitializing() const { return _isInitializing; }

  RoutineWait ServerListed() const;  // for a routine: waits while the list is still on its way

  const Manifest& ServerManifest() const { return *_serverManifest; }
  const Manifest& LocalManifest() const { return _localManifest; }

  std::vector<std::string> GetOutdatedFiles() const;    // that were asked for once, and are not as the server has them
  std::vector<std::string> GetActiveDownloads() const;  // that were asked for, and have never come
  int ActiveDownloadCount() const;                      // those that are to come, also in place of an older version

  // Those that the server lists enter the local manifest, so that what comes of them is kept. Null for no files. A file
  // that fails does not keep the others.
  using StartHandler = Handler<AssetDownloadRequest&>;  // hears of each file when its turn comes
  std::shared_ptr<BulkRequest> UpdateFiles(std::vector<std::string> paths,
                                           const StartHandler& onFileStartDownload = {});
  std::shared_ptr<BulkRequest> UpdateFile(const std::string& path, const StartHandler& onFileStartDownload = {}) {
    return UpdateFiles({path}, onFileStartDownload);
  }
  std::shared_ptr<BulkRequest> UpdateAllOutdated(const StartHandler& onFileStartDownload = {}) {
    return UpdateFiles(GetOutdatedFiles(), onFileStartDownload);
  }
  bool IsUpdating() const { return _list && !_list->IsComplete(); }
  float UpdateProgress() const;                    // of the last list: 0 to 1; 0 without one
  RoutineWait WaitForFileSynchronization() const;  // until the manifests are known and no list runs
  void Remove(const std::string& path);            // the file too

  void OnRequestEnded(const AssetDownloadRequest& request);

 private:
  Routine LoadManifests();
  void RequireInitialized() const;
  void Save();
  void OnListFailed(AssetDownloadRequest& list);
  void OnListCompleted() { DownloadComplete(); }

  std::shared_ptr<const Manifest> _serverManifest = std::make_shared<Manifest>();
  Manifest _localManifest;
  std::shared_ptr<BulkRequest> _list;
  bool _isInitialized = false, _isInitializing = false;
};
