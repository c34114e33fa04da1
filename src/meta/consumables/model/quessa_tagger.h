#pragma once

#include "base/reflect/inject.h"
#include "framework/i_loadable.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {
class Fields;
}
namespace velkor::config {
class ConfigsMap;
}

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

  Tags GetCounterTags(std::string_view counterId) const;
  Tags GetConsumableTags(std::string_view consumableId) const;
  Tags GetBoostTags(std::string_view boostDefinitionId) const;

  Task<> CoLoad() override;

 private:
  config::ConfigsMap& configs_;
  std::shared_ptr<const QuessaTagsConfig> config_ = std::make_shared<QuessaTagsConfig>();
};

}  // namespace velkor::meta
