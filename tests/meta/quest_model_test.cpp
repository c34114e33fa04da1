// The rules of the quest models, fed with states directly.

#include "framework/event_manager.h"
#include "framework/feature_registry.h"
#include "framework/server_time.h"
#include "meta/quests/quest_event_tracker.h"
#include "network/models/common_response.h"
#include "player/player_progress_manager.h"
#include "sequencer/campaigns/tessivar_context_validator.h"
#include "tests/meta/quest_fixture.h"
#include "tests/support/recorded_events.h"

#include <gmock/gmock.h>

namespace velkor::meta {
namespace {

using namespace std::chrono_literals;
using enum QuestMode;
using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;

// Feeds states built from JSON straight to the models, so a test picks mode, points and end time
// itself. The constructor edits the documents before the test body runs, and a test may still
// replace them there.
struct QuestModelTest : QuestTest {
  QuestModelTest() {
    // Open has no minimum level, High asks for level 5, and Broken lacks a WidgetConfig, so it
    // gives no model. Campaign c leads to Open unless a mapping by QuestId names another
    // definition.
    documents.edited["QuestsClientMeta"] = Json::Parse(R"({"SagaDefaultMapping": "Open",
      "QuestMappings": [{"QuestCampaignId": "c", "QuestDefinitionId": "Open"},
                        {"QuestId": "high", "QuestDefinitionId": "High"},
                        {"QuestId": "broken", "QuestDefinitionId": "Broken"}],
      "QuestDefinitions": [
        {"QuestDefinitionId": "Open", "WidgetConfig": "F", "ProgressionConfig": "F", "SlotGameConfig": "F",
         "MilestonesConfig": "F", "TimeBasedStylesConfig": "F", "NotificationsConfig": "F"},
        {"QuestDefinitionId": "High", "WidgetConfig": "F", "ProgressionConfig": "F", "SlotGameConfig": "F",
         "MilestonesConfig": "F", "MinimumLevel": 5, "AutoOptIn": true},
        {"QuestDefinitionId": "Broken", "ProgressionConfig": "F", "SlotGameConfig": "F", "MilestonesConfig": "F"}]})");
    // One document serves as every config named above. The later style stands first, so the order
    // in the list doesn't decide: with 30 s left, A begins after 10 s (30 - 20) and B after 20 s
    // (30 - 10).
    documents.edited["F"] = Json::Parse(R"({
      "TimeBasedStatuses": [
        {"ThresholdType": "QuestParticipatingButAboutToExpire", "ModeStartIntervalPrior": "00:00:10", "StyleName": "B"},
        {"ThresholdType": "QuestParticipatingButAboutToExpire", "ModeStartIntervalPrior": "00:00:20", "StyleName": "A"}],
      "Notifications": [{"Type": "QuestParticipatingButAboutToExpire", "NotifyIntervalPrior": "00:10:00",
                         "RandomOptions": [{"TitleKey": "QUESTS/TITLE", "MessageKey": "QUESTS/ENDING_SOON"}]}]})");
  }

