/*
 * Drops colours and texts that equal the last ones before they reach the fade or the label.
 */
#include "ui/widgets/buttons/spin_button.h"

#include "ui/widgets/widget_parts.h"

namespace velkor::ui {

void SpinButton::SetColor(Color target) {
  // The target is empty until a colour is first set, so that call goes through.
  if (target != TargetColor()) TintedButton::SetColor(target);
}

void SpinButton::SetUniqueText(std::string_view key, const Decimal& amount) {
  if (key == lastTextKey_ && amount == lastTextAmount_) return;
  lastTextKey_ = key;
  lastTextAmount_ = amount;
  if (amount == -1) return SetLabelKey(UniqueText(), key);
  SetLabelKey(UniqueText(), key, {amount});
}

}  // namespace velkor::ui
