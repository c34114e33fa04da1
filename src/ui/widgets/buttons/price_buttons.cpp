/*
 * Puts prices and draw counts into the labels of two tinted buttons, and widens the tinting of one
 * of them from a single sprite to a whole subtree. Fades run in the base class, whose steps come
 * back here through the virtual SetColorInstant.
 */
#include "ui/widgets/buttons/price_buttons.h"

#include "base/text/text.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/text/text.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::ui {

namespace {

// Starting tint of both buttons, until another normal colour is set.
constexpr Color kNormalColor = Color::FromBytes(126, 255, 0);

void ShowPrice(GameObject* label, std::string_view key, int amount, network::DeltaCurrencyType currencyType) {
  SetLabelKey(label, key, {amount, InLowerCase(std::string(EnumName(currencyType)))});
}

// An object may carry a sprite and a text at once; both take the colour. The recursion reaches
// descendants at any depth.
void Tint(const GameObject& object, Color color, bool withChildren) {
  if (auto* sprite = object.GetComponent<SpriteRenderer>()) sprite->SetColor(color);
  if (auto* text = object.GetComponent<Text>()) text->SetColor(color);
  if (!withChildren) return;
  for (const GameObject* child : object.Children()) Tint(*child, color, true);
}

}  // namespace

RollButton::RollButton() : TintedButton(kNormalColor) {}

void RollButton::SetUniqueText(std::string_view key, int amount, network::DeltaCurrencyType currencyType) {
  if (amount == -1) return SetLabelKey(UniqueText(), key);
  ShowPrice(UniqueText(), key, amount, currencyType);
}

DrawButton::DrawButton() : TintedButton(kNormalColor) {}

void DrawButton::SetText(std::string_view key, int amount, network::DeltaCurrencyType currencyType) {
  ShowPrice(UniqueText(), key, amount, currencyType);
}

void DrawButton::SetCountText(std::string_view key, int draw) { SetLabelKey(countText_.Get(), key, {draw}); }

// With tintsChildren_ off, only the target's own sprite and text change.
void DrawButton::SetColorInstant(Color color) { Tint(tintTarget_ ? *tintTarget_ : Object(), color, tintsChildren_); }

void Describe(Fields& f, DrawButton& button) {
  Describe(f, static_cast<TintedButton&>(button));
  f("TintTarget", button.tintTarget_)("TintChildren", button.tintsChildren_)("CountText", button.countText_);
}

}  // namespace velkor::ui
