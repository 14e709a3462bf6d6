#pragma once
// Which link brought the family to the store. The store is asked once in the life of an installation; its answer is
// kept, and reported as the event "InstallReferral" at every start.
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "object/event.h"

enum class ReferrerReport;

struct GooglePlayInstallReferrerDetails {
  bool GooglePlayInstant = false;  // the game was tried without being installed
  int64_t InstallBeginTimestampSeconds = 0, ReferrerClickTimestampSeconds = 0;  // since 1970
  std::string InstallReferrer;

  // From the store's JSON, whatever the letter case of its names. None for a text that holds no details.
  static std::optional<GooglePlayInstallReferrerDetails> Parse(std::string_view json);
};

class GooglePlayInstallReferrerClient : public Object {
 public:
  GooglePlayInstallReferrerClient();

  Event<const GooglePlayInstallReferrerDetails&> DetailsReceived;
  void RequestDetails();  // raises it at once if they are known

 private:
  void OnReferrerReported(ReferrerReport report);
  void RefreshReferrerDetails();

  std::optional<GooglePlayInstallReferrerDetails> _details;
  bool _isConnecting = false;
};

class GooglePlayTelemetry : public Object {
 public:
  void LogInstallReferrerDetails();

 private:
  void OnInstallReferrerDetailsReceived(const GooglePlayInstallReferrerDetails& details);
  GooglePlayInstallReferrerClient _client;
};
