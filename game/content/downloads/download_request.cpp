/*
 * Keeps the state of a download and turns questions about it into calls of the AssetDownloader,
 * which does the work. Answers come back as chained requests: the headers are asked for once per
 * question, and each further step reads its part from the result before it. A list has no transfer
 * of its own; it follows its files one at a time, derives its progress from theirs and decides
 * after each whether to go on. ResetState has to run before a request is tried again, as the
 * outcome of the last try stays until then.
 */
#include "game/content/downloads/download_request.h"

#include <algorithm>

#include "game/content/downloads/asset_downloader.h"
#include "game/content/downloads/asset_locator.h"
#include "game/content/downloads/server_hash.h"
#include "game/content/localization/localization_service.h"
#include "net/http.h"
#include "object/everybody.h"
#include "object/guard.h"

const char* ErrorMessages::GetErrorMessageKey(FailReason reason) {
  switch (reason) {
    case FailReason::Cancelled: return "ERROR_DOWNLOAD_CANCELLED";
    case FailReason::CannotConnectToInternet: return "ERROR_NO_INTERNET";
    case FailReason::DiskFull: return "ERROR_DISK_FULL";
    case FailReason::InvalidResponse: return "ERROR_RETRIEVE_CONTENT";
    case FailReason::TimeOut: return "ERROR_DOWNLOAD_TIMEOUT";
    default: return "ERROR_UNEXPECTED";
  }
}

std::string ErrorMessages::GetDownloadFailureErrorMessage(FailReason reason) {
  const char* key = GetErrorMessageKey(reason);
  return TranslatedText(key, key);
}

namespace {
// What is read from an answer, once it is there.
template <class T, class F>
auto Read(const Request<T>& answer, F read) {
  using Result = std::invoke_result_t<F, const T&>;
  const Promise<Result> promise;
  const Request<Result> request = promise.Get();
  answer.Completed().Add(&Everybody(), [=](const Request<>& ended) { promise.Succeed(read(ended.As<T>().Result())); });
  return request;
}

// A null head means that nobody answered in time. A refusal does have a head, but another outcome,
// so both count as no answer.
bool HasAnswered(const std::shared_ptr<HttpRequest>& head) { return head && head->Outcome() == HttpOutcome::Success; }
}  // namespace

AssetDownloadRequest::AssetDownloadRequest(const std::string& fileName)
    : _relativePath(AssetLocator::GetContentPath(fileName)) {}

std::shared_ptr<AssetDownloadRequest> AssetDownloadRequest::CreateRequest(const std::string& fileName) {
  // Called only for its exceptions: a name that it refuses never becomes a request.
  KindOfFile(fileName);
  return std::make_shared<AssetDownloadRequest>(fileName);
}

std::shared_ptr<AssetDownloadRequest> AssetDownloadRequest::StartDownload() {
  // shared_from_this needs a shared owner, so a request on the stack cannot be started.
  return AssetDownloader::Instance().Download(shared_from_this());
}

std::string AssetDownloadRequest::RemoteUri() const { return AssetLocator::GetRemoteUri(_relativePath); }

std::shared_ptr<AssetDownloadRequest> AssetDownloadRequest::GetFailingRequest() {
  // Means something only once the request has ended, since the fetcher writes provisional reasons
  // while it runs.
  return _failReason == ::FailReason::None ? nullptr : shared_from_this();
}

RoutineWait AssetDownloadRequest::Ended() const {
  // The reference does not keep the request alive. If it goes away first, the wait ends too
  // instead of lasting forever.
  return Until([self = Ref(this)] { return !self || self->_isComplete; });
}

double AssetDownloadRequest::EstimatedSpeed() const {
  // 512000 bytes in 10 seconds give 512000 / 1024 / 10 = 50. Before any time is counted the speed
  // is 0, which also avoids a division by zero.
  return _elapsedTime > 0 ? double(_received) / 1024 / _elapsedTime : 0;
}

Request<std::shared_ptr<HttpRequest>> AssetDownloadRequest::RequestHeaders() {
  return AssetDownloader::Instance().RequestHeaders(shared_from_this());
}

