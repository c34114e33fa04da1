/*
 * Registers the level-up feature: its bindings, event names, dialog component, legacy dialog id
 * and sequencer action. The controller is created during initialization and from then on reacts to
 * server replies, while the dialog and the award announcement run when an action asks for them.
 */
#include "meta/level_up/level_up_feature.h"

#include "framework/feature_registry.h"
#include "meta/level_up/level_up_analytics.h"
#include "meta/level_up/level_up_controller.h"
#include "meta/level_up/level_up_dialog.h"
#include "player/player_progress_manager.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/common_actions.h"
#include "sequencer/playback/event_executor.h"
#include "sequencer/playback/event_names.h"
#include "ui/dialogs/dialog_system.h"

namespace velkor::meta {
namespace {

class LevelUpBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<LevelUpAnalytics>().ToSelf();
    // Games ask for the interface and this feature's code can ask for the class; both resolve to
    // the same binding and so share one pending level.
    Bind<ILevelUpController>().Bind<LevelUpController>().To<LevelUpController>().CrossContext();
  }
  // The controller subscribes to replies in its constructor, so it has to exist before the first
  // level-up arrives. Created on first use, it would miss earlier ones.
  void OnInit() override { GetInstance<ILevelUpController>(); }
};

/// Plays "CurrentLevelCurrencyAwarded" for each currency that completing the current level awards, one after another.
Task<> CoAnnounceLevelAwards(const player::PlayerProgressManager& player, sequencer::IEventExecutor& executor,
                             sequencer::ICommonEventParamsFactory& paramsFactory) {
  using enum network::MetaCurrencyTypes;
  const network::LevelInfo& level = player.GetLevelInfo();
  const std::pair<network::MetaCurrencyTypes, Decimal> awards[] = {{Chips, level.creditsAwardedForCompletion},
                                                                   {Loyalty, level.loyaltyAwardedForCompletion},
                                                                   {Premium, level.premiumAwardedForCompletion}};
  for (const auto& [type, amount] : awards) {
    // An award of 0.5 plays no event, while 2.7 is announced as 2.
    if (amount < 1) continue;
    const auto params = paramsFactory.CreateEventParams();
    params->type = EnumName(type);
    params->amount = amount.Truncate();
    co_await executor.DoEvent("CurrentLevelCurrencyAwarded", params);
  }
}

void AddLevelUpActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddCoroutine("TriggerCurrentLevelCurrencyAwarded", &CoAnnounceLevelAwards);
}

}  // namespace

void AddLevelUp(FeatureRegistry& features) {
  features.AddRootModule<LevelUpBindings>();
  // "PlayerLevelUp" must stay equal to the name that LevelUpController plays.
  features.Table<sequencer::EventNames>().Add({"PlayerLevelUp", "CurrentLevelCurrencyAwarded"});
  features.AddComponent<LevelUpDialog>("LevelUpDialog");
  features.Table<ui::LegacyDialogs>().byId.emplace("LevelUp", &LevelUpDialog::Show);
  features.Table<sequencer::CommonActions>().Add(&AddLevelUpActions);
}

}  // namespace velkor::meta
