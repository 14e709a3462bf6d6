/*
 * Brings one file from the server into the persistent content folder, or finds that the copy here
 * will do. Fetch settles which hash to expect, asks for the headers and calls Bring, which
 * continues or begins the working file, lets Transfer watch over the bytes and has a worker check
 * the result and move it into place. These steps report through the request's _failReason, which
 * the caller reads after each co_await; several set it early to a provisional value. Questions to
 * the server answer through promises instead and leave that reason alone.
 */
#include "game/content/downloads/file_fetcher.h"

#include "data/crypto.h"
#include "data/text.h"
#include "game/content/downloads/asset_bundle_info.h"
#include "game/content/downloads/asset_files.h"
#include "game/content/downloads/asset_locator.h"
#include "game/content/downloads/download_handler.h"
#include "game/content/downloads/manifest_manager.h"
#include "game/content/downloads/server_hash.h"
#include "game/core/time/pause_manager.h"
#include "game/platform/hardware/hardware_service.h"
#include "game/platform/network/internet_reachability.h"
#include "game/serialization/json/vantor_json.h"
#include "loop/tasks.h"
#include "loop/time.h"
#include "object/type.h"

TYPE(FileFetcher, "Vantor.Downloads.FileFetcher") { type.Base<Component>(); }

// What the server has told of a file, as far as it has.
struct FileFetcher::ExpectedFile {
  std::string Hash;
  std::optional<int64_t> Length = {};
  // Some servers' tags only look like a hash. What came and did not fit one is remembered here by its own hash: if just
  // that comes again, it is the file.
  std::shared_ptr<std::string> Refused = {};
};

namespace {
constexpr double PoorConnection = 5 * 1024;  // bytes a second, since the transfer's start
constexpr int64_t KeptFree = 100'000'000;    // bytes, for what the child makes
constexpr int64_t UnknownLength = 2'147'483'647;
constexpr int64_t LargestManifest = 16 << 20;
constexpr int RangeNotSatisfiable = 416;

int64_t FreeSpace() {
  // A negative figure counts as unlimited room, so that it stops no download.
  const int64_t space = AvailableFreeSpace();
  return space < 0 ? std::numeric_limits<int64_t>::max() : space;
}

bool IsObject(const std::string& json) { return VantorJson::JSONDecode(json).Get<ValueMap>(); }

// For files without a hash: a page in their place. Texts may begin like one.
bool IsPageInstead(const std::string& file, RequestKind kind) {
  constexpr size_t Looked = 4096;
  const Bytes start = AssetFiles::ReadStart(file, Looked);
  if (!IsWebPage(start)) return false;
  const std::string text = Upper(RepairUtf8(AsText(start)));
  // The search is in capitals because the text was raised to them. A text that merely begins like
  // a page passes unless one of these marks is in its first 4096 bytes; for other kinds the
  // beginning is enough.
  return kind != RequestKind::Text || text.find("<ERROR>") != text.npos || text.find("<HTML") != text.npos;
}

// On a worker: what has come takes its place if it is what it should be, and goes otherwise.
Request<FailReason> PutInPlace(const std::string& working, const std::string& place, const std::string& hash,
                               const std::shared_ptr<std::string>& refused) {
  return RunInBackground([=] {
    const bool isList = place.ends_with(AssetFiles::ServerManifest);
    const RequestKind kind = KindOfFile(place);
    const std::string own = hash.empty() ? hash : HashFile(Digest::Md5, working);
    // Stores the hash of this try and compares it with that of the last. On the first try the
    // stored one is empty, so this is false. If the tag says A and the bytes hash to B twice, the
    // second try is judged as if there were no hash.
    const bool isAsBefore = refused && std::exchange(*refused, own) == own;
    if ((hash.empty() || isAsBefore ? IsPageInstead(working, kind) : own != hash) ||
        (kind == RequestKind::Bundle && !AssetBundleInfo(working).IsValid()) ||
        (isList && !IsObject(Files::ReadText(working).value_or("")))) {
      // Otherwise the next try would continue from bytes that are known to be wrong.
      Files::Delete(working);
      return FailReason::InvalidResponse;
    }
    Files::PutInPlace(working, place);
    return FailReason::None;
  });
}

// Whether there is nothing to fetch. Without a hash a file that is here is current, but for the server's list; so is
// one that came with the game.
Request<bool> IsCurrent(const std::string& path, const std::string& hash) {
  return RunInBackground(
      [=, present = AssetFiles::GetLocalPath(path), isPackaged = AssetFiles::StreamingAssets.Exists(path)] {
        // Settles two cases without hashing: a missing file is not current, a packaged one is.
        if (present.empty() || isPackaged) return isPackaged;
        return hash.empty() ? path != AssetFiles::ServerManifest : HashFile(Digest::Md5, present) == hash;
      });
}

bool IsReachable() {
  // Without a host to ask, the server counts as out of reach, whatever the network says.
  return !AssetDownloaderConfiguration::RemoteHost().empty() &&
         VantorInternetReachability::Instance().IsInternetReachable();
}

FailReason ReasonOf(const HttpRequest& transfer, const AssetDownloadHandler& handler) {
  // Comes first because the handler itself refuses further data after a failed write, so the
  // transfer's own outcome would hide the cause.
  if (handler.HasFailedToWrite()) return FailReason::DiskFull;
  if (transfer.Outcome() == HttpOutcome::Success) return FailReason::None;
  if (transfer.Status() == RangeNotSatisfiable) return FailReason::None;  // all had come; its hash will tell
  const bool isCut = transfer.Outcome() == HttpOutcome::ConnectionError;
  return isCut ? FailReason::CannotConnectToInternet : FailReason::InvalidResponse;
}
}  // namespace

