#pragma once

#include "network/models/common_response.h"
#include "ui/dialogs/dialog.h"
#include "ui/forward.h"

#include <optional>
#include <string>
#include <string_view>

namespace velkor::ui {

/// Lists what one award brought, a row below "Body/Deltas" for each currency and booster. When it closes, the
/// currencies fly to their meters.
class CurrencyAwardsDialog final : public With<Dialog, CurrencyFly, network::IConsumables> {
 public:
  /// Shows the deltas of this reason. Balances don't name boosters: those count that the last reply has added, if it
  /// was requested with the award or later.
  void SetBalances(const network::Balances& balances, network::DeltaReason deltaReason,
                   std::optional<DateTime> requestTime = {});

 private:
  friend void Describe(Fields& f, CurrencyAwardsDialog& dialog);
  Task<> CoAnimateOut() override;
  void ShowBoosters(std::optional<DateTime> requestTime);
  /// Hides the row of an amount that isn't positive.
  void ShowRow(std::string_view row, Decimal amount, std::string_view prefix = {});
  void SetRowText(std::string_view row, std::string_view path, std::string text);
  GameObject* FindRow(std::string_view path) const;

  int mostRows_ = 0;  // more are scaled down to the height of so many; 0: no limit
  Decimal numChips_, loyaltyPoints_, numPremium_;
};

}  // namespace velkor::ui
