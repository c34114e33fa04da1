#pragma once

#include "base/reflect/inject.h"
#include "games/casual/dice/basic_dice_api_controller.h"
#include "games/core/game_state.h"
#include "games/forward.h"

#include <string>
#include <vector>

namespace velkor::casual {

/// What a hand pays.
struct BasicDicePay {
  Decimal payWin;
  network::DeltaCurrencyType payWinCurrencyType = network::DeltaCurrencyType::Unknown;
};
void Describe(Fields& f, BasicDicePay& p);

struct BasicDiceState : games::BasicGameState {
  std::vector<std::string> faces;      // one for each die
  std::vector<BasicDicePay> payTiers;  // at the player's level, for the pay table
};
void Describe(Fields& f, BasicDiceState& s);

struct BasicDiceRoll : BasicDiceState {
  std::vector<int> selectedDiceIndices;  // the dice that make the win
  int payTierIndex = 0;
  float pay = 0;  // a multiplier, for the celebration's tier
  Decimal payWin;
  network::DeltaCurrencyType payWinCurrencyType = network::DeltaCurrencyType::Unknown;
};
void Describe(Fields& f, BasicDiceRoll& r);

/// The opening faces, the price and the requests.
class BasicDiceModel final : public games::IGameStateSource {
 public:
  using Dependencies = Uses<games::GameCheatResolver*, player::UnlockablesManager>;

  static constexpr network::DeltaCurrencyType kCurrency = network::DeltaCurrencyType::Premium;
  static constexpr int kCostTier = 0;

  INJECT(BasicDiceModel(Dependencies services, games::BasicDiceApiController& api)) : services_(services), api_(api) {}

  Task<bool> CoLoadState() override;
  const BasicDiceState& State() const { return state_; }
  /// 0 when "DiceCostTiers" has none.
  int CurrentCost() const;
  /// With the developer's cheat, if there is one.
  network::ApiCall<BasicDiceRoll> RequestRoll(int cost);

 private:
  Dependencies services_;
  games::BasicDiceApiController& api_;
  BasicDiceState state_;
};

}  // namespace velkor::casual
