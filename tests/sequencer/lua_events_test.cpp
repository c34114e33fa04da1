/*
 * Checks what event handlers written in Lua can do and how they are timed, from single calls to
 * nested and grouped events. A test loads a script or wraps a body with Handle, raises the event,
 * moves time on with Run and then compares the scene, the notes or the captured log. Handlers
 * whose names end in _Instant are done when DoEvent returns, so their results are read without
 * running a frame.
 */
#include "base/files.h"
#include "sequencer/lua/proxy_event_executor.h"
#include "tests/sequencer/lua_fixture.h"

#include <sstream>

namespace velkor::sequencer {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using Texts = std::vector<std::string>;

TEST_F(LuaTest, JsonAndLuaLeaveTheSameScenePlayedOrFastForwarded) {
  const std::string before = Describe();
  sequencer.DoEvent("Json", Sequence(R"({"Root": "move", "Items": [
    {"Id": "move", "Method": "TransformTo", "NextItems": ["fade", "late"], "MethodParams": {"Target": "Panel/Icon",
     "Duration": 400, "PositionProperty": {"TargetValue": {"x": 5, "y": 6}, "EaseType": "BackOut"}}},
    {"Id": "fade", "Method": "AlphaToRecursively", "NextItems": ["show"],
     "MethodParams": {"Target": "Panel/Group", "Alpha": "0.25", "Duration": 300}},
    {"Id": "show", "Method": "AlphaTo", "NextItems": ["count"], "MethodParams": {"Target": "Panel/Group", "Alpha": "0.5"}},
    {"Id": "count", "DelayMS": 100, "Method": "TweenTextValue",
     "MethodParams": {"Target": "Panel/Title", "StartValue": 0, "EndValue": 75, "Duration": 100}},
    {"Id": "late", "DelayMS": 900, "Method": "SetText", "MethodParams": {"Target": "Panel/Title", "Text": "Done"}}]})"),
                    Params());
  Run(2);
  const std::string expected = Describe();
  // If the sequence changed nothing, the comparisons below would hold for an untouched scene.
  ASSERT_NE(expected, before);

  // In the script the icon moves until 400 ms, the group fades until 700, the title counts from
  // 800 to 900, and Done appears at 400 + 900 = 1300. The jumps thus come at the start, during the
  // move, the fade and the count, and after the end.
  for (const double fastForwardAt : {0.0, 0.2, 0.5, 0.85, 2.0}) {
    SCOPED_TRACE(fastForwardAt);
    ResetScene();
    const TaskHandle run = Handle(R"(
      Ombr.PositionTo("Panel/Icon", Params.PositionProperty(5, 6, 0, TweenEaseType.BackOut), 400)
      Ombr.Sleep(400)
      Ombr.DontWait(900, function() Ombr.SetText("Panel/Title", "Done") end)
      Ombr.AlphaToRecursively("Panel/Group", "0.25", nil, 300)
      Ombr.Sleep(300)
      Ombr.AlphaTo({ "Panel/Group" }, "0.5")
      Ombr.Sleep(100)
      Ombr.TweenTextValue("Panel/Title", nil, 0, 75, 100))");
    Run(fastForwardAt);
    events.FastForwardEvent("Test");
    Run(0.1);
    EXPECT_FALSE(run.IsRunning());
    EXPECT_EQ(Describe(), expected);
  }
  EXPECT_THAT(TakeLog(), ElementsAre());
}

TEST_F(LuaTest, AnActionThatEndsWithASleepEndsBeforeTheScriptGoesOn) {
  Handle(R"(for i = 1, 3 do
              Ombr.AlphaTo("Panel/Icon", "0", "1", 130)
              Ombr.Sleep(130)
            end
            Ombr.SetSpriteColor("Panel/Icon", Params.Color(1, 0, 0, 1)))");
  // The scene right after the start is also the expected end, because the last line sets the
  // colour with full alpha after 3 x 130 = 390 ms. A fade that wrote its value once more after the
  // script resumed would spoil it.
  const std::string expected = Describe();
  Run(1);
  EXPECT_EQ(Describe(), expected);
}

