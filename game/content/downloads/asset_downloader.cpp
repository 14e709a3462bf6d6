/*
 * Runs requests for content files, one routine for each, while FileFetcher does the transfers. A
 * request goes from Download to Start, which keeps it aside, queues it or runs Process; whether it
 * finishes or is cancelled, it goes through End, which gives its slot back, tells the listeners
 * and may start the next one that waits. Lists, and files that name another file, fetch their
 * parts through DownloadChild, whose new requests take no slot because the parent stands for them.
 * The three vectors and the slot count are the state that all of this shares.
 */
#include "game/content/downloads/asset_downloader.h"

#include <algorithm>

#include "device/app.h"
#include "game/content/downloads/asset_files.h"
#include "game/content/downloads/asset_locator.h"
#include "game/content/downloads/file_fetcher.h"
#include "game/content/downloads/manifest_manager.h"
#include "game/content/localization/localization_service.h"
#include "game/core/services/core_services.h"
#include "game/core/values/letter_case.h"
#include "loop/tasks.h"
#include "net/http.h"
#include "object/guard.h"
#include "object/type.h"

TYPE(AssetDownloader, "Vantor.Downloads.AssetDownloader") { type.Base<Component>(); }

void AssetDownloader::OnWake() {
  SingletonComponent::OnWake();
  App::Paused.Add(this, &AssetDownloader::OnPaused);
  _fetcher = OwnObject().AddComponent<FileFetcher>();
}

void AssetDownloader::OnPaused(bool isPaused) {
  if (isPaused) AbortAllRequests();
}

AssetDownloader::RequestHandle AssetDownloader::Download(const std::string& fileName) {
  return Download(std::make_shared<AssetDownloadRequest>(fileName));
}

// A request that has succeeded or is under way comes back as it is; one that has failed starts
// afresh.
AssetDownloader::RequestHandle AssetDownloader::Download(const RequestHandle& request) {
  const bool isOver = request->_isComplete;
  if (isOver ? request->_failReason == FailReason::None : request->_hasStarted) return request;
  const bool isList = std::dynamic_pointer_cast<BulkRequest>(request) != nullptr;
  if (!isList && request->_relativePath.empty())
    throw NullArgumentError("request", "You can't start a request without defining it's FilePath.");
  if (!isList) KindOfFile(request->_relativePath);  // refuses what has none
  // If the same path is already running, queued or kept, the new request only hands its listeners
  // over and does not run itself, so the caller has to go on with the handle that is returned.
  if (const RequestHandle known = isList ? nullptr : GetRequest(request->_relativePath)) {
    known->ProgressUpdated.Add(request->ProgressUpdated);
    known->Succeeded.Add(request->Succeeded);
    known->Failed.Add(request->Failed);
    known->Completed.Add(request->Completed);
    return known;
  }
  request->ResetState();
  // A request that last ran as a child has to take a slot of its own when it is started from here.
  request->_isChild = false;
  Start(request);
  return request;
}

AssetDownloader::RequestHandle AssetDownloader::DownloadChild(const std::string& fileName, std::string hash) {
  const auto request = std::make_shared<AssetDownloadRequest>(fileName);
  if (const RequestHandle known = GetRequest(request->_relativePath)) {
    // A running request keeps its _isChild: End reads it to decide whether a slot is given back,
    // so a change now would leave that slot taken for good.
    if (std::ranges::count(_activeDownloadRequests, known)) return known;
    known->_isChild = true;  // else it may wait for the place of the very list that waits for it
    if (std::erase(_pendingRequestQueue, known)) Start(known);
    return known;
  }
  request->ResetState();
  request->_isChild = true;
  request->_hash = std::move(hash);
  Start(request);
  return request;
}

// Yielding holds back children too, whereas the limit counts only requests that are not children.
// With a limit of 2 and two lists running, a third list waits in the queue, yet the files of the
// two lists still start.
void AssetDownloader::Start(const RequestHandle& request) {
  if (_isYieldingRequests) return _yieldedRequests.push_back(request);
  if (!request->_isChild) {
    if (IsFull()) return _pendingRequestQueue.push_back(request);
    ++_allocatedRequestSlots;
  }
  _activeDownloadRequests.push_back(request);
  request->_process = StartRoutine(Process(request));
}

void AssetDownloader::Cancel(RequestHandle request) {
  if (request->_isComplete) return;
  // The routine stops before End runs, so that it cannot go on with a request that is already
  // over.
  request->_process.Stop();
  request->_failReason = FailReason::Cancelled;
  End(request);
}

