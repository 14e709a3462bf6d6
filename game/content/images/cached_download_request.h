#pragma once
// One image on its way from a server to the cache, and how that went.
#include <cstdint>
#include <memory>
#include <string>

#include "game/platform/clock/timestamp.h"
#include "loop/request.h"
#include "object/event.h"

class HttpRequest;

class CachedDownloadRequest : public Object {
 public:
  // ArgumentError for what is no address.
  CachedDownloadRequest(std::string uri, const std::string& cachePath);

  // The file that keeps it; "" if its name would lead out of the cache. ArgumentError as above.
  static std::string ToLocalPath(const std::string& cachePath, const std::string& uri);

  Event<CachedDownloadRequest&> Completed, Failed;  // one of them, once; also inside Send
  void Send();                                      // a cached file answers without a server

  const std::string& RemoteUri() const { return _remoteUri; }
  const std::string& LocalPath() const { return _localPath; }
  bool LoadedFromCache() const { return _isLoadedFromCache; }

  int64_t ResponseCode() const { return _responseCode; }  // -1 without an answer
  const std::string& Error() const { return _error; }
  bool IsHttpError() const { return _isHttpError; }
  bool IsNetworkError() const { return _isNetworkError; }
  bool IsDiskError() const { return _isDiskError; }  // the device has no room for it

  uint64_t KBsDownloaded() const { return _kBsDownloaded; }
  double ResponseTime() const { return _responseTime; }            // milliseconds until the first bytes came
  double DownloadTime() const { return _downloadTime; }            // milliseconds, at least 1
  double DataTransferSpeed() const { return _dataTransferSpeed; }  // kilobytes a second
  const std::string& ServerInfo() const { return _serverInfo; }    // "NA" if it does not tell

 private:
  void WatchProgress();
  void OnAnswered();
  void OnWritten();
  void Fail(std::string error);

  static constexpr double MinDownloadTime = 1;

  const std::string _remoteUri;
  std::string _localPath, _error, _serverInfo = "NA";
  int64_t _responseCode = -1;
  uint64_t _kBsDownloaded = 0;
  double _responseTime = 0, _downloadTime = 0, _dataTransferSpeed = 0;
  bool _isLoadedFromCache = false, _isHttpError = false, _isNetworkError = false, _isDiskError = false;
  DurationTracker _downloadDuration, _responseDuration;
  std::shared_ptr<HttpRequest> _request;
  Request<> _sent, _written;
};
