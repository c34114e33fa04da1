#pragma once

#include "base/exceptions.h"
#include "framework/source.h"
#include "games/core/game_config.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::bonus {

/// The events of every kind of bonus game, besides `games::GameEvent`.
enum class BasicBonusGameEvent { StageIntro, StageOutro, WinCelebration };
ENUM_NAMES(BasicBonusGameEvent, StageIntro, StageOutro, WinCelebration)

/// Chooses the init setting by how far the game has come.
struct BonusGameInitConfig {
  struct BonusGameStateConfig {
    int stagesPlayed = 0, roundsPlayed = 0;
  };
  struct InitSettingBinding {
    std::string initSettingId;
    std::vector<BonusGameStateConfig> bonusGameStates;
  };

  std::string defaultInitSettingId;
  std::vector<InitSettingBinding> initSettingBindings;

  /// Throws a `ConfigException` when any state is bound twice.
  std::string GetInitSettingId(int stagesPlayed, int roundsPlayed) const;
};
void Describe(Fields& f, BonusGameInitConfig::BonusGameStateConfig& c);
void Describe(Fields& f, BonusGameInitConfig::InitSettingBinding& c);
void Describe(Fields& f, BonusGameInitConfig& c);

/// Names the server's choice ids.
struct ChoiceKeyMapConfig {
  struct ChoiceKeyConfig {
    std::string choiceKey;
    std::vector<int> choiceIds;
  };
  std::vector<ChoiceKeyConfig> choiceKeys;
};
void Describe(Fields& f, ChoiceKeyMapConfig::ChoiceKeyConfig& c);
void Describe(Fields& f, ChoiceKeyMapConfig& c);

/// What shows an award.
struct ContentConfig {
  config::AssetData prefab;
  std::string relativeTextName;  // the path of its text, below the parent view
  std::string gameObjectName;
};
void Describe(Fields& f, ContentConfig& c);

/// The icon or background of a choice.
struct DecorationConfig {
  config::AssetData prefab;
};
void Describe(Fields& f, DecorationConfig& c);

/// Base of the document of every kind of bonus game.
struct BonusGameConfig : games::GameConfig {
  BonusGameInitConfig init;
  ChoiceKeyMapConfig choiceKeyMap;

  /// The document of a bonus game's context.
  static const BonusGameConfig& Of(const ISource<games::GameConfig>& document) {
    return dynamic_cast<const BonusGameConfig&>(document.Get());
  }
};
void Describe(Fields& f, BonusGameConfig& c);

}  // namespace velkor::bonus
