/*
 * Checks the two records that frame the loading of the lobby, its start and its completion. Both
 * combine the action with the context that triggered it, and only the second carries "tl".
 */
#include "lobby/lobby_bi_logger.h"

#include "analytics/events/event_action_context.h"
#include "tests/support/recorded_events.h"

#include <gmock/gmock.h>

namespace velkor::lobby {

namespace {

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

TEST(LobbyBILoggerTest, BothEventsCarryTheTriggerWhoseRecordStaysUnchanged) {
  analytics::RecordedEvents events;
  const auto trigger = std::make_shared<analytics::EventActionContext>("Back");
  // The context is shared, so details added for a record must go into a copy. Its text is compared
  // before and after.
  const std::string before = trigger->loggingDetails.ToJsonText();
  LobbyBILogger logger(events);
  logger.LogLoadingStart(
      sequencer::EventAction(sequencer::EventActionSystem::Lobby2, "Lobby", "").WithTriggeringContext(trigger));
  logger.LogLoadingComplete();
  // The label joins system, type and id with slashes; the empty id leaves the last slash.
  const auto details = AllOf(HasSubstr(R"("to":"Back")"), HasSubstr(R"("lb":"Lobby2/Lobby/")"));
  EXPECT_THAT(events.lines, testing::ElementsAre(AllOf(HasSubstr("m/10-lls"), details, Not(HasSubstr(R"("tl")"))),
                                                 AllOf(HasSubstr("m/20-llc"), details, HasSubstr(R"("tl")"))));
  EXPECT_EQ(trigger->loggingDetails.ToJsonText(), before);
}

}  // namespace

}  // namespace velkor::lobby
