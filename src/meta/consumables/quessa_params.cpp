/*
 * Builds the event parameters through which sequences and conditions read consumables, boosts and
 * counters. Each provider is registered under a name for all events and fills one field of the
 * event's parameters. Consumables, boosts and triggered ids are wrapped in callbacks that query
 * their model when the parameter is read, so a long sequence sees the current state and not that
 * of its start. The sums by tag come ready-made from the collections of the models.
 */
#include "meta/consumables/quessa_params.h"

#include "base/reflect/fields.h"
#include "meta/consumables/model/quessa_boosts_model.h"
#include "meta/consumables/model/quessa_consumables_model.h"
#include "meta/consumables/model/quessa_counters_model.h"
#include "meta/consumables/tagged_param.h"
#include "ui/elements/params/root_event_params_factory.h"

namespace velkor::meta {

namespace {

using sequencer::EventParams;

// The callback holds a reference to the model, so the model has to outlive each event that carries
// the parameter.
std::shared_ptr<TaggedParam> CreateBoostsParam(const QuessaBoostsModel& boosts) {
  return std::make_shared<TaggedParam>("BoostsParam", "Boost", [&boosts] {
    std::vector<TaggedParam::Member> members;
    for (const Boost& boost : boosts.GetBoosts()) {
      // The boost's own tags decide its group; the tags of its consumable are an ordinary
      // property. As that property is a list, a condition on it passes when one tag matches, but
      // an index on it throws.
      members.push_back({boost.boostTags, Json::Object({{"ConsumableTag", Write(boost.consumableTags)},
                                                        {"ConsumableId", boost.consumableId},
                                                        {"BoostDefinitionId", boost.boostDefinitionId},
                                                        {"OriginalValue", boost.originalValue},
                                                        {"BoostedValue", boost.boostedValue},
                                                        {"CurrencyType", EnumName(boost.currencyType)},
                                                        {"BoostDelta", boost.delta}})});
    }
    return members;
  });
}

}  // namespace

// Takes a function instead of a model, so the same parameter can be built over another set of
// consumables. The function is called anew at each query and must stay callable as long as the
// parameter lives.
std::shared_ptr<const sequencer::IEventParamProperty> CreateConsumablesParam(
    std::function<std::vector<Consumable>()> getConsumables) {
  return std::make_shared<TaggedParam>("ConsumablesParam", "Consumable", [getConsumables = std::move(getConsumables)] {
    std::vector<TaggedParam::Member> members;
    for (const Consumable& c : getConsumables()) {
      // The first object serves conditions as well as indices, the second just indices. A
      // condition on "Name" therefore fails with an error, while an index on "Name" gives the
      // text.
      members.push_back({c.tags,
                         Json::Object({{"IsTriggered", c.isTriggered},
                                       {"Season", c.flavor.season},
                                       {"IsInSeason", c.isInSeason},
                                       {"Delta", c.delta}}),
                         Json::Object({{"IconPrefabBundle", c.flavor.iconPrefab.bundle},
                                       {"IconPrefabAsset", c.flavor.iconPrefab.asset},
                                       {"Name", c.flavor.name}})});
    }
    return members;
  });
}

void AddQuessaParams(ui::EventParamProviders& providers) {
  providers.AddToAllEvents("Consumables", [](Uses<QuessaConsumablesModel> services, EventParams& p) {
    // The model is captured by reference, and the consumables are copied out of it at the time of
    // the query.
    p.consumables =
        CreateConsumablesParam([&model = services.Get<QuessaConsumablesModel>()] { return model.GetConsumables(); });
  });
  providers.AddToAllEvents("Boosts", [](Uses<QuessaBoostsModel> services, EventParams& p) {
    p.boosts = CreateBoostsParam(services.Get<QuessaBoostsModel>());
  });
  providers.AddToAllEvents("TriggeredConsumables", [](Uses<QuessaConsumablesModel> services, EventParams& p) {
    // Collects the ids anew whenever the parameter is enumerated, so a consumable triggered during
    // the event is included.
    const auto getIds = [&model = services.Get<QuessaConsumablesModel>()] {
      std::vector<std::string> ids;
      for (const Consumable& c : model.GetTriggeredConsumables()) ids.push_back(c.id);
      return ids;
    };
    p.triggeredConsumables = std::make_shared<sequencer::EnumerableParam>(getIds);
  });
  // The remaining four providers share one pattern: counters and the countables of consumables
  // offer the same two dictionaries, one of totals and one of the latest changes.
  providers.AddToAllEvents("TaggedCounters", [](Uses<QuessaCountersModel> services, EventParams& p) {
    p.taggedCounters = services.Get<QuessaCountersModel>().GetCounters().GetTaggedCountersDictionaryParam();
  });
  providers.AddToAllEvents("TaggedUpdatedCounterDeltas", [](Uses<QuessaCountersModel> services, EventParams& p) {
    p.taggedUpdatedCounterDeltas =
        services.Get<QuessaCountersModel>().GetCounters().GetTaggedUpdatedCounterDeltasDictionaryParam();
  });
  // Goes through Countables, the same view that campaign conditions on consumables use, so both
  // agree on the numbers.
  providers.AddToAllEvents("TaggedConsumablesCount", [](Uses<QuessaConsumablesModel> services, EventParams& p) {
    p.taggedConsumablesCount = services.Get<QuessaConsumablesModel>().Countables().GetTaggedCountersDictionaryParam();
  });
  providers.AddToAllEvents("TaggedConsumablesDelta", [](Uses<QuessaConsumablesModel> services, EventParams& p) {
    p.taggedConsumablesDelta =
        services.Get<QuessaConsumablesModel>().Countables().GetTaggedUpdatedCounterDeltasDictionaryParam();
  });
}

}  // namespace velkor::meta
