/*
 * Connects the jackpots to the rest of the game through the feature registry. The root module
 * holds the pool services, and the context of a slot or bonus game adds its own controller and
 * document, creating the controller on initialization. AddJackpots enters the modules, event
 * names, actions, game kinds and config documents in their tables. The action "SetJackpotValue"
 * joins both levels: it takes bet tier and pool settings from the running game, and the amount
 * from the shared meta model.
 */
#include "games/jackpots/jackpots_feature.h"

#include "base/containers/collections.h"
#include "config/document_types.h"
#include "engine/text/text.h"
#include "framework/config_manager.h"
#include "framework/feature_registry.h"
#include "games/core/basic_slots_bet_tier_state.h"
#include "games/core/context/game_kinds.h"
#include "games/jackpots/game/bonus_game_jackpots.h"
#include "games/jackpots/game/progressive_game_config.h"
#include "games/jackpots/game/progressive_slots_controller.h"
#include "games/jackpots/help/progressive_education_binding_module.h"
#include "games/jackpots/pools/progressive_api_controller.h"
#include "games/jackpots/pools/progressive_pool_counter_view.h"
#include "games/jackpots/pools/progressives_meta_model.h"
#include "games/slots/model/server/basic_slots_network_delegate.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_names.h"
#include "sequencer/playback/local_actions.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::jackpots {

namespace {

using JackpotsFeatureServices = Uses<games::BasicSlotsBetTierState, ProgressiveController*, ProgressivesMetaModel>;

class SharedJackpotBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<ProgressiveApiController>().ToSelf();
    // Cross-context, so that the game modules below, which bind no model of their own, share this
    // one.
    Bind<ProgressivesMetaModel>().ToSelf().CrossContext();
  }
  void OnInit() override { GetInstance<ProgressivesMetaModel>(); }  // it waits for the start-up reply
};

// Relies on the derived module to bind ProgressiveController in OnBind, before OnInit asks for it.
class GameJackpotBindings : public ContextBindingModule {
  void OnInit() override { GetInstance<ProgressiveController>(); }  // it loads its document with the game's state
};

class SlotJackpotBindings final : public GameJackpotBindings {
  void OnBind() override {
    Bind<ProgressiveController>().ToSelf();
    Bind<ProgressiveDocument>().ToSelf();
    Bind<ProgressiveReelSymbols>().ToSelf();
    Bind<SlotJackpotWins>().ToSelf();
    // Replaces the interface's present binding, and makes the same controller available under its
    // concrete type.
    Rebind<slots::IProgressiveSlotsController>().Bind<ProgressiveSlotsController>().To<ProgressiveSlotsController>();
    // Without cheats in the config, the context has no resolver at all.
    if (GetInstance<ConfigManager>().Config().hasCheats) Bind<slots::JackpotCheatResolver>().ToSelf();
  }
};

// Has neither reel symbols nor slot wins; a bonus game gets its jackpots through the rebound
// interface.
class BonusGameJackpotBindings final : public GameJackpotBindings {
  void OnBind() override {
    Bind<ProgressiveController>().ToSelf();
    Bind<ProgressiveDocument>().ToSelf();
    Rebind<bonus::IBonusGameJackpots>().To<BonusGameJackpots>();
  }
};

struct SetJackpotValueParams : sequencer::TargetsParams {
  std::string progressivePoolId;
};

void Describe(Fields& f, SetJackpotValueParams& p) {
  Describe(f, static_cast<sequencer::TargetsParams&>(p));
  f("ProgressivePoolId", p.progressivePoolId);
}

/// Writes the pool's value at the current bet, or at the lowest that qualifies if the current one doesn't.
void SetJackpotValue(JackpotsFeatureServices context, const SetJackpotValueParams& p) {
  int tier = context.Get<games::BasicSlotsBetTierState>().currentBetTier;
  // The action is common to all contexts, and one without jackpots has no controller. The current
  // tier is then used as it is.
  const auto* game = context.TryGet<ProgressiveController>();
  const PoolGameConfig* pool = game && game->Config() ? game->Config()->FindPool(p.progressivePoolId) : nullptr;
  // With qualifying tiers 3, 4 and 5, a current tier of 1 becomes 3 and a current tier of 4 stays.
  // An empty list restricts nothing.
  if (pool && !pool->qualifyingBetTiers.empty() && !Contains(pool->qualifyingBetTiers, tier)) {
    tier = std::ranges::min(pool->qualifyingBetTiers);
  }
  const std::string value =
      context.Get<ProgressivesMetaModel>().GetProgressivePoolDisplayValue(p.progressivePoolId, tier);
  for (const sequencer::TargetGameObject& target : p.targets)
    ui::SetLabelText(&target.Get().Require<Text>().Object(), value);
}

void AddJackpotActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddInstant("SetJackpotValue", &SetJackpotValue);
}

}  // namespace

void AddJackpots(FeatureRegistry& features) {
  features.AddRootModule<SharedJackpotBindings>();
  features.Table<sequencer::EventNames>().Add<ProgressivesEvent>();
  // Must match the name that the decorator of recent winners passes to the event executor.
  features.Table<sequencer::EventNames>().Add({"SetupWinnerData"});
  features.AddLoadable<ProgressivesMetaModel>();
  features.AddModule<ProgressiveEducationBindingModule>("progressiveeducation");
  features.AddComponent<ProgressivePoolCounterView>("ProgressivePoolCounterView");
  features.Table<sequencer::CommonActions>().Add(&AddJackpotActions);
  // Carries the same key as the education module above, which binds the decorator that these
  // actions need.
  features.Table<sequencer::LocalActions>().Add(&AddRecentWinnersActions, {"progressiveeducation"});

  using enum games::GameLoaderType;
  auto& kinds = features.Table<games::GameKinds>();
  kinds.Extend<SlotJackpotBindings>(BasicSlots);
  // A kind that isn't listed gets no jackpot controller from this feature. Slots are extended
  // separately, because their bindings differ.
  for (const auto kind : {BasicPicker, InteractivePicker, BasicWheel, ReelWheel, BasicReel, MultiContextBonusGame,
                          CasualGame, Crumbleton, Glyphwell}) {
    kinds.Extend<BonusGameJackpotBindings>(kind);
  }

  auto& documents = features.Table<config::DocumentTypes>();
  documents.Add<ProgressivesMetaConfig>("ProgressivesClientMeta");
  // Takes the name of a field, the one that GameMetaConfig and EventActionClientBinding describe,
  // where the line above takes the name of a document.
  documents.AddReference<ProgressiveGameConfig>("ClientConfigId");
}

}  // namespace velkor::jackpots
