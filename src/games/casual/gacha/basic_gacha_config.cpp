/*
 * Maps the document of the capsule draw onto its structs, field by field, and names the asset
 * bundles that the drawers need. The Describe functions nest: the document describes its drawers,
 * and these describe their buttons and inventory.
 */
#include "games/casual/gacha/basic_gacha_config.h"

#include "base/reflect/field_rules.h"
#include "engine/templates/fields.h"

namespace velkor::casual {

void Describe(Fields& f, DrawButtonConfig& c) {
  f("CostTierId", c.costTierId, Names<"cost tier">).Required("Prefab", c.prefab)("Offset", c.offset)("Scale", c.scale);
  f("Target", c.target)("GameObjectName", c.gameObjectName)("StopTime", c.stopTime)("ResetTime", c.resetTime);
  f("ButtonPressSound", c.buttonPressSound);
}
void Describe(Fields& f, InventoryConfig& c) {
  f("ElementViewId", c.elementViewId, Names<"element">)("Offset", c.offset)("Scale", c.scale);
}

void Describe(Fields& f, DrawerConfig& c) {
  f("Id", c.id, Names<"draw">)("Name", c.name)("SymbolInitType", c.symbolInitType,
                                               Names<"container type">)("SymbolInitSubtype", c.symbolInitSubtype);
  f("SymbolInitRarity", c.symbolInitRarity, Names<"rarity">);
  // A drawer can't do without these two prefabs. The highlight "Selected" below is optional, and
  // CoCreateDrawer skips it when it is absent.
  f.Required("Background", c.background.prefab).Required("Content", c.content.prefab);
  f("BackgroundOffset", c.background.offset)("BackgroundScale", c.background.scale);
  f("ContentOffset", c.content.offset)("ContentScale", c.content.scale);
  f("Selected", c.selected.prefab)("SelectedOffset", c.selected.offset)("SelectedScale", c.selected.scale);
  f("DrawerOffset", c.drawerOffset)("DrawerScale", c.drawerScale)("DrawDuration", c.drawDuration);
  f("DrawButtons", c.drawButtons)("Inventory", c.inventory);
}

void Describe(Fields& f, AwardMapConfig& c) {
  // The keys here are what DrawerView looks up, both for the server's awards and for the
  // SymbolInit values of a drawer.
  f("AwardContainerTypes", c.awardContainerTypes, DefinesForAll<"container type">);
  f("AwardContainerRarities", c.awardContainerRarities, DefinesForAll<"rarity">);
  f("AwardSubtypes", c.awardSubtypes)("AwardRarities", c.awardRarities);
}

void Describe(Fields& f, BasicGachaConfig& c) {
  // The cast picks the base's overload; without it this function would call itself forever.
  Describe(f, static_cast<PremiumGameConfig&>(c));
  f("DragThreshold", c.dragThreshold)("Drawers", c.drawers)("AwardMap", c.awardMap);
}

std::set<std::string> BasicGachaConfig::GetRequiredBundles() const {
  std::vector<std::optional<config::AssetData>> assets;
  for (const DrawerConfig& drawer : drawers) {
    // Each drawer adds three entries, so two drawers give six. An absent "Selected" goes in as an
    // empty optional.
    assets.insert(assets.end(), {drawer.background.prefab, drawer.content.prefab, drawer.selected.prefab});
  }
  return GetBundlesWith(assets);
}

}  // namespace velkor::casual
