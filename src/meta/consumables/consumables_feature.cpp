/*
 * Wires up the consumables feature: bindings, reply handling, sequencer actions, listeners,
 * parameters and document types. Server replies arrive step by step at the listeners set up in
 * OnInit, which pass counters, boosts and consumables on to their models. A player reset clears
 * these models and the pending awards, and notes the time so that replies to older requests are
 * dropped. The actions work on the same shared instances: one consumes a boost, the other claims a
 * pending award.
 */
#include "meta/consumables/consumables_feature.h"

#include "base/exceptions.h"
#include "config/document_types.h"
#include "framework/event_manager.h"
#include "framework/feature_registry.h"
#include "framework/server_time.h"
#include "meta/consumables/bonus_game_signals.h"
#include "meta/consumables/consumable_inventory_bi_logger.h"
#include "meta/consumables/consumable_pauser.h"
#include "meta/consumables/consumable_timers_triggerer.h"
#include "meta/consumables/consumable_triggerer.h"
#include "meta/consumables/model/pending_consumables.h"
#include "meta/consumables/model/quessa_boosts_model.h"
#include "meta/consumables/model/quessa_counters_model.h"
#include "meta/consumables/model/quessa_global_boosts_model.h"
#include "meta/consumables/model/quessa_tagger.h"
#include "meta/consumables/quessa_consumables_api_controller.h"
#include "meta/consumables/quessa_listeners.h"
#include "meta/consumables/quessa_params.h"
#include "meta/consumables/quessa_signals.h"
#include "network/i_consumables.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/common_actions.h"
#include "ui/elements/params/root_event_params_factory.h"

namespace velkor::meta {

namespace {

using network::CommonResponseBlock;
using network::CommonStep;

/// What lower modules see of the consumables.
class AwardConsumables final : public network::IConsumables {
 public:
  // Keeps references to both models, so each query is answered from their current state.
  INJECT(AwardConsumables(const QuessaConsumablesModel& consumables, const QuessaFlavorModel& flavors))
      : consumables_(consumables), flavors_(flavors) {}

  std::vector<Consumable> GetConsumables() const override {
    std::vector<Consumable> all;
    // Within this class plain `Consumable` is the interface's type, hence the `meta::` for the
    // model's. The fields are matched by position, so their order must follow that type.
    for (const meta::Consumable& c : consumables_.GetConsumables())
      all.push_back({c.id, c.tags, c.delta, c.flavor.name, c.requestedDateTime});
    return all;
  }
  std::vector<std::string> GetConsumableTags(std::string_view consumableId) const override {
    return consumables_.GetConsumable(consumableId).tags;
  }
  // Goes from the initializer id to the consumable id and from there to the flavor. An unknown
  // initializer id gives nullopt.
  std::optional<Flavor> FindFlavorOfAward(std::string_view initializerId) const override {
    const auto id = flavors_.GetConsumableIdFromConsumableInitializerId(initializerId);
    if (!id) return std::nullopt;
    const QuessaItemConfig flavor = flavors_.GetConsumableFlavor(*id);
    return Flavor{flavor.name, flavor.imagePrefab.bundle, flavor.imagePrefab.asset};
  }
  // The opposite direction to FindFlavorOfAward. The flavor config marks a missing initializer
  // with an empty string, which becomes nullopt here.
  std::optional<std::string> GetConsumableInitializerId(std::string_view consumableId) const override {
    const std::string id = flavors_.GetConsumableFlavor(consumableId).consumableInitializerId;
    return id.empty() ? std::nullopt : std::optional(id);
  }
  std::string GetConsumableIdFromShortId(std::string_view shortId) const override {
    // An unknown short id gives an empty string, so callers have to check for that instead of an
    // optional.
    return flavors_.GetConsumableIdFromShortId(shortId).value_or("");
  }

 private:
  const QuessaConsumablesModel& consumables_;
  const QuessaFlavorModel& flavors_;
};

class ConsumablesBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<QuessaSignals>().ToSelf().CrossContext();
    Bind<QuessaTagger>().ToSelf().CrossContext();
    Bind<QuessaFlavorModel>().ToSelf().CrossContext();
    Bind<QuessaCountersModel>().ToSelf().CrossContext();
    Bind<QuessaConsumablesModel>().ToSelf().CrossContext();
    Bind<QuessaBoostsModel>().ToSelf().CrossContext();
    Bind<PendingConsumables>().ToSelf().CrossContext();
    Bind<QuessaConsumablesApiController>().ToSelf().CrossContext();
    Bind<QuessaCheatApiController>().ToSelf().CrossContext();
    Bind<QuessaGlobalBoostsModel>().ToSelf().CrossContext();
    Bind<ConsumableTimersTriggerer>().ToSelf().CrossContext();
    Bind<ConsumableTriggerer>().ToSelf().CrossContext();
    Bind<ConsumablePauser>().ToSelf().CrossContext();
    Bind<ConsumableInventoryBILogger>().ToSelf().CrossContext();
    Bind<BonusGameStartedSignal>().ToSelf().CrossContext();
    Bind<BonusGameEndedSignal>().ToSelf().CrossContext();
    Rebind<network::IConsumables>().To<AwardConsumables>().CrossContext();
  }

