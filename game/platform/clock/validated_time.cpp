/*
 * Keeps a UTC clock that runs on real time from a reference point, which a time server's answer
 * sets. Initialize, the end of a pause, regained reachability and OnUpdate lead to Refresh, which
 * asks through NtpClient; the answer arrives in OnInternetTimeReceived. The last server time and
 * its age are also saved, and IsTrusted judges the clock by these two. Until a server has
 * answered, the reference is taken from the device's clock.
 */
#include "game/platform/clock/validated_time.h"

#include <cmath>

#include "device/app.h"
#include "device/host.h"
#include "game/core/services/format.h"
#include "game/persistence/saves/save_manager.h"
#include "game/platform/clock/ntp_client.h"
#include "game/platform/network/internet_reachability.h"
#include "game/serialization/json/typed_reads.h"
#include "loop/time.h"
#include "object/type.h"

TYPE(ValidatedTime, "Vantor.Ntp.ValidatedTime") { type.Base<SubjectObserver>(); }

Event<Ref<ValidatedTime>> ValidatedTime::ResponseReceived;
Event<bool> ValidatedTime::TrustChanged;

namespace {
constexpr const char* SecondsSinceServerResponseKey = "Vantor.Ntp.ValidatedTime.SecondsSinceServerResponse";
constexpr const char* UtcServerTimeKey = "Vantor.Ntp.ValidatedTime.UtcServerTime";
constexpr const char* TimeFormat = "MM/dd/yyyy HH:mm:ss";

// What the clock runs on from.
struct {
  DateTime Time;         // unset: the device's clock is followed
  double Timestamp = 0;  // of real time, when it was that late
  bool HasAnswer = false;
} s_reference;

const StartHook s_start("Validated time", StartHook::AfterFirstScene, [] { ValidatedTime::PrewarmInstance(); });
// The reference and the events are static and would otherwise carry times and handlers into the
// next session.
const SessionReset s_validatedTimeReset([] {
  s_reference = {};
  ValidatedTime::ResponseReceived.Clear();
  ValidatedTime::TrustChanged.Clear();
});

// Time and real time must be set together, since UtcTime adds the difference since then.
void SetTime(DateTime time) {
  s_reference.Time = time;
  s_reference.Timestamp = Time::RealTime();
}

// A missing or unreadable text gives the default DateTime, which is older than any answer and too
// far away for IsTrusted.
DateTime SavedServerTime() {
  return DateTime::Parse(SaveManager::Instance().Load(UtcServerTimeKey, ""), TimeFormat).value_or(DateTime());
}

int32_t SavedAge() {
  return ConvertValue<int32_t>(SaveManager::Instance().Load(SecondsSinceServerResponseKey, "")).value_or(0);
}
}  // namespace

void ValidatedTimeConfiguration::LoadFromJsonFile(const JsonFile& json) {
  // Negative intervals become 0, which turns the counting of the age off in OnUpdate.
  RefreshInterval = std::max(json.GetIntValue("RefreshInterval", 300), 0);
  // Six hours hold only if no object is given. A given one replaces them whole, with missing parts
  // as 0: {"Hours":1} makes 3600 seconds.
  ErrorMargin = 6 * 3600;
  const Value given = json.GetObjectValue("ErrorMargin");
  if (const ValueMap* margin = given.Get<ValueMap>())
    ErrorMargin = 86'400.0 * GetValue(*margin, "Days", 0) + 3'600.0 * GetValue(*margin, "Hours", 0) +
                  60.0 * GetValue(*margin, "Minutes", 0) + GetValue(*margin, "Seconds", 0);
}

ValidatedTime::ValidatedTime() = default;
ValidatedTime::~ValidatedTime() = default;

DateTime ValidatedTime::UtcTime() {
  if (!s_reference.Time.Ticks) return DateTime::Now();
  // Set at real time 100 and read at 130, the clock is 30 seconds past the reference. Changing the
  // device's clock does not move it.
  return s_reference.Time + (Time::RealTime() - s_reference.Timestamp);
}

