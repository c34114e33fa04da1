/*
 * Supplies the values that event parameters carry about the player, the language and the doober
 * receivers. AddCommonParams registers small functions, each naming the services it uses, and
 * these write into the EventParams they are given. The level rewards go to element events only,
 * the rest to all events.
 */
#include "ui/elements/params/common_params.h"

#include "config/localizer.h"
#include "network/account/i_sign_in_flow.h"
#include "player/player_progress_manager.h"
#include "player/unlockables_manager.h"
#include "ui/elements/doober_controller.h"
#include "ui/elements/params/root_event_params_factory.h"

namespace velkor::ui {
namespace {

using player::PlayerProgressManager;
using sequencer::EventParams;

// Counts kinds of currency, not amounts: 500 credits, no loyalty points and 2 premium give 2. The
// result lies between 0 and 3.
int CountAwardedCurrencies(const network::LevelInfo& level) {
  return (level.creditsAwardedForCompletion > 0) + (level.loyaltyAwardedForCompletion > 0) +
         (level.premiumAwardedForCompletion > 0);
}

void AddLevelRewards(Uses<player::PlayerProgressManager, player::UnlockablesManager> services, EventParams& params) {
  const auto& player = services.Get<PlayerProgressManager>();
  const auto& unlocks = services.Get<player::UnlockablesManager>();
  params.nextLevelCurrencyAwardedCount = CountAwardedCurrencies(player.GetNextLevelInfo());
  params.currentLevelCurrencyAwardedCount = CountAwardedCurrencies(player.GetLevelInfo());
  // The current level and the one after it are counted in the same way, so at level 7 these are
  // the sizes of the lists for 7 and 8.
  params.currentLevelUnlockableCount = static_cast<int>(unlocks.GetAllUnlockedItems(player.CurrentLevel()).size());
  params.nextLevelUnlockableCount = static_cast<int>(unlocks.GetAllUnlockedItems(player.CurrentLevel() + 1).size());
}

}  // namespace

void AddCommonParams(EventParamProviders& providers) {
  providers.AddToAllEvents("IsFacebookConnected", [](Uses<network::ISignInFlow> services, EventParams& params) {
    params.isFacebookConnected = services.Get<network::ISignInFlow>().IsLoggedIn();
  });
  providers.AddToAllEvents("LanguageCode", [](Uses<config::Localizer> services, EventParams& params) {
    params.languageCode = services.Get<config::Localizer>().CurrentLanguageCode();
  });
  providers.AddToAllEvents("RegionCode", [](Uses<config::Localizer> services, EventParams& params) {
    params.regionCode = services.Get<config::Localizer>().CurrentRegionCode();
  });
  providers.AddToAllEvents("DooberReceivers", [](Uses<DooberController> services, EventParams& params) {
    // Holds a reference to the controller and no positions, so a receiver is looked up only when a
    // sequence asks for its id. One that registers after the event was raised can still be found.
    params.dooberReceivers = std::make_shared<DooberReceiversParam>(services.Get<DooberController>());
  });
  providers.AddToAllEvents("PlayerLevel", [](Uses<player::PlayerProgressManager> services, EventParams& params) {
    params.playerLevel = services.Get<PlayerProgressManager>().CurrentLevel();
  });
  providers.AddToElementEvents(&AddLevelRewards);
}

}  // namespace velkor::ui
