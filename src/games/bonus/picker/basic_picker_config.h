#pragma once

#include "games/bonus/engine/bonus_game_config.h"

#include <optional>
#include <set>
#include <string>
#include <vector>

namespace velkor::bonus {

enum class BasicPickerEvent { Select, RecoverSelect, ExtraPick, Reveal };
ENUM_NAMES(BasicPickerEvent, Select, RecoverSelect, ExtraPick, Reveal)

/// One thing to tap.
struct PickerOptionConfig {
  std::optional<config::AssetData> prefab;  // the interactive picker shows the award instead
  Vector3 offset;
  std::string name;  // of its object, and its view id
  std::string parent;
  Vector3 scale{1, 1, 1};
};
void Describe(Fields& f, PickerOptionConfig& c);

/// How the awards of one choice key look.
struct PickerChoiceKeyFormatConfig {
  struct PickerContentConfig {
    std::optional<ContentConfig> content;
    std::optional<DecorationConfig> icon;
  };

  std::string choiceKey;
  PickerContentConfig selected, unselected;
  std::string textKey;  // its argument is the award's value
  Vector3 offset, scale{1, 1, 1};
};
void Describe(Fields& f, PickerChoiceKeyFormatConfig::PickerContentConfig& c);
void Describe(Fields& f, PickerChoiceKeyFormatConfig& c);

enum class RevealAllOptionType {
  None,
  Ordered,  // the option's `targets`
  Random,
  Default,  // in the order of the stage's options
};
ENUM_NAMES(RevealAllOptionType, None, Ordered, Random, Default)

struct GridColumnConfig {
  int rows = 0;
  Vector3 zeroPosition;  // of its first cell
  float initialTileYOffset = 0;
};
void Describe(Fields& f, GridColumnConfig& c);

struct GridTileConfig {
  config::AssetData prefab;
};
void Describe(Fields& f, GridTileConfig& c);

/// The document of a picker, and of the casual games that end in one.
struct BasicPickerConfig : BonusGameConfig {
  /// How the action "RevealAllRemaining" shows what wasn't picked.
  struct RevealAllOptionConfig {
    RevealAllOptionType type = RevealAllOptionType::None;
    int interval = 0;  // milliseconds before each option
    std::vector<std::string> targets;
  };
  struct StageConfig {
    std::vector<PickerOptionConfig> pickerOptions;
    RevealAllOptionConfig revealAllOption;
  };

  std::vector<StageConfig> stages;
  std::vector<PickerChoiceKeyFormatConfig> choiceKeyFormats;

  // Casual games only.
  int totalPlaySeconds = 0, betBoostExtraPlaySeconds = 0;
  std::vector<int> betBoostBetIndexThresholds;  // each one that the bet reaches adds the extra seconds
  std::vector<Decimal> totalScoreThresholds;    // ascending; the highest one reached selects the option
  int numRows = 0, numColumns = 0, numSelectableRows = 0;
  float tileHeight = 0, tileWidth = 0, scrollSpeed = 0, scrollDivisionsPerRow = 0;
  std::vector<GridColumnConfig> gridColumns;
  OrderedMap<std::string, GridTileConfig> tiles;

  /// The last entry serves all later stages. Throws a `ConfigException` when there is none.
  const StageConfig& GetStage(int stageIndex) const;
  std::set<std::string> GetRequiredBundles() const override;
};
void Describe(Fields& f, BasicPickerConfig::RevealAllOptionConfig& c);
void Describe(Fields& f, BasicPickerConfig::StageConfig& c);
void Describe(Fields& f, BasicPickerConfig& c);

}  // namespace velkor::bonus
