/*
 * Tells a staff device by three signs, of which one is enough: its name, a file in the user's
 * storage, or a file on a configured host. The first two are looked up at the time of the
 * question, while Refresh asks for the third and OnFileRequestComplete remembers the outcome.
 */
#include "game/platform/system/legacy_authentication_service.h"

#include "data/files.h"
#include "data/text.h"
#include "device/host.h"
#include "game/core/services/core_services.h"
#include "game/platform/network/internet_reachability.h"
#include "game/platform/system/platform_service.h"
#include "net/http.h"

namespace {
// Case does not matter, and the marker may stand anywhere in the name. An empty marker would be
// found in every name, hence the check before it.
bool IsNamedSo() {
  const std::string marker = Host::Current().Settings.Get("staff_device");
  return !marker.empty() && Upper(Host::Current().Device->Name()).find(Upper(marker)) != std::string::npos;
}
bool HasVantorGameFile(const std::string& name) {
  const auto platform = CoreServices::Get<PlatformService>();
  const std::string folder = platform ? platform->GetExternalStorageDirectory() : "";
  return !folder.empty() && Files::Exists(folder + "/" + LegacyAuthenticationService::Folder + "/" + name);
}
}  // namespace

bool LegacyAuthenticationService::IsAuthenticated() const {
  return _isNetworkValidated || IsNamedSo() || HasVantorGameFile(FileName);
}

void LegacyAuthenticationService::Refresh() {
  constexpr int localNetwork = 2;
  const BuildSettings& settings = Host::Current().Settings;
  const std::string host = settings.Get("staff_host"), key = settings.Get("staff_host_key");
  // One request at a time, and none after a success. A failed one leaves _request empty, so the
  // next Refresh asks again.
  if (_request || _isNetworkValidated || host.empty() || key.empty()) return;
  if (VantorInternetReachability::Instance().NetworkReachability() != localNetwork) return;
  _request = HttpRequest::Make("GET", "https://" + host + "/" + FileName);
  _request->PinnedKey = key;
  _request->Send().Completed().Add(this, &LegacyAuthenticationService::OnFileRequestComplete);
}

void LegacyAuthenticationService::OnFileRequestComplete() {
  _isNetworkValidated = _request->Outcome() == HttpOutcome::Success && _request->Status() == 200;
  _request = nullptr;
  Updated();
}
