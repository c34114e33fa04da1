#include "base/time/date_time.h"

#include <fmt/format.h>

#include <cmath>
#include <ctime>
#include <stdexcept>

namespace velkor {
namespace {

using std::chrono::days;
using std::chrono::hours;
using std::chrono::minutes;
using std::chrono::seconds;

/// Takes a text apart from the left.
class Scanner {
 public:
  explicit Scanner(std::string_view text) : rest_(text) {}

  bool AtEnd() const { return rest_.empty(); }
  char Peek() const { return rest_.empty() ? '\0' : rest_.front(); }
  bool Take(char c) {
    if (Peek() != c || rest_.empty()) return false;
    rest_.remove_prefix(1);
    return true;
  }
  bool TakeAnyOf(std::string_view characters) {
    if (rest_.empty() || characters.find(rest_.front()) == std::string_view::npos) return false;
    rest_.remove_prefix(1);
    return true;
  }
  void SkipBlanks() {
    while (Take(' ')) {
    }
  }
  /// The next digits as a number, at most 8 of them; `digits_` says how many there were.
  std::optional<int> Number(int limit = 99'999'999) {
    int value = 0;
    for (digits_ = 0; digits_ < 8 && Peek() >= '0' && Peek() <= '9'; ++digits_) {
      value = value * 10 + (Peek() - '0');
      rest_.remove_prefix(1);
    }
    if (!digits_ || value > limit) return std::nullopt;
    return value;
  }
  int Digits() const { return digits_; }

  /// A fraction of a second; digits beyond ticks are dropped.
  std::optional<TimeSpan> Fraction() {
    int64_t ticks = 0, unit = TimeSpan(seconds(1)).count() / 10;
    if (Peek() < '0' || Peek() > '9') return std::nullopt;
    for (; Peek() >= '0' && Peek() <= '9'; unit /= 10) {
      ticks += (Peek() - '0') * unit;
      rest_.remove_prefix(1);
    }
    return TimeSpan(ticks);
  }

  /// "18:00", "18:00:00" or "18:00:00.1234567".
  std::optional<TimeSpan> TimeOfDay() {
    auto hour = Number(23);
    if (!hour || !Take(':')) return std::nullopt;
    auto minute = Number(59);
    if (!minute) return std::nullopt;
    TimeSpan time = hours(*hour) + minutes(*minute);
    if (!Take(':')) return time;
    auto second = Number(59);
    if (!second) return std::nullopt;
    time += seconds(*second);
    if (!Take('.')) return time;
    auto fraction = Fraction();
    if (!fraction) return std::nullopt;
    return time + *fraction;
  }

 private:
  std::string_view rest_;
  int digits_ = 0;
};

/// The day since 1970-01-01, empty when the calendar has no such day.
std::optional<days> FindDay(int year, int month, int day) {
  // The standard types would wrap around.
  if (year < 1 || year > 9999 || month < 1 || month > 12 || day < 1 || day > 31) return std::nullopt;
  std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
                                   std::chrono::day(static_cast<unsigned>(day))};
  if (!date.ok()) return std::nullopt;
  return std::chrono::sys_days(date).time_since_epoch();
}

std::optional<days> ScanDate(Scanner& scanner) {
  auto first = scanner.Number();
  bool yearFirst = scanner.Digits() == 4;
  char separator = scanner.Peek();
  if (!first || !scanner.TakeAnyOf("-/")) return std::nullopt;
  auto second = scanner.Number();
  if (!second || !scanner.Take(separator)) return std::nullopt;
  auto third = scanner.Number();
  if (!third || (!yearFirst && scanner.Digits() != 4)) return std::nullopt;
  return yearFirst ? FindDay(*first, *second, *third) : FindDay(*third, *first, *second);
}

std::optional<TimeSpan> ScanZone(Scanner& scanner) {
  if (scanner.TakeAnyOf("Zz")) return TimeSpan(0);
  bool negative = scanner.Peek() == '-';
  if (!scanner.TakeAnyOf("+-")) return std::nullopt;
  auto hour = scanner.Number();
  if (!hour) return std::nullopt;
  int minute = 0;
  if (scanner.Digits() == 4) {
    minute = *hour % 100;
    *hour /= 100;
  } else if (scanner.Take(':')) {
    minute = scanner.Number().value_or(99);
  }
  if (*hour > 14 || minute > 59) return std::nullopt;
  TimeSpan offset = hours(*hour) + minutes(minute);
  return negative ? -offset : offset;
}

/// How far the device's time zone is ahead of UTC at this UTC time.
TimeSpan ZoneOffset(DateTime utc) {
  auto time = std::chrono::floor<seconds>(utc - DateTime::FromUnix({})).count();
  std::tm local{};
  localtime_r(&time, &local);
  return seconds(local.tm_gmtoff);
}

}  // namespace