  void OnInit() override {
    // The lambdas below capture these references with [&]. They stay valid after OnInit returns
    // because they refer to the bound instances, not to locals, so turning one of them into a
    // value would leave the listeners dangling.
    auto& counters = GetInstance<QuessaCountersModel>();
    auto& boosts = GetInstance<QuessaBoostsModel>();
    auto& consumables = GetInstance<QuessaConsumablesModel>();
    auto& replies = GetInstance<network::CommonResponseProcessor>();
    // Each of the three reply listeners checks the request time first. Counters and consumables
    // also receive that time, by which CountablesModel ignores replies older than the last
    // accepted one.
    subscriptions_ +=
        replies.At(CommonStep::Counters).AddListener([&](const CommonResponseBlock& common, DateTime time) {
          if (IsCurrent(time)) counters.UpdateCounters(common.counters, time);
        });
    subscriptions_ += replies.At(CommonStep::Boosts).AddListener([&](const CommonResponseBlock& common, DateTime time) {
      if (IsCurrent(time)) boosts.UpdateBoosts(common.boosts);
    });
    subscriptions_ +=
        replies.At(CommonStep::Consumables).AddListener([&](const CommonResponseBlock& common, DateTime time) {
          if (IsCurrent(time)) consumables.UpdateConsumables(common.consumables, time);
        });

    auto& events = GetInstance<EventManager>();
    // Fetches the consumables anew as soon as the initial load is done.
    subscriptions_ += events.initialLoadCompleteSignal.AddListener(
        [&api = GetInstance<QuessaConsumablesApiController>()] { api.Refresh(); });
    subscriptions_ += events.resetPlayerStateSignal.AddListener([&, &pending = GetInstance<PendingConsumables>()] {
      // Replies are judged by when they were requested, not by when they arrive. After a reset at
      // 12:00:05 a reply to a request from 12:00:03 is dropped even if it comes in at 12:00:06,
      // while one requested at 12:00:05 is accepted.
      resetTime_ = GetInstance<ServerTime>().GetServerTime();
      counters.Reset();
      boosts.Clear();
      consumables.Reset();
      // Pending awards belong to the old player as well; left in place, they would go on being
      // subtracted from the new player's counts.
      pending.Clear();
    });
  }

  // The listeners use this module through `this`, so none may remain once it is removed.
  void OnRemove() override { subscriptions_.Clear(); }

  /// A call from before a reset was about another player. The start-up call may have no time.
  bool IsCurrent(DateTime requestTime) const { return requestTime == DateTime() || requestTime >= resetTime_; }

  // Server time of the latest reset; keeps its default value until there has been one.
  DateTime resetTime_;
  Subscriptions subscriptions_;
};

// The tag is optional so that the action can tell a missing one from an empty one.
struct ConsumeBoostParams {
  std::optional<std::string> boostTag;
};
void Describe(Fields& f, ConsumeBoostParams& p) { f("BoostTag", p.boostTag); }

struct ClaimConsumableParams {
  std::string consumableTag;
};
void Describe(Fields& f, ClaimConsumableParams& p) { f("ConsumableTag", p.consumableTag); }

void AddActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddInstant("ConsumeBoost", [](const ConsumeBoostParams& p, QuessaBoostsModel& boosts) {
    // Runs when the action is played, so a sequence without the tag fails at that point, before
    // any boost is touched.
    if (!p.boostTag) throw ConfigException("BoostTag cannot be null!");
    boosts.ConsumeBoost(*p.boostTag);
  });
  actions.AddInstant("ClaimConsumable",
                     [](const ClaimConsumableParams& p, PendingConsumables& pending, QuessaSignals& signals) {
                       // Claims one award, the first with the tag. With none pending this throws
                       // and the signal isn't sent; otherwise the signal must follow the claim, so
                       // that its listeners see the award as no longer pending.
                       pending.ClaimPendingConsumable(p.consumableTag);
                       signals.consumablesUpdateCounter.Dispatch();
                     });
}

}  // namespace

void AddConsumables(FeatureRegistry& features) {
  features.AddRootModule<ConsumablesBindings>();
  // Both are also bound at the root above; here they are registered as loadable, in addition to
  // that.
  features.AddLoadable<QuessaTagger>();
  features.AddLoadable<QuessaFlavorModel>();
  features.Table<sequencer::CommonActions>().Add(&AddActions);
  AddQuessaListeners(features);
  AddQuessaParams(features.Table<ui::EventParamProviders>());
  auto& documents = features.Table<config::DocumentTypes>();
  // The documents are registered under names that differ from the types: "QuessaTags" is read as
  // QuessaTagsConfig and "QuessaClient" as QuessaFlavorConfig.
  documents.Add<QuessaTagsConfig>("QuessaTags");
  documents.Add<QuessaFlavorConfig>("QuessaClient");
}

}  // namespace velkor::meta
