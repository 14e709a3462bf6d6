/*
 * Brings one file from an address into the cache folder, unless it is there already, and measures
 * the transfer. Send answers from the cache or starts the request, OnAnswered checks the reply and
 * starts the write, and OnWritten tells how that ended. Errors go through Fail, which keeps the
 * text and raises Failed.
 */
#include "game/content/images/cached_download_request.h"

#include <algorithm>
#include <cmath>
#include <filesystem>

#include "data/files.h"
#include "data/text.h"
#include "game/content/downloads/server_hash.h"
#include "game/core/services/core_services.h"
#include "game/core/time/update_runner.h"
#include "game/platform/hardware/hardware_service.h"
#include "net/http.h"
#include "net/url.h"
#include "object/log.h"

namespace {
constexpr int64_t MinRequiredSpace = 1'000'000;

// Films lie here, too.
bool IsAsNamed(ByteView body, const std::string& path) {
  const std::string name = Upper(path);
  const bool isPicture = name.ends_with(".PNG") || name.ends_with(".JPG") || name.ends_with(".JPEG");
  const std::string_view text = AsText(body);
  // Either mark does for either ending: a JPEG named ".png" passes.
  return !isPicture || text.starts_with("\x89PNG") || text.starts_with("\xFF\xD8\xFF");
}
}  // namespace

// Host, port and query are no part of it.
std::string CachedDownloadRequest::ToLocalPath(const std::string& cachePath, const std::string& uri) {
  const std::optional<Url> url = Url::Parse(uri);
  if (!url) throw ArgumentError("uri", "Not an address: " + uri);
  // Unescaping comes before the checks, so that "%2e%2e" is seen as ".." when JoinInside judges
  // the path.
  const std::string path = Url::Unescape(url->Path);
  if (path.ends_with('/')) return {};
  try {
    // Leading slashes go, as "/img/a.png" must become "img/a.png" under the cache. For an empty
    // path the search gives npos, which min turns into 0; substr would throw on it.
    return Files::JoinInside(cachePath, path.substr(std::min(path.find_first_not_of('/'), path.size())));
  } catch (const ArgumentError&) {
    return {};
  }
}

CachedDownloadRequest::CachedDownloadRequest(std::string uri, const std::string& cachePath)
    : _remoteUri(std::move(uri)), _localPath(ToLocalPath(cachePath, _remoteUri)) {}

void CachedDownloadRequest::Send() {
  if (_localPath.empty()) return Fail("The address names no file of the cache");
  std::error_code none;
  if (std::filesystem::is_directory(_localPath, none)) return Fail("The address names a folder of the cache");
  if (Files::Exists(_localPath)) {
    _isLoadedFromCache = true;
    return Completed(*this);
  }
  _downloadDuration.BeginInMilliseconds();
  _responseDuration.BeginInMilliseconds();
  UpdateRunner::UpdateCallback.Add(this, &CachedDownloadRequest::WatchProgress);
  _request = HttpRequest::Make("GET", _remoteUri);
  _sent = _request->Send();
  _sent.Completed().Add(this, &CachedDownloadRequest::OnAnswered);
}

void CachedDownloadRequest::WatchProgress() {
  if (_request->Received() == 0) return;
  _responseTime = _responseDuration.EndInMilliseconds();
  UpdateRunner::UpdateCallback.Remove(this, &CachedDownloadRequest::WatchProgress);
}

void CachedDownloadRequest::OnAnswered() {
  // WatchProgress is still registered if it saw no byte before the answer; the response time then
  // stays 0.
  UpdateRunner::UpdateCallback.Remove(this, &CachedDownloadRequest::WatchProgress);
  const HttpOutcome outcome = _request->Outcome();
  const ByteView body = _request->Reply();
  // These are set before the first Fail, so that a listener of Failed can read them.
  _responseCode = _request->Status() > 0 ? _request->Status() : -1;
  _isHttpError = outcome == HttpOutcome::ProtocolError;
  _isNetworkError = outcome == HttpOutcome::ConnectionError;
  _serverInfo = _request->ReplyHeader("Server").value_or("NA");
  if (outcome != HttpOutcome::Success) return Fail(_request->Error());
  if (body.empty()) return Fail("The server sent nothing");
  if (IsWebPage(body)) return Fail("A web page came in its place");
  if (!IsAsNamed(body, _localPath)) return Fail("What came is no picture");

  // Only whole kilobytes count: 2500 bytes in 500 milliseconds are 2, and 2 / 0.5 gives a speed of
  // 4. The minimum time keeps the division from meeting zero.
  _kBsDownloaded = body.size() / 1024;
  _downloadTime = std::max(_downloadDuration.EndInMilliseconds(), MinDownloadTime);
  _dataTransferSpeed = std::floor(double(_kBsDownloaded) / (_downloadTime / 1000));
  if (AvailableFreeSpace() <= MinRequiredSpace) {
    _isDiskError = true;
    return Fail("DiskFull");
  }
  // The bytes are copied, since body only looks into the reply and the write goes on after this
  // returns.
  _written = Files::WriteAsync(_localPath, {body.begin(), body.end()});
  _written.Completed().Add(this, &CachedDownloadRequest::OnWritten);
}

void CachedDownloadRequest::OnWritten() {
  // A failed write counts as a disk error whatever its reason.
  _isDiskError = _written.State() == RequestState::Failed;
  if (_isDiskError) return Fail(ErrorText(_written.Error()));
  Completed(*this);
}

void CachedDownloadRequest::Fail(std::string error) {
  // The text is stored first, so that a listener finds it in Error().
  _error = std::move(error);
  Failed(*this);
}
