#pragma once

#include "base/containers/ordered_map.h"
#include "base/reflect/enum_names.h"
#include "engine/math.h"
#include "engine/scene/anchor_location.h"
#include "games/forward.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::slots {

enum class StopStrategyType { ManualBounce, DampenedSine };
ENUM_NAMES(StopStrategyType, ManualBounce, DampenedSine)

/// `DampenedSine` ignores the numbers.
struct ReelStopConfig {
  StopStrategyType stopStrategy = StopStrategyType::ManualBounce;
  float minimumOverSpin = 0, bounceBack = 0;  // distances
  float bounceBackTime = 0, settleTime = 0;   // seconds
};
void Describe(Fields& f, ReelStopConfig& c);

/// The strips of one free-spin mode, by round.
struct FreeSpinReelStripConfig {
  std::string id;
  std::vector<std::string> strips;
};
void Describe(Fields& f, FreeSpinReelStripConfig& c);

/// One reel. Times and delays are milliseconds.
struct ReelConfig {
  std::optional<ReelStopConfig> reelStop;

  std::string defaultReelStrip;
  std::vector<std::string> defaultRandomReelStrips;  // one of them replaces `defaultReelStrip`
  std::vector<std::string> freeSpinReelStrips;       // by round; unless there are `freeSpinModeReelStrips`
  std::vector<FreeSpinReelStripConfig> freeSpinModeReelStrips;

  int rows = 0;
  Vector3 zeroPosition;  // of the top visible row
  Vector3 symbolOffset;  // from one row to the next
  std::optional<Vector3> colliderCenter, colliderSize;
  AnchorLocation anchor = AnchorLocation::UpperLeft;
  int symbolPadding = 0;  // on both sides, in addition to the next two
  int symbolPrePadding = 0, symbolPostPadding = 0;
  int symbolPoolSize = 0;

  float backSpinTime = 0, backSpinDistance = 0;
  float spinSpeed = 0;  // units a second
  float accelerationTime = 0;
  float spinStartDelay = 0, spinStopDelay = 0, slamStopDelay = 0;
  float introDropInDelay = 0, introDropInTime = 0;
  float outroRiseOutDelay = 0, outroRiseOutTime = 0;

  int nudgeOrder = 0;
  OrderedMap<std::string, std::vector<int>> orderedSymbols;  // by event name: the order in which it visits the rows
};
void Describe(Fields& f, ReelConfig& c);

struct ReelStrip {
  std::vector<std::string> symbols;
  std::vector<std::vector<std::string>> insertionConstraintPairs;  // [upper, lower] symbols that must not meet
};
void Describe(Fields& f, ReelStrip& s);

/// Symbols to put between the spinning strip and the result where these two sequences meet. A name that begins with
/// "!" matches any other symbol.
struct ReelStripSymbolPairInsertionsConfig {
  std::vector<std::string> upperSymbols, lowerSymbols, insertSymbols;
};
void Describe(Fields& f, ReelStripSymbolPairInsertionsConfig& c);

struct AnticipationConfig {
  /// A reel anticipates when the group's count on these reels and rows is one of `symbolCounts`.
  struct RuleConfig {
    int reelIndex = 0;
    std::string anticipatedGroup;
    std::vector<int> reels, rows, symbolCounts;
  };
  std::vector<RuleConfig> rules;
};
void Describe(Fields& f, AnticipationConfig::RuleConfig& c);
void Describe(Fields& f, AnticipationConfig& c);

}  // namespace velkor::slots
