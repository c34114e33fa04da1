#include "base/text/text.h"

#include "base/text/letter_case.h"

#include <algorithm>

namespace velkor {
namespace {

bool IsLetterOrDigit(char c) { return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
/// Letters of other alphabets are several bytes, all of them above 127.
bool IsWord(char c) { return IsLetterOrDigit(c) || c == '_' || static_cast<unsigned char>(c) > 127; }

bool IsMailbox(std::string_view name) {
  if (name.size() > 2 && name.front() == '"' && name.back() == '"') {
    return name.substr(1, name.size() - 2).find('"') == std::string_view::npos;
  }
  constexpr std::string_view kAlsoAllowed = ".-!#$%&'*+/=?^`{}|~";
  return !name.empty() && IsLetterOrDigit(name.front()) && IsLetterOrDigit(name.back()) &&
         name.find("..") == std::string_view::npos &&
         std::ranges::all_of(name, [&](char c) { return IsWord(c) || kAlsoAllowed.find(c) != std::string_view::npos; });
}

bool IsAddressLiteral(std::string_view domain) {
  if (!domain.starts_with('[') || !domain.ends_with(']')) return false;
  auto groups = Split(domain.substr(1, domain.size() - 2), '.');
  return groups.size() == 4 && std::ranges::all_of(groups, [](std::string_view group) {
           return group.size() <= 3 && ParseInteger<unsigned>(group) && !group.starts_with('+');
         });
}

bool IsDomain(std::string_view domain) {
  auto labels = Split(domain, '.');
  std::string_view top = labels.back();
  labels.pop_back();
  constexpr size_t kShortestTop = 2, kLongestTop = 17;
  return !labels.empty() &&
         std::ranges::all_of(labels,
                             [](std::string_view label) {
                               return !label.empty() && IsLetterOrDigit(label.front()) &&
                                      std::ranges::all_of(label, [](char c) { return IsWord(c) || c == '-'; });
                             }) &&
         top.size() >= kShortestTop && top.size() <= kLongestTop && std::ranges::all_of(top, IsLetterOrDigit);
}

}  // namespace

std::vector<std::string_view> Split(std::string_view text, char separator) {
  std::vector<std::string_view> parts;
  for (size_t end; (end = text.find(separator)) != std::string_view::npos; text.remove_prefix(end + 1)) {
    parts.push_back(text.substr(0, end));
  }
  parts.push_back(text);
  return parts;
}

std::string_view Trim(std::string_view text) {
  constexpr std::string_view kBlanks = " \t\r\n";
  size_t begin = text.find_first_not_of(kBlanks);
  if (begin == std::string_view::npos) return {};
  return text.substr(begin, text.find_last_not_of(kBlanks) + 1 - begin);
}

std::string InLowerCase(std::string text) {
  std::ranges::transform(text, text.begin(), ToLower);
  return text;
}

OrderedMap<std::string, std::string> ParseQueryString(std::string_view text) {
  OrderedMap<std::string, std::string> values;
  text.remove_prefix(text.find('?') + 1);  // the whole text where there is none
  for (std::string_view part : Split(text, '&')) {
    auto sides = Split(part, '=');
    values[std::string(sides[0])] = sides.size() == 2 ? sides[1] : std::string_view();
  }
  return values;
}

bool IsValidEmail(std::string_view text) {
  size_t at = text.rfind('@');
  if (at == std::string_view::npos) return false;
  std::string_view domain = text.substr(at + 1);
  return IsMailbox(text.substr(0, at)) && (IsAddressLiteral(domain) || IsDomain(domain));
}

}  // namespace velkor
