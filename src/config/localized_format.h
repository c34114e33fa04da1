#pragma once

#include "base/text/format.h"
#include "config/number_formatter.h"

#include <string>
#include <string_view>
#include <utility>

namespace velkor::config {

/// Where formatting looks up arguments that are text keys. The localizer implements it.
class Translations {
 public:
  virtual ~Translations() = default;
  virtual bool HasTranslation(std::string_view textKey) const = 0;
  virtual std::string GetTranslation(std::string_view textKey, FormatArguments arguments = {}) const = 0;
};

/// Fills the items of a translation in the way of its language:
///
///   {0}          as it is          {0:L}          1,234,567
///   {0:S}        1.23M             {0:S4,1}       with 4 digits, 1 decimal at most
///   {0:K0}{0:K}  1.23 and M apart  {0:MMMM d}     a date
class LocalizedFormatter {
 public:
  /// Without translations, texts among the arguments are shown as they are.
  explicit LocalizedFormatter(NumberFormatter numbers = {}, const Translations* translations = nullptr)
      : numbers_(std::move(numbers)), translations_(translations) {}

  /// Translates text keys among the arguments. What the language's way can't fill is filled plainly, the whole text
  /// then; `FormatError` when that fails too.
  std::string Format(std::string_view translation, FormatArguments arguments) const;
  /// Without either: wrong items throw a `FormatError`.
  std::string ReplaceTokens(std::string_view text, FormatArguments arguments) const;

  std::string GetFormattedNumber(const Decimal& number) const { return numbers_.Format(number); }
  std::string GetFormattedShortNumber(const Decimal& number) const { return numbers_.FormatShort(number); }

 private:
  /// Says in `refusal` which item the language has no way for.
  std::string Fill(std::string_view text, FormatArguments arguments, std::string& refusal) const;
  std::string FormatItem(const FormatArgument& value, std::string_view format) const;

  NumberFormatter numbers_;
  const Translations* translations_;
};

}  // namespace velkor::config