  // `round` sets both round counts: 0 gives no model, 1 a first play, 2 a replay. The milestones
  // are listed out of order, so a result of m1, m2, m3 shows that the model sorts them.
  QuestState State(std::string id = "q", int round = 1) {
    auto state = Read<QuestState>(Json::Parse(R"({"QuestCampaignId": "c", "TotalPoints": 500,
      "AvailableTime": "2020-01-01T00:00:00Z", "AvailableEndTime": "2030-01-01T00:00:00Z",
      "Milestones": [{"MilestoneId": "m3", "Index": 7, "TotalQuestPoints": 500},
                     {"MilestoneId": "m1", "Index": 5, "TotalQuestPoints": 100,
                      "Awards": [{"Type": "Chips", "Value": 1000}, {"Type": "Chips", "Value": 500}]},
                     {"MilestoneId": "m2", "Index": 6, "TotalQuestPoints": 250}],
      "Progress": {"NumSpinsRemaining": 3,
                   "Tasks": [{"TaskId": "t", "Counters": [{"QuestCounterId": "n", "Goal": 9}]}]}})"));
    state.questId = std::move(id);
    state.questCampaignRoundCount = state.questCampaignItemRoundCount = round;
    return state;
  }
  // AvailableEndTime stays in 2030, so it is activeEndTime that ends the quest within a test.
  QuestState EndingIn(TimeSpan time) {
    QuestState state = State();
    state.activeEndTime = Get<ServerTime>().GetServerTime() + time;
    return state;
  }
  // The frame lets the update finish before the models are read. The result is the last model in
  // the list, which is the one for `state` only if that model is new or was already last.
  QuestMetaModel::Quest Add(QuestState state, QuestMode mode = Active) {
    Quests().UpdateQuestStates({std::move(state)}, mode);
    RunFrame();
    return Quests().GetQuestModels().back();
  }
  // Also moves the clock by half a second, which a test with timed steps has to count in.
  void Apply(QuestModel& quest, std::string_view event) {
    quest.ProcessSpinEvent(Read<QuestSpinEvent>(Json::Parse(event)), {}, false);
    RunFor(0.5);
  }
  void Record(CoroutineSignal<>& signal, std::string name) {
    listening += signal.AddListener([this, name] {
      heard.push_back(name);
      return TaskHandle();
    });
  }

  std::vector<std::string> heard;
  // Members are destroyed in reverse order, so the subscriptions go before `heard`, which their
  // listeners write to.
  Subscriptions listening;
};

TEST_F(QuestModelTest, TheNextMilestoneFollowsPointsAndMode) {
  // The share is measured from the previous milestone to the next: 175 points give (175 - 100) /
  // (250 - 100) = 0.5. It is held between 0 and 1: 600 points would give 1.4 towards m3, and 0
  // points would give -1. An Available quest points at m1 and a Completed one at m3, whatever the
  // points.
  const struct {
    QuestMode mode;
    int points;
    std::string_view next;
    float percent;
  } cases[] = {{Active, 50, "m1", 0.5f}, {Active, 100, "m2", 0},    {Active, 175, "m2", 0.5f}, {Active, 600, "m3", 1},
               {Expired, 250, "m3", 0},  {Available, 300, "m1", 1}, {Completed, 0, "m3", 0}};
  const auto quest = Add(State());
  for (const auto& [mode, points, next, percent] : cases) {
    QuestState state = State();
    state.progress->points = points;
    quest->Update(state, mode);
    EXPECT_EQ(quest->GetCurrentNextMilestone(), next) << points;
    EXPECT_EQ(quest->GetPercentUntilNextMilestone(next, points), percent) << points;
  }
  EXPECT_EQ(quest->GetNextMilestone("m2"), "m3");
  EXPECT_EQ(quest->GetNextMilestone("m3"), "");
  // The second number is an end, not a count, and may lie past the last milestone: 1 to 5 gives
  // two of the three, and 2 to 1 gives none, where a count of 1 would give m3.
  EXPECT_EQ(quest->GetMilestones(1, 5).size(), 2);
  EXPECT_TRUE(quest->GetMilestones(2, 1).empty());

  quest->Update({}, Active);
  EXPECT_EQ(quest->GetCurrentNextMilestone(), "");
  EXPECT_EQ(quest->GetCurrentQuestMilestone(), nullptr);
}

TEST_F(QuestModelTest, ASpinEventSkipsWhatIsUnknownAndSignalsInOrder) {
  const auto quest = Add(State());
  Record(quest->QuestCompletedSignal(), "completed");
  Record(quest->QuestCancelledSignal(), "cancelled");
  Record(quest->SpinEndedSignal(), "ended");
  Apply(*quest, R"({"TotalPoints": 150, "Completed": true, "UpdatedTasks": [{"TaskId": "other"},
    {"TaskId": "t", "IsComplete": true, "Counters": [{"QuestCounterId": "other"}, {"QuestCounterId": "n", "Total": 9}]}]})");
  const QuestProgress& progress = *quest->State().progress;
  EXPECT_EQ(progress.points, 150);
  // The event carries no number of spins, so the state's 3 is cleared rather than kept.
  EXPECT_EQ(progress.numSpinsRemaining, std::nullopt);
  EXPECT_EQ(progress.tasks[0].counters[0].total, 9);
  EXPECT_TRUE(progress.tasks[0].isCompleted);
  EXPECT_EQ(quest->Mode(), Completed);

  // A cancelling event has no other effect: its total of 1 doesn't replace the 150, and "ended"
  // isn't heard again.
  Apply(*quest, R"({"TotalPoints": 1, "Cancelled": true})");
  EXPECT_EQ(progress.points, 150);
  EXPECT_THAT(heard, ElementsAre("completed", "ended", "cancelled"));
}

