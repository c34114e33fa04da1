/*
 * Sends a bonus game's requests and spreads their replies over the objects that the rest of the
 * context reads. Loading fills the bet model and the state; choosing and closing share CoSend(),
 * which also passes on spin events and progressive pools. After a failed request these methods
 * return false before anything is written.
 */
#include "games/bonus/engine/bonus_game_network_delegate.h"

#include "games/bonus/engine/i_bonus_game_jackpots.h"
#include "games/core/bonus_game_bet_model.h"
#include "games/core/server_game_id.h"

namespace velkor::bonus {

Task<bool> BonusGameNetworkDelegate::CoLoadState() {
  network::ApiReply<BasicBonusGameState> reply = co_await api_.GetState(services_.Get<games::ServerGameId>().Get());
  if (!reply) co_return false;
  auto& bet = services_.Get<games::BonusGameBetModel>();
  bet.SetBet(reply->bettingTierIndex, reply->wagerPerLine);
  state_.Set(std::move(*reply));
  bet.StateUpdate();
  co_return true;
}

Task<bool> BonusGameNetworkDelegate::CoAdvance(int choiceId, std::vector<int> stageState) {
  co_return co_await CoSend({.choiceId = choiceId, .stageState = std::move(stageState)});
}

Task<bool> BonusGameNetworkDelegate::CoClose(std::optional<std::vector<int>> stageState) {
  co_return co_await CoSend({.stageState = std::move(stageState)});
}

Task<bool> BonusGameNetworkDelegate::CoSend(BonusGameAdvanceRequest request) {
  network::ApiReply<BasicBonusGameAdvance> reply =
      co_await api_.DoAdvance(services_.Get<games::ServerGameId>().Get(), request);
  if (!reply) co_return false;
  // Just a choice brings a new bet and state; a close sends no choiceId and leaves both alone. The
  // bet is read first, as the state is then moved out of the reply.
  if (request.choiceId) {
    services_.Get<games::BonusGameBetModel>().SetBet(reply->bonusGame->bettingTierIndex,
                                                     reply->bonusGame->wagerPerLine);
    state_.Set(std::move(*reply->bonusGame));
  }
  services_.Get<ISource<games::ReelSpinEvents>>().Set(std::move(reply->reelSpinEvents));
  services_.Get<IBonusGameJackpots>().UpdateProgressiveState(reply->progressivePools);
  co_return true;
}

}  // namespace velkor::bonus
