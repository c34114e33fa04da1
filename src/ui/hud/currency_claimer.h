#pragma once

#include "base/async/subscription.h"
#include "base/decimal.h"
#include "base/reflect/inject.h"
#include "network/models/inventory.h"
#include "ui/forward.h"

namespace velkor::ui {

/// Shows a win in two steps. The balance has it already; the HUD's meter keeps it back until it is claimed:
///
///   const Subscription claim = claimer.Claim(network::MetaCurrencyTypes::Chips, win);
///   co_await CoCelebrate();
class ICurrencyClaimer {
 public:
  virtual ~ICurrencyClaimer() = default;

  /// Claimed when the subscription ends. Without a win, there is nothing to claim.
  virtual Subscription Claim(network::MetaCurrencyTypes currency, const Decimal& totalWinnings) = 0;
};

class CurrencyClaimer final : public ICurrencyClaimer {
 public:
  INJECT(CurrencyClaimer(IMainView& hud)) : hud_(hud) {}
  Subscription Claim(network::MetaCurrencyTypes currency, const Decimal& totalWinnings) override;

 private:
  IMainView& hud_;
};

/// For offline slots: chips go to the local chip meter, and there is no other currency. No reply updates the local
/// balance, so a claim also credits the win.
class LocalCurrencyClaimer final : public ICurrencyClaimer {
 public:
  INJECT(LocalCurrencyClaimer(IMainView& hud, player::PlayerProgressManager& player)) : hud_(hud), player_(player) {}
  Subscription Claim(network::MetaCurrencyTypes currency, const Decimal& totalWinnings) override;

 private:
  IMainView& hud_;
  player::PlayerProgressManager& player_;
};

}  // namespace velkor::ui
