/*
 * Reads the server's dice replies, keeps the state that the game opens with, and prices and sends
 * rolls. A roll's reply goes to the caller and leaves the stored state alone, so the faces and
 * pays stay those of the last load.
 */
#include "games/casual/dice/basic_dice_model.h"

#include "games/core/game_cheat_resolver.h"
#include "player/unlockables_manager.h"

namespace velkor::casual {

void Describe(Fields& f, BasicDicePay& p) { f("PayWin", p.payWin)("PayWinCurrencyType", p.payWinCurrencyType); }

void Describe(Fields& f, BasicDiceState& s) {
  Describe(f, static_cast<games::BasicGameState&>(s));
  f("Faces", s.faces)("PayTiers", s.payTiers);
}

void Describe(Fields& f, BasicDiceRoll& r) {
  Describe(f, static_cast<BasicDiceState&>(r));
  f("SelectedDiceIndices", r.selectedDiceIndices)("PayTierIndex", r.payTierIndex)("Pay", r.pay)("PayWin", r.payWin);
  f("PayWinCurrencyType", r.payWinCurrencyType);
}

Task<bool> BasicDiceModel::CoLoadState() {
  auto reply = co_await api_.GetState<BasicDiceState>();
  // A failed load returns false and keeps the former state.
  if (reply) state_ = std::move(*reply);
  co_return static_cast<bool>(reply);
}

int BasicDiceModel::CurrentCost() const {
  for (const auto& prices : services_.Get<player::UnlockablesManager>().GetDiceCostTiers()) {
    for (const auto& tier : prices.costTiers) {
      // The first match wins, in the order of the player's prices.
      if (prices.currencyType == kCurrency && tier.costTier == kCostTier) return tier.amount;
    }
  }
  return 0;
}

network::ApiCall<BasicDiceRoll> BasicDiceModel::RequestRoll(int cost) {
  games::RollRequest request{cost, kCurrency, kCostTier};
  if (auto* cheats = services_.TryGet<games::GameCheatResolver>()) {
    // Copied before the clear, so that the request keeps the cheat; its presence then decides
    // which endpoint is called.
    request.cheat = cheats->upcomingCheat;
    cheats->TryClearCheat();
  }
  return request.cheat ? api_.DoCustomRoll<BasicDiceRoll>(request) : api_.DoRoll<BasicDiceRoll>(request);
}

}  // namespace velkor::casual
