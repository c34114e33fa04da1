/*
 * Turns a win into a claim on a HUD meter, or into an empty subscription if the win isn't
 * positive.
 */
#include "ui/hud/currency_claimer.h"

#include "player/player_progress_manager.h"
#include "ui/hud/i_main_view.h"

namespace velkor::ui {

using network::MetaCurrencyTypes;

Subscription CurrencyClaimer::Claim(MetaCurrencyTypes currency, const Decimal& totalWinnings) {
  return totalWinnings > 0 ? hud_.Claim(currency, totalWinnings) : Subscription();
}

Subscription LocalCurrencyClaimer::Claim(MetaCurrencyTypes currency, const Decimal& totalWinnings) {
  if (currency != MetaCurrencyTypes::Chips || totalWinnings <= 0) return {};
  // Credited before the claim, because the meter keeps back an amount that the balance already
  // contains.
  player_.SetLocalCreditsBalance(player_.LocalCreditsBalance() + totalWinnings);
  return hud_.Claim(MetaCurrencyTypes::LocalChips, totalWinnings);
}

}  // namespace velkor::ui
