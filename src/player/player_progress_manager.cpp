#include "player/player_progress_manager.h"

#include "framework/event_manager.h"
#include "network/controllers/common_response_processor.h"

namespace velkor::player {

using namespace network;

PlayerProgressManager::PlayerProgressManager(CommonResponseProcessor& replies, EventManager& events) : events_(events) {
  listening_ += replies.At(CommonStep::Levels).AddListener([this](const CommonResponseBlock& common, DateTime) {
    if (common.levelUpEvent) levelInfo_ = *common.levelUpEvent;
    if (common.nextLevelInfo) nextLevelInfo_ = *common.nextLevelInfo;
  });
  listening_ += replies.At(CommonStep::Balances).AddListener([this](const CommonResponseBlock& common, DateTime) {
    UpdateBalances(*common.balances);
  });
  // Another player's balances come with the server's next reply.
  listening_ += events.resetPlayerStateSignal.AddListener([this] { balances_ = {}; });
}

void PlayerProgressManager::InitLevel(LevelInfo levelInfo, Decimal vipValue) {
  levelInfo_ = std::move(levelInfo);
  vipValue_ = vipValue;
}

void PlayerProgressManager::UpdateBalances(const Balances& balances) {
  const Balances before = std::exchange(balances_, balances);
  for (Decimal Balances::* amount :
       {&Balances::credits, &Balances::experience, &Balances::levelIndexPoint, &Balances::loyalty, &Balances::premium,
        &Balances::premiumSilver, &Balances::premiumGold}) {
    if (balances.*amount < 0) balances_.*amount = before.*amount;
  }
  if (balances.levelIndexPoint >= 0) events_.updateVipDisplaySignal.Dispatch();
}

}  // namespace velkor::player
