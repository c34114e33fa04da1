/*
 * Fills the numbered items of a text with formatted arguments. `Format` hands the text to a
 * `Composer`, which walks it once from left to right, copies what lies between the braces and
 * passes each item's argument and format to the item formatter. By default that is `FormatValue`,
 * which picks the way of writing by the type that the argument holds. Whatever can't be read ends
 * the whole call with a `FormatError`, so no half-finished text gets out.
 */
#include "base/text/format.h"

#include "base/text/number_format.h"

#include <fmt/format.h>

#include <charconv>
#include <cmath>

namespace velkor {
namespace {

std::string FormatDouble(double value, std::string_view format) {
  if (std::isnan(value)) return "NaN";
  if (std::isinf(value)) return value < 0 ? "-Infinity" : "Infinity";
  constexpr double kTooLarge = 1e36;
  // From 1e36 on the value never becomes a `Decimal`, and the format is ignored.
  if (format.empty() || std::abs(value) >= kTooLarge) return fmt::format("{:.15G}", value);
  return FormatNumber(Decimal::FromDouble(value), format);
}

std::string FormatSpan(TimeSpan span, std::string_view format) {
  if (!format.empty() && format != "c") throw FormatError(fmt::format("'{}' is no time span format.", format));
  return ToText(span);
}

/// Far longer than any text that a player reads. A few documents' worth of items and arguments could fill the memory.
constexpr size_t kLongestText = 1 << 20;

/// Reads the items of one text.
class Composer {
 public:
  Composer(std::string_view text, FormatArguments arguments, const ItemFormatter& item)
      : text_(text), arguments_(arguments), item_(item) {}

  std::string Compose() {
    std::string out;
    while (true) {
      // Without another brace this is the end of the text, so the rest is copied before returning.
      size_t brace = std::min(text_.find_first_of("{}", at_), text_.size());
      out += text_.substr(at_, brace - at_);
      if (brace == text_.size()) return out;
      at_ = brace + 1;
      // The cursor is already behind the first brace, so a second one of the same kind makes a
      // literal: "{{0}}" is written as "{0}" and reads no item.
      if (Take(text_[brace])) {
        out += text_[brace];
      } else if (text_[brace] == '{') {
        ReadItem(out);
      } else {
        throw Malformed();
      }
    }
  }

 private:
  bool Take(char c) {
    if (at_ == text_.size() || text_[at_] != c) return false;
    ++at_;
    return true;
  }
  /// A number between blanks, of three digits at most.
  int ReadNumber() {
    while (Take(' ')) {
    }
    int value = 0;
    const char* begin = text_.data() + at_;
    auto [end, error] = std::from_chars(begin, text_.data() + text_.size(), value);
    // `from_chars` accepts a minus sign, hence the check for negative values: in "{0,--5}" the
    // first minus means left, and the second is refused here. The limit of three characters keeps
    // widths below 1000.
    if (error != std::errc() || end - begin > 3 || value < 0) throw Malformed();
    at_ += end - begin;
    while (Take(' ')) {
    }
    return value;
  }
  void ReadItem(std::string& out) {
    size_t index = ReadNumber();
    int width = 0;
    bool left = false;
    if (Take(',')) {
      while (Take(' ')) {
      }
      left = Take('-');
      width = ReadNumber();
    }
    std::string_view format;
    if (Take(':')) {
      // The format reaches to the first closing brace, so it can't contain one itself, not even
      // doubled.
      size_t end = text_.find('}', at_);
      if (end == std::string_view::npos) throw Malformed();
      format = text_.substr(at_, end - at_);
      at_ = end;
    }
    if (!Take('}')) throw Malformed();
    // Tested only after the whole item was read, so a malformed item is reported as such even when
    // its index is too high as well.
    if (index >= arguments_.size()) {
      throw FormatError(
          fmt::format("'{}' has an item {{{}}}, but there are only {} arguments.", text_, index, arguments_.size()));
    }
    // fmt counts characters, not bytes.
    std::string value = item_(arguments_[index], format);
    if (out.size() + value.size() > kLongestText)
      throw FormatError(fmt::format("'{}…' would become longer than {} bytes.", text_.substr(0, 20), kLongestText));
    // Padding only ever adds: "{0,-5}" makes "ab" five characters wide with blanks behind it,
    // while a longer value stays whole.
    if (width) value = left ? fmt::format("{:<{}}", value, width) : fmt::format("{:>{}}", value, width);
    out += value;
  }
  FormatError Malformed() const {
    return FormatError(fmt::format("'{}' has a malformed item near character {}.", text_, at_));
  }

  // The text, the arguments and `item_` belong to the caller, so a composer must not outlive the
  // call that made it.
  std::string_view text_;
  FormatArguments arguments_;
  const ItemFormatter& item_;
  // The next character to read; at most the size of the text.
  size_t at_ = 0;
};

}  // namespace

// Starting with 0.0 makes double the active alternative, so that `std::get` below finds a number
// to overwrite. A plain conversion of 0.1f would be written as 0.100000001490116.
FormatArgument::FormatArgument(float value) : variant(0.0) {
  // Through the shortest text, so that 0.1f reads 0.1.
  char text[32];
  auto end = std::to_chars(text, text + sizeof text, value).ptr;
  std::from_chars(text, end, std::get<double>(*this));
}

std::string FormatValue(const FormatArgument& value, std::string_view format) {
  struct Writer {
    std::string_view format;
    std::string operator()(std::monostate) const { return {}; }
    std::string operator()(bool yes) const { return yes ? "True" : "False"; }
    std::string operator()(int64_t number) const {
      return format.empty() ? fmt::to_string(number) : FormatNumber(number, format);
    }
    std::string operator()(double number) const { return FormatDouble(number, format); }
    // An empty format must not reach `FormatNumber`, which takes it as a whole number without
    // decimals: 2.5 would become 3.
    std::string operator()(const Decimal& number) const {
      return format.empty() ? number.ToText() : FormatNumber(number, format);
    }
    std::string operator()(const std::string& text) const { return text; }
    std::string operator()(const DateTime& date) const { return date.ToText(format); }
    std::string operator()(TimeSpan span) const { return FormatSpan(span, format); }
  };
  return std::visit(Writer{format}, value);
}

std::string Format(std::string_view text, FormatArguments arguments, const ItemFormatter& item) {
  return Composer(text, arguments, item).Compose();
}

}  // namespace velkor
