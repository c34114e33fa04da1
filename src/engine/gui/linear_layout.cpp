/*
 * Measures the active children of a layout and places them in a row or a column. Arrange collects
 * them with Items, adds them up with SizeOf, resizes its own rectangle where it has to fit, and
 * gives each child a slot through Put. PreferredSize uses the same measuring without moving
 * anything, so layouts within layouts are measured from the inside out.
 */
#include "engine/gui/linear_layout.h"

#include "engine/gui/anchored_rectangle.h"
#include "engine/templates/fields.h"
#include "engine/text/text.h"

namespace velkor {

Vector2 PreferredSize(const GameObject& object, float width) {
  Vector2 size;
  if (const auto* layout = object.GetComponent<LinearLayout>()) {
    size = layout->PreferredSize(width);
  } else if (const auto* text = object.GetComponent<Text>()) {
    size = text->PreferredSize(text->IsWrapped() ? width : 0);
  } else if (const auto* rectangle = object.GetComponent<AnchoredRectangle>()) {
    size = rectangle->Size();
  }
  // Each axis is overridden alone: content of 120 by 40 with a preferred width of 80 and no height
  // gives 80 by 40.
  if (const auto* element = object.GetComponent<LayoutElement>()) {
    size = {element->PreferredWidth().value_or(size.x), element->PreferredHeight().value_or(size.y)};
  }
  return size;
}

std::vector<LinearLayout::Item> LinearLayout::Items(float innerWidth) const {
  std::vector<Item> items;
  for (GameObject* child : Object().Children()) {
    if (!child->IsActive()) continue;
    const auto* rectangle = child->GetComponent<AnchoredRectangle>();
    const Vector2 present = rectangle ? rectangle->Size() : Vector2();
    // In a row no child gets a width limit, as nothing has divided the width among them yet.
    Vector2 size = velkor::PreferredSize(*child, direction_ == LayoutDirection::Vertical ? innerWidth : 0);
    if (!controlsWidth_ && rectangle) size.x = present.x;
    if (!controlsHeight_ && rectangle) size.y = present.y;
    items.push_back({child, size});
  }
  return items;
}

/// Without the padding.
Vector2 LinearLayout::SizeOf(const std::vector<Item>& items) const {
  Vector2 sum, largest;
  for (const Item& item : items) {
    sum += item.size;
    largest = {std::max(largest.x, item.size.x), std::max(largest.y, item.size.y)};
  }
  // Three children have two gaps. Without the check, size() - 1 would wrap around for an empty
  // list.
  const float gaps = items.empty() ? 0 : spacing_ * static_cast<float>(items.size() - 1);
  return direction_ == LayoutDirection::Horizontal ? Vector2(sum.x + gaps, largest.y)
                                                   : Vector2(largest.x, sum.y + gaps);
}

Vector2 LinearLayout::PreferredSize(float width) const {
  // At least 1, because 0 would mean no limit: a width of 10 with 12 of padding leaves 1, not -2.
  return SizeOf(Items(width > 0 ? std::max(width - PaddingSize().x, 1.0f) : 0)) + PaddingSize();
}

void LinearLayout::Arrange() {
  auto* own = GetComponent<AnchoredRectangle>();
  Rectangle area = own ? own->Area() : Rectangle();
  std::vector<Item> items = Items(fitsWidth_ ? 0 : std::max(area.width - PaddingSize().x, 1.0f));
  const Vector2 needed = SizeOf(items);
  // Comes before the return for no children, so an empty layout still shrinks to its padding.
  if (own && (fitsWidth_ || fitsHeight_)) {
    const Vector2 fit = needed + PaddingSize();
    const Vector2 size(fitsWidth_ ? fit.x : area.width, fitsHeight_ ? fit.y : area.height);
    if (size != area.Size()) own->SetSize(size);
    area = own->Area();
  }
  if (items.empty()) return;

  const Rectangle inner(area.x + padding_.left, area.y + padding_.bottom, area.width - PaddingSize().x,
                        area.height - PaddingSize().y);
  const bool isHorizontal = direction_ == LayoutDirection::Horizontal;
  const Vector2 spare = inner.Size() - needed, anchor = ToPoint(alignment_);
  // Children that are too large make `spare` negative, but slots never shrink. In a row 100 wide,
  // children of 20 and 30 with a spacing of 10 leave 40, so each slot gains 20: 40 + 10 + 50 =
  // 100.
  const float share = std::max(isHorizontal ? spare.x : spare.y, 0.0f) / static_cast<float>(items.size());
  const bool isShared = isHorizontal ? expandsWidth_ : expandsHeight_;
  // The upper left corner of the next child's slot.
  Vector2 at(inner.x + (isHorizontal && !isShared ? spare.x * anchor.x : 0),
             inner.Top() - (!isHorizontal && !isShared ? spare.y * (1 - anchor.y) : 0));
  for (const Item& item : items) {
    Vector2 slot = isHorizontal ? Vector2(item.size.x, inner.height) : Vector2(inner.width, item.size.y);
    if (isShared) (isHorizontal ? slot.x : slot.y) += share;
    // y grows upwards, so the slot's low edge lies its height below `at`.
    Put(item, {at.x, at.y - slot.y, slot.x, slot.y});
    at += isHorizontal ? Vector2(slot.x + spacing_, 0) : Vector2(0, -slot.y - spacing_);
  }
}

void LinearLayout::Put(const Item& item, const Rectangle& slot) const {
  // A child fills its slot only along an axis that is both controlled and expanded. Otherwise it
  // keeps its size and is aligned within the slot: 20 wide in a slot of 50, centred, it begins 15
  // in.
  const Vector2 size(controlsWidth_ && expandsWidth_ ? slot.width : item.size.x,
                     controlsHeight_ && expandsHeight_ ? slot.height : item.size.y);
  const Vector2 low = slot.Low() + Scale(ToPoint(alignment_), slot.Size() - size);
  if (auto* rectangle = item.object->GetComponent<AnchoredRectangle>()) {
    rectangle->Place({low.x, low.y, size.x, size.y});
    return;
  }
  // Without a rectangle the object is placed by its middle, and keeps its depth.
  const Vector2 center = low + size / 2;
  const Vector3 place = item.object->LocalPosition();
  if (place.XY() != center) item.object->SetLocalPosition({center, place.z});
}

void Describe(Fields& f, Border& b) { f("Left", b.left)("Bottom", b.bottom)("Right", b.right)("Top", b.top); }

void Describe(Fields& f, LayoutElement& element) {
  f("PreferredWidth", element.width_)("PreferredHeight", element.height_);
}

void Describe(Fields& f, LinearLayout& l) {
  f("Direction", l.direction_)("Spacing", l.spacing_)("Padding", l.padding_)("Alignment", l.alignment_);
  f("ControlWidth", l.controlsWidth_)("ControlHeight", l.controlsHeight_);
  f("ExpandWidth", l.expandsWidth_)("ExpandHeight", l.expandsHeight_);
  f("FitWidth", l.fitsWidth_)("FitHeight", l.fitsHeight_);
}

}  // namespace velkor
