/*
 * Answers lookups of display data from one configuration document, which CoLoad replaces as a
 * whole. Until the first load an empty document stands in, so lookups need no null check and fall
 * through to placeholders. The getters return references, either into the current document or to a
 * static placeholder.
 */
#include "meta/consumables/model/quessa_flavor_model.h"

#include "base/log/log.h"
#include "base/reflect/field_rules.h"
#include "config/configs_map.h"

namespace velkor::meta {

namespace {

QuessaItemConfig MakePlaceholder(std::string_view name) {
  QuessaItemConfig placeholder;
  placeholder.name = placeholder.description = name;
  return placeholder;
}

}  // namespace

void Describe(Fields& f, FelganStoreBIData& d) {
  f("BIPosition", d.biPosition)("BIPurpose", d.biPurpose)("BIDetails", d.biDetails);
}

void Describe(Fields& f, QuessaItemConfig& c) {
  f("Name", c.name)("Description", c.description)("IconPrefab", c.iconPrefab)("ImagePrefab", c.imagePrefab);
  f("Season", c.season, Defines<"season">);
  f("DefaultFelganDrawPackageId", c.defaultFelganDrawPackageId, Names<"draw package">);
  f("ConsumableTier", c.consumableTier, Names<"consumable tier">);
  f("ConsumableShortId", c.consumableShortId)("ConsumableInitializerId", c.consumableInitializerId)("BIData", c.biData);
}

void Describe(Fields& f, QuessaFlavorConfig& c) {
  f("CurrentSeason", c.currentSeason, Names<"season">)("Counters", c.counters, Names<"counter">);
  f("Consumables", c.consumables, Names<"consumable">)("Boosts", c.boosts, Names<"boost">);
}

QuessaFlavorModel::QuessaFlavorModel(config::ConfigsMap& configs, Named<Logger, "CONSUMABLE"> log)
    : configs_(configs), log_(log) {
  // Uses the same key that CoLoad asks for later.
  configs.PreloadConfigWithKey(config::ConfigKeys::QuessaFlavor);
}

const QuessaItemConfig& QuessaFlavorModel::GetCounterFlavor(std::string_view counterId) const {
  // The document is empty before it loads, so a lookup that early logs an error for any id.
  if (!config_->counters.Contains(counterId)) log_.Error("Unknown counter '{}'.", counterId);
  // Static because the caller gets a reference: the placeholder is built on the first call and
  // outlives every reload, unlike an item of the document.
  static const QuessaItemConfig kUnknown = MakePlaceholder("Unknown Counter");
  const QuessaItemConfig* item = config_->counters.Find(counterId);
  return item ? *item : kUnknown;
}

// Unlike the lookups of counters and boosts, this one logs nothing for an unknown id.
const QuessaItemConfig& QuessaFlavorModel::GetConsumableFlavor(std::string_view consumableId) const {
  static const QuessaItemConfig kUnknown = MakePlaceholder("Unknown Consumable");
  const QuessaItemConfig* item = config_->consumables.Find(consumableId);
  return item ? *item : kUnknown;
}

const QuessaItemConfig& QuessaFlavorModel::GetBoostFlavor(std::string_view boostId) const {
  if (!config_->boosts.Contains(boostId)) log_.Error("Unknown boost '{}'.", boostId);
  static const QuessaItemConfig kUnknown = MakePlaceholder("Unknown Boost");
  const QuessaItemConfig* item = config_->boosts.Find(boostId);
  return item ? *item : kUnknown;
}

std::optional<std::string> QuessaFlavorModel::GetConsumableIdFromShortId(std::string_view consumableShortId) const {
  return FindConsumable(&QuessaItemConfig::consumableShortId, consumableShortId);
}

std::optional<std::string> QuessaFlavorModel::GetConsumableIdFromConsumableInitializerId(
    std::string_view consumableInitializerId) const {
  return FindConsumable(&QuessaItemConfig::consumableInitializerId, consumableInitializerId);
}

// The member pointer chooses which of the two alternative ids is compared, so both public lookups
// share this search. It goes through the consumables one by one.
std::optional<std::string> QuessaFlavorModel::FindConsumable(std::string QuessaItemConfig::* key,
                                                             std::string_view value) const {
  for (const auto& [id, item] : config_->consumables) {
    // An item without such an id holds an empty string, so an empty value would match the first of
    // those; it must find nothing instead.
    if (!value.empty() && item.*key == value) return id;
  }
  return std::nullopt;
}

std::vector<std::string> QuessaFlavorModel::GetAllConsumableIds() const {
  std::vector<std::string> ids;
  for (const auto& [id, item] : config_->consumables) ids.push_back(id);
  return ids;
}

Task<> QuessaFlavorModel::CoLoad() {
  // A failed load keeps the document that is in use. A successful one lets go of the old document,
  // and references from the getters may dangle from then on, so callers shouldn't hold them across
  // a load.
  if (auto loaded = co_await configs_.GetYendraConfig<QuessaFlavorConfig>(config::ConfigKeys::QuessaFlavor))
    config_ = loaded;
}

}  // namespace velkor::meta