TEST_F(LuaTest, TheDocumentedExamplesAreAcceptedAndCoverEveryFunction) {
  // The path is relative, so the test has to run from the directory that contains docs.
  const std::string page = ReadFile("docs/scripting.md").value();
  Handle("for k in pairs(Ombr) do print('| `Ombr.' .. k) end for k in pairs(Params) do print('| `Params.' .. k) end");
  for (const std::string& start : TakeLog()) EXPECT_NE(page.find(start + "("), page.npos) << start;

  // What this fixture lacks: sound, downloads, widgets, other contexts and some components.
  const auto isLacking = testing::ContainsRegex(
      "no action of that name|WWWImageGet|AssetManifestModel|Context View|WidgetDependencies|SkeletonAnimator|"
      "particle system|no parameter");
  std::istringstream lines(page);
  for (std::string line; std::getline(lines, line);) {
    if (!line.starts_with("| `") || !line.ends_with(")` |")) continue;
    // Cuts the example out of the last cell, without the three characters that open it and the
    // three that close it. In a row of 19 characters whose last cell opens at index 9, begin is 12
    // and 19 - 12 - 3 = 4 characters are left.
    const size_t begin = line.rfind("| `") + 3;
    ResetScene();
    Handle(line.substr(begin, line.size() - begin - 3));
    Run(0.6);
    // This also holds for an empty log, so an example passes with no message or with only those
    // listed above.
    EXPECT_THAT(TakeLog(), testing::Each(isLacking)) << line;
  }
}

