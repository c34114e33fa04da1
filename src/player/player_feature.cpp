/*
 * Connects the player's progress and unlocks to the rest of the game. AddPlayer registers the root
 * module, the loadable manager, the level conditions and the document types. The module binds its
 * services first and then, in OnPostBind, attaches listeners that copy server replies and session
 * data into PlayerProgressManager. Those listeners stay attached until OnRemove clears them.
 */
#include "player/player_feature.h"

#include "config/document_types.h"
#include "framework/feature_registry.h"
#include "network/session_controller.h"
#include "player/balances_api_controller.h"
#include "player/player_progress_manager.h"
#include "player/unlockables_manager.h"
#include "sequencer/campaigns/tessivar_context_validator.h"

namespace velkor::player {
namespace {

using network::CommonResponseBlock;
using network::CommonStep;

class PlayerBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<PlayerProgressManager>().Bind<analytics::IPlayerState>().To<PlayerProgressManager>().CrossContext();
    // Bound to the base class itself, whose answer is false, so under this binding the displayed
    // level is not held back.
    Bind<IDialogSuppression>().ToSelf().CrossContext();
    Bind<UnlockablesManager>().ToSelf().CrossContext();
    Bind<BalancesApiController>().ToSelf().CrossContext();
  }

  void OnPostBind() override {
    auto& player = GetInstance<PlayerProgressManager>();
    auto& replies = GetInstance<network::CommonResponseProcessor>();
    subscriptions_ +=
        replies.At(CommonStep::Levels).AddListener([&player](const CommonResponseBlock& common, DateTime) {
          // Levels only rise: a reply with a lower one is stale.
          const int level = player.GetLevelInfo().level;
          // With level 12 stored, a level-up record passes from 12 upwards and a next-level record
          // from 13 upwards. A record that is absent or too low becomes empty, and SetLevelInfo
          // then keeps the stored one.
          const auto ifAtLeast = [](const std::optional<network::LevelInfo>& info, int lowest) {
            return info && info->level >= lowest ? info : std::nullopt;
          };
          player.SetLevelInfo(ifAtLeast(common.levelUpEvent, level), ifAtLeast(common.nextLevelInfo, level + 1));
        });
    subscriptions_ +=
        replies.At(CommonStep::Balances).AddListener([&player](const CommonResponseBlock& common, DateTime) {
          // Negative amounts in the reply leave the stored balance alone; UpdateBalances sorts
          // them out.
          player.UpdateBalances(*common.balances);
        });
    subscriptions_ += GetInstance<network::SessionController>().SessionStartedSignal().AddListener(
        [&player](const network::SessionResponse& session) {
          player.SetAccountId(session.accountId);
          player.SetSessionId(session.sessionId);
          // Unlike the two setters above, this one also writes to the preferences.
          player.SetAccountSupportCode(session.accountSupportCode);
        });
    // The result is discarded: the call is made only to have the controller obtained now.
    GetInstance<BalancesApiController>();
  }

  // The listeners hold a reference to the player manager, so they are dropped together with the
  // module.
  void OnRemove() override { subscriptions_.Clear(); }

  Subscriptions subscriptions_;
};

}  // namespace

void AddPlayer(FeatureRegistry& features) {
  features.AddRootModule<PlayerBindings>();
  features.AddLoadable<UnlockablesManager>();
  auto& conditions = features.Table<sequencer::TessivarValidators>();
  // Tests the displayed level, which can trail the announced one while dialogs are suppressed.
  conditions.playerLevel = [](Uses<PlayerProgressManager> services) {
    return services.Get<PlayerProgressManager>().CurrentLevel();
  };
  conditions.isMonetizer = [](Uses<PlayerProgressManager> services) {
    return services.Get<PlayerProgressManager>().IsMonetizer();
  };
  auto& documents = features.Table<config::DocumentTypes>();
  documents.Add<FeaturesUnlockConfig>("FeaturesUnlock");
  documents.Add<BettingTiersConfig>("BettingTiers");
  documents.Add<DiceCostTiersConfig>("DiceCostTiers");
  documents.Add<GachaCostTiersConfig>("GachaCostTiers");
}

}  // namespace velkor::player
