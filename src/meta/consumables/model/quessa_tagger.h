#pragma once

#include "base/containers/ordered_map.h"
#include "base/reflect/inject.h"
#include "framework/i_loadable.h"
#include "meta/forward.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor::meta {

/// The document "QuessaTags".
struct QuessaTagsConfig {
  struct Entry {
    std::string id;
    std::vector<std::string> tags;
  };
  struct Counter : Entry {};
  struct Consumable : Entry {};
  struct Boost : Entry {};

  std::vector<Counter> counters;
  std::vector<Consumable> consumables;
  std::vector<Boost> boosts;
};
void Describe(Fields& f, QuessaTagsConfig& c);

/// The tags by which sequences and campaign rules group counters, consumables and boosts. An id that is listed twice
/// has the tags of both entries; without the document nothing has any.
class QuessaTagger final : public ILoadable {
 public:
  using Tags = std::vector<std::string>;

  INJECT(QuessaTagger(config::ConfigsMap& configs));

  Tags GetCounterTags(std::string_view counterId) const { return TagsOf(counters_, counterId); }
  Tags GetConsumableTags(std::string_view consumableId) const { return TagsOf(consumables_, consumableId); }
  Tags GetBoostTags(std::string_view boostDefinitionId) const { return TagsOf(boosts_, boostDefinitionId); }

  Task<> CoLoad() override;

 private:
  using TagsById = OrderedMap<std::string, Tags>;
  static Tags TagsOf(const TagsById& tags, std::string_view id);

  config::ConfigsMap& configs_;
  TagsById counters_, consumables_, boosts_;
};

}  // namespace velkor::meta
