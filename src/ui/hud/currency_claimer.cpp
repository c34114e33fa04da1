#include "ui/hud/currency_claimer.h"

#include "framework/event_manager.h"
#include "player/player_progress_manager.h"
#include "ui/hud/i_main_view.h"

namespace velkor::ui {

Subscription ICurrencyClaimer::HoldChips(const Decimal& totalWinnings) {
  if (totalWinnings <= 0) return {};
  return Subscription([this, claimId = AddChipClaim(totalWinnings)] { ClaimChips(claimId); });
}

Subscription ICurrencyClaimer::HoldPremium(const Decimal& totalWinnings) {
  if (totalWinnings <= 0) return {};
  return Subscription([this, claimId = AddPremiumClaim(totalWinnings)] { ClaimPremium(claimId); });
}

int CurrencyClaimer::AddChipClaim(Decimal totalWinnings) { return hud_.AddChipClaim(totalWinnings); }

int CurrencyClaimer::AddPremiumClaim(Decimal totalWinnings) { return hud_.AddPremiumClaim(totalWinnings); }

void CurrencyClaimer::ClaimChips(int claimId) {
  if (claimId == kNoClaim) {
    events_.updateChipDisplaySignal.Dispatch(true, true);
  } else {
    events_.claimChipsSignal.Dispatch(claimId, false);
  }
}

void CurrencyClaimer::ClaimPremium(int claimId) {
  if (claimId == kNoClaim) {
    events_.updatePremiumDisplaySignal.Dispatch(true, false);
  } else {
    events_.claimPremiumSignal.Dispatch(claimId, false);
  }
}

int LocalCurrencyClaimer::AddChipClaim(Decimal totalWinnings) {
  player_.SetLocalCreditsBalance(player_.LocalCreditsBalance() + totalWinnings);
  return hud_.AddLocalChipClaim(totalWinnings);
}

void LocalCurrencyClaimer::ClaimChips(int claimId) {
  if (claimId == kNoClaim) {
    events_.updateLocalChipDisplaySignal.Dispatch(true, true);
  } else {
    events_.claimLocalChipsSignal.Dispatch(claimId, false);
  }
}

}  // namespace velkor::ui
