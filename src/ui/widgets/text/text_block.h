#pragma once

#include "base/text/format.h"
#include "engine/scene/game_object.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor::ui {

/// An object with named text children, as one of a stack. Measures are whole units.
class TextBlock {
 public:
  explicit TextBlock(GameObject& object) : object_(object) {}

  int Height() const;
  int GetY() const { return object_ ? static_cast<int>(object_->LocalPosition().y) : 0; }
  void SetY(int y) const;
  void Set(std::string_view textName, std::string text) const;
  void SetKey(std::string_view textName, std::string_view textKey, std::vector<FormatArgument> arguments = {}) const;

 protected:
  Ref<GameObject> object_;
};

/// A text block with a `HyperLinkText` in it.
class URLTextBlock final : public TextBlock {
 public:
  using TextBlock::TextBlock;
  /// Does nothing if there is no link.
  void SetURL(std::string label, std::string url) const;
};

/// Stacks text blocks downwards from the first one, with a gap between them.
class ScrollableTextfield {
 public:
  explicit ScrollableTextfield(int padding = 0) : padding_(padding) {}

  void AddBlock(const TextBlock& block);
  int Height() const;
  /// Stacks them anew after their texts have changed.
  void Refresh() const;

 private:
  std::vector<TextBlock> blocks_;
  int padding_;
};

}  // namespace velkor::ui