// Looks at about 5, 15 and 25 s, the middle of each style's ten seconds, and then at 32 s, past
// the end.
TEST_F(QuestModelTest, EachStyleBeginsInItsTimeAndThenTheQuestExpires) {
  const auto quest = Add(EndingIn(30s));
  for (const std::string_view style : {"DEFAULT", "A", "B"}) {
    RunFor(5);
    EXPECT_EQ(quest->CurrentStyle(), style);
    EXPECT_EQ(quest->Mode(), Active);
    RunFor(5);
  }
  RunFor(2);
  EXPECT_EQ(quest->Mode(), Expired);
}

TEST_F(QuestModelTest, OnlyTheCurrentEndTimeOfAnActiveQuestCounts) {
  const auto quest = Add(EndingIn(2s));
  // The same id updates the same model, so the end at 2 s no longer counts. The completion comes
  // at 4 s, and passing the new end at 6 s must not turn Completed into Expired.
  Add(EndingIn(6s));
  RunFor(4);
  EXPECT_EQ(quest->Mode(), Active);
  Apply(*quest, R"({"Completed": true})");
  RunFor(4);
  EXPECT_EQ(quest->Mode(), Completed);
}

TEST_F(QuestModelTest, OffersBecomeModelsByTheirRoundsAndTheBestIsDisplayed) {
  QuestState unmapped = State("unmapped");
  unmapped.questCampaignId = "other";
  // Three of the five give no model: a round of 0, a campaign without a mapping, and a definition
  // without a widget. `broken` and `high` belong to campaign c too, so a mapping by QuestId goes
  // before the campaign's.
  Quests().UpdatePreviewQuestStates({State("none", 0), unmapped, State("broken"), State("high"), State("again", 2)});
  RunFrame();
  EXPECT_FALSE(Quests().IsUpdating());
  ASSERT_EQ(Quests().GetQuestModels().size(), 2);
  EXPECT_EQ(Quests().GetQuestModels()[0]->Mode(), Available);
  EXPECT_EQ(Displayed()->QuestId(), "again") << "the player's level is too low for the other";
  EXPECT_EQ(Displayed()->Mode(), Replayable);

  Record(Quests().CampaignQuestStarted(), "started");
  Add(State("again", 2));
  Add(State("again", 2));
  Quests().UpdatePreviewQuestStates({State("again", 2)});
  EXPECT_EQ(Displayed()->Mode(), Active) << "an older reply's offer doesn't undo the joining";
  EXPECT_THAT(heard, ElementsAre("started"));
}

TEST_F(QuestModelTest, ANewChallengeCancelsTheRunningOne) {
  QuestState state = State();
  state.sagaZoneId = "z";
  const auto first = Add(state);
  Record(first->QuestCancelledSignal(), "cancelled");
  Record(Quests().SagaQuestStarted(), "started");
  // The id stays q; the node's new round alone makes this another challenge with its own model.
  state.sagaZoneNodeRoundCount = 2;
  const auto second = Add(state);
  EXPECT_EQ(first->Mode(), Expired);
  EXPECT_EQ(Quests().GetActiveQuest(QuestType::Saga), second);
  EXPECT_THAT(heard, ElementsAre("cancelled", "started"));
}

