#pragma once

#include "base/reflect/enum_names.h"
#include "base/text/format.h"
#include "config/forward.h"
#include "engine/scene/component.h"

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

namespace velkor::config {

enum class TextModifier : uint8_t { DontModify, ToUpper, ToLower, ToUpperFirst, ToTitle };
ENUM_NAMES(TextModifier, DontModify, ToUpper, ToLower, ToUpperFirst, ToTitle)

/// Shows a text key in the `Text` of its object, in whatever language the player reads. Code sets it through the
/// `Localizer`. "{[META/COINS]}" in the translation is replaced with the translation of that key.
class LocalizedText final : public Component {
 public:
  void Inject(Localizer& texts);

  const std::string& Key() const { return key_; }
  void SetKey(std::string key, std::vector<FormatArgument> arguments);
  void SetEnds(std::string prefix, std::string suffix);
  void SetModifier(TextModifier modifier);

 private:
  friend Localizer;
  friend void Describe(Fields& f, LocalizedText& text);
  void Show() const;

  Localizer* texts_ = nullptr;
  std::string key_, prefix_, suffix_;
  std::vector<std::string> templateArguments_;
  TextModifier modifier_ = TextModifier::DontModify;
  std::vector<FormatArgument> arguments_;
};

}  // namespace velkor::config
