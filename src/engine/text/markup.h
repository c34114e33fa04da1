#pragma once

#include "base/color.h"

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

namespace velkor {

/// What tags in a text can change.
struct LetterStyle {
  std::optional<Color> color{};  // instead of the text's
  float size = 0;
  bool isBold = false;
  bool operator==(const LetterStyle&) const = default;
};

/// Reads tags: <color=#RRGGBB> or <color=red>, <size=40>, <size=120%>, <b>, and their ends, </color> and so on. What
/// isn't one of these is text.
class MarkupReader {
 public:
  void Start(const LetterStyle& plain);
  /// The style after a tag, which is taken off the text; empty when there is none.
  std::optional<LetterStyle> Take(std::string_view& text);

 private:
  enum class Kind : uint8_t { Color, Size, Bold };
  struct Open {
    Kind kind;
    LetterStyle before;
  };
  static std::optional<Kind> FindKind(std::string_view name);
  bool Begin(std::string_view tag);
  bool End(std::string_view name);

  LetterStyle now_;
  float plainSize_ = 0;
  std::vector<Open> open_;
};

}  // namespace velkor
