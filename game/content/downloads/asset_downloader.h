#pragma once
// AssetDownloader: brings files of the content server into the content folder, whole and checked or not at all.
//
//   const auto film = AssetDownloader::Instance().Download("film.bundle");
//   film->Completed.Add(this, &Cinema::OnFetched);            // film->FailReason()
//
// What was there before stays until the new file takes its place in one step. That must have the hash of the manifest,
// or else of the server's tag, if that is one. What has come of a file with a hash that the local manifest lists is
// kept, and the next try goes on behind it. Nothing is tried again by itself, and a pause of the game ends all.
#include <memory>
#include <vector>

#include "game/content/downloads/download_request.h"
#include "game/core/services/singleton.h"
#include "loop/routine.h"

class FileFetcher;

enum class AssetDownloadState {
  NoState = 0,
  NotStarted = 2,
  Cached = 4,
  Queued = 8,
  Yielded = 16,
  Downloading = 32  // or in the queue
};

class AssetDownloader : public SingletonComponent<AssetDownloader> {
  DESCRIBED;

 public:
  using RequestHandle = std::shared_ptr<AssetDownloadRequest>;

  // The request that is there for this file, or a new one. Nothing of it is told inside the call.
  RequestHandle Download(const std::string& fileName);
  RequestHandle Download(const RequestHandle& request);  // see AssetDownloadRequest::StartDownload

  void AbortRequest(const RequestHandle& request);  // fails with Cancelled
  void AbortAllRequests();

  // A list counts as one. -1: no limit. Raising it lets nobody in who waits; the next one that ends does.
  int MaxConcurrentRequests() const { return _maxConcurrentRequests; }
  void SetMaxConcurrentRequests(int count);
  // In between, new ones are only kept; those that run go on.
  void YieldNewRequests() { _isYieldingRequests = true; }
  void ResumeYieldedRequests();
  bool IsYieldingRequests() const { return _isYieldingRequests; }

  // Those that wait for a place fail with Cancelled.
  void ClearRequestQueue();
  bool RemoveQueuedRequest(const RequestHandle& request);  // false: it does not wait

  bool IsDownloading() const { return _allocatedRequestSlots > 0; }
  const std::vector<RequestHandle>& ActiveDownloadRequests() const { return _activeDownloadRequests; }
  AssetDownloadState GetRequestState(std::string_view relativePath) const;
  std::shared_ptr<BulkRequest> GetBulkDownloadRequest(std::string_view tag) const;
  RequestHandle GetRequest(std::string_view relativePath) const;  // running, queued or kept; null if there is none

  static void DeleteBundle(const std::string& bundleName);  // what was fetched of it
  // "rooms.pack" in "EN" is "rooms_en.pack"; without a locale, in the one that is spoken.
  static std::string GetLocalizedBundleName(const std::string& bundleName, const std::string& locale);
  static std::string GetLocalizedBundleName(const std::string& bundleName);

  // See AssetDownloadRequest.
  Request<std::shared_ptr<HttpRequest>> RequestHeaders(const RequestHandle& request);
  Request<bool> ValidateUpToDate(const RequestHandle& request);

 protected:
  void OnWake() override;

 private:
  void OnPaused(bool isPaused);
  bool IsFull() const { return _maxConcurrentRequests > 0 && _allocatedRequestSlots >= _maxConcurrentRequests; }
  std::vector<RequestHandle> AllRequests() const;                                   // running, queued, kept
  RequestHandle DownloadChild(const std::string& fileName, std::string hash = {});  // of a list, or of a file
  void Start(const RequestHandle& request);
  void End(RequestHandle request);
  void Cancel(RequestHandle request);

  // They leave their outcome in the request.
  Routine Process(RequestHandle request);
  Routine FetchAll(std::shared_ptr<BulkRequest> list);
  Routine FetchNamed(RequestHandle request);

  Ref<FileFetcher> _fetcher;
  std::vector<RequestHandle> _activeDownloadRequests, _pendingRequestQueue, _yieldedRequests;
  int _allocatedRequestSlots = 0, _maxConcurrentRequests = -1;
  bool _isYieldingRequests = false;
};