bool ValidatedTime::IsTrusted() {
  if (IsInstanceNull()) return false;
  const double margin = Instance()._configuration->ErrorMargin;
  // Both must hold: the clock lies near the saved server time, and the counted age is below the
  // margin. With six hours, an answer saved seven hours ago fails.
  return std::abs(UtcTime() - SavedServerTime()) <= margin && SavedAge() < margin;
}

std::string ValidatedTime::ToString() {
  return Format("IsTrusted=\"{0}\", LocalTime=\"{1}\", UtcTime=\"{2}\"", IsTrusted(), LocalTime().Format(TimeFormat),
                UtcTime().Format(TimeFormat));
}

void ValidatedTime::Initialize() {
  SingletonComponent::Initialize();
  _configuration = DynamicConfiguration::Create<ValidatedTimeConfiguration>();
  for (const char* key : {SecondsSinceServerResponseKey, UtcServerTimeKey})
    SaveManager::Instance().AddEncryptedKey(key);
  _configuration->Load();  // its kept copy lies under the country that the save manager knows
  // Read only after the loop above has announced the keys as encrypted.
  _age = SavedAge();
  // One second back, so that an interval that begins in this very second is still counted by the
  // first OnUpdate.
  _lastSecond = int64_t(Time::RealTime()) - 1;
  const std::string server = Host::Current().Settings.Get("time_server");
  // Without a server there is no client and nothing is subscribed; Refresh then returns at once.
  if (server.empty()) return;
  _ntpClient = std::make_unique<NtpClient>(server);
  App::Paused.Add(this, &ValidatedTime::OnAppPaused);
  VantorInternetReachability::Instance().ReachabilityChanged.Add(this, &ValidatedTime::OnReachabilityChanged);
  Refresh();
}

void ValidatedTime::OnAppPaused(bool isPaused) {
  if (!isPaused) Refresh();
}

void ValidatedTime::OnReachabilityChanged(bool isReachable) {
  if (isReachable) Refresh();
}

void ValidatedTime::Refresh() {
  if (!_ntpClient) return;
  // Before the first answer the reference follows the device's clock anew; afterwards a refresh
  // leaves it alone until a new answer comes.
  if (!s_reference.HasAnswer) SetTime(DateTime::Now());
  if (VantorInternetReachability::Instance().IsInternetReachable())
    _ntpClient->RequestInternetTime({this, &ValidatedTime::OnInternetTimeReceived});
}

void ValidatedTime::OnInternetTimeReceived(DateTime time) {
  // A time that is not later than the saved one is dropped, so the saved server time never goes
  // back.
  if (time <= SavedServerTime()) return;
  // Taken before the saved values change, to be compared with the state after them.
  const bool wasTrusted = IsTrusted();
  s_reference.HasAnswer = true;
  _age = 0;
  SaveManager::Instance().SaveThreadSafe(SecondsSinceServerResponseKey, "0");
  SaveManager::Instance().SaveThreadSafe(UtcServerTimeKey, time.Format(TimeFormat));
  SetTime(time);
  // Comes after the time is set, so handlers already read the new one.
  ResponseReceived(this);
  if (const bool isTrusted = IsTrusted(); isTrusted != wasTrusted) TrustChanged(isTrusted);
}

void ValidatedTime::OnUpdate() {
  if (const int64_t interval = _configuration->RefreshInterval) {
    // Counts the intervals that ended since the last frame, which may have been hours ago: the device sleeps too.
    const int64_t second = int64_t(Time::RealTime());
    // With an interval of 300, going from second 299 to 905 gives 1205/300 - 599/300 = 4 - 1 = 3,
    // for 300, 600 and 900. Adding the interval keeps a _lastSecond of -1 in the interval before
    // 0, where plain division would round it to 0.
    const int64_t intervals = (second + interval) / interval - (_lastSecond + interval) / interval;
    _lastSecond = second;
    if (intervals == 0) return;
    // Capped because SavedAge reads the number back as an int32_t.
    _age = std::min<int64_t>(_age + intervals * interval, INT32_MAX);
    SaveManager::Instance().SaveThreadSafe(SecondsSinceServerResponseKey, std::to_string(_age));
  }
  // Reached at the end of an interval, or each time if the interval is 0. While the clock is
  // trusted, no question is sent from here.
  if (!IsTrusted()) Refresh();
}
