#pragma once
// Moments and calendar dates.
#include <compare>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

// A moment in UTC, counted in steps of 100 ns from the start of the year 1. 0 stands for "never set".
struct DateTime {
  static constexpr int64_t TicksPerSecond = 10'000'000;
  static constexpr int64_t TicksPerDay = 86'400 * TicksPerSecond;

  int64_t Ticks = 0;

  static DateTime Now();
  static DateTime FromUnix(double seconds);
  // None for a date that does not exist.
  static std::optional<DateTime> FromDate(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
  double ToUnix() const;

  // The same moment as the clock on the wall shows it: only for showing and comparing calendar dates.
  DateTime ToLocal() const;

  int Year() const;                                                // 1 to 9999
  int Month() const;                                               // 1 to 12
  int Day() const;                                                 // 1 to 31
  DateTime Date() const { return {Ticks - Ticks % TicksPerDay}; }  // midnight, when the day began

  // yyyy MM dd HH h mm ss tt; everything else stands for itself. "MM/dd/yyyy h:mm:ss tt" -> "07/04/2021 9:05:00 PM"
  std::string Format(std::string_view pattern) const;
  // Without a pattern: any form that we write, and ISO 8601 with "Z" or an offset.
  static std::optional<DateTime> Parse(std::string_view text, std::string_view pattern = {});

  // Where Now comes from, for play scripts that move the clock. Called on any thread; empty: the system's clock.
  static void SetClock(std::function<DateTime()> clock);

  auto operator<=>(const DateTime&) const = default;
  DateTime operator+(double seconds) const { return {Ticks + int64_t(seconds * TicksPerSecond)}; }
  DateTime operator-(double seconds) const { return *this + -seconds; }
  double operator-(DateTime earlier) const { return double(Ticks - earlier.Ticks) / TicksPerSecond; }  // seconds
};
