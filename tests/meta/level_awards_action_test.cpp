/*
 * Plays the Intro of a UI element whose Awards document raises CurrentLevelCurrencyAwarded for the
 * currencies of the current level. The level info goes into the progress manager, the sequencer
 * fills each event's type and amount into the text, and a Note action made for this test collects
 * the results for comparison.
 */
#include "base/async/workers.h"
#include "player/player_progress_manager.h"
#include "sequencer/params/event_params.h"
#include "sequencer/playback/action_map.h"
#include "tests/support/element_host.h"

#include <gmock/gmock.h>

namespace velkor::meta {
namespace {

using namespace literals;

struct NoteParams {
  std::string text;
};
// Ties the "Text" key of MethodParams to `text`, so the action receives the sentence with @{Type}
// and @{Amount} already filled in.
void Describe(Fields& f, NoteParams& p) { f("Text", p.text); }

Task<> CoBuildAndIntro(ui::Element& element) {
  if (co_await element.CoBuild()) co_await element.Intro();
}

TEST(LevelAwardsActionTest, AnnouncesEachAwardedCurrencyInWholeNumbers) {
  Workers workers(0);
  startup::Engine engine(workers, nullptr);
  ElementHost host(engine, workers);
  network::LevelInfo level;
  // The sum is larger than a signed 32-bit integer can hold, and its fraction is cut, not rounded:
  // 3000000000.9 becomes 3000000000. The loyalty award of 0.5 comes to 0 in whole numbers, so no
  // note is expected for it.
  level.creditsAwardedForCompletion = 3000000000.9_dec;
  level.loyaltyAwardedForCompletion = 0.5_dec;
  level.premiumAwardedForCompletion = 5;
  host.Get<player::PlayerProgressManager>().InitLevel(level, 0);
  host.configs.documents["Awards"] = Json::Parse(R"({"EventSequences": [
    {"Id": "Intro", "Root": "a", "Items": [{"Id": "a", "Method": "TriggerCurrentLevelCurrencyAwarded"}]},
    {"Id": "CurrentLevelCurrencyAwarded", "Root": "a",
     "Items": [{"Id": "a", "Method": "Note", "MethodParams": {"Text": "@{Type} @{Amount}"}}]}]})");

  std::vector<std::string> notes;
  ui::Element& element = host.Create(sequencer::EventAction({}, "", "Awards"));
  element.Start();
  // Has to be registered before the coroutine below plays the Intro, which leads to this action.
  element.GetContext().Get<sequencer::EventSequencerActionMap>().AddInstant(
      "Note", [&notes](const NoteParams& note) { notes.push_back(note.text); });
  host.Get<CoroutineRunner>().Start(CoBuildAndIntro(element));
  engine.frames.RunFor(1);
  EXPECT_THAT(notes, testing::ElementsAre("Chips 3000000000", "Premium 5"));
}

}  // namespace
}  // namespace velkor::meta
