#pragma once

#include "config/number_formatter.h"

#include <optional>
#include <string>
#include <string_view>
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

struct TypeValuePair {
  std::string type, value;
};

/// Letters that only this language needs, which come in an asset bundle.
struct FontStylesConfig {
  std::string bundle;
  std::vector<TypeValuePair> data;

  static constexpr std::string_view kFont = "TextMeshProFont";  // the type; the value is the font that they help
};

/// The texts of one language.
struct LocalizationConfig {
  std::string language = {};
  LanguageSourceConfig languageSource = {};
  FontStylesConfig fontStyles = {};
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