TEST_F(QuestModelTest, AQuestIsJoinedOnceTheLevelAndTheTimeHaveCome) {
  int requests = 0;
  interceptor = [&](const server::HttpRequest& request) {
    if (request.path != "quest/v2/participate") return server.Answer(request);
    ++requests;
    return server::HttpReply{200, {{"Content-Type", "application/json"}}, R"({"Actives": {}})"};
  };
  documents.edited["QuestsClientMeta"] = Json::Parse(R"({
    "QuestMappings": [{"QuestCampaignId": "c", "QuestDefinitionId": "D"}],
    "QuestDefinitions": [{"QuestDefinitionId": "D", "WidgetConfig": "F", "ProgressionConfig": "F",
                          "SlotGameConfig": "F", "MilestonesConfig": "F", "MinimumLevel": 2, "AutoOptIn": true}]})");
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  QuestState state = State();
  state.availableTime = Get<ServerTime>().GetServerTime() + 5s;
  Add(state, Available);
  Quests().CheckQuestEligibility();
  RunFor(1);
  Get<player::PlayerProgressManager>().UpdateUserLevel(2);
  Get<EventManager>().updatedUserLevelSignal.Dispatch(2);
  // About 4 s in, the level is reached but the start at 5 s hasn't come; the next 3 s pass it.
  RunFor(3);
  EXPECT_EQ(requests, 0);
  RunFor(3);
  EXPECT_EQ(requests, 1);
  // The interceptor refers to the local `requests`, so the program has to stop before the test
  // returns; the fixture's destructor would be too late.
  StopProgram();
}

TEST_F(QuestModelTest, CampaignRulesCanAskAboutQuests) {
  Add(State());
  // The quest is Active, in round 1, with m1 next. Invert turns the missed milestone into a match,
  // but the last condition misses by round and by mode and still fails, so Invert doesn't reverse
  // every miss.
  const std::pair<std::string_view, bool> cases[] = {
      {R"({"QuestId": "q", "QuestMode": "Active"})", true},
      {R"({"QuestDefinitionId": "Open", "NextMilestone": "m1"})", true},
      {R"({"NextMilestone": "m2"})", false},
      {R"({"NextMilestone": "m2", "Invert": true})", true},
      {R"({"QuestCampaignItemRoundCount": 2, "QuestMode": "Expired", "Invert": true})", false}};
  const auto validate = engine->features.Table<sequencer::TessivarValidators>().quest;
  for (const auto& [condition, holds] : cases) {
    const auto set = Read<sequencer::TessivarConditionSet>(
        Json::Object({{"VONTConditions", Json::Array({Json::Parse(condition)})}}));
    EXPECT_EQ(validate(program->Root(), set.vontConditions->front()), holds) << condition;
  }
}

TEST_F(QuestModelTest, AReminderIsScheduledBeforeTheEnd) {
  Add(EndingIn(1h));
  Quests().ScheduleLocalNotifications(QuestType::Campaign);
  EXPECT_TRUE(HasLogged("The wisps leave"));
}

TEST_F(QuestModelTest, AReminderWhoseTimeHasPassedIsLeftOut) {
  // The reminder is due ten minutes before the end, the very moment this state is made, and Add
  // then runs a frame, so that moment has passed.
  Add(EndingIn(10min));
  Quests().ScheduleLocalNotifications(QuestType::Campaign);
  EXPECT_FALSE(HasLogged("The wisps leave"));
}

TEST_F(QuestModelTest, AnalyticsReportEachDeltaAndMilestone) {
  const auto quest = Add(State());
  // Index 5 is m1, whose awards add up to 1000 + 500 = 1500. The total already includes the
  // deltas, so the running value is counted back from it: 115 - 5 = 110 after the first delta, 115
  // after the second.
  const auto event = Read<QuestSpinEvent>(Json::Parse(R"({"TotalPoints": 115,
    "Deltas": [{"Value": 10}, {"Value": 5}], "MilestonesCompleted": [{"MilestoneIndex": 5}]})"));
  analytics::RecordedEvents events;
  QuestEventTracker tracker(events);
  tracker.TryLogMileStoneCompleted(*quest, event);
  tracker.TryLogQuestPointsAwarded(*quest, event);
  EXPECT_THAT(events.lines, ElementsAre(AllOf(HasSubstr("q/qmc"), HasSubstr(R"("c1":1500)")),
                                        AllOf(HasSubstr("q/qpa"), HasSubstr(R"("bq":110)")),
                                        AllOf(HasSubstr(R"("qt":"quest")"), HasSubstr(R"("bq":115)"))));
}

}  // namespace
}  // namespace velkor::meta
