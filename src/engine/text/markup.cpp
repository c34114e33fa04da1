/*
 * Turns tags at the head of a text into letter styles. After Start has set the plain style, Take
 * either removes one whole tag and returns the style that holds from there on, or leaves the text
 * as it is. Begin stacks the style from before each tag, and End takes back only the property that
 * its kind of tag changes.
 */
#include "engine/text/markup.h"

#include "base/text/text.h"

#include <algorithm>

namespace velkor {
namespace {

// Counts the brackets too. A '>' further off ends no tag, so a lone '<' costs only a short search.
constexpr size_t kLongestTag = 40;

struct NamedColor {
  std::string_view name;
  uint32_t rgb;
};
constexpr NamedColor kColors[] = {
    {"black", 0x000000},  {"blue", 0x0000FF}, {"cyan", 0x00FFFF},    {"green", 0x008000},
    {"grey", 0x808080},   {"lime", 0x00FF00}, {"magenta", 0xFF00FF}, {"orange", 0xFFA500},
    {"purple", 0x800080}, {"red", 0xFF0000},  {"white", 0xFFFFFF},   {"yellow", 0xFFFF00},
};

std::optional<Color> ReadColor(std::string_view value) {
  const auto* named = std::ranges::find(kColors, value, &NamedColor::name);
  return named != std::end(kColors) ? Color::FromRgb(named->rgb) : ParseColor(value);
}

/// In units, or in percent of the plain size; 0 for what is no size.
float ReadSize(std::string_view value, float plainSize) {
  // With a plain size of 40, "120%" gives 48, even inside another size tag.
  const bool isPercent = value.ends_with('%');
  if (isPercent) value.remove_suffix(1);
  const auto number = static_cast<float>(ParseInteger<int>(value).value_or(0));
  return isPercent ? plainSize * number / 100 : number;
}

}  // namespace

std::optional<MarkupReader::Kind> MarkupReader::FindKind(std::string_view name) {
  if (name == "color") return Kind::Color;
  if (name == "size") return Kind::Size;
  if (name == "b") return Kind::Bold;
  return {};
}

void MarkupReader::Start(const LetterStyle& plain) {
  now_ = plain;
  plainSize_ = plain.size;
  open_.clear();
}

std::optional<LetterStyle> MarkupReader::Take(std::string_view& text) {
  const size_t end = text.substr(0, kLongestTag).find('>');
  if (!text.starts_with('<') || end == text.npos) return {};
  const std::string_view tag = text.substr(1, end - 1);
  if (!(tag.starts_with('/') ? End(tag.substr(1)) : Begin(tag))) return {};
  text.remove_prefix(end + 1);
  return now_;
}

bool MarkupReader::Begin(std::string_view tag) {
  const size_t equals = std::min(tag.find('='), tag.size());
  // Without '=' the value is empty. The limit keeps substr from starting beyond the end, where it
  // would throw.
  std::string_view value = tag.substr(std::min(equals + 1, tag.size()));
  if (value.size() > 1 && (value.front() == '"' || value.front() == '\'') && value.back() == value.front()) {
    value = value.substr(1, value.size() - 2);
  }
  const auto kind = FindKind(tag.substr(0, equals));
  if (!kind) return false;
  LetterStyle next = now_;
  switch (*kind) {
    case Kind::Color:
      next.color = ReadColor(value);
      if (!next.color) return false;
      break;
    case Kind::Size:
      next.size = ReadSize(value, plainSize_);
      if (next.size <= 0) return false;
      break;
    case Kind::Bold:
      // A bold tag takes no value; with one it stays text.
      if (equals < tag.size()) return false;
      next.isBold = true;
  }
  open_.push_back({*kind, now_});
  now_ = next;
  return true;
}

/// Ends the last tag of that name; others that began after it go on.
bool MarkupReader::End(std::string_view name) {
  const auto kind = FindKind(name);
  if (!kind) return false;
  const auto last = std::find_if(open_.rbegin(), open_.rend(), [&kind](const Open& open) { return open.kind == kind; });
  // An end without a beginning is still taken off the text, and changes nothing.
  if (last == open_.rend()) return true;
  switch (*kind) {
    case Kind::Color:
      now_.color = last->before.color;
      break;
    case Kind::Size:
      now_.size = last->before.size;
      break;
    case Kind::Bold:
      now_.isBold = last->before.isBold;
  }
  // The base of a reverse iterator lies one behind its element, so the base of the next one is the
  // element itself.
  open_.erase(std::next(last).base());
  return true;
}

}  // namespace velkor
