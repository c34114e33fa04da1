#include "ui/elements/params/common_params.h"

#include "config/localizer.h"
#include "player/player_progress_manager.h"
#include "sequencer/routing/event_action.h"
#include "ui/elements/doober_controller.h"
#include "ui/elements/params/root_event_params_factory.h"
#include "ui/navigation/i_main_controller.h"

namespace velkor::ui {
namespace {

using player::PlayerProgressManager;
using sequencer::EventParams;

void AddCurrentView(Services& services, EventParams& params) {
  const sequencer::EventAction* current = services.Get<IMainController>().GetCurrentAction();
  if (!current) return;
  params.currentViewSystem = EnumName(current->system);
  params.currentViewSystemType = current->systemType;
  params.currentViewAction = current->actionId;
}

}  // namespace

void AddCommonParams(EventParamProviders& providers) {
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
    params.playerLevel = services.Get<PlayerProgressManager>().GetLevel();
  });
  providers.AddToElementEvents(&AddCurrentView);
  // STUB: timers, counters, consumables, boosts and quests are missing; their values are absent from all events.
}

}  // namespace velkor::ui
