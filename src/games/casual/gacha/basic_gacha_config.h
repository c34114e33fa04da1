#pragma once

#include "games/casual/premium/premium_game.h"

#include <optional>
#include <set>
#include <string>
#include <vector>

namespace velkor::casual {

enum class BasicGachaEvent { DrawStart, DrawStop, DrawerStart, DrawerStop, DrawerChanged, Reveal, Reset };
ENUM_NAMES(BasicGachaEvent, DrawStart, DrawStop, DrawerStart, DrawerStop, DrawerChanged, Reveal, Reset)

struct DrawButtonConfig {
  std::string costTierId;
  std::optional<config::AssetData> prefab;  // has a `DrawButton`
  Vector3 offset, scale{1, 1, 1};

  // Accepted only.
  std::string target, gameObjectName;
  float stopTime = 0, resetTime = 0;
  std::optional<config::AssetData> buttonPressSound;
};

struct InventoryConfig {
  std::string elementViewId;
  Vector3 offset, scale;
};

/// One machine, on a page of its own.
struct DrawerConfig {
  struct Part {
    std::optional<config::AssetData> prefab;
    Vector3 offset, scale{1, 1, 1};
  };

  std::string id;  // at the server and in "GachaCostTiers"
  std::string name;
  std::string symbolInitType, symbolInitSubtype, symbolInitRarity;  // of the capsule before the first draw
  Part background, content, selected;                               // machine, capsule and highlight
  Vector3 drawerOffset, drawerScale{1, 1, 1};
  float drawDuration = 0;  // milliseconds from the reply to the stop
  std::vector<DrawButtonConfig> drawButtons;
  std::optional<InventoryConfig> inventory;
};

/// The capsule animator's integers for the server's names.
struct AwardMapConfig {
  using Map = OrderedMap<std::string, int>;
  Map awardContainerTypes, awardContainerRarities, awardSubtypes;
  Map awardRarities;  // accepted only
};

/// The document of the capsule draw.
struct BasicGachaConfig : PremiumGameConfig {
  int dragThreshold = 300;  // pixels that turn a page
  std::vector<DrawerConfig> drawers;
  AwardMapConfig awardMap;

  std::set<std::string> GetRequiredBundles() const override;
};
void Describe(Fields& f, BasicGachaConfig& c);

}  // namespace velkor::casual
