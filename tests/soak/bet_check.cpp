#include "tests/soak/bet_check.h"

#include "framework/context.h"
#include "framework/prefs/player_prefs.h"
#include "games/core/i_bet_model.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/model/slot_options.h"
#include "player/player_progress_manager.h"
#include "tests/soak/journal.h"
#include "ui/navigation/open_screen.h"

namespace velkor::soak {

void BetCheck::ForgetWithDevice(PlayerPrefs& prefs) {
  constexpr std::string_view kKey = "soak_knows_bets";
  if (prefs.HasKey(kKey)) return;
  bets_.clear();
  prefs.SetBool(kKey, true);
}

void BetCheck::Update(Context& root, bool isRaising) {
  using enum slots::SpinState;
  ForgetWithDevice(root.Get<PlayerPrefs>());
  hasRaised_ |= isRaising;
  const auto& screens = root.Get<ui::IMainController>();
  const auto* slot = ui::FindInScreen<slots::BasicSlotsModel>(screens);
  // The next slot may get the same address.
  if (!slot) slot_ = nullptr;
  if (!slot || ui::FindInScreen<slots::SlotOptions>(screens)->isLocal) return;  // that one bets other chips
  // Later in a spin, the bet may be that of free spins which have just ended.
  const bool wasSpinning = std::exchange(isSpinning_, slot->CurrentSpinState() == Spinning);
  if (slot->CurrentSpinState() != WaitingForInput && (wasSpinning || !isSpinning_)) return;
  const bool mayRise = std::exchange(hasRaised_, false);
  const auto& model = *ui::FindInScreen<games::IBetModel>(screens);
  const Decimal cost = model.GetSpinCost();
  if (cost == 0) return;

  const std::string account(root.Get<player::PlayerProgressManager>().AccountId());
  const bool isSameSlot = std::exchange(slot_, slot) == slot;
  if (isSameSlot && account_ != account) return;  // somebody signs in; the slot still has the other player's bet
  account_ = account;
  Decimal& chosen = bets_.try_emplace(account, cost).first->second;
  const Decimal last = isSameSlot ? bet_ : chosen;
  bet_ = cost;
  const Decimal lowest = model.CostToPlay() * model.GetValidBetTiers().front().betMultiplier;
  if (cost > last && !mayRise && lowest <= last)
    throw Violation(fmt::format("The bet was {} and is now {}, and nobody has raised it.", last, cost));
  // A slot without that very bet opens with a lower one, which isn't a choice.
  if (isSameSlot ? cost != last : cost > chosen) chosen = cost;
}

}  // namespace velkor::soak
