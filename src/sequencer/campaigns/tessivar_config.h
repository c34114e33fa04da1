#pragma once

#include "base/containers/ordered_map.h"
#include "base/time/date_time.h"
#include "sequencer/routing/event_action.h"

#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::sequencer {

/// `Ever` counts are stored on the device; `Session` counts begin at 0 with the program.
enum class CountingContextType : uint8_t { Ever, Session };
ENUM_NAMES(CountingContextType, Ever, Session)

enum class QuestMode : uint8_t { Uninitialized, Active, Available, Expired, Completed, Replayable };
ENUM_NAMES(QuestMode, Uninitialized, Active, Available, Expired, Completed, Replayable)

// Ranges include both ends. `invert` negates a condition's result.

struct BoolCondition {
  bool value = false;
};

struct IntRangeCondition {
  int min = std::numeric_limits<int>::min(), max = std::numeric_limits<int>::max();
  std::optional<int> mod;  // if set, only multiples of it are in the range
  bool invert = false;

  bool Accepts(int value) const;
};

struct DateRangeCondition {
  DateTime min, max = DateTime::Max();  // without a zone, in the device's local time
  bool invert = false;

  bool Accepts(DateTime utc) const;
};

struct TimeRangeCondition {
  TimeSpan min = TimeSpan::min(), max = TimeSpan::max();
  bool invert = false;

  bool Accepts(TimeSpan span) const { return (min <= span && span <= max) != invert; }
};

struct StringListCondition {
  std::optional<std::vector<std::string>> list;
  bool invert = false;

  bool Accepts(std::string_view text) const;
};
struct SystemListCondition : StringListCondition {};

struct EventCountCondition {
  std::string eventId;
  CountingContextType countingContext = CountingContextType::Ever;
  std::optional<IntRangeCondition> countCondition;
};

struct OccurenceCountConditionInfo {
  std::string occurrenceId;
  CountingContextType countingContext = CountingContextType::Ever;
  std::optional<IntRangeCondition> countCondition, deltaCondition;  // the second is accepted only
};

struct TimeSinceLastOccurrenceCondition {
  std::string occurrenceId;
  CountingContextType countingContext = CountingContextType::Ever;
  int minTimeSinceLastInMS = 0;
  bool invert = false;
};

/// Of a timer, by its id or else by a tag.
struct DravioCondition {
  std::optional<std::string> timerId, timerTag;
  std::optional<bool> isActive;
  std::optional<IntRangeCondition> startedCountCondition;
  std::optional<TimeRangeCondition> timeSinceLastStart;
  bool invert = false;
};

/// Of the campaign quests. One that passes all filters has to match one of the criteria.
struct VontCondition {
  std::string questId, questCampaignId, questCampaignItemId, questDefinitionId;  // filters
  std::optional<int> questCampaignItemRoundCount;
  std::string nextMilestone, questStyle;  // criteria
  std::optional<QuestMode> questMode;
  bool invert = false;
};

/// Of a counter or a consumable by its id, or else of all with a tag together.
struct QuessaCondition {
  std::string id, tag;
  std::optional<IntRangeCondition> countCondition, deltaCondition;
  bool invert = false;
};
struct QuessaCounterCondition : QuessaCondition {};
struct QuessaConsumableCondition : QuessaCondition {};

/// Holds when all of its groups do; an absent group holds. Of the dates and of the quests one is enough.
struct TessivarConditionSet {
  std::optional<BoolCondition> isFacebookConnected, isMonetizer;
  std::optional<IntRangeCondition> playerLevelCondition;
  std::vector<EventCountCondition> eventCountConditions, eventDayPassedCountConditions;
  std::vector<OccurenceCountConditionInfo> occurrenceCountConditions;
  std::vector<TimeSinceLastOccurrenceCondition> timeSinceLastOccurrenceConditions;
  std::optional<SystemListCondition> previousViewSystemWas, currentViewSystemIs;
  std::optional<StringListCondition> previousViewSystemTypeWas, previousViewNameWas;
  std::optional<StringListCondition> currentViewSystemTypeIs, currentViewNameIs;
  std::optional<std::vector<DateRangeCondition>> dateTimeConditions;
  std::vector<DravioCondition> dravioConditions;
  std::optional<std::vector<VontCondition>> vontConditions;
  std::vector<QuessaCounterCondition> quessaCounterConditions;
  std::vector<QuessaConsumableCondition> quessaConsumableConditions;
};
void Describe(Fields& f, TessivarConditionSet& s);

struct TessivarCampaignConfig {
  int priority = 0;  // lower ones run first
  bool enabled = false;
  std::vector<std::string> triggers;
  std::vector<std::string> conditions, actions;  // ids in the document
};

/// The document "TessivarEvents".
struct TessivarConfig {
  /// For the content check: campaigns with unknown conditions or actions.
  std::vector<JsonError> FindMistakes() const;

  OrderedMap<std::string, TessivarConditionSet> conditions;
  OrderedMap<std::string, EventActionConfig> actions;
  OrderedMap<std::string, TessivarCampaignConfig> campaigns;
};
void Describe(Fields& f, TessivarConfig& c);

}  // namespace velkor::sequencer