Request<std::shared_ptr<HttpRequest>> FileFetcher::RequestHeaders(const RequestHandle& request) {
  const Promise<std::shared_ptr<HttpRequest>> answer;
  const Request<std::shared_ptr<HttpRequest>> asked = answer.Get();
  StartRoutine(Ask(request, answer));
  return asked;
}

Routine FileFetcher::Ask(RequestHandle request, Promise<std::shared_ptr<HttpRequest>> answer) {
  const auto head = HttpRequest::Make("HEAD", request->RemoteUri());
  // Made anew instead of taken from the request, whose headers are meant for the fetch.
  head->Headers = AssetDownloadRequestHeaders().GetHeaders();
  bool isInTime = IsReachable();
  if (isInTime) head->Send();
  for (double passed = 0; isInTime && head->Outcome() == HttpOutcome::Running;) {
    co_await NextFrame();
    co_await WaitIfPaused(true);
    // Added after the wait, so a pause of many frames costs the time limit only one frame's delta.
    passed += Time::Delta();
    isInTime = passed <= request->TimeoutDuration && IsReachable();
  }
  if (!isInTime) head->Abort();
  answer.Succeed(isInTime ? head : nullptr);
}

Request<bool> FileFetcher::ValidateUpToDate(const RequestHandle& request) {
  const Promise<bool> isToFetch;
  const Request<bool> asked = isToFetch.Get();
  StartRoutine(Validate(request, isToFetch));
  return asked;
}

Routine FileFetcher::Validate(RequestHandle request, Promise<bool> isToFetch) {
  // The reference outlasts every co_await because the routine holds its own share of the request.
  const std::string& path = request->_relativePath;
  std::string hash = ManifestManager::Instance().ServerManifest().GetHash(path);
  // A missing file has to be fetched whatever its hash, so the server is asked only about one that
  // is here.
  if (hash.empty() && AssetFiles::Exists(path)) {
    const Request<std::string> asked = request->RequestServerHash();
    co_await asked;
    hash = asked.Result();
  }
  const Request<bool> compared = IsCurrent(path, hash);
  co_await compared;
  isToFetch.Succeed(!compared.Result());
}

