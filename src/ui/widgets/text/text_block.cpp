/*
 * Measures blocks by their rendered bounds and places each below the one before. A block whose
 * object is gone has no height and ignores new texts. Adding a block restacks them all, but after
 * a text change the owner has to call `Refresh`.
 */
#include "ui/widgets/text/text_block.h"

#include "ui/rendered_bounds.h"
#include "ui/widgets/text/hyper_link_text.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::ui {

int TextBlock::Height() const {
  // The cast drops the fraction: 41 units at a scale of 0.5 give 20.
  return object_ ? static_cast<int>(RenderedBounds(*object_).Size().y * object_->LocalScale().y) : 0;
}

void TextBlock::SetY(int y) const { SetLocalY(object_.Get(), static_cast<float>(y)); }

void TextBlock::Set(std::string_view textName, std::string text) const {
  if (object_) SetLabelText(object_->Find(textName), std::move(text));
}

void TextBlock::SetKey(std::string_view textName, std::string_view textKey,
                       std::vector<FormatArgument> arguments) const {
  if (object_) SetLabelKey(object_->Find(textName), textKey, std::move(arguments));
}

void URLTextBlock::SetURL(std::string label, std::string url) const {
  auto* link = object_ ? object_->GetComponentInChildren<HyperLinkText>(true) : nullptr;
  if (link) link->SetHyperLink(std::move(label), std::move(url));
}

void ScrollableTextfield::AddBlock(const TextBlock& block) {
  blocks_.push_back(block);
  Refresh();
}

int ScrollableTextfield::Height() const {
  int height = 0;
  for (const TextBlock& block : blocks_) height += block.Height() + padding_;
  // No gap follows the last block: heights 20 and 30 with padding 5 make 25 + 35 - 5 = 55.
  return blocks_.empty() ? 0 : height - padding_;
}

void ScrollableTextfield::Refresh() const {
  // The first block stays where it is. The order matters, as each position builds on the previous
  // one: y 0, height 20 and padding 5 lead to -25.
  for (size_t i = 1; i < blocks_.size(); ++i)
    blocks_[i].SetY(blocks_[i - 1].GetY() - blocks_[i - 1].Height() - padding_);
}

}  // namespace velkor::ui
