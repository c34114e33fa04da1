/*
 * Indexes the tag document by id, in one map each for counters, consumables and boosts, and
 * answers lookups from these maps.
 */
#include "meta/consumables/model/quessa_tagger.h"

#include "base/reflect/field_rules.h"
#include "config/configs_map.h"

namespace velkor::meta {

// The three entry types have the same fields; being separate types lets each have its own key for
// the id.
static void Describe(Fields& f, QuessaTagsConfig::Counter& c) {
  f("CounterId", c.id, Names<"counter">)("Tags", c.tags, DefinesForAll<"tag">);
}
static void Describe(Fields& f, QuessaTagsConfig::Consumable& c) {
  f("ConsumableId", c.id, Names<"consumable">)("Tags", c.tags, DefinesForAll<"tag">);
}
static void Describe(Fields& f, QuessaTagsConfig::Boost& c) {
  f("BoostDefinitionId", c.id, Names<"boost">)("Tags", c.tags, DefinesForAll<"tag">);
}
void Describe(Fields& f, QuessaTagsConfig& c) {
  f("Counters", c.counters)("Consumables", c.consumables)("Boosts", c.boosts);
}

QuessaTagger::QuessaTagger(config::ConfigsMap& configs) : configs_(configs) {
  configs.PreloadConfigWithKey(config::ConfigKeys::QuessaTags);
}

QuessaTagger::Tags QuessaTagger::TagsOf(const TagsById& tags, std::string_view id) {
  const Tags* found = tags.Find(id);
  // Returns a copy, so a later load doesn't affect tags already handed out.
  return found ? *found : Tags();
}

Task<> QuessaTagger::CoLoad() {
  const auto config = co_await configs_.GetYendraConfig<QuessaTagsConfig>(config::ConfigKeys::QuessaTags);
  // Without a new document the earlier tags stay in use.
  if (!config) co_return;
  const auto index = [](const auto& entries) {
    TagsById tags;
    for (const QuessaTagsConfig::Entry& entry : entries) {
      // Appends without removing duplicates: entries for one id with tags "x" and "x", "y" give
      // "x", "x", "y".
      Tags& known = tags[entry.id];
      known.insert(known.end(), entry.tags.begin(), entry.tags.end());
    }
    return tags;
  };
  counters_ = index(config->counters);
  consumables_ = index(config->consumables);
  boosts_ = index(config->boosts);
}

}  // namespace velkor::meta