Routine FileFetcher::Fetch(RequestHandle request) {
  const std::string& path = request->_relativePath;
  const bool isServerManifest = path == AssetFiles::ServerManifest;
  request->_failReason = FailReason::InvalidRequest;  // also if something unforeseen ends this
  if (!isServerManifest && !AssetFiles::IsContent(path)) co_return;
  KindOfFile(path);  // refuses what has none

  // The lookup below reads the server's list, so this wait comes first; the fetch of that list
  // goes without it.
  if (!isServerManifest) co_await ManifestManager::Instance().ServerListed();
  ExpectedFile expected{.Hash = request->_hash};
  // A reference into expected: what is assigned to it here and further down is what Bring will
  // check against. A hash given with the request goes before the manifest's.
  std::string& hash = expected.Hash;
  if (hash.empty()) hash = ManifestManager::Instance().ServerManifest().GetHash(path);
  // True if the file can be judged without asking the server. A packaged file always ends in this
  // block, so after it isKnown means that there is a hash.
  const bool isKnown = !hash.empty() || AssetFiles::StreamingAssets.Exists(path);
  if (isKnown) {
    const Request<bool> compared = IsCurrent(path, hash);
    co_await compared;
    if (compared.Result()) {
      request->_failReason = FailReason::None;
      co_return;
    }
  }

  const Request<std::shared_ptr<HttpRequest>> asked = request->RequestHeaders();
  co_await asked;
  const std::shared_ptr<HttpRequest> head = asked.Result();
  if (!head) {
    // A null head has two causes, told apart by whether the server can be reached now.
    request->_failReason = IsReachable() ? FailReason::TimeOut : FailReason::CannotConnectToInternet;
    co_return;
  }
  request->_hasServerAnswered = head->Outcome() == HttpOutcome::Success;
  if (request->_hasServerAnswered)
    expected.Length = ParseContentLength(head->ReplyHeader("Content-Length").value_or(""));
  // Without an answer the hash stays empty, and a file that is here then counts as current, so it
  // can be used offline. Only the server's list does not get by that way.
  if (!isKnown) {
    if (request->_hasServerAnswered) hash = HashOfTag(head->ReplyHeader("ETag").value_or(""));
    const Request<bool> compared = IsCurrent(path, hash);
    co_await compared;
    const bool isCutOff = head->Outcome() == HttpOutcome::ConnectionError;
    request->_failReason = compared.Result() ? FailReason::None
                           : isCutOff        ? FailReason::CannotConnectToInternet
                                             : FailReason::InvalidResponse;
    if (compared.Result() || !request->_hasServerAnswered) co_return;
  }
  // Only a hash taken from a tag may be doubted. One from the request or the manifest is binding,
  // and a misfit there ends the fetch.
  if (!isKnown && !hash.empty()) expected.Refused = std::make_shared<std::string>();
  co_await Bring(request, expected);
  // Bring gets a copy of expected, but the copies share Refused, so what the first try noted is
  // seen here and by the second. Other failures, such as a cut connection, are not tried again
  // here.
  const bool isRefused = expected.Refused && !expected.Refused->empty();
  if (!isRefused || request->_failReason != FailReason::InvalidResponse) co_return;
  co_await Bring(request, expected);
}

