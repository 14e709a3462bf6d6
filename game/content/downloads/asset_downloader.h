#pragma once
// AssetDownloader: brings files of the content server into the content folder, whole and checked or not at all.
//
//   const auto film = AssetDownloader::Instance().Download("Bundles/Linux/film.bundle");
//   film->Completed.Add(this, &Cinema::OnFetched);            // film->FailReason()
//
// What was there before stays until the new file, whose hash is the manifest's, takes its place in one step. What has
// come of a file that the local manifest lists is kept, and the next try goes on behind it. Nothing is tried again by
// itself, and a pause of the game ends all.
#include <memory>
#include <vector>

#include "game/content/downloads/download_request.h"
#include "game/core/services/singleton.h"
#include "loop/routine.h"

class AssetDownloadHandler;

class AssetDownloader : public SingletonComponent<AssetDownloader> {
  DESCRIBED;

 public:
  using RequestHandle = std::shared_ptr<AssetDownloadRequest>;

  // The request that is there for this file, or a new one. Nothing of it is told inside the call.
  RequestHandle Download(const std::string& relativePath);
  std::shared_ptr<BulkRequest> Download(std::vector<std::string> relativePaths);

  void AbortRequest(const RequestHandle& request);  // fails with Cancelled
  void AbortAllRequests();

  // A list counts as one. Below 1: no limit. Raising it lets nobody in who waits; the next one that ends does.
  int MaxConcurrentRequests() const { return _maxConcurrentRequests; }
  void SetMaxConcurrentRequests(int count);
  // In between, new ones are only kept; those that run go on.
  void YieldNewRequests() { _isYieldingRequests = true; }
  void ResumeYieldedRequests();

  bool IsDownloading() const { return _allocatedRequestSlots > 0; }
  RequestHandle GetRequest(std::string_view relativePath) const;  // running, queued or kept; null if there is none

 protected:
  void OnWake() override;

 private:
  void OnPaused(bool isPaused);
  bool IsFull() const { return _maxConcurrentRequests > 0 && _allocatedRequestSlots >= _maxConcurrentRequests; }
  RequestHandle FindOrStart(const std::string& relativePath, bool isChild, std::string hash = {});
  void Start(const RequestHandle& request);
  void End(RequestHandle request);
  void EndWith(const RequestHandle& request, FailReason reason);

  // They leave their outcome in the request, and return early once it has been aborted.
  Routine Process(RequestHandle request);
  Routine FetchAll(std::shared_ptr<BulkRequest> list);
  Routine FetchNamed(RequestHandle request);
  Routine Fetch(RequestHandle request);
  Routine Transfer(RequestHandle request, std::shared_ptr<HttpRequest> transfer,
                   std::shared_ptr<AssetDownloadHandler> handler);

  std::vector<RequestHandle> _activeDownloadRequests, _pendingRequestQueue, _yieldedRequests;
  int _allocatedRequestSlots = 0, _maxConcurrentRequests = -1;
  bool _isYieldingRequests = false;
};