// The handle is taken by value: it keeps the request alive, and stays valid itself, while the
// vectors that held it are being changed.
void AssetDownloader::End(RequestHandle request) {
  // A second call does nothing, so the slot is given back once and the listeners hear of one end.
  if (std::exchange(request->_isComplete, true)) return;
  std::erase(_pendingRequestQueue, request);
  std::erase(_yieldedRequests, request);
  // A request that was cancelled while it waited was never active and has no slot to give back.
  if (std::erase(_activeDownloadRequests, request) && !request->_isChild) --_allocatedRequestSlots;
  // The manifest manager sees the reason as the transfer left it; only after that does a fallback
  // texture turn a failure into a success for the listeners.
  if (!request->_relativePath.empty()) ManifestManager::Instance().OnRequestEnded(*request);
  if (request->_fallbackTexture) request->_failReason = FailReason::None;
  const bool isGood = request->_failReason == FailReason::None;
  if (isGood) request->SetProgress(1);
  // Who hears of the end may start it again, and listen anew.
  request->ProgressUpdated.Clear();
  const auto succeeded = std::exchange(request->Succeeded, {}), failed = std::exchange(request->Failed, {});
  const auto completed = std::exchange(request->Completed, {});
  Guarded(this, [&] { (isGood ? succeeded : failed)(*request); });
  Guarded(this, [&] { completed(*request); });
  // This is asked after the listeners have run, since one of them may have started a request that
  // took the free slot. One end lets in one waiting request at most.
  if (_pendingRequestQueue.empty() || IsFull()) return;
  const RequestHandle next = _pendingRequestQueue.front();
  _pendingRequestQueue.erase(_pendingRequestQueue.begin());
  Start(next);
}

// For a list, the file it is fetching is aborted as well, but only if that is a child. A file that
// somebody has requested on its own goes on.
void AssetDownloader::AbortRequest(const RequestHandle& request) {
  if (request->_transfer) request->_transfer->Abort();
  if (const auto list = std::dynamic_pointer_cast<BulkRequest>(request); list && list->_activeRequest)
    if (const RequestHandle file = list->_activeRequest; file->_isChild) AbortRequest(file);
  Cancel(request);
}

void AssetDownloader::AbortAllRequests() {
  // A copy, because each abort ends in End, which erases from the vectors. A file that was already
  // aborted along with its list comes up again here, and Cancel then returns at once.
  const std::vector<RequestHandle> all = AllRequests();
  _pendingRequestQueue.clear();  // none of them begins now
  for (const RequestHandle& request : all) AbortRequest(request);
}

void AssetDownloader::ClearRequestQueue() {
  // The queue is emptied before the first Cancel, or End would take the next request from it and
  // start what is about to be cancelled.
  for (const RequestHandle& request : std::exchange(_pendingRequestQueue, {})) Cancel(request);
}

bool AssetDownloader::RemoveQueuedRequest(const RequestHandle& request) {
  if (std::erase(_pendingRequestQueue, request) == 0) return false;
  Cancel(request);
  return true;
}

// Every negative count means no limit, not just -1, because IsFull asks for a limit above 0.
void AssetDownloader::SetMaxConcurrentRequests(int count) {
  if (count == 0)
    throw ArgumentError("maxConcurrentRequests",
                        "The value for maxConcurrentRequests MUST be bigger then 0 or -1 for unlimited requests.");
  _maxConcurrentRequests = count;
}

void AssetDownloader::ResumeYieldedRequests() {
  // The flag has to fall first, or Start would put each request straight back among those that are
  // kept.
  _isYieldingRequests = false;
  for (const RequestHandle& request : std::exchange(_yieldedRequests, {})) Start(request);
}

std::vector<AssetDownloader::RequestHandle> AssetDownloader::AllRequests() const {
  std::vector<RequestHandle> all = _activeDownloadRequests;
  for (const auto* others : {&_pendingRequestQueue, &_yieldedRequests})
    all.insert(all.end(), others->begin(), others->end());
  return all;
}

AssetDownloader::RequestHandle AssetDownloader::GetRequest(std::string_view relativePath) const {
  for (const RequestHandle& request : AllRequests())
    if (request->_relativePath == relativePath) return request;
  return {};
}

std::shared_ptr<BulkRequest> AssetDownloader::GetBulkDownloadRequest(std::string_view tag) const {
  for (const RequestHandle& request : AllRequests())
    if (const auto list = std::dynamic_pointer_cast<BulkRequest>(request); list && list->Tag() == tag) return list;
  return {};
}