Routine FileFetcher::Bring(RequestHandle request, ExpectedFile expected) {
  const std::optional<int64_t>& told = expected.Length;
  const std::string& path = request->_relativePath;
  const bool isServerManifest = path == AssetFiles::ServerManifest;
  // An untold length compares as less than any number, so it passes here, and the limit below then
  // holds the transfer to 16 MB.
  if (isServerManifest && told > LargestManifest) {
    request->_failReason = FailReason::InvalidResponse;
    co_return;
  }
  const int64_t length = told.value_or(isServerManifest ? LargestManifest : UnknownLength);
  const std::string working = AssetFiles::WorkingPath(path);
  auto begun = int64_t(Files::Size(working).value_or(0));
  // Without a hash halves of two versions could meet.
  if (begun > 0 &&
      (expected.Hash.empty() || begun > length || !ManifestManager::Instance().LocalManifest().Find(path))) {
    // Goes together with setting begun to 0: the transfer must ask for the whole file if the
    // beginning is thrown away.
    Files::DeleteAsync(working);
    begun = 0;
  }
  // For a file of 50,000,000 bytes with 20,000,000 here, more than 130,000,000 must be free: the
  // missing 30,000,000 and the reserve. If the length is untold, only the reserve is asked for.
  if (FreeSpace() - KeptFree <= (told ? length - begun : 0)) {
    request->_failReason = FailReason::DiskFull;
    co_return;
  }
  // If all bytes are here already, nothing is asked for and the working file goes straight to the
  // check.
  if (begun < length) {
    const auto get = HttpRequest::Make("GET", request->RemoteUri());
    // The handler keeps a plain reference to the transfer, so get has to live as long as the
    // handler is used; this routine holds both.
    const auto handler = std::make_shared<AssetDownloadHandler>(*get, working, uint64_t(begun), uint64_t(length));
    // With 300 bytes here this asks for "bytes=300-", the 301st byte onwards.
    if (begun > 0) get->Headers["Range"] = "bytes=" + std::to_string(begun) + "-";
    co_await Transfer(request, get, handler);
    // A reason found by Transfer stands, since it aborted the transfer and the outcome would only
    // tell of that.
    if (request->_failReason == FailReason::None) request->_failReason = ReasonOf(*get, *handler);
    // After a cut connection or a timeout the working file stays, and the next try can continue
    // it.
    if (request->_failReason == FailReason::DiskFull || handler->IsTooLong()) Files::DeleteAsync(working);
    if (request->_failReason != FailReason::None) co_return;
  }
  const std::string place = AssetFiles::PersistentAssets.RelativeToAbsolutePath(path);
  const Request<FailReason> placed = PutInPlace(working, place, expected.Hash, expected.Refused);
  co_await placed;
  // If the worker itself failed, there is no result to read, and the disk is given as the cause.
  request->_failReason = placed.State() == RequestState::Succeeded ? placed.Result() : FailReason::DiskFull;
}

// Until it has ended, or has to.
Routine FileFetcher::Transfer(RequestHandle request, std::shared_ptr<HttpRequest> transfer,
                              std::shared_ptr<AssetDownloadHandler> handler) {
  request->_failReason = FailReason::CannotConnectToInternet;
  if (!IsReachable()) co_return;
  request->_failReason = FailReason::None;
  request->_transfer = transfer;
  request->_received = 0;
  request->_elapsedTime = 0;
  for (const auto& [name, value] : request->Headers.GetHeaders()) transfer->Headers[name] = value;
  // Set before sending, so that the first bytes already have somewhere to go.
  transfer->Sink = handler;
  transfer->Send();
  double passed = 0, poor = 0, idle = 0;
  // Goes on after the last byte until the writes are done, because the file is hashed next and a
  // late write error is noticed only in IsWriting.
  while (transfer->Outcome() == HttpOutcome::Running || handler->IsWriting()) {
    co_await NextFrame();
    co_await WaitIfPaused(true);
    passed += Time::Delta();
    if (handler->IsLengthKnown()) request->_elapsedTime += Time::Delta();
    // Must come before _received is updated, or no frame would ever seem to bring anything.
    idle = transfer->Received() > request->_received ? 0 : idle + Time::Delta();
    request->_received = transfer->Received();
    // After 10 seconds fewer than 51,200 bytes in all count as poor. Unlike idle, this sum never
    // goes back to 0, so poor spells add up over the whole transfer.
    if (double(request->_received) < PoorConnection * passed) poor += Time::Delta();
    if (!IsReachable())
      request->_failReason = FailReason::CannotConnectToInternet;
    else if (idle > request->TimeoutDuration || poor > request->TimeoutDuration)
      request->_failReason = FailReason::TimeOut;
    else if (FreeSpace() <= KeptFree)
      request->_failReason = FailReason::DiskFull;
    if (request->_failReason != FailReason::None) {
      transfer->Abort();
      break;
    }
    request->SetProgress(handler->Progress());  // whoever hears of it may abort the request
  }
  request->_transfer = nullptr;
}