TEST_F(LuaTest, HandlersReadAndWriteTheEventsParameters) {
  const auto params = Params();
  params->amount = 1234567890123;
  params->args = std::make_shared<ListParam>(Texts{"a", "b"});
  Load(R"(function EVENT_Test_Instant(e)
            print(e.Amount, e.Target, #e.Args, e.Args[1], e.Args:GetValueForIndex(1), e.EventCount)
            e.Target = "Panel"
          end)");
  events.DoEvent("Test", params);
  // The amount needs more than 32 bits and must arrive unrounded. Args[1] is a, as Lua counts from
  // 1, whereas GetValueForIndex counts from 0 and gives b.
  EXPECT_THAT(TakeLog(), ElementsAre("1234567890123\tnil\t2\ta\tb\t2"));
  EXPECT_EQ(params->target, "Panel");
}

TEST_F(LuaTest, ABlockingHandlerWaitsForItsCoroutinesButNotForItsActions) {
  const TaskHandle run = Handle(R"(
    Ombr.AlphaTo("Panel/Icon", "0", nil, 5000)
    Ombr.DontWait(function(adapter) adapter.Sleep(200) print(adapter.EventName) end)
    Ombr.DontWait(100, function(e, a, b) print(e.EventCount, a, b) error("only this one") end, 1, 2))");
  const TaskHandle waiter = events.WaitForFinish("Test");
  Run(0.15);
  EXPECT_THAT(TakeLog(), ElementsAre("2\t1\t2", HasSubstr("Script:5: only this one")));
  EXPECT_TRUE(run.IsRunning() && waiter.IsRunning());
  Run(0.05);
  EXPECT_THAT(TakeLog(), ElementsAre("Test"));
  EXPECT_FALSE(run.IsRunning() || waiter.IsRunning());
}

TEST_F(LuaTest, TheAdapterRunsActionsAndFastForwardsItsEvent) {
  int calls = 0;
  actions.AddInstant("Count", [&calls] { ++calls; });
  // The first DontWait runs its function before it returns, which is how adapter gets its value.
  // Init and Release only leave a log line, so FastForward still ends Test and cuts the sleep of
  // 5000 ms short, after which Count runs.
  const TaskHandle run = Handle(R"(
    local adapter
    Ombr.DontWait(function(a) adapter = a end)
    print(adapter:AllCoroutinesComplete())
    adapter:DontWait(function(a) a:Sleep(5000) a:DoAction("Ombr", "Count") end)
    print(adapter.AllCoroutinesComplete(), (pcall(adapter.DoAction, "Ombr", "Unknown")))
    adapter:Init("Other", event, nil, true)
    adapter:Release()
    adapter:FastForward())");
  Run(0.1);
  EXPECT_THAT(TakeLog(),
              ElementsAre("true", "false\tfalse", HasSubstr("Attempt to re-track"), HasSubstr("Attempt to untrack")));
  EXPECT_EQ(calls, 1);
  EXPECT_FALSE(run.IsRunning());
}

TEST_F(LuaTest, TheEventParametersHaveMethods) {
  Load(R"(function EVENT_Test(event)
    local copy = event:Clone()
    event:Reset()
    print(event.NumBoostersRewards, copy.NumBoostersRewards)
    copy.ClearBoosterRewards()
    print(copy.NumBoostersRewards, copy:GetGroupCountValue("CurrentReelGroupCount", "Wild"),
          copy.GetGroupCountValue("CurrentReelGroupCount", "wild"), copy:GetGroupCountValue("Amount", "Wild"))
    local counts = copy.CurrentReelGroupCount
    print(counts[2].Group, copy.GroupCountValue(counts, "Wild"), copy:GroupCountValue(event.CurrentReelGroupCount, "Wild"))
    copy:AddRewards({ { Name = "Rocket", Amount = 3 }, { Name = "Kite" } })
    print(copy.NumBoostersRewards, copy.BoostersRewardsName[2], copy.BoostersRewardsAmount[1])
  end)");
  const auto params = std::make_shared<EventParams>();
  params->numBoostersRewards = 2;
  params->currentReelGroupCount = {{"Fox", 1}, {"Wild", 3}};
  events.DoEvent("Test", params);
  // Reset leaves the clone its 2 rewards. Looking up a group gives -1 if the case differs, if the
  // field holds no groups or if the list was reset. Kite has no amount and still counts as the
  // second reward.
  EXPECT_THAT(TakeLog(), ElementsAre("0\t2", "0\t3\t-1\t-1", "Wild\t3\t-1", "2\tKite\t3"));
}

TEST_F(LuaTest, ClearingADictionaryLeavesItsOwnerAlone) {
  const auto params = Params();
  const auto owned = std::make_shared<DictionaryParam>(DictionaryParam::Map{{"Fox", "7"}}, "0");
  params->taggedCounters = owned;
  Load(R"(function EVENT_Test_Instant(e)
            local counters = e.TaggedCounters
            print(counters.Fox, counters:GetValueForKey("Fox"), counters:GetValueForKey("Owl"))
            counters:Clear()
            print(counters.Fox, "[" .. counters:GetValueForKey("Fox") .. "]", next(e.TaggedCounters))
          end)");
  events.DoEvent("Test", params);
  // Before Clear, the unknown key Owl gives the default 0. Afterwards even Fox gives an empty
  // text, so the default is gone too.
  EXPECT_THAT(TakeLog(), ElementsAre("7\t7\t0", "nil\t[]\tnil"));
  EXPECT_EQ(owned->GetValueForIndex("Fox"), "7");
}

TEST_F(LuaTest, AListHasAllValuesOfItsTable) {
  // Counting up from 1 to the first nil would miss both the title and the named entry.
  Handle(R"(Ombr.SetActive({ "Panel/Icon", nil, "Panel/Title", group = "Panel/Group" }, false))");
  for (const char* view : {"Panel/Icon", "Panel/Title", "Panel/Group"}) EXPECT_FALSE(Get(view).IsActive()) << view;
  Handle(R"(Ombr.SetActive({ icon = "Panel/Icon", title = "Panel/Title" }, true))");
  for (const char* view : {"Panel/Icon", "Panel/Title"}) EXPECT_TRUE(Get(view).IsActive()) << view;
}

TEST_F(LuaTest, PropertiesCanBeUsedAgainAndReadTheirValues) {
  Handle(R"(local first = Params.PositionProperty(5, 6, 0)
            Ombr.PositionTo("Panel/Icon", Params.PositionProperty(first.TargetValue:GetVector3()))
            print(Params.MecanimProperty("Pace", "2"):GetIntValue(), Params.MecanimProperty("Show", true):GetBoolValue())
            Params.MecanimProperty("Pace", "fast"):GetFloatValue())");
  EXPECT_EQ(Get("Panel/Icon").LocalPosition(), Vector3(5, 6, 0));
  EXPECT_THAT(TakeLog(), ElementsAre("2\ttrue", HasSubstr("Could not convert Mecanim Value fast to a Float.")));
}

TEST_F(LuaTest, InstantHandlersNestFailAndCannotSleep) {
  Load(R"(function EVENT_Inner_Instant() error("broken") end
          function EVENT_Outer_Instant() Ombr.Log("inner") Ombr.Sleep(50) Ombr.Sleep(0) Ombr.Wait() end)");
  // Raises Inner while Outer is still in its Log action. Inner fails but still reports its end,
  // and Outer goes on. The two sleeps start no action, so only Log and Wait are noted.
  const Subscription started = signals.startedAction.AddListener(
      [&](const EventSequenceInstanceInfo& event, const EventSequenceItemInstanceInfo& item, const ActionParams*) {
        Note(event.eventName + "." + std::string(item.itemName));
        if (item.itemName == "Log") events.DoEvent("Inner");
      });
  const Subscription finished =
      signals.finishedEventSequence.AddListener([&](const EventSequenceInstanceInfo& event) { Note(event.eventName); });
  EXPECT_FALSE(events.DoEvent("Outer"));
  EXPECT_THAT(notes, ElementsAre("Outer.Log", "Inner", "Outer.Wait", "Outer"));
  EXPECT_THAT(TakeLog(), ElementsAre(HasSubstr("Script:1: broken"), HasSubstr("Attempt to Sleep outside"),
                                     HasSubstr("Skipping sleep")));
}

TEST_F(LuaTest, GroupsRunAsTheirNamesSayAlsoWhenTheyOverlap) {
  Load(R"(local function nap() Ombr.Sleep(200) end
          EVENT_A_Sequential, EVENT_B_Iterative, EVENT_C_Parallel, EVENT_D_Iterative, EVENT_E = nap, nap, nap, nap, nap
          EVENT_B_ItertativeDelayMS = 90)");
  // At 50 ms a frame, one nap takes 4 frames. Three in a row take 12 and three at once 4. With
  // starts 90 ms apart the last nap is due to end at 90 + 90 + 200 = 380 ms, which falls in frame
  // 8.
  const std::pair<std::string, int> cases[] = {{"A", 12}, {"B", 8}, {"C", 4}};
  for (const auto& [event, expectedFrames] : cases) {
    const TaskHandle first = events.DoEvents(event, {Params(), Params(), Params()});
    const TaskHandle second = events.DoEvents(event, {Params(), Params(), Params()});
    int count = 0;
    // The count stops when either group ends. The check after the loop then shows that both ended
    // in the same frame, so neither waited for the other.
    for (; count < 99 && first.IsRunning() && second.IsRunning(); ++count) Run(0.05);
    EXPECT_EQ(count, expectedFrames) << event;
    EXPECT_FALSE(first.IsRunning() || second.IsRunning());
  }
  EXPECT_FALSE(events.DoEvents("D", {Params()}));
  EXPECT_FALSE(events.DoEvents("E", {Params()}));
  EXPECT_THAT(TakeLog(), ElementsAre(HasSubstr("EVENT_D_ItertativeDelayMS"), HasSubstr("non-grouped event[E]")));
}

TEST_F(LuaTest, TheSettingChoosesBetweenASequenceAndAHandler) {
  const auto sequences = std::make_shared<EventSequences>();
  for (const char* event : {"Both", "Json"}) (*sequences)[event] = *Item("Note", R"({"Text": "json"})");
  EventSequenceLibraries libraries;
  libraries.AddEventSequenceLibrary(sequences, EventSequenceSource::Events);
  EventSequenceExecutor json(context->Runner(), sequencer, libraries, factory, nullptr);
  Load("function EVENT_Both() print('lua') end EVENT_Lua = EVENT_Both");

  using enum EventExecutorType;
  for (const EventExecutorType type : {JsonPreferred, LuaPreferred, Unique}) {
    ProxyEventExecutor proxy(context->Runner(), json, lua, {type}, nullptr);
    for (const char* event : {"Both", "Json", "Lua", "None"}) proxy.DoEvent(event, EventSequenceSource::Events);
    // Json has only a sequence and Lua only a handler, so they add one note and one print under
    // each setting. Both adds a second note, a second print or, with Unique, neither but a log
    // line that comes first.
    EXPECT_EQ(TakeNotes().size(), type == JsonPreferred ? 2 : 1);
    const Texts lines = TakeLog();
    EXPECT_EQ(std::ranges::count(lines, "lua"), type == LuaPreferred ? 2 : 1);
    EXPECT_EQ(lines.at(0).find("has both") != std::string::npos, type == Unique);
  }
}

}  // namespace
}  // namespace velkor::sequencer
