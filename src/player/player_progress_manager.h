#pragma once

#include "analytics/player_state.h"
#include "base/async/signal.h"
#include "base/reflect/inject.h"
#include "network/models/common_response.h"
#include "player/forward.h"

#include <optional>
#include <string>
#include <utility>

namespace velkor::player {

/// Whether less urgent dialogs are being held back. The displayed level waits with them.
class IDialogSuppression {
 public:
  virtual ~IDialogSuppression() = default;
  virtual bool AreDialogsSuppressed() const { return false; }
};

struct SpendOptions {
  bool canReduceBet = false;  // the player could still choose a lower bet
  bool rollupDisplay = true;
  bool playRollUpSound = false;
  bool showInsufficientFunds = true;
};

/// The client's only record of the player's balances, level and account. Server replies arrive here before their
/// callers see them. No balance is ever negative.
///
///   if (!player.SpendCredits(bet, {.canReduceBet = true})) return;
///
/// Only spending moves the HUD's currency meters at once; gains wait for whoever presents them.
class PlayerProgressManager final : public analytics::IPlayerState {
 public:
  INJECT(PlayerProgressManager(EventManager& events, PlayerPrefs& prefs, Lazy<IDialogSuppression> dialogs,
                               Lazy<network::ISignInFlow> signIn, Lazy<analytics::IEventTracker> tracker,
                               Named<Logger, "BALANCES"> log));

  // Balances.
  const network::Balances& GetBalances() const override { return balances_; }
  Decimal CreditsBalance() const { return balances_.credits; }
  Decimal LoyaltyBalance() const { return balances_.loyalty; }
  Decimal PremiumBalance() const { return balances_.premium; }
  Decimal PremiumSilverBalance() const { return balances_.premiumSilver; }
  Decimal PremiumGoldBalance() const { return balances_.premiumGold; }
  Decimal ExperienceBalance() const { return balances_.experience; }
  Decimal LevelIndexPointBalance() const { return balances_.levelIndexPoint; }
  /// The chips of offline slots, which the server never sees.
  Decimal LocalCreditsBalance() const { return localCredits_; }
  Decimal Balance(network::MetaCurrencyTypes currency) const;
  const std::optional<network::LoyaltyAccumulator>& LoyaltyAccumulatorBalance() const { return loyaltyAccumulator_; }
  bool LoyaltyIsAvailable() const { return loyaltyIsAvailable_; }

  bool HasEnoughCredits(Decimal needed) const { return needed <= balances_.credits; }
  bool HasEnoughLocalCredits(Decimal needed) const { return needed <= localCredits_; }
  bool HasEnoughPremium(Decimal needed) const { return needed <= balances_.premium; }
  bool HasEnoughPremiumSilver(Decimal needed) const { return needed <= balances_.premiumSilver; }
  bool HasEnoughPremiumGold(Decimal needed) const { return needed <= balances_.premiumGold; }

  // These return false, and change nothing, when the balance is too low.
  bool SpendCredits(Decimal creditsNeeded, SpendOptions options = {});
  bool SpendLocalCredits(Decimal creditsNeeded, SpendOptions options = {});
  bool SpendPremium(Decimal premiumNeeded, SpendOptions options = {});
  void ShowLowFundsDialog(bool canReduceBet) { lowFunds_.Dispatch(canReduceBet); }
  /// Asks for an offer: the high-roller one when the bet could be lowered, otherwise the low-funds one.
  ReadOnlySignal<bool /*canReduceBet*/>& LowFundsSignal() { return lowFunds_; }
  /// Raises the campaign event `LowPremium`.
  ReadOnlySignal<>& LowPremiumSignal() { return lowPremium_; }

  // Absolute values. A negative one is ignored.
  void UpdateBalances(const network::Balances& balances);
  void SetCreditsBalance(Decimal credits);
  void SetLocalCreditsBalance(Decimal credits);
  void SetPremiumBalance(Decimal premium);
  /// Adds each amount to its balance, which stops at zero.
  void AddToBalances(const network::Balances& deltas);
  /// Zeroes the server's balances and the displayed level until the next reply.
  void Clear();

  // Levels.
  /// The level that the HUD shows.
  int CurrentLevel() const { return currentLevel_; }
  /// The level that the server announced last.
  int ActualLevel() const { return actualLevel_; }
  int GetLevel() const override { return actualLevel_; }
  /// The first level reached since start-up, and the last one reached while signed in; 0 before.
  int StartingLevel() const { return startingLevel_; }
  int StartingSocialLevel() const { return startingSocialLevel_; }
  const network::LevelInfo& GetLevelInfo() const { return levelInfo_; }
  const network::LevelInfo& GetNextLevelInfo() const { return nextLevelInfo_; }
  Decimal VipValue() const { return vipValue_; }

  /// From the start-up reply. Also refills the local chips.
  void InitLevel(network::LevelInfo levelInfo, Decimal vipValue);
  /// An empty argument keeps that record.
  void SetLevelInfo(const std::optional<network::LevelInfo>& current, const std::optional<network::LevelInfo>& next);
  void UpdateUserLevel(int level);
  /// Displays the level of the stored level record, even while dialogs are suppressed.
  void UpdatePlayerLevel();
  void OnUpdateVipValue(Decimal vipValue) { vipValue_ = vipValue; }

  // The account.
  const std::string& AccountId() const { return accountId_; }
  const std::string& SessionId() const { return sessionId_; }
  const std::string& AccountSupportCode() const { return accountSupportCode_; }
  /// From the preferences, so that the code of an earlier run is known before a session starts.
  std::string GetAccountSupportCode() const;
  const analytics::IpMatch& GetIpMatch() const override { return ipMatch_; }
  /// Whether the player has ever paid.
  bool IsMonetizer() const { return isMonetizer_; }

  void SetAccountId(std::string accountId) { accountId_ = std::move(accountId); }
  void SetSessionId(std::string sessionId) { sessionId_ = std::move(sessionId); }
  void SetAccountSupportCode(std::string code);
  void SetIpMatch(analytics::IpMatch match) { ipMatch_ = std::move(match); }
  void SetMonetizer(bool isMonetizer) { isMonetizer_ = isMonetizer; }
  /// Has the platform erase all preferences but the device's settings.
  void ResetAccount() { resetAccount_.Dispatch(); }
  ReadOnlySignal<>& ResetAccountSignal() { return resetAccount_; }

 private:
  EventManager& events_;
  PlayerPrefs& prefs_;
  Lazy<IDialogSuppression> dialogs_;
  Lazy<network::ISignInFlow> signIn_;
  Lazy<analytics::IEventTracker> tracker_;
  Logger& log_;

  network::Balances balances_;
  Decimal localCredits_, vipValue_;
  std::optional<network::LoyaltyAccumulator> loyaltyAccumulator_;
  bool loyaltyIsAvailable_ = false;
  network::LevelInfo levelInfo_, nextLevelInfo_;
  int currentLevel_ = 0, actualLevel_ = 0, startingLevel_ = 0, startingSocialLevel_ = 0;
  std::string accountId_, sessionId_, accountSupportCode_;
  analytics::IpMatch ipMatch_;
  bool isMonetizer_ = false;

  Signal<bool> lowFunds_;
  Signal<> lowPremium_, resetAccount_;
  Subscriptions subscriptions_;
};

}  // namespace velkor::player
