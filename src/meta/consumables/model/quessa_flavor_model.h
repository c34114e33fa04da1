#pragma once

#include "base/containers/ordered_map.h"
#include "base/reflect/inject.h"
#include "config/asset_data.h"
#include "framework/i_loadable.h"
#include "meta/forward.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::meta {

/// The analytics labels of an offer of boosters.
struct FelganStoreBIData {
  std::string biPosition, biPurpose, biDetails;
};
void Describe(Fields& f, FelganStoreBIData& d);

/// How a counter, a consumable or a boost is shown.
struct QuessaItemConfig {
  std::string name, description;  // text keys
  config::AssetData iconPrefab, imagePrefab;
  std::string season;
  std::string defaultFelganDrawPackageId;                  // what the inventory offers for it
  std::string consumableTier;                              // in the booster store's mapping
  std::string consumableShortId, consumableInitializerId;  // under which awards name it
  std::optional<FelganStoreBIData> biData;
};
void Describe(Fields& f, QuessaItemConfig& c);

/// The document "QuessaClient".
struct QuessaFlavorConfig {
  std::string currentSeason;
  OrderedMap<std::string, QuessaItemConfig> counters, consumables, boosts;
};
void Describe(Fields& f, QuessaFlavorConfig& c);

/// The display data of counters, consumables and boosts. An unknown id gets a placeholder, and so does every id while
/// the document hasn't loaded.
class QuessaFlavorModel final : public ILoadable {
 public:
  INJECT(QuessaFlavorModel(config::ConfigsMap& configs, Named<Logger, "CONSUMABLE"> log));

  // Valid until the document is loaded again.
  const QuessaItemConfig& GetCounterFlavor(std::string_view counterId) const;
  const QuessaItemConfig& GetConsumableFlavor(std::string_view consumableId) const;
  const QuessaItemConfig& GetBoostFlavor(std::string_view boostId) const;

  // The first that matches.
  std::optional<std::string> GetConsumableIdFromShortId(std::string_view consumableShortId) const;
  std::optional<std::string> GetConsumableIdFromConsumableInitializerId(std::string_view consumableInitializerId) const;

  const std::string& GetCurrentSeason() const { return config_->currentSeason; }
  std::vector<std::string> GetAllConsumableIds() const;

  Task<> CoLoad() override;

 private:
  std::optional<std::string> FindConsumable(std::string QuessaItemConfig::* key, std::string_view value) const;

  config::ConfigsMap& configs_;
  Logger& log_;
  std::shared_ptr<const QuessaFlavorConfig> config_ = std::make_shared<QuessaFlavorConfig>();
};

}  // namespace velkor::meta
