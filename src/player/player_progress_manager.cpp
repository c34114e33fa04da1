/*
 * Applies spending, server balances and level changes to the player's record. A spend checks the
 * funds, stores the new balance and only then dispatches the display signal, so a listener that
 * reads the balance sees the reduced amount. Operations on the server's currencies loop over one
 * table of member pointers, while the local chips are handled apart. The level record, the
 * announced level and the displayed level are separate values: UpdateUserLevel moves the last two,
 * and UpdatePlayerLevel copies the record's level to the display.
 */
#include "player/player_progress_manager.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "base/containers/collections.h"
#include "base/log/log.h"
#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"
#include "network/account/i_sign_in_flow.h"

namespace velkor::player {

using network::Balances;
using network::LevelInfo;
using network::MetaCurrencyTypes;

namespace {

constexpr int kLocalCredits = 1'000'000;
constexpr std::string_view kSupportCodeKey = "ACCOUNT_SUPPORT_CODE";

struct Currency {
  MetaCurrencyTypes type;
  Decimal Balances::* amount;
  std::string_view name;  // in the log
};
// A currency missing here would read as zero in Balance, be skipped by AddToBalances, and lose the
// protection from negative values in UpdateBalances. LocalChips is absent because its amount is
// not part of Balances.
constexpr Currency kCurrencies[] = {{MetaCurrencyTypes::Chips, &Balances::credits, "credits"},
                                    {MetaCurrencyTypes::Loyalty, &Balances::loyalty, "loyalty"},
                                    {MetaCurrencyTypes::Premium, &Balances::premium, "premium"},
                                    {MetaCurrencyTypes::PremiumSilver, &Balances::premiumSilver, "premium silver"},
                                    {MetaCurrencyTypes::PremiumGold, &Balances::premiumGold, "premium gold"},
                                    {MetaCurrencyTypes::Experience, &Balances::experience, "experience"},
                                    {MetaCurrencyTypes::Level, &Balances::levelIndexPoint, "levelIndexPoint"}};

void LogBalances(Logger& log, std::string_view title, const Balances& b) {
  log.Debug(
      "{}: credits[{}] loyalty[{}] premium[{}] premiumSilver[{}] premiumGold[{}] experience[{}] levelIndexPoint[{}]",
      title, b.credits, b.loyalty, b.premium, b.premiumSilver, b.premiumGold, b.experience, b.levelIndexPoint);
}

}  // namespace

PlayerProgressManager::PlayerProgressManager(EventManager& events, PlayerPrefs& prefs, Lazy<IDialogSuppression> dialogs,
                                             Lazy<network::ISignInFlow> signIn, Lazy<analytics::IEventTracker> tracker,
                                             Named<Logger, "BALANCES"> log)
    : events_(events), prefs_(prefs), dialogs_(dialogs), signIn_(signIn), tracker_(tracker), log_(log) {
  subscriptions_ +=
      events.loyaltyAccumulatorSignal.AddListener([this](const network::LoyaltyAccumulator* meter, bool isAvailable) {
        // The meter is copied, so the pointer need not outlive the signal. A null meter empties
        // the stored one.
        loyaltyAccumulator_ = meter ? std::optional(*meter) : std::nullopt;
        loyaltyIsAvailable_ = isAvailable;
      });
  subscriptions_ += events.updatedUserLevelSignal.AddListener([this](int level) { UpdateUserLevel(level); });
  subscriptions_ += events.resetPlayerStateSignal.AddListener([this] { Clear(); });
}

Decimal PlayerProgressManager::Balance(MetaCurrencyTypes currency) const {
  // Must come before the table lookup, which has no row for the local chips and would give zero.
  if (currency == MetaCurrencyTypes::LocalChips) return localCredits_;
  const Currency* known = FindBy(kCurrencies, currency, &Currency::type);
  return known ? balances_.*known->amount : Decimal();
}

// The dialog is requested only on failure and only if the options ask for it. A cost equal to the
// balance is accepted and leaves zero.
bool PlayerProgressManager::SpendCredits(Decimal creditsNeeded, SpendOptions options) {
  if (!HasEnoughCredits(creditsNeeded)) {
    if (options.showInsufficientFunds) ShowLowFundsDialog(options.canReduceBet);
    return false;
  }
  if (creditsNeeded == 0) return true;  // a free spin; the meter may keep back what a new level's dialog gives
  // The check above keeps this from going negative: 500 credits less 200 stores 300.
  // SetCreditsBalance would ignore a negative result, and the spend would then be reported without
  // being charged.
  SetCreditsBalance(balances_.credits - creditsNeeded);
  events_.updateCurrencyDisplaySignal.Dispatch(MetaCurrencyTypes::Chips, options.rollupDisplay,
                                               options.playRollUpSound);
  log_.Debug("SPENT {} CREDITS! BALANCE={}", creditsNeeded, balances_.credits);
  return true;
}

// Fails silently: showInsufficientFunds and canReduceBet are not read here. A cost of zero still
// dispatches the display signal, unlike in SpendCredits.
bool PlayerProgressManager::SpendLocalCredits(Decimal creditsNeeded, SpendOptions options) {
  if (!HasEnoughLocalCredits(creditsNeeded)) return false;
  SetLocalCreditsBalance(localCredits_ - creditsNeeded);
  events_.updateCurrencyDisplaySignal.Dispatch(MetaCurrencyTypes::LocalChips, options.rollupDisplay,
                                               options.playRollUpSound);
  log_.Debug("SPENT {} LOCAL CREDITS! BALANCE={}", creditsNeeded, localCredits_);
  return true;
}

bool PlayerProgressManager::SpendPremium(Decimal premiumNeeded, SpendOptions options) {
  if (!HasEnoughPremium(premiumNeeded)) {
    // This option governs both the analytics event and the signal, so a silent attempt is not
    // logged as a viewed dialog either.
    if (options.showInsufficientFunds) {
      analytics::AWSBIEventDetails details;
      details.dialogName = "LowPrm";
      tracker_->LogEvent(analytics::BIEventsList::ViewDialog, details);
      lowPremium_.Dispatch();
    }
    return false;
  }
  SetPremiumBalance(balances_.premium - premiumNeeded);
  events_.updateCurrencyDisplaySignal.Dispatch(MetaCurrencyTypes::Premium, options.rollupDisplay,
                                               options.playRollUpSound);
  log_.Debug("SPENT {} PREMIUM! BALANCE={}", premiumNeeded, balances_.premium);
  return true;
}

void PlayerProgressManager::UpdateBalances(const Balances& balances) {
  LogBalances(log_, "SETTING PLAYERPROGRESS BALANCES", balances);
  // The whole reply is stored first, then each negative amount is put back from the old copy. With
  // 500 credits and 20 premium stored, a reply of 300 and -1 leaves 300 and 20.
  const Balances before = std::exchange(balances_, balances);
  for (const Currency& currency : kCurrencies) {
    if (balances.*currency.amount < 0) balances_.*currency.amount = before.*currency.amount;
  }
  // Zero counts as a real value here, and the signal is sent even if the amount has not changed.
  if (balances.levelIndexPoint >= 0) events_.updateVipDisplaySignal.Dispatch();
}

// Stores the amount without dispatching a display signal; a caller that wants the meter to move
// must do that itself, as SpendCredits does.
void PlayerProgressManager::SetCreditsBalance(Decimal credits) {
  log_.Debug("SETTING PLAYERPROGRESS CREDITS BALANCES: creditsBalance[{}]", credits);
  if (credits >= 0) balances_.credits = credits;
}

void PlayerProgressManager::SetLocalCreditsBalance(Decimal credits) {
  log_.Debug("SETTING PLAYERPROGRESS LOCAL CREDITS BALANCES: creditsBalance[{}]", credits);
  if (credits >= 0) localCredits_ = credits;
}

void PlayerProgressManager::SetPremiumBalance(Decimal premium) {
  log_.Debug("SETTING PLAYERPROGRESS PREMIUM BALANCES: premiumBalance[{}]", premium);
  if (premium >= 0) balances_.premium = premium;
}

void PlayerProgressManager::AddToBalances(const Balances& deltas) {
  // Logged before the loop, while the balances still hold the previous amounts.
  log_.Debug(
      "UPDATING PLAYER BALANCES: creditsDelta[{}] previousCreditsBalance[{}] loyaltyDelta[{}] "
      "previousLoyaltyBalance[{}] premiumDelta[{}] previousPremiumBalance[{}] experienceDelta[{}] "
      "previousExperiencedBalance[{}] levelIndexPointDelta[{}] previouslevelIndexPointBalance[{}]",
      deltas.credits, balances_.credits, deltas.loyalty, balances_.loyalty, deltas.premium, balances_.premium,
      deltas.experience, balances_.experience, deltas.levelIndexPoint, balances_.levelIndexPoint);
  for (const Currency& currency : kCurrencies) {
    Decimal& balance = balances_.*currency.amount;
    balance += deltas.*currency.amount;
    // A balance of 30 with a delta of -50 reaches -20, is logged and becomes 0. The remaining
    // currencies are still processed.
    if (balance >= 0) continue;
    log_.Warn("Attempt to update {} balance lower than zero!", currency.name);
    balance = 0;
  }
  // Looks at the delta, not the result, so the signal is sent even when the balance was stopped at
  // zero and did not move.
  if (deltas.levelIndexPoint != 0) events_.updateVipDisplaySignal.Dispatch();
  LogBalances(log_, "UPDATED PLAYER BALANCES", balances_);
}

// The local chips, the announced level, the level records and the starting levels keep their
// values. No display signal is sent.
void PlayerProgressManager::Clear() {
  balances_ = {};
  currentLevel_ = 0;
}

void PlayerProgressManager::InitLevel(LevelInfo levelInfo, Decimal vipValue) {
  levelInfo_ = levelInfo;
  currentLevel_ = actualLevel_ = levelInfo.level;
  // Zero means "not yet set": the next UpdateUserLevel that is not suppressed records its level as
  // the starting one.
  startingLevel_ = startingSocialLevel_ = 0;
  vipValue_ = vipValue;
  localCredits_ = kLocalCredits;
}

void PlayerProgressManager::SetLevelInfo(const std::optional<LevelInfo>& current,
                                         const std::optional<LevelInfo>& next) {
  if (current) levelInfo_ = *current;
  if (next) nextLevelInfo_ = *next;
}

void PlayerProgressManager::UpdateUserLevel(int level) {
  // Stored before the suppression check, so the announced level is right even when the display
  // waits. If level 5 arrives during suppression while 4 is shown, ActualLevel gives 5 and
  // CurrentLevel stays 4.
  actualLevel_ = level;
  if (dialogs_->AreDialogsSuppressed()) return;
  currentLevel_ = level;
  // The first displayed update fills only startingLevel_, even for a signed-in player; the social
  // level is set by later updates.
  if (startingLevel_ == 0) {
    startingLevel_ = level;
  } else if (signIn_->IsLoggedIn()) {
    startingSocialLevel_ = level;
  }
}

// Reads the stored record, not actualLevel_, so SetLevelInfo or InitLevel has to supply the new
// record before this is called.
void PlayerProgressManager::UpdatePlayerLevel() {
  currentLevel_ = levelInfo_.level;
  events_.updateVipDisplaySignal.Dispatch();
}

std::string PlayerProgressManager::GetAccountSupportCode() const { return prefs_.GetString(kSupportCodeKey); }

void PlayerProgressManager::SetAccountSupportCode(std::string code) {
  accountSupportCode_ = std::move(code);
  // Uses the member because the parameter has already been moved from.
  prefs_.SetString(kSupportCodeKey, accountSupportCode_);
  prefs_.Save();
}

}  // namespace velkor::player
