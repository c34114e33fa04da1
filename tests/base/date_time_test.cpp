/*
 * Checks dates and time spans: parsing, formatting, arithmetic at the ends of the range, Unix time
 * and conversion between zones. Most tests run tables of input and expected text, where "none"
 * stands for input that the parser refuses. Zone tests depend on the TZ variable of the whole
 * process, which InZone sets for the length of a scope.
 */
#include "base/time/date_time.h"

#include "base/format_error.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>

namespace velkor {
namespace {

using namespace std::chrono_literals;

/// Puts the device into a time zone.
class InZone {
 public:
  // The C library takes up a changed TZ on tzset, so both steps belong together. The destructor
  // sets UTC, not the zone that was there before, so these objects must not be nested.
  explicit InZone(const char* zone) { Set(zone); }
  ~InZone() { Set("UTC0"); }

 private:
  static void Set(const char* zone) {
    setenv("TZ", zone, 1);
    tzset();
  }
};
// By rule, so that no zone files are needed.
constexpr const char* kNewYork = "EST5EDT,M3.2.0,M11.1.0";

TEST(DateTime, MonthsAndDaysDoNotWrapAround) {
  // Each of these would look valid if cut to a smaller integer: 257 is 256 + 1, and 67560 is 65536
  // + 2024.
  for (const char* text : {"2024-257-01", "2024-01-257", "67560-01-01"}) EXPECT_FALSE(DateTime::Parse(text)) << text;
}

TEST(DateTime, ReadsWhatServerAndStoreWrite) {
  // An offset is subtracted to reach UTC: 18:00 at +05:30 becomes 12:30Z. Text without a zone
  // stays without one. Fractions may have up to seven digits here, and trailing text such as "Zoo"
  // makes the whole input invalid.
  const std::pair<const char*, const char*> cases[] = {
      {"2019-03-01T18:00:00Z", "2019-03-01T18:00:00Z"},
      {"2019-03-01T18:00:00.1234567Z", "2019-03-01T18:00:00.1234567Z"},
      {"2019-03-01T18:00:00.5+05:30", "2019-03-01T12:30:00.5Z"},
      {"2019-03-01T18:00:00-0700", "2019-03-02T01:00:00Z"},
      {"2019-03-01T18:00:00", "2019-03-01T18:00:00"},
      {"2019-03-01", "2019-03-01T00:00:00"},
      {"03/01/2019 18:00:00", "2019-03-01T18:00:00"},
      {"2019/03/01 6:05:09 PM", "2019-03-01T18:05:09"},
      {"2019/03/01 12:30:00 AM", "2019-03-01T00:30:00"},
      {"2020-02-29", "2020-02-29T00:00:00"},
      {"2019-02-29", "none"},
      {"2019-03-01T24:00:00Z", "none"},
      {"2019-03-01T18:00:00Zoo", "none"},
      {"2019-03-01T18:00:00+", "none"},
      {"2019-03", "none"},
      {"01/03/19", "none"},
      {"", "none"},
  };
  for (auto [text, expected] : cases) {
    auto date = DateTime::Parse(text);
    EXPECT_EQ(date ? date->ToIso() : "none", expected) << text;
  }
}

TEST(DateTime, StaysWithinItsRange) {
  EXPECT_EQ(DateTime().ToIso(), "0001-01-01T00:00:00");
  EXPECT_EQ(DateTime::Max().ToIso(), "9999-12-31T23:59:59.9999999");
  // Arithmetic stops at the ends of the range instead of overflowing.
  EXPECT_EQ(DateTime(2020, 1, 1) + TimeSpan::max(), DateTime::Max());
  // min() has no positive counterpart in 64 bits, so subtracting it can't be done by negating it
  // and adding.
  EXPECT_EQ(DateTime(2020, 1, 1) - TimeSpan::min(), DateTime::Max());
  EXPECT_EQ(DateTime(2020, 1, 1) - TimeSpan::max(), DateTime());
  EXPECT_THROW(DateTime(2019, 2, 29), std::out_of_range);
}

TEST(DateTime, KnowsUnixTime) {
  EXPECT_EQ(DateTime::FromUnix(1'551'463'200s).ToIso(), "2019-03-01T18:00:00Z");
  EXPECT_EQ(DateTime(2019, 3, 1, 18, 0, 0, DateTimeKind::Utc).UnixSeconds(), 1'551'463'200);
  // Seconds are rounded down, not towards zero: a millisecond before the epoch is already second
  // -1.
  EXPECT_EQ((DateTime::FromUnix({}) - 1ms).UnixSeconds(), -1);
}

TEST(DateTime, ConvertsBetweenZones) {
  // Five hours behind UTC, and four from the second Sunday in March to the first Sunday in
  // November.
  InZone zone(kNewYork);
  auto utc = [](const char* local) { return DateTime::Parse(local)->ToUtc().ToIso(); };
  EXPECT_EQ(utc("2024-01-15T12:00:00"), "2024-01-15T17:00:00Z");
  EXPECT_EQ(utc("2024-07-15T12:00:00"), "2024-07-15T16:00:00Z");
  // Clocks jump from 2:00 to 3:00 that night. 2:30 is read with the winter offset, 2:30 + 5 h =
  // 7:30, the same moment as 3:30 in summer time.
  EXPECT_EQ(utc("2024-03-10T02:30:00"), "2024-03-10T07:30:00Z") << "skipped hour";
  EXPECT_EQ(utc("2024-03-10T03:30:00"), "2024-03-10T07:30:00Z");
  EXPECT_EQ(utc("2024-11-03T00:30:00"), "2024-11-03T04:30:00Z");
  // Of the two moments called 1:30 the later one counts, in winter time: 1:30 + 5 h = 6:30.
  EXPECT_EQ(utc("2024-11-03T01:30:00"), "2024-11-03T06:30:00Z") << "hour that comes twice";
  EXPECT_EQ(utc("2024-01-15T12:00:00Z"), "2024-01-15T12:00:00Z");
  EXPECT_EQ(DateTime::Parse("2024-07-15T16:00:00Z")->ToLocal().ToIso(), "2024-07-15T12:00:00-04:00");
  EXPECT_EQ(ToText(DateTime(2024, 1, 15).LocalOffset()), "-05:00:00");
  // Both ends of the range are kept as they are and not shifted by the five hours.
  EXPECT_EQ(DateTime().ToUtc(), DateTime());
  EXPECT_EQ(DateTime::Max().ToUtc(), DateTime::Max());
}

TEST(DateTime, Formats) {
  DateTime date = DateTime(2024, 3, 5, 13, 5, 9, DateTimeKind::Utc) + 120ms;
  // A single letter names a whole format, so "%d" is needed to get just the day. Quotes and
  // backslashes mark literal text. "fff" keeps trailing zeros, "FFF" drops them: .120 against .12.
  const std::pair<const char*, const char*> cases[] = {
      {"", "2024/03/05 1:05:09 PM"},
      {"d", "2024/03/05"},
      {"D", "Tuesday, March 5, 2024"},
      {"t", "1:05 PM"},
      {"o", "2024-03-05T13:05:09.1200000Z"},
      {"s", "2024-03-05T13:05:09"},
      {"R", "Tue, 05 Mar 2024 13:05:09 GMT"},
      {"MM/dd/yyyy HH:mm:ss", "03/05/2024 13:05:09"},
      {"hh:mm:ss.fff", "01:05:09.120"},
      {"ddd d MMM yy, H'h'", "Tue 5 Mar 24, 13h"},
      {"%d", "5"},
      {"ss.FFF\\s", "09.12s"},
  };
  for (auto [format, expected] : cases) EXPECT_EQ(date.ToText(format), expected) << format;
  // Without a fraction "FF" writes nothing and takes the point before it along.
  EXPECT_EQ(DateTime(2024, 1, 1).ToText("h:mm tt s.FF"), "12:00 AM 0");
  // An unknown letter, an open quote, more than seven decimals and a backslash at the end.
  for (const char* wrong : {"q", "H'h", "ffffffff", "HH\\"}) EXPECT_THROW(date.ToText(wrong), FormatError) << wrong;
}

TEST(TimeSpan, ReadsAndWrites) {
  // A lone number counts days, and two parts are hours and minutes. Hours end at 23 and minutes at
  // 59, so a whole day has to be written as "1.00:00:00".
  const std::pair<const char*, const char*> cases[] = {
      {"00:05:00", "00:05:00"},
      {"1.00:00:00", "1.00:00:00"},
      {"-1.02:03:04.5", "-1.02:03:04.5000000"},
      {"5:30", "05:30:00"},
      {"7", "7.00:00:00"},
      {"0:0:0.0000001", "00:00:00.0000001"},
      {"24:00:00", "none"},
      {"1.", "1.00:00:00"},
      {"00:60:00", "none"},
      {"", "none"},
      {"soon", "none"},
      {"10675199.00:00:00", "none"},
      {"1:02:03 hours", "none"},
  };
  for (auto [text, expected] : cases) {
    auto span = ParseTimeSpan(text);
    EXPECT_EQ(span ? ToText(*span) : "none", expected) << text;
  }
  // The magnitude of min() is one tick more than a signed 64-bit number holds, so the writer can't
  // simply flip the sign.
  EXPECT_EQ(ToText(TimeSpan::min()), "-10675199.02:48:05.4775808");
  // A countdown has no days, so 30 hours stay 30, and the 5.9 seconds are cut to 5.
  EXPECT_EQ(ToCountdownText(30h + 2min + 5900ms), "30:02:05");
  // The double nearest to 0.1 isn't exactly 0.1, so the result has to be rounded to a whole tick.
  EXPECT_EQ(FromSeconds(0.1), TimeSpan(100ms));
  EXPECT_EQ(FromSeconds(1e30), TimeSpan::max());
}

}  // namespace
}  // namespace velkor
