#include "game/content/downloads/download_handler.h"

#include <algorithm>

#include "data/files.h"

namespace {
constexpr int Ok = 200, PartialContent = 206;
constexpr size_t MostWritesAtOnce = 3;  // of up to a megabyte
}  // namespace

AssetDownloadHandler::AssetDownloadHandler(const HttpRequest& request, std::string workingPath, uint64_t present,
                                           uint64_t expected)
    : _request(request), _workingPath(std::move(workingPath)), _present(present), _expected(expected) {}

bool AssetDownloadHandler::IsWriting() {
  std::erase_if(_writes, [this](const Request<>& write) {
    _hasFailedToWrite |= write.State() == RequestState::Failed;
    return write.IsDone();
  });
  return !_writes.empty();
}

bool AssetDownloadHandler::IsReady() { return !IsWriting() || _writes.size() < MostWritesAtOnce; }

// Pages that tell of an error are no part of the file.
bool AssetDownloadHandler::Data(ByteView chunk) {
  if (_request.Status() == Ok && _present > 0) {  // all of it once more: it has changed, or the server knows no parts
    Files::DeleteAsync(_workingPath);
    _present = 0;
  }
  _isTooLong = _present + _request.Received() > _expected;
  const bool isFile = _request.Status() == Ok || _request.Status() == PartialContent;
  if (!isFile || _isTooLong || _hasFailedToWrite) return false;
  _writes.push_back(Files::AppendAsync(_workingPath, {chunk.begin(), chunk.end()}));
  return true;
}

float AssetDownloadHandler::Progress() const {
  const uint64_t whole = _length > 0 ? _present + _length : _expected;
  return float(double(_present + _request.Received()) / double(std::max<uint64_t>(whole, 1)));
}
