/*
 * Evaluates the simple range and list conditions, finds campaign references that lead nowhere, and
 * ties the fields of the config structs to their keys in the document. The Accepts methods compute
 * a plain result and compare it with invert by !=, which flips it when invert is set. The Describe
 * functions define the document format, so changing a key there changes which documents can be
 * read.
 */
#include "sequencer/campaigns/tessivar_config.h"

#include "base/containers/collections.h"
#include "base/reflect/field_rules.h"
#include "base/reflect/json_forms.h"
#include "base/text/nearest_name.h"

namespace velkor::sequencer {

bool IntRangeCondition::Accepts(int value) const {
  // An empty optional does not equal 0 and passes on. A modulus of 0 is refused before the
  // division, which would be undefined, and invert cannot turn this refusal into a pass.
  if (mod == 0) return false;
  // With Mod set, Min and Max play no part: Mod 3 accepts 0, 3 and 6 but not 4, and with Invert it
  // accepts 4 but not 6. The 64-bit operand keeps the lowest int with a Mod of -1 from
  // overflowing.
  return (mod ? int64_t{value} % *mod == 0 : min <= value && value <= max) != invert;
}

bool DateRangeCondition::Accepts(DateTime utc) const {
  // The default Min and Max mean that a side is open, and they are tested before any conversion to
  // UTC. A time equal to Min has begun, and one equal to Max has not ended.
  const bool hasBegun = min == DateTime() || min.ToUtc() <= utc;
  const bool hasEnded = max != DateTime::Max() && max.ToUtc() < utc;
  return (hasBegun && !hasEnded) != invert;
}

// Without a list nothing is accepted, whatever Invert says. An empty list differs: it accepts
// nothing, but with Invert it accepts every text.
bool StringListCondition::Accepts(std::string_view text) const { return list && Contains(*list, text) != invert; }

// Disabled campaigns are checked as well. Each unknown id gives one entry, so a campaign "a" that
// names two missing conditions yields two mistakes, both at "Campaigns.a.Conditions".
std::vector<JsonError> TessivarConfig::FindMistakes() const {
  std::vector<JsonError> mistakes;
  // Generic over the map, because conditions and actions are held in maps with different value
  // types.
  const auto require = [&mistakes](const auto& map, const std::vector<std::string>& ids, const std::string& campaign,
                                   std::string_view key) {
    for (const std::string& id : ids) {
      if (map.Contains(id)) continue;
      mistakes.emplace_back(fmt::format("there is no entry \"{}\" in {}{}", id, key, SuggestKey(id, map)),
                            fmt::format("Campaigns.{}.{}", campaign, key));
    }
  };
  for (const auto& [id, campaign] : campaigns) {
    require(conditions, campaign.conditions, id, "Conditions");
    require(actions, campaign.actions, id, "Actions");
  }
  return mistakes;
}

static void Describe(Fields& f, BoolCondition& c) { f("Value", c.value); }
static void Describe(Fields& f, IntRangeCondition& c) {
  f("Min", c.min)("Max", c.max)("Mod", c.mod)("Invert", c.invert);
}
static void Describe(Fields& f, DateRangeCondition& c) { f("Min", c.min)("Max", c.max)("Invert", c.invert); }
static void Describe(Fields& f, TimeRangeCondition& c) { f("Min", c.min)("Max", c.max)("Invert", c.invert); }
static void Describe(Fields& f, StringListCondition& c) { f("List", c.list)("Invert", c.invert); }
// The "view system" names are those that AddCampaigns registers from EventActionSystem.
static void Describe(Fields& f, SystemListCondition& c) { f("List", c.list, Names<"view system">)("Invert", c.invert); }

static void Describe(Fields& f, EventCountCondition& c) {
  f("EventId", c.eventId)("CountingContext", c.countingContext)("CountCondition", c.countCondition);
}

static void Describe(Fields& f, OccurenceCountConditionInfo& c) {
  f("OccurrenceId", c.occurrenceId, Names<"occurrence">)("CountingContext", c.countingContext);
  f("CountCondition", c.countCondition)("DeltaCondition", c.deltaCondition);
}

static void Describe(Fields& f, TimeSinceLastOccurrenceCondition& c) {
  f("OccurrenceId", c.occurrenceId, Names<"occurrence">)("CountingContext", c.countingContext);
  f("MinTimeSinceLastInMS", c.minTimeSinceLastInMS)("Invert", c.invert);
}

static void Describe(Fields& f, DravioCondition& c) {
  f("TimerId", c.timerId, Names<"timer">)("TimerTag", c.timerTag, Names<"tag">)("IsActive", c.isActive);
  f("StartedCountCondition", c.startedCountCondition)("TimeSinceLastStart", c.timeSinceLastStart)("Invert", c.invert);
}

static void Describe(Fields& f, VontCondition& c) {
  f("QuestId", c.questId)("QuestCampaignId", c.questCampaignId)("QuestDefinitionId", c.questDefinitionId);
  f("NextMilestone", c.nextMilestone)("QuestMode", c.questMode)("QuestStyle", c.questStyle)("Invert", c.invert);
  f("QuestCampaignItemId", c.questCampaignItemId)("QuestCampaignItemRoundCount", c.questCampaignItemRoundCount);
}

// The id and tag of the shared base are read from CounterId and CounterTag here, but from
// ConsumableId and ConsumableTag for consumables. This lets ValidateCountable treat both alike.
static void Describe(Fields& f, QuessaCounterCondition& c) {
  f("CounterId", c.id, Names<"counter">)("CounterTag", c.tag, Names<"tag">);
  f("CountCondition", c.countCondition)("DeltaCondition", c.deltaCondition)("Invert", c.invert);
}

static void Describe(Fields& f, QuessaConsumableCondition& c) {
  f("ConsumableId", c.id, Names<"consumable">)("ConsumableTag", c.tag, Names<"tag">);
  f("CountCondition", c.countCondition)("DeltaCondition", c.deltaCondition)("Invert", c.invert);
}

// Not static, because the header offers it to other code that reads condition sets.
void Describe(Fields& f, TessivarConditionSet& s) {
  f("IsFacebookConnected", s.isFacebookConnected)("IsMonetizer", s.isMonetizer);
  f("PlayerLevelCondition", s.playerLevelCondition)("EventCountConditions", s.eventCountConditions);
  f("EventDayPassedCountConditions", s.eventDayPassedCountConditions);
  f("OccurrenceCountConditions", s.occurrenceCountConditions);
  f("TimeSinceLastOccurrenceConditions", s.timeSinceLastOccurrenceConditions);
  f("PreviousViewSystemWas", s.previousViewSystemWas)("CurrentViewSystemIs", s.currentViewSystemIs);
  f("PreviousViewSystemTypeWas", s.previousViewSystemTypeWas)("CurrentViewSystemTypeIs", s.currentViewSystemTypeIs);
  f("PreviousViewNameWas", s.previousViewNameWas)("CurrentViewNameIs", s.currentViewNameIs);
  f("DateTimeConditions", s.dateTimeConditions)("DravioConditions", s.dravioConditions);
  f("VONTConditions", s.vontConditions)("QuessaCounterConditions", s.quessaCounterConditions);
  f("QuessaConsumableConditions", s.quessaConsumableConditions);
}

static void Describe(Fields& f, TessivarCampaignConfig& c) {
  f("Priority", c.priority)("Enabled", c.enabled)("Triggers", c.triggers);
  f("Conditions", c.conditions)("Actions", c.actions);
}

// The keys of Conditions and Actions are the ids that campaigns list, and FindMistakes checks that
// they match.
void Describe(Fields& f, TessivarConfig& c) {
  f("Conditions", c.conditions)("Actions", c.actions)("Campaigns", c.campaigns);
}

}  // namespace velkor::sequencer
