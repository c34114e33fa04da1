#include "ui/elements/params/common_params.h"

#include "config/localizer.h"
#include "network/account/i_sign_in_flow.h"
#include "player/player_progress_manager.h"
#include "player/unlockables_manager.h"
#include "sequencer/routing/event_action.h"
#include "ui/dialogs/dialog_utils.h"
#include "ui/elements/doober_controller.h"
#include "ui/elements/params/root_event_params_factory.h"
#include "ui/navigation/i_main_controller.h"

namespace velkor::ui {
namespace {

using player::PlayerProgressManager;
using sequencer::EventParams;

int CountAwardedCurrencies(const network::LevelInfo& level) {
  return (level.creditsAwardedForCompletion > 0) + (level.loyaltyAwardedForCompletion > 0) +
         (level.premiumAwardedForCompletion > 0);
}

void AddLevelRewards(Services& services, EventParams& params) {
  const auto& player = services.Get<PlayerProgressManager>();
  const auto& unlocks = services.Get<player::UnlockablesManager>();
  params.nextLevelCurrencyAwardedCount = CountAwardedCurrencies(player.GetNextLevelInfo());
  params.currentLevelCurrencyAwardedCount = CountAwardedCurrencies(player.GetLevelInfo());
  params.currentLevelUnlockableCount = static_cast<int>(unlocks.GetAllUnlockedItems(player.CurrentLevel()).size());
  params.nextLevelUnlockableCount = static_cast<int>(unlocks.GetAllUnlockedItems(player.CurrentLevel() + 1).size());
}

void AddCurrentView(Services& services, EventParams& params) {
  const sequencer::EventAction* current = services.Get<IMainController>().GetCurrentAction();
  if (!current) return;
  params.currentViewSystem = EnumName(current->system);
  params.currentViewSystemType = current->systemType;
  params.currentViewAction = current->actionId;
}

}  // namespace

void AddCommonParams(EventParamProviders& providers) {
  providers.AddToAllEvents("IsFacebookConnected", [](Services& services, EventParams& params) {
    params.isFacebookConnected = services.Get<network::ISignInFlow>().IsLoggedIn();
  });
  providers.AddToAllEvents("LanguageCode", [](Services& services, EventParams& params) {
    params.languageCode = services.Get<config::Localizer>().CurrentLanguageCode();
  });
  providers.AddToAllEvents("RegionCode", [](Services& services, EventParams& params) {
    params.regionCode = services.Get<config::Localizer>().CurrentRegionCode();
  });
  providers.AddToAllEvents("DooberReceivers", [](Services& services, EventParams& params) {
    params.dooberReceivers = std::make_shared<DooberReceiversParam>(services.Get<DooberController>());
  });
  providers.AddToAllEvents("PlayerLevel", [](Services& services, EventParams& params) {
    params.playerLevel = services.Get<PlayerProgressManager>().CurrentLevel();
  });
  providers.AddToElementEvents(&AddLevelRewards);
  providers.AddToElementEvents(&AddCurrentView);
  providers.AddToElementEvents([](Services& services, EventParams& params) {
    const std::string& id = services.Get<ISource<sequencer::EventAction>>().Get().actionId;
    params.isFirstTimeOpen = !services.Get<DialogUtils>().GetDialogEverOpened(id);
  });
}

}  // namespace velkor::ui
