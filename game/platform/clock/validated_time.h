#pragma once
// ValidatedTime: a clock that can be trusted more than the device's, which a child can set.
//
//   const DateTime now = ValidatedTime::UtcTime();
//   if (ValidatedTime::IsTrusted()) GiveDailyReward(now);
//
// It takes the time from a time server whenever it can, runs on by itself, and remembers the last answer. It is trusted
// while it stays near that answer and the answer is not too old. A build without a time server follows the device's
// clock and is never trusted.
#include <string>

#include "game/core/services/singleton.h"
#include "game/persistence/configurations/dynamic_configuration.h"
#include "object/date_time.h"

class ValidatedTimeConfiguration : public FilterableConfiguration {
 public:
  std::string Key() const override { return "ValidatedTime"; }
  int RefreshInterval = 300;      // seconds; 0: every frame
  double ErrorMargin = 6 * 3600;  // seconds

 protected:
  void LoadFromJsonFile(const JsonFile& json) override;
};

class NtpClient;

class ValidatedTime : public SingletonComponent<ValidatedTime> {
  DESCRIBED;

 public:
  static Event<Ref<ValidatedTime>> ResponseReceived;  // the time server's answer was taken
  static Event<bool> TrustChanged;                    // by such an answer

  ValidatedTime();
  ~ValidatedTime() override;

  static DateTime UtcTime();
  static DateTime LocalTime() { return UtcTime().ToLocal(); }
  static bool IsTrusted();
  static std::string ToString();  // for developers

 protected:
  void Initialize() override;
  void OnUpdate() override;

 private:
  void Refresh();
  void OnInternetTimeReceived(DateTime time);
  void OnAppPaused(bool isPaused);
  void OnReachabilityChanged(bool isReachable);

  Handle<ValidatedTimeConfiguration> _configuration;
  std::unique_ptr<NtpClient> _ntpClient;  // none without a time server
  int64_t _lastSecond = 0;                // of real time, at which the age was counted
  int64_t _age = 0;                       // of the last answer in seconds, as it will be saved
};
