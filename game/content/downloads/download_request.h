#pragma once
// One file on its way to the content folder, or a list of them, and how that went.
#include <memory>
#include <string>
#include <vector>

#include "game/content/downloads/request_kinds.h"
#include "loop/routine.h"
#include "object/event.h"

class HttpRequest;

enum class FailReason {
  None = 0,
  Cancelled = 1,
  CannotConnectToInternet = 2,
  DiskFull = 3,
  InvalidResponse = 4,  // what came is not the file that was asked for
  InvalidRequest = 5,
  ManifestOfflineRequiresDownload = 6,  // a file that names its content, and neither is here
  TimeOut = 7
};

namespace ErrorMessages {
const char* GetErrorMessageKey(FailReason reason);
std::string GetDownloadFailureErrorMessage(FailReason reason);  // in the language that is spoken
}  // namespace ErrorMessages

class AssetDownloadRequest : public Object {
 public:
  explicit AssetDownloadRequest(std::string relativePath) : _relativePath(std::move(relativePath)) {}

  Event<AssetDownloadRequest&> ProgressUpdated;
  Event<AssetDownloadRequest&> Succeeded, Failed;  // one of them, once
  Event<AssetDownloadRequest&> Completed;          // after it

  const std::string& RelativePath() const { return _relativePath; }  // "" for a list
  std::string RemoteUri() const;
  float Progress() const { return _progress; }  // 0 to 1, with what an earlier try has brought
  ::FailReason FailReason() const { return _failReason; }
  bool IsComplete() const { return _isComplete; }                // it has ended, well or not
  RoutineWait Ended() const;                                     // for a routine that keeps the request
  bool HasServerAnswered() const { return _hasServerAnswered; }  // when it was asked for length and hash

 protected:
  void SetProgress(float progress);

 private:
  friend class AssetDownloader;

  std::string _relativePath;
  std::string _hash;  // that the file must have; "": what the manifest or the server says
  std::shared_ptr<HttpRequest> _transfer;
  float _progress = 0;
  ::FailReason _failReason = ::FailReason::None;
  bool _isChild = false;  // of another one, whose place it shares
  bool _isComplete = false, _hasServerAnswered = false;
};

// Fetches one after the other. A file that fails does not keep the others; the first one's reason is the list's.
class BulkRequest : public AssetDownloadRequest {
 public:
  explicit BulkRequest(std::vector<std::string> paths);  // each once

  Event<AssetDownloadRequest&> FileStartDownload;

  const std::vector<std::string>& Paths() const { return _paths; }
  const std::shared_ptr<AssetDownloadRequest>& GetFailingRequest() const { return _requestThatFailed; }

 private:
  friend class AssetDownloader;
  void Follow(AssetDownloadRequest& file, size_t place);

  std::vector<std::string> _paths;
  std::shared_ptr<AssetDownloadRequest> _activeRequest, _requestThatFailed;
};
