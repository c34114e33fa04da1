#pragma once

#include "games/core/game_config.h"
#include "games/slots/model/config/controls_config.h"
#include "games/slots/model/config/reel_config.h"

#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::jackpots {

/// The events that a `ProgressiveGameConfig` may have sequences for. README.md says when each is raised.
enum class ProgressivesEvent {
  JackpotWonStart,
  JackpotSymbolWon,
  JackpotWonEnd,
  JackpotCelebration,
  JackpotPostCelebration,
  JackpotDieStart,
  JackpotSymbolDie,
  JackpotDieEnd,
  JackpotSymbolLanded,
  JackpotSymbolNearMiss,
  JackpotSymbolCreated,
  JackpotAnticipate,
  JackpotPostAnticipate,
  JackpotPopsicleOpen,
  JackpotPopsicleClose,
  JackpotPoolActivated,
  JackpotPoolDeactivated,
  JackpotActivated,
  JackpotDeactivated,
  JackpotStateChanged,
  JackpotPostWinCelebration,
  JackpotBetTierChanged,
  JackpotHelpButtonDown,
  JackpotTransitionToFreeSpinStarted,
  JackpotTransitionFromFreeSpinEnded,
  JackpotOutro,
  JackpotOtherPlayerWin,
  JackpotCurrentPlayerWin,
  JackpotIntro,
  JackpotSpinStart,
  JackpotPreOutro,
  JackpotPause,
  JackpotResume
};
ENUM_NAMES(ProgressivesEvent, JackpotWonStart, JackpotSymbolWon, JackpotWonEnd, JackpotCelebration,
           JackpotPostCelebration, JackpotDieStart, JackpotSymbolDie, JackpotDieEnd, JackpotSymbolLanded,
           JackpotSymbolNearMiss, JackpotSymbolCreated, JackpotAnticipate, JackpotPostAnticipate, JackpotPopsicleOpen,
           JackpotPopsicleClose, JackpotPoolActivated, JackpotPoolDeactivated, JackpotActivated, JackpotDeactivated,
           JackpotStateChanged, JackpotPostWinCelebration, JackpotBetTierChanged, JackpotHelpButtonDown,
           JackpotTransitionToFreeSpinStarted, JackpotTransitionFromFreeSpinEnded, JackpotOutro, JackpotOtherPlayerWin,
           JackpotCurrentPlayerWin, JackpotIntro, JackpotSpinStart, JackpotPreOutro, JackpotPause, JackpotResume)

struct ProgressiveWinRuleConfig {
  std::vector<int> reels;
};
void Describe(Fields& f, ProgressiveWinRuleConfig& c);

/// A pool as one game shows it.
struct PoolGameConfig {
  std::string progressivePoolId;
  std::vector<int> qualifyingBetTiers;  // tier numbers at which it can be won
  std::string counterGameObjectName, notificationGameObjectName;
  std::optional<config::AssetData> subSymbolPrefab;
  ProgressiveWinRuleConfig progressiveWinRule;  // accepted only
};
void Describe(Fields& f, PoolGameConfig& c);

/// The spin button while a pool can be won.
struct SpinButtonProgressiveConfig {
  Color color;
  std::string effectId;  // a decoration
  Vector3 offset;
};
void Describe(Fields& f, SpinButtonProgressiveConfig& c);

/// The jackpots of one game. Its views, buttons and sequences join those of the game's own document.
struct ProgressiveGameConfig : sequencer::OmbrantConfig {
  std::vector<PoolGameConfig> progressivePools;
  SpinButtonProgressiveConfig spinButton;
  std::vector<games::CheatConfig> cheats;
  std::optional<slots::PopsicleConfig> popsicle;  // only its sounds
  slots::AnticipationConfig anticipation;         // the groups are pool ids
  std::vector<std::string> popsicleOpenerGameObjectNames, helpButtonGameObjectNames;
  std::optional<sequencer::EventActionConfig> helpButtonAction;
  OrderedMap<std::string, sequencer::ScreenConfig> screens;
  std::string defaultInitSettingId;

  /// Null when there is none.
  const PoolGameConfig* FindPool(std::string_view poolId) const;
  /// The pools that this tier qualifies for, in the order of the document.
  std::vector<std::string> GetActivePoolIds(int bettingTier) const;
  /// Whether it has reached the highest qualifying tier; false when there is none.
  bool IsMaxTier(int bettingTier) const;

  std::set<std::string> GetRequiredBundles() const override;
};
void Describe(Fields& f, ProgressiveGameConfig& c);

}  // namespace velkor::jackpots
