/*
 * Maps the dice game's document onto its config structs, field by field, and names the bundles
 * that must be there before the dice can be built. The description of the whole document calls
 * that of the premium game first, then reaches the nested structs through their own overloads.
 * Rules beside a field, such as a range or a rising order, state what the view and controller rely
 * on when they use it.
 */
#include "games/casual/dice/basic_dice_config.h"

#include "base/reflect/field_rules.h"
#include "engine/templates/fields.h"

namespace velkor::casual {

void Describe(Fields& f, BasicDiceConfig::RollButtonConfig& c) {
  f("Target", c.target)("StopTime", c.stopTime)("ResetTime", c.resetTime);
  f("ButtonDownSound", c.buttonDownSound)("ButtonUpSound", c.buttonUpSound)("GameObjectName", c.gameObjectName);
}
void Describe(Fields& f, BasicDiceConfig::RollMeterStatusConfig& c) {
  f("Name", c.name)("Color", c.color)("Min", c.min);
}
void Describe(Fields& f, BasicDiceConfig::RollMeterConfig& c) {
  // The view takes the last band as the end of the meter, so the bands have to rise by "Min": with
  // 30, 60 and 100 the button is released at 100 percent.
  f("Target", c.target)("Status", c.status, RisingBy<"Min">)("GameObjectName", c.gameObjectName);
}
void Describe(Fields& f, BasicDiceConfig::PaytableButtonConfig& c) { f("GameObjectName", c.gameObjectName); }
void Describe(Fields& f, BasicDiceConfig::RollerConfig& c) {
  f("Name", c.name).Required("Background", c.background).Required("Content", c.content)("Selected", c.selected);
  f("Offset", c.offset)("Scale", c.scale)("RollStartDelay", c.rollStartDelay)("RollStopDelay", c.rollStopDelay);
  f("RollStopOrder", c.rollStopOrder, NotNegative);
  f("DiceDirectionCount", c.diceDirectionCount, Positive)("DiceFaceCount", c.diceFaceCount, Positive);
}
void Describe(Fields& f, BasicDiceConfig::TierConfig& c) { f("WinTier", c.winTier, Names<"dice tier">); }
void Describe(Fields& f, BasicDiceConfig::WinTiersConfig& c) { f("Tiers", c.tiers); }
void Describe(Fields& f, BasicDiceConfig::PaytableConfig& c) { f("Prefab", c.prefab); }

void Describe(Fields& f, BasicDiceConfig& c) {
  Describe(f, static_cast<PremiumGameConfig&>(c));
  f("RollButton", c.rollButton)("RollMeter", c.rollMeter)("PaytableButton", c.paytableButton)(
      "Rollers", c.rollers, Defines<"roller", "Name">);
  f("WinTiers", c.winTiers)("Paytable", c.paytable)("PaytableId", c.paytableId);
}

std::set<std::string> BasicDiceConfig::GetRequiredBundles() const {
  std::vector<std::optional<config::AssetData>> assets;
  // A die without a highlight adds an empty optional here, as "Selected" is not required.
  for (const RollerConfig& roller : rollers)
    assets.insert(assets.end(), {roller.background, roller.content, roller.selected});
  if (paytable) assets.emplace_back(paytable->prefab);
  return GetBundlesWith(assets);
}

}  // namespace velkor::casual
