#pragma once

#include "base/time/date_time.h"

#include <algorithm>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::network {

/// The player's boosters and other consumables.
class IConsumables {
 public:
  struct Consumable {
    std::string id;
    std::vector<std::string> tags;
    int delta = 0;              // by the last reply
    std::string name = {};      // a text key
    DateTime requestTime = {};  // of the reply that has named it last
    bool HasTag(std::string_view tag) const { return std::ranges::find(tags, tag) != tags.end(); }
  };
  /// How a consumable is presented.
  struct Flavor {
    std::string name;  // a text key
    std::string imageBundle, imageAsset;
  };

  virtual ~IConsumables() = default;
  virtual std::vector<Consumable> GetConsumables() const = 0;
  virtual std::vector<std::string> GetConsumableTags(std::string_view /*consumableId*/) const { return {}; }
  virtual std::optional<Flavor> FindFlavorOfAward(std::string_view /*initializerId*/) const { return {}; }
  /// Under which awards name it; nothing for one that doesn't exist.
  virtual std::optional<std::string> GetConsumableInitializerId(std::string_view consumableId) const = 0;
  virtual std::string GetConsumableIdFromShortId(std::string_view shortId) const = 0;
};

/// For clients that are built without the consumables feature.
class NoConsumables final : public IConsumables {
 public:
  std::vector<Consumable> GetConsumables() const override { return {}; }
  std::optional<std::string> GetConsumableInitializerId(std::string_view) const override { return {}; }
  std::string GetConsumableIdFromShortId(std::string_view) const override { return {}; }
};

}  // namespace velkor::network
