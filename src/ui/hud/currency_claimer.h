#pragma once

#include "base/async/subscription.h"
#include "base/decimal.h"
#include "base/reflect/inject.h"

#include <limits>

namespace velkor {
class EventManager;
}
namespace velkor::player {
class PlayerProgressManager;
}

namespace velkor::ui {

class IMainView;

/// Stands for no claim: redeeming it rolls the meter to the balance.
inline constexpr int kNoClaim = std::numeric_limits<int>::min();

/// Shows a win in two steps. The balance has it already; the HUD's meter keeps it back until it is claimed:
///
///   const Subscription claim = claimer.HoldChips(win);
///   co_await CoCelebrate();
class ICurrencyClaimer {
 public:
  virtual ~ICurrencyClaimer() = default;

  /// Claimed when the subscription ends. Without a win, there is nothing to claim.
  Subscription HoldChips(const Decimal& totalWinnings);
  Subscription HoldPremium(const Decimal& totalWinnings);

  virtual int AddChipClaim(Decimal totalWinnings) = 0;
  virtual int AddPremiumClaim(Decimal totalWinnings) = 0;
  virtual void ClaimChips(int claimId) = 0;
  virtual void ClaimPremium(int claimId) = 0;
};

class CurrencyClaimer final : public ICurrencyClaimer {
 public:
  INJECT(CurrencyClaimer(IMainView& hud, EventManager& events)) : hud_(hud), events_(events) {}

  int AddChipClaim(Decimal totalWinnings) override;
  int AddPremiumClaim(Decimal totalWinnings) override;
  void ClaimChips(int claimId) override;
  void ClaimPremium(int claimId) override;

 private:
  IMainView& hud_;
  EventManager& events_;
};

/// For offline slots: chips go to the local chip meter, and there is no premium currency. No reply updates the local
/// balance, so adding a claim also credits the win.
class LocalCurrencyClaimer final : public ICurrencyClaimer {
 public:
  INJECT(LocalCurrencyClaimer(IMainView& hud, EventManager& events, player::PlayerProgressManager& player))
      : hud_(hud), events_(events), player_(player) {}

  int AddChipClaim(Decimal totalWinnings) override;
  int AddPremiumClaim(Decimal) override { return 0; }
  void ClaimChips(int claimId) override;
  void ClaimPremium(int) override {}

 private:
  IMainView& hud_;
  EventManager& events_;
  player::PlayerProgressManager& player_;
};

}  // namespace velkor::ui
