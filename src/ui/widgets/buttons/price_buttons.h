#pragma once

#include "network/models/common_response.h"
#include "ui/widgets/buttons/tinted_button.h"

#include <string_view>

namespace velkor::ui {

/// The dice game's button, which is held to roll.
class RollButton final : public TintedButton {
 public:
  RollButton();
  /// The text's arguments are the amount and the currency's name in lower case; an amount of -1 passes none.
  void SetUniqueText(std::string_view key, int amount, network::DeltaCurrencyType currencyType);
};

/// A button of the capsule draw, with a price and a number of draws. It tints sprites and texts.
class DrawButton final : public TintedButton {
 public:
  DrawButton();
  /// The text's arguments are the amount and the currency's name in lower case.
  void SetText(std::string_view key, int amount, network::DeltaCurrencyType currencyType);
  void SetCountText(std::string_view key, int draw);
  void SetColorInstant(Color color) override;

 private:
  friend void Describe(Fields& f, DrawButton& button);

  Ref<GameObject> tintTarget_;  // the button itself by default
  bool tintsChildren_ = true;
  Ref<GameObject> countText_;
};

}  // namespace velkor::ui
