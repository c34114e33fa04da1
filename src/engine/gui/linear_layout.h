#pragma once

#include "engine/draw/sprite.h"
#include "engine/scene/anchor_location.h"
#include "engine/scene/component.h"

#include <cstdint>
#include <optional>
#include <vector>

namespace velkor {

/// Says how large its object wants to be in a layout.
class LayoutElement final : public Component {
 public:
  /// Empty: as its content wants it.
  std::optional<float> PreferredWidth() const { return width_; }
  std::optional<float> PreferredHeight() const { return height_; }
  void SetPreferredWidth(std::optional<float> width) { width_ = width; }
  void SetPreferredHeight(std::optional<float> height) { height_ = height; }

 private:
  friend void Describe(Fields& f, LayoutElement& element);
  std::optional<float> width_, height_;
};

/// What an object wants: its layout element's word, or else what its layout, its text or its rectangle takes. `width`
/// limits what can be broken into lines; 0: no limit.
Vector2 PreferredSize(const GameObject& object, float width = 0);

/// Horizontal: from left to right. Vertical: from the top down.
enum class LayoutDirection : uint8_t { Horizontal, Vertical };
ENUM_NAMES(LayoutDirection, Horizontal, Vertical)

/// Puts the active children of its object in a row or a column, in every frame before it is drawn.
class LinearLayout : public Component {
 public:
  LayoutDirection Direction() const { return direction_; }
  void SetDirection(LayoutDirection direction) { direction_ = direction; }
  float Spacing() const { return spacing_; }
  void SetSpacing(float spacing) { spacing_ = spacing; }
  const Border& Padding() const { return padding_; }
  void SetPadding(const Border& padding) { padding_ = padding; }
  /// Where the children go when there is more space than they need.
  AnchorLocation Alignment() const { return alignment_; }
  void SetAlignment(AnchorLocation alignment) { alignment_ = alignment; }
  /// Whether it gives the children their preferred width and height, or takes them as they are.
  void SetControl(bool width, bool height) {
    controlsWidth_ = width;
    controlsHeight_ = height;
  }
  /// Whether the children share what space is left.
  void SetExpand(bool width, bool height) {
    expandsWidth_ = width;
    expandsHeight_ = height;
  }
  /// Whether its own rectangle becomes as large as the children need.
  void SetFit(bool width, bool height) {
    fitsWidth_ = width;
    fitsHeight_ = height;
  }

  Vector2 PreferredSize(float width = 0) const;
  /// At once, without waiting for the end of the frame.
  void Arrange();
  void OnLateUpdate() override { Arrange(); }

 private:
  friend void Describe(Fields& f, LinearLayout& layout);

  struct Item {
    GameObject* object;
    Vector2 size;
  };
  std::vector<Item> Items(float innerWidth) const;
  Vector2 SizeOf(const std::vector<Item>& items) const;
  Vector2 PaddingSize() const { return {padding_.left + padding_.right, padding_.bottom + padding_.top}; }
  void Put(const Item& item, const Rectangle& slot) const;

  LayoutDirection direction_ = LayoutDirection::Vertical;
  float spacing_ = 0;
  Border padding_;
  AnchorLocation alignment_ = AnchorLocation::UpperLeft;
  bool controlsWidth_ = false, controlsHeight_ = false;
  bool expandsWidth_ = false, expandsHeight_ = false;
  bool fitsWidth_ = false, fitsHeight_ = false;
};

}  // namespace velkor
