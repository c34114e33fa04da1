/*
 * Runs Lua scripts in an element and checks what a faulty script or the element's closing does to
 * the others. Scripts come from documents and handle events in EVENT_ functions; what they print
 * reaches the log at a level that TakeErrors returns, which is where the tests read the results.
 */
#include "sequencer/playback/event_executor.h"
#include "sequencer/playback/event_sequence_signals.h"
#include "tests/ui/elements/element_fixture.h"

namespace velkor::ui {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

TEST_F(ElementTest, FaultyScriptsAreSkippedAndTheOthersHandleInit) {
  Give("Card", R"({"LuaScriptIds": ["First", "Broken", "Missing", "Endless", "Last"]})");
  Give("First", R"({"Lua": "word = 'first' function EVENT_Init_Instant() print(word) end"})");
  Give("Broken", R"({"Lua": "function"})");
  Give("Endless", R"({"Lua": "while true do end"})");
  Give("Last", R"({"Lua": "word = 'last'"})");
  host->configs.isSlow = true;
  const Ref<Element> card = Start("Card");
  RunFrames(10);
  EXPECT_TRUE(card->IsReady());
  // The scripts share their globals and run in order, so First's handler prints the word that Last
  // has set. Missing adds no error line.
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Broken:1:"), HasSubstr("Endless:1:"), "last"));
}

TEST_F(ElementTest, ClosingEndsHandlersAndAnswersTheirWaiters) {
  Give("Card", R"({"LuaScriptIds": ["Script"]})");
  host->configs.documents["Script"] = Json::Object({{"Lua", R"(
    function EVENT_Intro() Ombr.Wait(9000) Ombr.Sleep(50) print("awake") end
    function EVENT_Close() Ombr.Log("closes") Ombr.Wait(1) print("went on") end)"}});
  const Ref<Element> card = Start("Card");
  const TaskHandle intro = card->Intro();
  ASSERT_TRUE(intro.IsRunning());

  const Subscription closer = card->GetContext().Get<sequencer::EventSequenceSignals>().finishedAction.AddListener(
      [&](const sequencer::EventSequenceInstanceInfo&, const sequencer::EventSequenceItemInstanceInfo&) {
        card->Object().Destroy();
      });
  card->GetContext().Get<sequencer::IEventExecutor>().DoEvent("Close");
  RunFrames(10);
  EXPECT_FALSE(intro.IsRunning());
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Script:3: the context has closed")));
}

}  // namespace
}  // namespace velkor::ui
