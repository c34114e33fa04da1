/*
 * Gives a slot its view of the player's boosts and consumables, and passes the slot's signals and
 * hooks on to the meta game, its analytics and its inventory. AddSlotBoosters registers three
 * parts: the binding of ISlotConsumables, a module that listens for as long as its slot's context
 * lasts, and an event param that lists the consumables triggered in a spin. Both classes work on
 * the same boost and consumable models, so the slot keeps no copy of its own.
 */
#include "games/slots/machine/slot_boosters.h"

#include "analytics/events/bi_event_details.h"
#include "base/containers/collections.h"
#include "framework/context.h"
#include "framework/feature_registry.h"
#include "games/core/context/game_kinds.h"
#include "games/core/context/game_signals.h"
#include "games/slots/model/basic_slots_signals.h"
#include "games/slots/model/slot_consumables.h"
#include "games/slots/model/slot_hooks.h"
#include "meta/consumables/consumable_inventory_bi_logger.h"
#include "meta/consumables/model/quessa_boosts_model.h"
#include "meta/consumables/model/quessa_consumables_model.h"
#include "meta/consumables/quessa_consumables_api_controller.h"
#include "meta/consumables/quessa_signals.h"
#include "ui/elements/params/root_event_params_factory.h"

namespace velkor::slots {

namespace {

class SlotConsumables final : public ISlotConsumables {
 public:
  INJECT(SlotConsumables(const meta::QuessaConsumablesModel& consumables, meta::QuessaBoostsModel& boosts,
                         meta::QuessaSignals& signals))
      : consumables_(consumables), boosts_(boosts), signals_(signals) {}

  void ClearPendingBoosts() override { boosts_.Clear(); }
  uint64_t CountBoosts() const override { return boosts_.CountAll(); }
  // The boosts are taken out of the model during this call, not when the returned function runs;
  // that function only puts them back. The caller must run it, or the boosts stay out, and run it
  // once, since it keeps its list and would return the same boosts again. It also holds a plain
  // pointer to this object and must not outlive it.
  std::function<void()> WithholdBoosts(uint64_t count) override {
    return [this, withheld = boosts_.TakeAfter(count)] { boosts_.Return(withheld); };
  }
  // Boosts in other currencies are skipped: 500 chips, 20 of another currency and 300 chips give
  // 800.
  Decimal GetBoostedChips() const override {
    Decimal sum;
    for (const meta::Boost& boost : boosts_.GetBoosts()) {
      if (boost.currencyType == network::MetaCurrencyTypes::Chips) sum += boost.delta;
    }
    return sum;
  }
  // A tag that two triggered consumables share is listed once, so the result tells which tags
  // apply and not how often.
  std::vector<std::string> GetTriggeredTags() const override {
    std::vector<std::string> tags;
    for (const meta::Consumable& consumable : consumables_.GetTriggeredConsumables())
      AddRangeDistinct(tags, consumable.tags);
    return tags;
  }
  // Without boosts nothing is dispatched and the handle is empty, so a caller has nothing to wait
  // for.
  TaskHandle OnSpinBoostActivated() override {
    if (boosts_.GetBoosts().empty()) return {};
    return signals_.boostActivated.Dispatch(meta::QuessaBoostType::SpinBoostActivated);
  }
  void OnSpinCountersUpdated() override {
    signals_.countersUpdated.Dispatch(meta::QuessaSequenceEnums::SpinCountersUpdated);
  }

 private:
  const meta::QuessaConsumablesModel& consumables_;
  meta::QuessaBoostsModel& boosts_;
  meta::QuessaSignals& signals_;
};

class SharedBindings final : public ContextBindingModule {
  void OnBind() override { Rebind<ISlotConsumables>().To<SlotConsumables>().CrossContext(); }
};

class SlotBoostersModule final : public ContextBindingModule {
  void OnBind() override {}

  void OnInit() override {
    auto& slot = GetInstance<SharedSlotSignals>();
    auto& paidSpins = GetInstance<meta::QuessaSignals>().paidSpinsChanged;
    subscriptions_ += slot.paidSpinsStartedSignal.AddListener([&paidSpins] { paidSpins.Dispatch(true); });
    subscriptions_ += slot.paidSpinsEndedSignal.AddListener([&paidSpins] { paidSpins.Dispatch(false); });
    // Details are left untouched when nothing was triggered. Of several consumables, the id of the
    // first alone is reported.
    subscriptions_ += GetInstance<SlotHooks>().describeSpin.AddListener([this](analytics::AWSBIEventDetails& details) {
      const auto triggered = GetInstance<meta::QuessaConsumablesModel>().GetTriggeredConsumables();
      if (triggered.empty()) return;
      details.boosterMode = 1;
      details.consumableId = triggered[0].id;
    });
    subscriptions_ += GetInstance<SlotHooks>().spinLogged.AddListener(
        [this](const Decimal& bet) { GetInstance<meta::ConsumableInventoryBILogger>().LogBoostedSpinIfBoosted(bet); });
    // The widget catches up when the inventory arrives, so the slot needn't wait for it.
    subscriptions_ += GetInstance<games::GameSignals>().loadInventorySignal.AddListener([this] {
      GetInstance<meta::QuessaConsumablesApiController>().Refresh();
      return TaskHandle();
    });
  }

  void OnRemove() override { subscriptions_.Clear(); }

  Subscriptions subscriptions_;
};

}  // namespace

void AddSlotBoosters(FeatureRegistry& features) {
  features.AddRootModule<SharedBindings>();
  // The listeners are added to the BasicSlots kind alone; the interface binding above is made at
  // the root.
  features.Table<games::GameKinds>().Extend<SlotBoostersModule>(games::GameLoaderType::BasicSlots);
  features.Table<ui::EventParamProviders>().AddToAllEvents(
      "TriggeredConsumablesThisSpin", [](Uses<SpinTriggeredConsumablesModel> services, sequencer::EventParams& p) {
        // The param receives a function instead of a finished list, so the model is asked when
        // that function runs and not when the event is raised.
        p.triggeredConsumablesThisSpin = std::make_shared<sequencer::EnumerableParam>(
            [&model = services.Get<SpinTriggeredConsumablesModel>()] { return model.TriggeredConsumablesThisSpin(); });
      });
}

}  // namespace velkor::slots
