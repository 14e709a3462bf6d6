#pragma once
// One file on its way to the content folder, or a list of them, and how that went.
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/content/downloads/request_headers.h"
#include "game/content/downloads/request_kinds.h"
#include "loop/request.h"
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

class AssetDownloadRequest : public Object, public std::enable_shared_from_this<AssetDownloadRequest> {
 public:
  explicit AssetDownloadRequest(const std::string& fileName);  // a bundle may be named without its platform's folder
  // Not started yet. InvalidOperationError and NotSupportedError as KindOfFile.
  static std::shared_ptr<AssetDownloadRequest> CreateRequest(const std::string& fileName);

  // Dropped when it ends: who starts it again listens anew.
  Event<AssetDownloadRequest&> ProgressUpdated;
  Event<AssetDownloadRequest&> Succeeded, Failed;  // one of them, once
  Event<AssetDownloadRequest&> Completed;          // after it

  AssetDownloadRequestHeaders Headers;  // of the fetch itself; questions bear the cookies alone
  float TimeoutDuration = 120;          // seconds without a byte, or of a poor connection altogether

  // One that has not started, or has failed. It is the one that runs for this file, if there is one already.
  std::shared_ptr<AssetDownloadRequest> StartDownload();

  const std::string& RelativePath() const { return _relativePath; }  // "" for a list
  std::string RemoteUri() const;
  float Progress() const { return _progress; }  // 0 to 1, with what an earlier try has brought
  ::FailReason FailReason() const { return _failReason; }
  virtual std::shared_ptr<AssetDownloadRequest> GetFailingRequest();  // null: none has failed
  bool IsComplete() const { return _isComplete; }                     // it has ended, well or not
  RoutineWait Ended() const;                                          // for a routine that keeps the request
  bool HasServerAnswered() const { return _hasServerAnswered; }       // when it was asked for length and hash
  double ElapsedTime() const { return _elapsedTime; }                 // seconds since the server told the length
  double EstimatedSpeed() const;                                      // kilobytes (1024 bytes) a second in that time

  // Questions to the server, which fetch nothing. Without an answer, or after a refusal, they end empty.
  Request<std::shared_ptr<HttpRequest>> RequestHeaders();  // with all that it tells; null: nobody answered in time
  Request<std::string> RequestHeader(const std::string& name);
  Request<std::string> RequestHeader(::RequestHeader header);
  Request<std::optional<int64_t>> RequestContentLength();
  Request<std::string> RequestServerHash();  // its tag, if that says something of the bytes
  Request<bool> ValidateServer();            // whether it has the file
  Request<bool> ValidateUpToDate();          // true: the file is missing here, or another one, and should be fetched

  // Is handed out if the download fails, which counts as a success then.
  void SetFallbackTexture(Handle<Texture> picture) { _fallbackTexture = std::move(picture); }
  const Handle<Texture>& FallbackTexture() const { return _fallbackTexture; }
  void LoadAll() const;  // loads nothing; an InvalidOperationError says that it could not yet

 protected:
  void SetProgress(float progress);
  virtual void ResetState();

 private:
  friend class AssetDownloader;
  friend class FileFetcher;

  std::string _relativePath;
  std::string _hash;        // that the file must have; "": what the manifest or the server says
  RunningRoutine _process;  // which fetches it; none once it has ended
  std::shared_ptr<HttpRequest> _transfer;
  Handle<Texture> _fallbackTexture;
  float _progress = 0;
  double _elapsedTime = 0;
  uint64_t _received = 0;
  ::FailReason _failReason = ::FailReason::None;
  bool _isChild = false;  // of another one, whose place it shares
  bool _hasStarted = false, _isComplete = false, _hasServerAnswered = false;
};

// Fetches one after the other.
class BulkRequest : public AssetDownloadRequest {
 public:
  BulkRequest(std::string tag, const std::vector<std::string>& paths);  // each once
  // The running list of that tag with just these paths, else a new one that is to be started.
  static std::shared_ptr<BulkRequest> CreateOrGetRequest(const std::string& tag, const std::vector<std::string>& paths);

  Event<AssetDownloadRequest&> FileStartDownload;
  Event<AssetDownloadRequest&> OnChildRequestSucceeded;
  bool AbortOnChildRequestFailed = true;  // else it goes on, and the first one's reason is the list's

  void Enqueue(const std::string& path);  // InvalidOperationError once it has ended

  const std::string& Tag() const { return _tag; }
  const std::vector<std::string>& Paths() const { return _paths; }
  int Count() const { return int(_paths.size()); }
  std::shared_ptr<AssetDownloadRequest> GetFailingRequest() override { return _requestThatFailed; }

 protected:
  void ResetState() override;

 private:
  friend class AssetDownloader;
  void Follow(AssetDownloadRequest& file, size_t place);
  bool GoesOnAfter(const std::shared_ptr<AssetDownloadRequest>& file);

  std::string _tag;
  std::vector<std::string> _paths;
  std::shared_ptr<AssetDownloadRequest> _activeRequest, _requestThatFailed;
};
