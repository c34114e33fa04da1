#pragma once

#include <chrono>
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace velkor {

/// A length of time in ticks of 100 nanoseconds. It takes every whole unit: `TimeSpan(5min)`, `now + 24h`.
using TimeSpan = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;

constexpr double TotalSeconds(TimeSpan span) { return std::chrono::duration<double>(span).count(); }
/// To the nearest tick; what is too long becomes the longest span.
TimeSpan FromSeconds(double seconds);

/// "[-][d.]hh:mm:ss[.fffffff]", as configuration and the server write it: "1.00:00:00" is a day.
std::string ToText(TimeSpan span);
/// Reads that form; seconds and leading zeros may be missing, and a number alone means days.
std::optional<TimeSpan> ParseTimeSpan(std::string_view text);
/// "30:02:05": hours, minutes and seconds of a countdown, the days counted in hours.
std::string ToCountdownText(TimeSpan span);

/// What a date and time refers to: the world's clock, the device's time zone, or whatever the reader knows.
enum class DateTimeKind : uint8_t { Unspecified, Utc, Local };

/// A date and time of day, from 0001-01-01 to the end of 9999; beyond that it stays at the first or last moment.
/// Comparisons and differences look at the clock's reading, not at the kind: bring both to UTC first.
class DateTime {
 public:
  constexpr DateTime() = default;
  /// Throws `std::out_of_range` when there is no such date or time.
  DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0,
           DateTimeKind kind = DateTimeKind::Unspecified);
  /// Ticks since 0001-01-01.
  static constexpr DateTime FromTicks(int64_t ticks, DateTimeKind kind = DateTimeKind::Unspecified) {
    return DateTime(ticks < 0 ? 0 : ticks > kLastTick ? kLastTick : ticks, kind);
  }
  static constexpr DateTime FromUnix(TimeSpan since1970) { return DateTime(kUnixEpoch, DateTimeKind::Utc) + since1970; }
  static constexpr DateTime Max() { return DateTime(kLastTick, DateTimeKind::Unspecified); }
  /// Reads ISO 8601, "yyyy/MM/dd" and "MM/dd/yyyy" dates; the time, AM or PM, and the zone may be missing. With a zone
  /// the answer is in UTC, without one its kind is unspecified.
  static std::optional<DateTime> Parse(std::string_view text);

  constexpr int64_t Ticks() const { return ticks_; }
  constexpr DateTimeKind Kind() const { return kind_; }
  constexpr DateTime WithKind(DateTimeKind kind) const { return DateTime(ticks_, kind); }

  int Year() const { return int(Calendar().year()); }
  int Month() const { return int(unsigned(Calendar().month())); }
  int Day() const { return int(unsigned(Calendar().day())); }
  int DayOfYear() const;
  std::chrono::weekday DayOfWeek() const { return std::chrono::weekday(SystemDay()); }
  constexpr int Hour() const { return int(TimeOfDay() / std::chrono::hours(1)); }
  constexpr int Minute() const { return int(TimeOfDay() / std::chrono::minutes(1) % 60); }
  constexpr int Second() const { return int(TimeOfDay() / std::chrono::seconds(1) % 60); }
  constexpr DateTime Date() const { return DateTime(ticks_ - ticks_ % kTicksPerDay, kind_); }
  constexpr TimeSpan TimeOfDay() const { return TimeSpan(ticks_ % kTicksPerDay); }

  /// The same moment; an unspecified kind is taken as the device's local time.
  DateTime ToUtc() const;
  /// The same moment on the device's clock; an unspecified kind is taken as UTC.
  DateTime ToLocal() const;
  /// By how much the device's time zone is ahead of UTC at this moment.
  TimeSpan LocalOffset() const { return ToUtc().ToLocal() - ToUtc(); }
  /// Since 1970-01-01 UTC.
  TimeSpan SinceUnixEpoch() const { return TimeSpan(ToUtc().ticks_ - kUnixEpoch); }
  int64_t UnixSeconds() const { return std::chrono::floor<std::chrono::seconds>(SinceUnixEpoch()).count(); }

  /// A standard format ("d", "G", "s"…) or a pattern ("yyyy/MM/dd HH:mm"), with English names. The general form is
  /// "2024/03/05 1:05:09 PM". Throws `FormatError`.
  std::string ToText(std::string_view format = "G") const;
  /// "2024-03-05T13:05:09Z", with as many decimals as count.
  std::string ToIso() const { return ToText("yyyy-MM-ddTHH:mm:ss.FFFFFFFK"); }

  constexpr DateTime operator+(TimeSpan span) const {
    int64_t ticks = 0;
    if (__builtin_add_overflow(ticks_, span.count(), &ticks))
      ticks = kLastTick;  // only a long way forward can overflow
    return FromTicks(ticks, kind_);
  }
  constexpr DateTime operator-(TimeSpan span) const {
    return span == TimeSpan::min() ? DateTime(kLastTick, kind_) : *this + -span;
  }
  constexpr DateTime& operator+=(TimeSpan span) { return *this = *this + span; }
  constexpr DateTime& operator-=(TimeSpan span) { return *this = *this - span; }
  constexpr TimeSpan operator-(const DateTime& other) const { return TimeSpan(ticks_ - other.ticks_); }
  constexpr std::strong_ordering operator<=>(const DateTime& other) const { return ticks_ <=> other.ticks_; }
  constexpr bool operator==(const DateTime& other) const { return ticks_ == other.ticks_; }

 private:
  static constexpr int64_t kTicksPerDay = TimeSpan(std::chrono::hours(24)).count();
  static constexpr int64_t kUnixEpoch = 719'162 * kTicksPerDay;
  static constexpr int64_t kLastTick = 3'652'059 * kTicksPerDay - 1;

  constexpr DateTime(int64_t ticks, DateTimeKind kind) : ticks_(ticks), kind_(kind) {}
  std::chrono::sys_days SystemDay() const {
    return std::chrono::sys_days(std::chrono::days((ticks_ - kUnixEpoch - ticks_ % kTicksPerDay) / kTicksPerDay));
  }
  std::chrono::year_month_day Calendar() const { return SystemDay(); }

  int64_t ticks_ = 0;
  DateTimeKind kind_ = DateTimeKind::Unspecified;
};

}  // namespace velkor
