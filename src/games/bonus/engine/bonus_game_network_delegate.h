#pragma once

#include "games/bonus/engine/bonus_game_api_controller.h"
#include "games/bonus/engine/bonus_game_progress.h"
#include "games/forward.h"

#include <optional>
#include <vector>

namespace velkor::bonus {

/// A bonus game's requests, and what their replies change in its context.
class BonusGameNetworkDelegate final : public games::IGameStateSource {
 public:
  using Dependencies =
      Uses<games::BonusGameBetModel, IBonusGameJackpots, ISource<games::ReelSpinEvents>, games::ServerGameId>;

  INJECT(BonusGameNetworkDelegate(Dependencies services, network::ApiDependencies& api, BonusGameStateSource& state))
      : services_(services), api_(api), state_(state) {}

  Task<bool> CoLoadState() override;

  // False when the request has failed or its reply is unusable; the transport reports that as fatal.
  Task<bool> CoAdvance(int choiceId, std::vector<int> stageState);
  /// Keeps the last state.
  Task<bool> CoClose(std::optional<std::vector<int>> stageState);

 private:
  Task<bool> CoSend(BonusGameAdvanceRequest request);

  Dependencies services_;
  BonusGameApiController api_;
  BonusGameStateSource& state_;
};

}  // namespace velkor::bonus
