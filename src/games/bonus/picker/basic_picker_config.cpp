/*
 * Maps the picker's document to its structures, with the rules that its values must meet, and
 * answers two questions about the result: which entry serves a stage, and which asset bundles must
 * be present. The casual games' fields are read by the same description, so one document type
 * covers both.
 */
#include "games/bonus/picker/basic_picker_config.h"

#include "base/reflect/field_rules.h"
#include "base/reflect/member_forms.h"
#include "engine/templates/fields.h"

namespace velkor::bonus {

void Describe(Fields& f, PickerOptionConfig& c) {
  f("Prefab", c.prefab)("Offset", c.offset)("Name", c.name)("Parent", c.parent)("Scale", c.scale);
}

void Describe(Fields& f, PickerChoiceKeyFormatConfig::PickerContentConfig& c) {
  f("Content", c.content)("Icon", c.icon);
}

void Describe(Fields& f, PickerChoiceKeyFormatConfig& c) {
  f("ChoiceKey", c.choiceKey, Names<"choice key">)("Selected", c.selected)("Unselected", c.unselected)("TextKey",
                                                                                                       c.textKey);
  f("Offset", c.offset)("Scale", c.scale);
}

void Describe(Fields& f, GridColumnConfig& c) {
  f("Rows", c.rows)("ZeroPosition", c.zeroPosition)("InitialTileYOffset", c.initialTileYOffset);
}

// The only field described here that is marked as required, since a tile consists of nothing else.
void Describe(Fields& f, GridTileConfig& c) { f.Required("Prefab", c.prefab); }

void Describe(Fields& f, BasicPickerConfig::RevealAllOptionConfig& c) {
  f("Type", c.type)("Interval", c.interval)("Targets", c.targets);
}

void Describe(Fields& f, BasicPickerConfig::StageConfig& c) {
  f("PickerOptions", c.pickerOptions, Defines<"picker option", "Name">)("RevealAllOption", c.revealAllOption);
}

void Describe(Fields& f, BasicPickerConfig& c) {
  // The fields common to all bonus games come from the base, under the same names as in other
  // kinds.
  Describe(f, static_cast<BonusGameConfig&>(c));
  f("Stages", c.stages)("ChoiceKeyFormats", c.choiceKeyFormats);
  f("TotalPlaySeconds", c.totalPlaySeconds, Positive)("BetBoostExtraPlaySeconds", c.betBoostExtraPlaySeconds);
  f("BetBoostBetIndexThresholds", c.betBoostBetIndexThresholds, Names<"bet tier">);
  // The thresholds must rise because the highest one reached decides the option. Zero is allowed
  // for the grid sizes, which is also their default.
  f("TotalScoreThresholds", c.totalScoreThresholds, Rising)("NumRows", c.numRows, NotNegative);
  f("NumColumns", c.numColumns, NotNegative)("NumSelectableRows", c.numSelectableRows, NotNegative);
  f("TileHeight", c.tileHeight)("TileWidth", c.tileWidth);
  f("ScrollSpeed", c.scrollSpeed)("ScrollDivisionsPerRow", c.scrollDivisionsPerRow);
  f("GridColumns", c.gridColumns)("Tiles", c.tiles, AsKeyValueArray);
}

const BasicPickerConfig::StageConfig& BasicPickerConfig::GetStage(int stageIndex) const {
  // Checked first, because `size() - 1` would wrap around for an empty list and no longer limit
  // the index.
  if (stages.empty()) throw ConfigException("The picker has no Stages.");
  // With three entries, stage 1 gets entry 1 and stage 7 gets entry 2. The comparison is unsigned,
  // so a negative index would also end at the last entry. The reference stays valid only as long
  // as `stages` isn't changed.
  return stages[std::min<size_t>(stageIndex, stages.size() - 1)];
}

std::set<std::string> BasicPickerConfig::GetRequiredBundles() const {
  // Starts from the base's bundles; as a set, it keeps a bundle shared by several prefabs once.
  std::set<std::string> bundles = BonusGameConfig::GetRequiredBundles();
  for (const StageConfig& stage : stages) {
    for (const PickerOptionConfig& option : stage.pickerOptions) games::AddRequiredBundle(bundles, option.prefab);
  }
  for (const PickerChoiceKeyFormatConfig& format : choiceKeyFormats) {
    // Both looks are collected, since which of them a choice needs is only known once the player
    // has picked.
    for (const auto* look : {&format.selected, &format.unselected}) {
      if (look->content) games::AddRequiredBundle(bundles, look->content->prefab);
      if (look->icon) games::AddRequiredBundle(bundles, look->icon->prefab);
    }
  }
  return bundles;
}

}  // namespace velkor::bonus