Request<std::string> AssetDownloadRequest::RequestHeader(const std::string& name) {
  return Read(RequestHeaders(), [name](const std::shared_ptr<HttpRequest>& head) {
    return HasAnswered(head) ? head->ReplyHeader(name).value_or("") : std::string();
  });
}

Request<std::string> AssetDownloadRequest::RequestHeader(::RequestHeader header) {
  return RequestHeader(RequestHeaderHelper::EnumToString(header));
}

Request<std::optional<int64_t>> AssetDownloadRequest::RequestContentLength() {
  return Read(RequestHeader(::RequestHeader::ContentLength), &ParseContentLength);
}

Request<std::string> AssetDownloadRequest::RequestServerHash() {
  return Read(RequestHeader(::RequestHeader::ETag), &HashOfTag);
}

Request<bool> AssetDownloadRequest::ValidateServer() { return Read(RequestHeaders(), &HasAnswered); }

Request<bool> AssetDownloadRequest::ValidateUpToDate() {
  return AssetDownloader::Instance().ValidateUpToDate(shared_from_this());
}

void AssetDownloadRequest::LoadAll() const {
  if (!_hasStarted) throw InvalidOperationError("The bundle requests have not started so there is no bundles to load");
  if (!_isComplete)
    throw InvalidOperationError("The bundle requests have not completed downloading so we are unable to load all");
}

void AssetDownloadRequest::SetProgress(float progress) {
  // Progress never falls. ResetState leaves it alone, so after a try that reached 0.6 a new one
  // stays silent until it has passed 0.6.
  if (progress <= _progress) return;
  _progress = progress;
  ProgressUpdated(*this);
}

void AssetDownloadRequest::ResetState() {
  _failReason = ::FailReason::None;
  _hasStarted = true;
  _isComplete = _hasServerAnswered = false;
  _elapsedTime = 0;
  _received = 0;
}

BulkRequest::BulkRequest(std::string tag, const std::vector<std::string>& paths)
    : AssetDownloadRequest(""), _tag(std::move(tag)) {
  for (const std::string& path : paths) Enqueue(path);
}

std::shared_ptr<BulkRequest> BulkRequest::CreateOrGetRequest(const std::string& tag,
                                                             const std::vector<std::string>& paths) {
  // Built before the comparison so that empty and repeated paths are gone from it. {"a", "a", "b"}
  // therefore matches a running {"a", "b"}, but {"b", "a"} does not, as the order counts.
  const auto wanted = std::make_shared<BulkRequest>(tag, paths);
  const auto known = AssetDownloader::Instance().GetBulkDownloadRequest(tag);
  return known && known->_paths == wanted->_paths ? known : wanted;
}

void BulkRequest::Enqueue(const std::string& path) {
  if (IsComplete())
    throw InvalidOperationError(
        "You are trying to enqueue a request to a bulk download request that has already finished.");
  // Empty and known paths are dropped silently; the others keep the order in which they were
  // added.
  if (!path.empty() && std::ranges::find(_paths, path) == _paths.end()) _paths.push_back(path);
}

void BulkRequest::ResetState() {
  AssetDownloadRequest::ResetState();
  _activeRequest = _requestThatFailed = nullptr;
}

void BulkRequest::Follow(AssetDownloadRequest& file, size_t place) {
  // With four files, the third one (place 2) at one half gives (2 + 0.5) / 4 = 0.625. The count is
  // read at each event, so a path added meanwhile lowers the result, and SetProgress then holds
  // the bar where it is.
  file.ProgressUpdated.Add(this, [this, place](const AssetDownloadRequest& one) {
    SetProgress((float(place) + one.Progress()) / float(_paths.size()));
  });
  Guarded(this, [&] { FileStartDownload(file); });
}

bool BulkRequest::GoesOnAfter(const std::shared_ptr<AssetDownloadRequest>& file) {
  if (file->FailReason() == ::FailReason::None) {
    Guarded(this, [&] { OnChildRequestSucceeded(*file); });
    return !IsComplete();  // whoever hears of it may abort the list
  }
  // Only the first failure is kept, even if the list goes on and more files fail.
  if (!_requestThatFailed) _requestThatFailed = file;
  return !AbortOnChildRequestFailed;
}
