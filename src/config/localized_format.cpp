/*
 * Fills the arguments into translated texts, with numbers written in the language's own way.
 * Format tries that first, through Fill, and falls back on the plain velkor::Format if an argument
 * is refused or an error is thrown; it throws only if both ways fail. ReplaceTokens has no such
 * fallback and throws at the first refusal. Fill reports refusals through a string, so its callers
 * have to look at that before they use the text.
 */
#include "config/localized_format.h"

#include <fmt/format.h>

namespace velkor::config {
namespace {

/// The argument as a whole number, rounded down.
Decimal ToWholeNumber(const FormatArgument& value) {
  // At most one of these matches. Text that is no number, or a type not listed here, leaves the
  // number empty and ends in the error below.
  std::optional<Decimal> number;
  if (auto* whole = std::get_if<int64_t>(&value)) number = *whole;
  if (auto* decimal = std::get_if<Decimal>(&value)) number = *decimal;
  if (auto* text = std::get_if<std::string>(&value)) number = ParseNumber(*text);
  if (auto* real = std::get_if<double>(&value)) number = ParseNumber(FormatValue(*real));
  if (!number) throw FormatError(fmt::format("Could not convert '{}' to a number.", FormatValue(value)));
  return number->Floor();
}

/// Why the language has no way of its own to write this; empty when it has one.
std::string RefusalOf(const FormatArgument& value, std::string_view format) {
  const char* wrongType = nullptr;
  if (std::holds_alternative<std::monostate>(value)) wrongType = "";
  if (std::holds_alternative<bool>(value)) wrongType = "Boolean";
  if (std::holds_alternative<TimeSpan>(value)) wrongType = "TimeSpan";
  if (wrongType) return fmt::format("The type '{}' is invalid.", wrongType);
  constexpr std::string_view kLetters = "KkSsLl";
  // Only the first letter is checked here; FormatItem reads the rest. Dates take any format, while
  // "N0" for a number is refused. The wrong types above are refused even without a format.
  bool isKnown = format.empty() || std::holds_alternative<DateTime>(value) || kLetters.find(format[0]) != kLetters.npos;
  return isKnown ? std::string() : fmt::format("The format '{}' is invalid.", format);
}

}  // namespace

std::string LocalizedFormatter::Format(std::string_view translation, FormatArguments arguments) const {
  std::string problem;
  try {
    // A copy, so that the plain way below starts again from the arguments as they were given.
    std::vector<FormatArgument> translated(arguments.begin(), arguments.end());
    for (FormatArgument& argument : translated) {
      auto* text = std::get_if<std::string>(&argument);
      if (text && translations_ && translations_->HasTranslation(*text)) *text = translations_->GetTranslation(*text);
    }
    std::string text = Fill(translation, translated, problem);
    if (problem.empty()) return text;
  } catch (const FormatError& error) {
    problem = error.what();
  }
  try {
    return velkor::Format(translation, arguments);
  } catch (const FormatError& error) {
    throw FormatError(
        fmt::format("Could not format '{0}':\nException1: Problem replacing tokens in '{0}': {1}\nException2:{2}",
                    translation, problem, error.what()));
  }
}

std::string LocalizedFormatter::ReplaceTokens(std::string_view text, FormatArguments arguments) const {
  std::string refusal;
  std::string filled = Fill(text, arguments, refusal);
  if (!refusal.empty()) throw FormatError(refusal);
  return filled;
}

std::string LocalizedFormatter::Fill(std::string_view text, FormatArguments arguments, std::string& refusal) const {
  // A refusal is no exception: falling back to the plain way is common, and some texts change in every frame.
  return velkor::Format(text, arguments, [&](const FormatArgument& value, std::string_view format) {
    // The first refusal is kept, and later items are left empty, because the callers throw the
    // text away in that case.
    if (refusal.empty()) refusal = RefusalOf(value, format);
    return refusal.empty() ? FormatItem(value, format) : std::string();
  });
}

std::string LocalizedFormatter::FormatItem(const FormatArgument& value, std::string_view format) const {
  // Without a format even a number is written plainly; the language's digits and symbols need one
  // of the letters.
  if (format.empty() || std::holds_alternative<DateTime>(value)) return FormatValue(value, format);
  Decimal number = ToWholeNumber(value);
  std::string_view rest = format.substr(1);
  switch (format[0]) {
    case 'K':
    case 'k':
      // "k0" gives the figures of the shortened number and any other "k" its symbol, so a
      // translation can put the two in different places.
      return rest == "0" ? numbers_.Shorten(number).number : numbers_.Shorten(number).symbol;
    case 'S':
    case 's':
      return numbers_.FormatShort(number, ShortNumberFigures::Parse(rest));
    // RefusalOf lets only K, S and L through, so this is "L": the whole number, unshortened.
    default:
      return numbers_.Format(number);
  }
}

}  // namespace velkor::config
