#include "game/content/downloads/download_request.h"

#include <algorithm>

#include "game/content/downloads/asset_locator.h"
#include "game/content/localization/localization_service.h"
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

std::string AssetDownloadRequest::RemoteUri() const { return AssetLocator::GetRemoteUri(_relativePath); }

RoutineWait AssetDownloadRequest::Ended() const {
  return Until([self = Ref(this)] { return !self || self->_isComplete; });
}

void AssetDownloadRequest::SetProgress(float progress) {
  if (progress <= _progress) return;
  _progress = progress;
  ProgressUpdated(*this);
}

BulkRequest::BulkRequest(std::vector<std::string> paths) : AssetDownloadRequest("") {
  for (std::string& path : paths)
    if (!path.empty() && std::count(_paths.begin(), _paths.end(), path) == 0) _paths.push_back(std::move(path));
}

void BulkRequest::Follow(AssetDownloadRequest& file, size_t place) {
  file.ProgressUpdated.Add(this, [this, place](const AssetDownloadRequest& one) {
    SetProgress((float(place) + one.Progress()) / float(_paths.size()));
  });
  Guarded(this, [&] { FileStartDownload(file); });
}
