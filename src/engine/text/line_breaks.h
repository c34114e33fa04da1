#pragma once

#include <cstdint>
#include <functional>
#include <utility>

namespace velkor {

/// Whether a line may end between two adjacent characters.
using LineBreakRule = std::function<bool(char32_t before, char32_t after)>;

/// At spaces and hyphens, and between Chinese and Japanese letters except where punctuation forbids it.
bool MayBreakLine(char32_t before, char32_t after);

/// The rule that a scene's texts follow, as the language wants it: `scene.System<LineBreaks>()`.
class LineBreaks {
 public:
  const LineBreakRule& Rule() const { return rule_; }
  /// Texts on the screen follow at once.
  void SetRule(LineBreakRule rule) {
    rule_ = std::move(rule);
    ++version_;
  }
  uint32_t Version() const { return version_; }

 private:
  LineBreakRule rule_ = MayBreakLine;
  uint32_t version_ = 0;
};

}  // namespace velkor
