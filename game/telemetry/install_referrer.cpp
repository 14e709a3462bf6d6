/*
 * Fetches the install referrer from the store, keeps its JSON in the preferences and reports the
 * details as a telemetry event. The client parses what an earlier run has kept as it is
 * constructed; a request is answered from that, or else connects to the store. Once the store
 * reports a connection, the details are read and announced, and the connection is closed.
 * Listeners have to subscribe before they ask, since known details are announced inside of the
 * request.
 */
#include "game/telemetry/install_referrer.h"

#include "data/json.h"
#include "data/preferences.h"
#include "data/text.h"
#include "device/host.h"
#include "game/telemetry/vantor_telemetry.h"
#include "object/log.h"

namespace {
constexpr const char* DetailsKey = "GooglePlayInstallReferrerClientReferrerDetailsJson";
constexpr size_t LongestKept = 1024;  // a reply may not fill the preferences

// Whatever the letter case of its name. A value of another kind is as good as none.
template <class T>
void Read(const ValueMap& values, std::string_view name, T& result) {
  // The whole map is walked because keys are compared without regard to case. If several names
  // differ only in case, the last one with a fitting value wins.
  for (const ValueMap::Entry& entry : values) {
    const std::string* key = entry.first.Get<std::string>();
    const T* value = entry.second.Get<T>();
    if (key && value && Compare(*key, name, TextOrder::IgnoreCase) == 0) result = *value;
  }
}
}  // namespace

std::optional<GooglePlayInstallReferrerDetails> GooglePlayInstallReferrerDetails::Parse(std::string_view json) {
  Value value;
  try {
    value = ParseJson(json);
  } catch (const FormatError&) {
    return std::nullopt;
  }
  const ValueMap* values = value.Get<ValueMap>();
  if (!values) return std::nullopt;
  // From here on there is always a result: a JSON object without a known name yields the defaults,
  // such as 0 for both timestamps.
  GooglePlayInstallReferrerDetails details;
  Read(*values, "GooglePlayInstant", details.GooglePlayInstant);
  Read(*values, "InstallBeginTimestampSeconds", details.InstallBeginTimestampSeconds);
  Read(*values, "InstallReferrer", details.InstallReferrer);
  Read(*values, "ReferrerClickTimestampSeconds", details.ReferrerClickTimestampSeconds);
  return details;
}

GooglePlayInstallReferrerClient::GooglePlayInstallReferrerClient()
    : _details(GooglePlayInstallReferrerDetails::Parse(Preferences::Get(DetailsKey, ""))) {
  Host::Current().Store->ReferrerReported.Add(this, &GooglePlayInstallReferrerClient::OnReferrerReported);
}

void GooglePlayInstallReferrerClient::RequestDetails() {
  if (_details) return DetailsReceived(*_details);
  // The flag is set by the request that connects and cleared by the next report. Requests made
  // meanwhile do not connect again, but one made after a failure does.
  if (Host::Current().Store->IsReferrerConnected() || std::exchange(_isConnecting, true)) return;
  Host::Current().Store->ConnectReferrer();
}

void GooglePlayInstallReferrerClient::OnReferrerReported(ReferrerReport report) {
  _isConnecting = false;
  const std::string response = "InstallReferrerClient.InstallReferrerResponse.";
  switch (report) {
    case ReferrerReport::Connected:
      Log::Message(response + "OK");
      // The details are read while the connection is open, hence before the disconnect.
      RefreshReferrerDetails();
      Host::Current().Store->DisconnectReferrer();
      break;
    case ReferrerReport::Disconnected: Log::Message(response + "SERVICE_DISCONNECTED"); break;
    case ReferrerReport::Unavailable: Log::Warning(response + "SERVICE_UNAVAILABLE"); break;
    case ReferrerReport::Unsupported: Log::Message(response + "FEATURE_NOT_SUPPORTED"); break;
    case ReferrerReport::WrongUse: Log::Error(response + "DEVELOPER_ERROR"); break;
  }
}

void GooglePlayInstallReferrerClient::RefreshReferrerDetails() {
  const std::string json = Host::Current().Store->ReferrerDetails();
  if (json.empty()) return;
  // The limit is inclusive: 1024 bytes are stored and 1025 are not, though both are parsed and
  // reported in this run.
  if (json.size() <= LongestKept) Preferences::Set(DetailsKey, json);  // else the next start asks again
  _details = GooglePlayInstallReferrerDetails::Parse(json);
  // A reply that does not parse raises nothing and leaves the details unknown, so a later request
  // does not answer from them.
  if (_details) DetailsReceived(*_details);
}

void GooglePlayTelemetry::LogInstallReferrerDetails() {
  _client.DetailsReceived.Add(this, &GooglePlayTelemetry::OnInstallReferrerDetailsReceived);
  _client.RequestDetails();
}

void GooglePlayTelemetry::OnInstallReferrerDetailsReceived(const GooglePlayInstallReferrerDetails& details) {
  // The timestamps travel as text, so one that the store left out is reported as "0".
  VantorTelemetry::LogEvent("InstallReferral",
                            {{"InstallBeginTimestampSeconds", std::to_string(details.InstallBeginTimestampSeconds)},
                             {"InstallReferrer", details.InstallReferrer},
                             {"ReferrerClickTimestampSeconds", std::to_string(details.ReferrerClickTimestampSeconds)}});
}
