#include "base/format_error.h"
#include "base/time/date_time.h"

#include <fmt/format.h>

namespace velkor {
namespace {

constexpr std::string_view kMonths[] = {"January", "February", "March",     "April",   "May",      "June",
                                        "July",    "August",   "September", "October", "November", "December"};
constexpr std::string_view kWeekdays[] = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};

/// The letters of the standard formats and what they stand for.
constexpr std::pair<std::string_view, std::string_view> kStandardFormats[] = {
    {"d", "yyyy/MM/dd"},
    {"D", "dddd, MMMM d, yyyy"},
    {"t", "h:mm tt"},
    {"T", "h:mm:ss tt"},
    {"f", "dddd, MMMM d, yyyy h:mm tt"},
    {"F", "dddd, MMMM d, yyyy h:mm:ss tt"},
    {"g", "yyyy/MM/dd h:mm tt"},
    {"G", "yyyy/MM/dd h:mm:ss tt"},
    {"mM", "MMMM d"},
    {"yY", "MMMM yyyy"},
    {"oO", "yyyy-MM-ddTHH:mm:ss.fffffffK"},
    {"s", "yyyy-MM-ddTHH:mm:ss"},
    {"u", "yyyy-MM-dd HH:mm:ssZ"},
    {"rR", "ddd, dd MMM yyyy HH:mm:ss 'GMT'"},
};

std::string_view PatternOf(char standard) {
  for (auto [letters, pattern] : kStandardFormats) {
    if (letters.find(standard) != std::string_view::npos) return pattern;
  }
  return {};
}

std::string Zone(const DateTime& value, size_t length) {
  TimeSpan offset = value.Kind() == DateTimeKind::Utc ? TimeSpan(0) : value.LocalOffset();
  char sign = offset < TimeSpan(0) ? '-' : '+';
  auto minutes = std::chrono::duration_cast<std::chrono::minutes>(std::chrono::abs(offset)).count();
  if (length == 1) return fmt::format("{}{}", sign, minutes / 60);
  if (length == 2) return fmt::format("{}{:02}", sign, minutes / 60);
  return fmt::format("{}{:02}:{:02}", sign, minutes / 60, minutes % 60);
}

/// Appends a run of `length` equal letters of a pattern. False when the letter has no meaning.
bool AppendField(std::string& out, const DateTime& value, char letter, size_t length) {
  auto number = [&](int field, size_t width) { out += fmt::format("{:0{}}", field, width); };
  auto name = [&](std::string_view full) { out += length == 3 ? full.substr(0, 3) : full; };
  size_t upToTwo = std::min<size_t>(length, 2);
  switch (letter) {
    case 'y':
      number(length <= 2 ? value.Year() % 100 : value.Year(), length);
      return true;
    case 'M':
      if (length > 2)
        name(kMonths[value.Month() - 1]);
      else
        number(value.Month(), length);
      return true;
    case 'd':
      if (length > 2)
        name(kWeekdays[value.DayOfWeek().c_encoding()]);
      else
        number(value.Day(), length);
      return true;
    case 'H':
      number(value.Hour(), upToTwo);
      return true;
    case 'h':
      number((value.Hour() + 11) % 12 + 1, upToTwo);
      return true;
    case 'm':
      number(value.Minute(), upToTwo);
      return true;
    case 's':
      number(value.Second(), upToTwo);
      return true;
    case 't':
      out += std::string_view(value.Hour() < 12 ? "AM" : "PM").substr(0, upToTwo);
      return true;
    case 'z':
      out += Zone(value, length);
      return true;
    case 'K':
      if (value.Kind() == DateTimeKind::Utc) out += 'Z';
      if (value.Kind() == DateTimeKind::Local) out += Zone(value, 3);
      return true;
    case 'f':
    case 'F': {
      if (length > 7) return false;
      std::string digits = fmt::format("{:07}", value.Ticks() % TimeSpan::period::den).substr(0, length);
      if (letter == 'F') digits.erase(digits.find_last_not_of('0') + 1);
      if (digits.empty() && out.ends_with('.')) out.pop_back();
      out += digits;
      return true;
    }
    default:
      return false;
  }
}

}  // namespace

std::string DateTime::ToText(std::string_view format) const {
  std::string_view pattern = format.empty() ? PatternOf('G') : format;
  DateTime value = *this;
  if (format.size() == 1) {
    pattern = PatternOf(format[0]);
    if (pattern.empty()) throw FormatError(fmt::format("'{}' is no date format.", format));
    if (format == "r" || format == "R" || format == "u") value = ToUtc();
  }
  auto malformed = [&] { return FormatError(fmt::format("The date format '{}' is malformed.", format)); };

  std::string out;
  for (size_t at = 0; at < pattern.size();) {
    char letter = pattern[at];
    if (letter == '\'' || letter == '"') {
      size_t end = pattern.find(letter, at + 1);
      if (end == std::string_view::npos) throw malformed();
      out += pattern.substr(at + 1, end - at - 1);
      at = end + 1;
    } else if (letter == '\\') {
      if (at + 1 == pattern.size()) throw malformed();
      out += pattern[at + 1];
      at += 2;
    } else if (letter == '%') {  // makes a pattern of one letter possible
      ++at;
    } else if (std::string_view("yMdHhmstzKfF").find(letter) == std::string_view::npos) {
      out += letter;
      ++at;
    } else {
      size_t length = letter == 'K' ? 1 : std::min(pattern.find_first_not_of(letter, at), pattern.size()) - at;
      if (!AppendField(out, value, letter, length)) throw malformed();
      at += length;
    }
  }
  return out;
}

}  // namespace velkor
