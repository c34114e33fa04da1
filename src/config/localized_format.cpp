#include "config/localized_format.h"

#include <fmt/format.h>

namespace velkor::config {
namespace {

/// The argument as a whole number, rounded down.
Decimal ToWholeNumber(const FormatArgument& value) {
  std::optional<Decimal> number;
  if (auto* whole = std::get_if<int64_t>(&value)) number = *whole;
  if (auto* decimal = std::get_if<Decimal>(&value)) number = *decimal;
  if (auto* text = std::get_if<std::string>(&value)) number = ParseNumber(*text);
  if (auto* real = std::get_if<double>(&value)) number = ParseNumber(FormatValue(*real));
  if (!number) throw FormatError(fmt::format("Could not convert '{}' to a number.", FormatValue(value)));
  return number->Floor();
}

}  // namespace

std::string LocalizedFormatter::Format(std::string_view translation, FormatArguments arguments) const {
  std::string problem;
  try {
    std::vector<FormatArgument> translated(arguments.begin(), arguments.end());
    for (FormatArgument& argument : translated) {
      auto* text = std::get_if<std::string>(&argument);
      if (text && translations_ && translations_->HasTranslation(*text)) *text = translations_->GetTranslation(*text);
    }
    return ReplaceTokens(translation, translated);
  } catch (const FormatError& error) {
    problem = fmt::format("Problem replacing tokens in '{}': {}", translation, error.what());
  }
  try {
    return velkor::Format(translation, arguments);
  } catch (const FormatError& error) {
    throw FormatError(
        fmt::format("Could not format '{}':\nException1: {}\nException2:{}", translation, problem, error.what()));
  }
}

std::string LocalizedFormatter::ReplaceTokens(std::string_view text, FormatArguments arguments) const {
  return velkor::Format(text, arguments, [this](const FormatArgument& value, std::string_view format) {
    return FormatItem(value, format);
  });
}

std::string LocalizedFormatter::FormatItem(const FormatArgument& value, std::string_view format) const {
  for (auto [isKind, name] : {std::pair(std::holds_alternative<std::monostate>(value), ""),
                              std::pair(std::holds_alternative<bool>(value), "Boolean"),
                              std::pair(std::holds_alternative<TimeSpan>(value), "TimeSpan")}) {
    if (isKind) throw FormatError(fmt::format("The type '{}' is invalid.", name));
  }
  if (format.empty() || std::holds_alternative<DateTime>(value)) return FormatValue(value, format);
  switch (format[0]) {
    case 'K':
    case 'k': {
      auto [number, symbol] = numbers_.Shorten(ToWholeNumber(value));
      return format.substr(1) == "0" ? number : symbol;
    }
    case 'S':
    case 's':
      return numbers_.FormatShort(ToWholeNumber(value), ShortNumberFigures::Parse(format.substr(1)));
    case 'L':
    case 'l':
      return numbers_.Format(ToWholeNumber(value));
    default:
      throw FormatError(fmt::format("The format '{}' is invalid.", format));
  }
}

}  // namespace velkor::config
