#pragma once

#include "base/number_formatter.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::config {

struct TermNode {
  std::string key;
  std::optional<std::string> value;
};

struct LanguageSourceConfig {
  std::vector<TermNode> font;  // built-in fonts, each with the one that has this language's letters
  std::vector<TermNode> data;  // texts
};

/// The texts of one language.
struct LocalizationConfig {
  std::string language = {};
  LanguageSourceConfig languageSource = {};
  std::optional<NumberFormatConfig> numberFormat = {};
};
void Describe(Fields& f, LocalizationConfig& c);

/// A language that players may choose.
struct LanguageData {
  std::string code;
  std::string name;  // as its speakers call it
  std::string font;  // that has the name's letters
};

struct LanguageConfig {
  std::string defaultLanguageCode;
  std::vector<LanguageData> availableLanguages;
};
void Describe(Fields& f, LanguageConfig& c);

}  // namespace velkor::config
