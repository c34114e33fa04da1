/*
 * Decides whether a condition set holds at this moment. IsContextValid joins the groups with
 * "and", drawing on the recorded history, the screens in the view state, the server time, the
 * sign-in state and the functions that other features put into TessivarValidators. The private
 * methods test one group or one condition each and change no campaign state; they log what is
 * incomplete. Most incomplete conditions fail before invert is looked at, so invert cannot make
 * them pass.
 */
#include "sequencer/campaigns/tessivar_context_validator.h"

#include "base/log/log.h"
#include "framework/feature_registry.h"
#include "framework/server_time.h"
#include "network/account/i_sign_in_flow.h"
#include "sequencer/campaigns/tessivar_history.h"
#include "sequencer/campaigns/tessivar_view_state_model.h"

#include <algorithm>

namespace velkor::sequencer {

using std::ranges::all_of, std::ranges::any_of;

namespace {

// An absent range sets no limit and accepts every value.
bool Accepts(const std::optional<IntRangeCondition>& range, int value) { return !range || range->Accepts(value); }

bool ValidateCountable(const QuessaCondition& condition, TessivarValidators::Countable countable) {
  if (condition.id.empty() && condition.tag.empty()) return false;
  // Invert applies to both ranges together. A count of 5 with Min 3 passes and a delta of 0 with
  // Min 1 does not, so the condition fails, and with Invert it holds.
  return (Accepts(condition.countCondition, countable.count) && Accepts(condition.deltaCondition, countable.delta)) !=
         condition.invert;
}

}  // namespace

TessivarContextValidator::TessivarContextValidator(Dependencies services, FeatureRegistry& features,
                                                   const TessivarHistory& history, const TessivarViewStateModel& views,
                                                   Named<Logger, "TESSIVAR"> log)
    : services_(services),
      features_(features.Table<TessivarValidators>()),
      history_(history),
      views_(views),
      log_(log) {
  // Every function of the table is handed to AddCheck with the same container. A new member of
  // TessivarValidators has to be added to this list too.
  const auto addChecks = [services](const auto&... functions) { (functions.AddCheck(services.Container()), ...); };
  addChecks(features_.playerLevel, features_.isMonetizer, features_.timer, features_.quest, features_.counter,
            features_.consumable);
}

bool TessivarContextValidator::IsContextValid(const TessivarConditionSet& set) const {
  const auto hasCount = [this](const EventCountCondition& c) {
    // IsComplete comes first because it guarantees that countCondition can be dereferenced.
    return IsComplete(c) && c.countCondition->Accepts(history_.GetEventCount(c.countingContext, c.eventId));
  };
  // Days are looked up by event id alone; the CountingContext of the condition is not consulted
  // here.
  const auto hasDays = [this](const EventCountCondition& c) {
    return IsComplete(c) && c.countCondition->Accepts(history_.GetEventDayPassedCount(c.eventId));
  };
  const auto& signedIn = set.isFacebookConnected;
  // The order decides which lookups run and what gets logged, since a failing group skips the
  // rest. Empty vectors pass through all_of, but a DateTimeConditions list that is present and
  // empty fails, because any_of finds no match.
  return (!signedIn || signedIn->value == services_.Get<network::ISignInFlow>().IsLoggedIn()) &&
         all_of(set.eventCountConditions, hasCount) &&
         all_of(set.occurrenceCountConditions, [this](auto& c) { return ValidateOccurrenceCondition(c); }) &&
         ValidateViews(set) &&
         all_of(set.timeSinceLastOccurrenceConditions,
                [this](auto& c) { return ValidateTimeSinceLastOccurrence(c); }) &&
         (!set.dateTimeConditions || any_of(*set.dateTimeConditions, [this](auto& c) { return c.Accepts(Now()); })) &&
         ValidateFeatures(set) && all_of(set.eventDayPassedCountConditions, hasDays) &&
         Accepts(set.playerLevelCondition, features_.playerLevel(services_.Container())) &&
         (!set.isMonetizer || set.isMonetizer->value == features_.isMonetizer(services_.Container()));
}

bool TessivarContextValidator::IsComplete(const EventCountCondition& condition) const {
  // The text "None" counts as no id, just like an empty one.
  const bool hasId = !condition.eventId.empty() && condition.eventId != "None";
  if (!hasId) log_.Error("EventId was not set");
  // Reported only when the id is there, so an incomplete condition logs one error and not two.
  if (hasId && !condition.countCondition) log_.Error("Event condition needs CountCondition to be valid");
  return hasId && condition.countCondition;
}

bool TessivarContextValidator::ValidateOccurrenceCondition(const OccurenceCountConditionInfo& condition) const {
  if (condition.occurrenceId.empty()) {
    log_.Info("OccurrenceId was not set");
    return false;
  }
  if (!condition.countCondition) {
    log_.Error("Occurrence condition needs CountCondition to be valid");
    return false;
  }
  return condition.countCondition->Accepts(
      history_.GetOccurrenceCount(condition.countingContext, condition.occurrenceId));
}

bool TessivarContextValidator::ValidateTimeSinceLastOccurrence(
    const TimeSinceLastOccurrenceCondition& condition) const {
  if (condition.occurrenceId.empty()) {
    log_.Info("TimeSinceLastOccurrenceCondition condition is null");
    return false;
  }
  const std::optional<DateTime> last = history_.GetOccurrenceTime(condition.countingContext, condition.occurrenceId);
  // Without a recorded time this is false, so the condition fails unless it is inverted. A last
  // time that lies in the future counts as long ago, so it cannot block a campaign until the clock
  // catches up. With 60000 and a last time of 12:00:00, exactly 12:01:00 is still too early.
  const bool isLongAgo =
      last && (Now() < *last || Now() > *last + std::chrono::milliseconds(condition.minTimeSinceLastInMS));
  return isLongAgo != condition.invert;
}

// Each list that is present has to accept its text, and systems are compared by their enum names.
bool TessivarContextValidator::ValidateViews(const TessivarConditionSet& set) const {
  const auto accepts = [](const std::optional<StringListCondition>& list, std::string_view text) {
    return !list || list->Accepts(text);
  };
  // Names are looked up only when they are tested, since that may log.
  return (!set.previousViewNameWas || set.previousViewNameWas->Accepts(views_.PreviousViewName())) &&
         accepts(set.previousViewSystemWas, EnumName(views_.previousAction.system)) &&
         accepts(set.previousViewSystemTypeWas, views_.previousAction.systemType) &&
         (!set.currentViewNameIs || set.currentViewNameIs->Accepts(views_.CurrentViewName())) &&
         accepts(set.currentViewSystemIs, EnumName(views_.currentAction.system)) &&
         accepts(set.currentViewSystemTypeIs, views_.currentAction.systemType);
}

bool TessivarContextValidator::ValidateFeatures(const TessivarConditionSet& set) const {
  // The timer and quest functions get the whole condition, and nothing here applies its invert for
  // them. Counters and consumables only return numbers, which ValidateCountable judges. Every
  // timer has to pass but one quest is enough, and a quest list that is present and empty fails.
  return all_of(set.dravioConditions, [this](auto& c) { return features_.timer(services_.Container(), c); }) &&
         (!set.vontConditions ||
          any_of(*set.vontConditions, [this](auto& c) { return features_.quest(services_.Container(), c); })) &&
         all_of(set.quessaCounterConditions,
                [this](auto& c) { return ValidateCountable(c, features_.counter(services_.Container(), c)); }) &&
         all_of(set.quessaConsumableConditions,
                [this](auto& c) { return ValidateCountable(c, features_.consumable(services_.Container(), c)); });
}

// The single clock for date ranges and elapsed times.
DateTime TessivarContextValidator::Now() const { return services_.Get<ServerTime>().GetServerTime(); }

}  // namespace velkor::sequencer
