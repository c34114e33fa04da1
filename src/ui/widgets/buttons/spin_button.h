#pragma once

#include "base/decimal.h"
#include "ui/widgets/buttons/tinted_button.h"

#include <string>
#include <string_view>

namespace velkor::ui {

/// The big button of a slot machine.
class SpinButton final : public TintedButton {
 public:
  /// Unless the template sets "ButtonNormalColor": see `NormalColor`.
  static constexpr Color kColorNormal = Color::FromBytes(137, 208, 0);

  SpinButton() : TintedButton(kColorNormal) {}

  /// Does nothing if the button already has that colour or is fading to it.
  void SetColor(Color target) override;
  /// An amount of -1 shows the key without a number.
  void SetUniqueText(std::string_view key, const Decimal& amount = -1);

 private:
  std::string lastTextKey_;
  Decimal lastTextAmount_;
};

}  // namespace velkor::ui