Request<std::shared_ptr<HttpRequest>> AssetDownloader::RequestHeaders(const RequestHandle& request) {
  return _fetcher->RequestHeaders(request);
}

Request<bool> AssetDownloader::ValidateUpToDate(const RequestHandle& request) {
  return _fetcher->ValidateUpToDate(request);
}

AssetDownloadState AssetDownloader::GetRequestState(std::string_view relativePath) const {
  const RequestHandle request = GetRequest(relativePath);
  if (!request) return AssetDownloadState::NotStarted;
  const bool isKept = std::ranges::find(_yieldedRequests, request) != _yieldedRequests.end();
  return isKept ? AssetDownloadState::Yielded : AssetDownloadState::Downloading;
}

void AssetDownloader::DeleteBundle(const std::string& bundleName) {
  Files::DeleteAsync(AssetFiles::PersistentAssets.RelativeToAbsolutePath(AssetLocator::GetBundlePath(bundleName)));
}

// Only a dot behind the last slash begins the ending: "rooms.v2/pack" in "EN" becomes
// "rooms.v2/pack_en". Without a slash, npos + 1 wraps to 0 and the name starts at the front.
std::string AssetDownloader::GetLocalizedBundleName(const std::string& bundleName, const std::string& locale) {
  const size_t name = bundleName.rfind('/') + 1, last = bundleName.rfind('.');
  const size_t dot = last == bundleName.npos || last < name ? bundleName.size() : last;
  return bundleName.substr(0, dot) + "_" + ToLowerInvariant(locale) + bundleName.substr(dot);
}

std::string AssetDownloader::GetLocalizedBundleName(const std::string& bundleName) {
  const Ref<ILocalizationService> localization = CoreServices::Get<ILocalizationService>();
  const std::string locale = localization ? localization->GetLocale().ID() : "";
  return locale.empty() ? bundleName : GetLocalizedBundleName(bundleName, locale);
}

Routine AssetDownloader::Process(RequestHandle request) {
  co_await NextFrame();  // whoever has asked can listen first
  const auto list = std::dynamic_pointer_cast<BulkRequest>(request);
  if (list) {
    co_await FetchAll(list);
  } else if (request->_relativePath.ends_with(ManifestEntry::RequestExtension)) {
    co_await FetchNamed(request);
  } else {
    co_await _fetcher->Fetch(request);
  }
  End(request);
}

// The files come one after the other, each awaited to its end. GoesOnAfter decides whether the
// list continues; once _requestThatFailed is set, its reason becomes that of the list, so a list
// that goes on past a failure still ends with that reason.
Routine AssetDownloader::FetchAll(std::shared_ptr<BulkRequest> list) {
  for (size_t i = 0; i < list->_paths.size(); ++i) {
    const RequestHandle file = DownloadChild(list->_paths[i]);
    list->_activeRequest = file;
    list->Follow(*file, i);
    co_await file->Ended();
    const bool goesOn = list->GoesOnAfter(file);
    if (list->_requestThatFailed) list->_failReason = list->_requestThatFailed->_failReason;
    if (!goesOn) co_return;
  }
}

// Fetches the file that names the content first, then the content itself. If the first fetch
// fails, a copy that is already on disk is still looked up, which lets earlier content serve
// without a connection.
Routine AssetDownloader::FetchNamed(RequestHandle request) {
  co_await _fetcher->Fetch(request);
  const std::string named = AssetFiles::GetLocalPath(request->_relativePath);
  const Request<NamedContent> look = NamedContent::LookUp(named);
  co_await look;
  const auto& [entry, note, isNoted] = look.Result();
  if (!entry) {
    request->_failReason = FailReason::ManifestOfflineRequiresDownload;
    co_return;
  }
  // Content that is noted and still on disk needs no transfer, and the request succeeds even if
  // the fetch above has failed.
  if (isNoted && AssetFiles::PersistentAssets.Exists(AssetLocator::GetContentPath(entry->RelativePath))) {
    request->_failReason = FailReason::None;
    co_return;
  }
  if (request->_failReason == FailReason::CannotConnectToInternet)
    request->_failReason = FailReason::ManifestOfflineRequiresDownload;
  if (request->_failReason != FailReason::None) co_return;
  const RequestHandle file = DownloadChild(entry->RelativePath, entry->AssetFileHash);
  co_await file->Ended();
  request->_failReason = file->_failReason;
  // The note is written only once the content has come, so a fetch that fails does not mark it as
  // present.
  if (request->_failReason == FailReason::None) Files::WriteAsync(note, Files::Read(named).value_or(Bytes()));
}
