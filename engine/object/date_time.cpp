#include "object/date_time.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <ctime>

namespace {
constexpr int64_t UnixEpoch = 719'162 * DateTime::TicksPerDay;
constexpr int64_t LastTicks = 3'652'059 * DateTime::TicksPerDay - 1;  // the end of the year 9999

std::function<DateTime()> s_clock;

std::chrono::year_month_day CalendarDate(DateTime moment) {
  return std::chrono::sys_days(std::chrono::days(moment.Ticks / DateTime::TicksPerDay - 719'162));
}

// What a text said, field by field.
struct Fields {
  int Year = 1, Month = 1, Day = 1, Hour = 0, Minute = 0, Second = 0;
  int64_t Fraction = 0;        // ticks
  int OffsetMinutes = 0;       // of the zone that the text is written for
  std::optional<bool> IsPm{};  // with a twelve-hour clock

  std::optional<DateTime> Moment() const {
    int hour = Hour;
    if (IsPm) {
      if (hour < 1 || hour > 12) return {};
      hour = hour % 12 + (*IsPm ? 12 : 0);
    }
    const std::chrono::year_month_day date{std::chrono::year(Year), std::chrono::month(unsigned(Month)),
                                           std::chrono::day(unsigned(Day))};
    if (Year < 1 || Year > 9999 || !date.ok() || hour > 23 || Minute > 59 || Second > 59) return {};
    const int64_t days = std::chrono::sys_days(date).time_since_epoch().count() + 719'162;
    const int64_t seconds = (int64_t(hour) * 60 + Minute - OffsetMinutes) * 60 + Second;
    const int64_t ticks = days * DateTime::TicksPerDay + seconds * DateTime::TicksPerSecond + Fraction;
    if (ticks < 0 || ticks > LastTicks) return {};
    return DateTime{ticks};
  }
};

class Scanner {
 public:
  explicit Scanner(std::string_view text) : _left(text) {}

  bool AtEnd() const { return _left.empty(); }
  char Next() const { return _left.empty() ? '\0' : _left.front(); }
  bool Take(char c) {
    if (Next() != c) return false;
    _left.remove_prefix(1);
    return true;
  }
  bool Number(int fewest, int most, int& value) {
    int digits = 0;
    value = 0;
    while (digits < most && Next() >= '0' && Next() <= '9') {
      value = value * 10 + (Next() - '0');
      _left.remove_prefix(1);
      ++digits;
    }
    return digits >= fewest;
  }
  bool HalfOfDay(std::optional<bool>& isPm) {
    if (_left.size() < 2 || (_left[1] | 32) != 'm') return false;
    const char half = char(_left[0] | 32);
    if (half != 'a' && half != 'p') return false;
    isPm = half == 'p';
    _left.remove_prefix(2);
    return true;
  }

 private:
  std::string_view _left;
};

bool ScanDate(Scanner& text, Fields& fields) {
  int first;
  if (!text.Number(1, 4, first)) return false;
  if (text.Take('-')) {
    fields.Year = first;
    return text.Number(1, 2, fields.Month) && text.Take('-') && text.Number(1, 2, fields.Day);
  }
  fields.Month = first;
  return text.Take('/') && text.Number(1, 2, fields.Day) && text.Take('/') && text.Number(4, 4, fields.Year);
}

bool ScanTime(Scanner& text, Fields& fields) {
  if (!text.Number(1, 2, fields.Hour) || !text.Take(':') || !text.Number(2, 2, fields.Minute)) return false;
  if (text.Take(':')) {
    if (!text.Number(2, 2, fields.Second)) return false;
    if (text.Take('.')) {
      int digit;
      if (!text.Number(1, 1, digit)) return false;
      int64_t unit = DateTime::TicksPerSecond / 10;
      do {
        fields.Fraction += digit * unit;
        unit /= 10;
      } while (text.Number(1, 1, digit));
    }
  }
  text.Take(' ');
  return true;
}

bool ScanZone(Scanner& text, Fields& fields) {
  if (text.AtEnd() || text.Take('Z')) return true;
  const int sign = text.Take('+') ? 1 : text.Take('-') ? -1 : 0;
  int hours, minutes = 0;
  if (!sign || !text.Number(2, 2, hours)) return false;
  text.Take(':');
  if (!text.AtEnd() && !text.Number(2, 2, minutes)) return false;
  fields.OffsetMinutes = sign * (hours * 60 + minutes);
  return true;
}

constexpr std::array<std::string_view, 8> Tokens = {"yyyy", "MM", "dd", "HH", "mm", "ss", "tt", "h"};

std::string_view TakeToken(std::string_view& pattern) {
  for (std::string_view token : Tokens) {
    if (!pattern.starts_with(token)) continue;
    pattern.remove_prefix(token.size());
    return token;
  }
  return {};
}
}  // namespace

DateTime DateTime::Now() {
  if (s_clock) return s_clock();
  const auto now = std::chrono::system_clock::now().time_since_epoch();
  return {UnixEpoch + std::chrono::duration_cast<std::chrono::nanoseconds>(now).count() / 100};
}

void DateTime::SetClock(std::function<DateTime()> clock) { s_clock = std::move(clock); }

DateTime DateTime::FromUnix(double seconds) {
  const double ticks = std::round(seconds * TicksPerSecond);
  if (!(ticks > -double(UnixEpoch))) return {};
  if (ticks > double(LastTicks - UnixEpoch)) return {LastTicks};
  return {UnixEpoch + int64_t(ticks)};
}

double DateTime::ToUnix() const { return double(Ticks - UnixEpoch) / TicksPerSecond; }

std::optional<DateTime> DateTime::FromDate(int year, int month, int day, int hour, int minute, int second) {
  return Fields{.Year = year, .Month = month, .Day = day, .Hour = hour, .Minute = minute, .Second = second}.Moment();
}

DateTime DateTime::ToLocal() const {
  const time_t seconds = (Ticks - UnixEpoch) / TicksPerSecond;
  tm local{};
  if (!localtime_r(&seconds, &local)) return *this;
  return {std::clamp<int64_t>(Ticks + local.tm_gmtoff * TicksPerSecond, 0, LastTicks)};
}

int DateTime::Year() const { return int(CalendarDate(*this).year()); }
int DateTime::Month() const { return int(unsigned(CalendarDate(*this).month())); }
int DateTime::Day() const { return int(unsigned(CalendarDate(*this).day())); }

std::string DateTime::Format(std::string_view pattern) const {
  const int second = int(Ticks / TicksPerSecond % 60), minute = int(Ticks / TicksPerSecond / 60 % 60);
  const int hour = int(Ticks / TicksPerSecond / 3600 % 24);
  std::string text;
  const auto append = [&](int value, size_t width) {
    const std::string digits = std::to_string(value);
    text.append(width - std::min(width, digits.size()), '0').append(digits);
  };
  while (!pattern.empty()) {
    const std::string_view token = TakeToken(pattern);
    if (token == "yyyy")
      append(Year(), 4);
    else if (token == "MM")
      append(Month(), 2);
    else if (token == "dd")
      append(Day(), 2);
    else if (token == "HH")
      append(hour, 2);
    else if (token == "h")
      append(hour % 12 ? hour % 12 : 12, 1);
    else if (token == "mm")
      append(minute, 2);
    else if (token == "ss")
      append(second, 2);
    else if (token == "tt")
      text += hour < 12 ? "AM" : "PM";
    else {
      text += pattern.front();
      pattern.remove_prefix(1);
    }
  }
  return text;
}

std::optional<DateTime> DateTime::Parse(std::string_view text, std::string_view pattern) {
  Scanner scanner(text);
  Fields fields;
  if (pattern.empty()) {
    if (!ScanDate(scanner, fields)) return {};
    if (scanner.Take('T') || scanner.Take(' ')) {
      if (!ScanTime(scanner, fields)) return {};
      scanner.HalfOfDay(fields.IsPm);
      if (!ScanZone(scanner, fields)) return {};
    }
    return scanner.AtEnd() ? fields.Moment() : std::nullopt;
  }
  while (!pattern.empty()) {
    const std::string_view token = TakeToken(pattern);
    bool fits;
    if (token == "yyyy")
      fits = scanner.Number(4, 4, fields.Year);
    else if (token == "MM")
      fits = scanner.Number(2, 2, fields.Month);
    else if (token == "dd")
      fits = scanner.Number(2, 2, fields.Day);
    else if (token == "HH")
      fits = scanner.Number(2, 2, fields.Hour);
    else if (token == "h")
      fits = scanner.Number(1, 2, fields.Hour);
    else if (token == "mm")
      fits = scanner.Number(2, 2, fields.Minute);
    else if (token == "ss")
      fits = scanner.Number(2, 2, fields.Second);
    else if (token == "tt")
      fits = scanner.HalfOfDay(fields.IsPm);
    else {
      fits = scanner.Take(pattern.front());
      pattern.remove_prefix(1);
    }
    if (!fits) return {};
  }
  return scanner.AtEnd() ? fields.Moment() : std::nullopt;
}