TimeSpan FromSeconds(double value) {
  double ticks = std::nearbyint(value * static_cast<double>(TimeSpan::period::den));
  if (std::isnan(ticks)) throw std::invalid_argument("A time span can't be made of NaN.");
  if (ticks >= static_cast<double>(INT64_MAX)) return TimeSpan::max();
  if (ticks <= static_cast<double>(INT64_MIN)) return TimeSpan::min();
  return TimeSpan(static_cast<int64_t>(ticks));
}

std::string ToText(TimeSpan span) {
  // Unsigned, because the shortest span has no positive counterpart.
  constexpr uint64_t kPerSecond = TimeSpan::period::den;
  uint64_t ticks = static_cast<uint64_t>(span.count());
  std::string text;
  if (span < TimeSpan(0)) {
    ticks = -ticks;
    text = "-";
  }
  uint64_t second = ticks / kPerSecond;
  if (second >= 86'400) text += fmt::format("{}.", second / 86'400);
  text += fmt::format("{:02}:{:02}:{:02}", second / 3600 % 24, second / 60 % 60, second % 60);
  if (ticks % kPerSecond) text += fmt::format(".{:07}", ticks % kPerSecond);
  return text;
}

std::optional<TimeSpan> ParseTimeSpan(std::string_view text) {
  Scanner scanner(text);
  scanner.SkipBlanks();
  bool negative = scanner.Take('-');
  Scanner start = scanner;
  auto dayCount = scanner.Number(TimeSpan::max() / days(1) - 1);
  TimeSpan span(0);
  if (dayCount && (scanner.Take('.') || scanner.AtEnd())) {
    span = days(*dayCount);
  } else {
    scanner = start;
  }
  if (!dayCount || !scanner.AtEnd()) {
    auto time = scanner.TimeOfDay();
    if (!time) return std::nullopt;
    span += *time;
  }
  scanner.SkipBlanks();
  if (!scanner.AtEnd()) return std::nullopt;
  return negative ? -span : span;
}

std::string ToCountdownText(TimeSpan span) {
  auto left = std::chrono::duration_cast<seconds>(span).count();
  return fmt::format("{:02}:{:02}:{:02}", left / 3600, left / 60 % 60, left % 60);
}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, DateTimeKind kind) : kind_(kind) {
  auto date = FindDay(year, month, day);
  if (!date || hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59) {
    throw std::out_of_range(
        fmt::format("No such date and time: {}-{}-{} {}:{}:{}.", year, month, day, hour, minute, second));
  }
  TimeSpan since1970 = *date + hours(hour) + minutes(minute) + seconds(second);
  ticks_ = kUnixEpoch + since1970.count();
}

std::optional<DateTime> DateTime::Parse(std::string_view text) {
  Scanner scanner(text);
  scanner.SkipBlanks();
  auto date = ScanDate(scanner);
  if (!date) return std::nullopt;
  DateTime result = FromUnix(*date).WithKind(DateTimeKind::Unspecified);
  if (scanner.TakeAnyOf("Tt ") && !scanner.AtEnd()) {
    scanner.SkipBlanks();
    auto time = scanner.TimeOfDay();
    if (!time) return std::nullopt;
    scanner.SkipBlanks();
    if (bool afternoon = scanner.Peek() == 'P' || scanner.Peek() == 'p'; scanner.TakeAnyOf("AaPp")) {
      if (!scanner.TakeAnyOf("Mm") || *time >= hours(13) || *time < hours(1)) return std::nullopt;
      *time = *time % hours(12) + hours(afternoon ? 12 : 0);
    }
    scanner.SkipBlanks();
    result += *time;
    if (!scanner.AtEnd()) {
      auto offset = ScanZone(scanner);
      if (!offset) return std::nullopt;
      result = (result - *offset).WithKind(DateTimeKind::Utc);
    }
  }
  scanner.SkipBlanks();
  if (!scanner.AtEnd()) return std::nullopt;
  return result;
}

int DateTime::DayOfYear() const { return static_cast<int>((Date() - DateTime(Year(), 1, 1)) / days(1)) + 1; }

DateTime DateTime::ToUtc() const {
  if (kind_ == DateTimeKind::Utc) return *this;
  DateTime reading = WithKind(DateTimeKind::Utc);
  if (ticks_ == 0 || ticks_ == kLastTick) return reading;  // "never" and "for ever" are the same everywhere
  TimeSpan before = ZoneOffset(reading - days(1)), after = ZoneOffset(reading + days(1));
  if (before == after) return reading - before;
  // Near a change of the clocks. An hour that comes twice means standard time; one that is skipped counts as if the
  // clocks had not changed yet.
  for (TimeSpan offset : {std::min(before, after), std::max(before, after)}) {
    if (ZoneOffset(reading - offset) == offset) return reading - offset;
  }
  return reading - before;
}

DateTime DateTime::ToLocal() const {
  if (kind_ == DateTimeKind::Local) return *this;
  if (ticks_ == 0 || ticks_ == kLastTick) return WithKind(DateTimeKind::Local);
  return (*this + ZoneOffset(*this)).WithKind(DateTimeKind::Local);
}

}  // namespace velkor
