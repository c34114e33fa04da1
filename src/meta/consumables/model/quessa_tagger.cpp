#include "meta/consumables/model/quessa_tagger.h"

#include "base/reflect/fields.h"
#include "config/configs_map.h"

namespace velkor::meta {

namespace {

QuessaTagger::Tags TagsOf(const auto& entries, std::string_view id) {
  QuessaTagger::Tags tags;
  for (const QuessaTagsConfig::Entry& entry : entries) {
    if (entry.id == id) tags.insert(tags.end(), entry.tags.begin(), entry.tags.end());
  }
  return tags;
}

}  // namespace

static void Describe(Fields& f, QuessaTagsConfig::Counter& c) { f("CounterId", c.id)("Tags", c.tags); }
static void Describe(Fields& f, QuessaTagsConfig::Consumable& c) { f("ConsumableId", c.id)("Tags", c.tags); }
static void Describe(Fields& f, QuessaTagsConfig::Boost& c) { f("BoostDefinitionId", c.id)("Tags", c.tags); }
void Describe(Fields& f, QuessaTagsConfig& c) {
  f("Counters", c.counters)("Consumables", c.consumables)("Boosts", c.boosts);
}

QuessaTagger::QuessaTagger(config::ConfigsMap& configs) : configs_(configs) {
  configs.PreloadConfigWithKey(config::ConfigKeys::QuessaTags);
}

QuessaTagger::Tags QuessaTagger::GetCounterTags(std::string_view counterId) const {
  return TagsOf(config_->counters, counterId);
}

QuessaTagger::Tags QuessaTagger::GetConsumableTags(std::string_view consumableId) const {
  return TagsOf(config_->consumables, consumableId);
}

QuessaTagger::Tags QuessaTagger::GetBoostTags(std::string_view boostDefinitionId) const {
  return TagsOf(config_->boosts, boostDefinitionId);
}

Task<> QuessaTagger::CoLoad() {
  if (auto loaded = co_await configs_.GetYendraConfig<QuessaTagsConfig>(config::ConfigKeys::QuessaTags))
    config_ = loaded;
}

}  // namespace velkor::meta
