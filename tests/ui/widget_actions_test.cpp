/*
 * Runs sequencer actions on real widgets and sounds, and checks what the player would hear or see.
 * A test wraps a single action in an event of its own, lets the executor start it and follows the
 * returned task while time passes. Actions find their targets by paths below View, so widgets have
 * to be added there first. Durations in the JSON are milliseconds, those given to Run are seconds.
 */
#include "sequencer/params/event_params.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_sequence_executor.h"
#include "sequencer/playback/event_sequencer.h"
#include "sequencer/sequencer_bindings.h"
#include "sequencer/views/i_view_container.h"
#include "tests/support/test_context.h"
#include "tests/ui/widget_fixture.h"
#include "ui/author_components/widgets/timeline_module.h"
#include "ui/sound/sound_manager.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::ui {

namespace {

using namespace sequencer;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct WidgetActionsTest : WidgetFixture {
  // The element's context is created from the shared one, so the shared one is started first.
  // Whatever was logged on the way is dropped, so that tests see only their own lines.
  WidgetActionsTest() {
    shared->AddModule<SharedSequencerBindings>();
    Start(*shared);
    element->AddModule<SequencerBindings>();
    element->AddModule<TimelineBindingModule>();
    Start(*element);
    log.Take();
  }
  /// Makes the object known to sequences as "View/<its name>".
  GameObject& AddView(std::string_view json) {
    GameObject& object = Make(json);
    object.SetParent(&element->Get<IViewContainer>().InstantiateEmptyWithName("View", *object.Parent()));
    return object;
  }
  // Makes a sequence with one item, which is also its root, and adds it as a library of its own.
  // The params are pasted in as JSON and must be valid.
  void Define(std::string_view event, std::string_view method, std::string_view params) {
    const auto sequences = std::make_shared<EventSequences>();
    (*sequences)[event] = Read<EventSequence>(Json::Parse(fmt::format(
        R"({{"Root": "a", "Items": [{{"Id": "a", "Method": "{}", "MethodParams": {}}}]}})", method, params)));
    element->Get<EventSequenceLibraries>().AddEventSequenceLibrary(sequences, EventSequenceSource::Events);
  }
  TaskHandle Do(std::string_view method, std::string_view params = "{}") {
    // One more plus gives each call an unused event name, so definitions don't clash. The name is
    // kept for tests that act on the running event.
    lastEvent += "+";
    Define(lastEvent, method, params);
    return element->Get<IEventExecutor>().DoEvent(lastEvent);
  }

  std::string lastEvent;
  // The element's context comes second and is thus destroyed before the shared one it depends on.
  Context::Pointer shared = Context::Create(context), element = Context::Create(*shared);
  SoundManager& sounds = Get<SoundManager>();
};

// Three rounds of 500 ms make 1.5 s. The stop at 0.7 s silences just the second round: the third
// is heard at 1.4 s, and the task is over at 1.6 s. When fast-forwarded, the sound doesn't play
// on.
TEST_F(WidgetActionsTest, ARepeatedSoundTakesItsTimeUnlessItIsFastForwarded) {
  constexpr std::string_view kRepeat = R"({"AudioClip": {"Bundle": "main", "Asset": "audio/SFX_card_down"},
      "Loop": true, "Iterations": 3, "Interval": 500})";
  const auto isPlaying = [&] { return sounds.IsLoopingSoundEffectAlreadyPlaying("SFX_card_down"); };
  const TaskHandle played = Do("PlaySound", kRepeat);
  Run(0.7);
  Do("StopSound", R"({"AudioClipNames": ["SFX_card_down"]})");
  EXPECT_FALSE(isPlaying());
  Run(0.7);
  EXPECT_TRUE(isPlaying());
  EXPECT_TRUE(played.IsRunning());
  Run(0.2);
  EXPECT_FALSE(played.IsRunning());

  Do("PlaySound", kRepeat);
  element->Get<IEventExecutor>().FastForwardEvent(lastEvent);
  Run(0.7);
  EXPECT_FALSE(isPlaying());
}

TEST_F(WidgetActionsTest, MusicIsPlayedFadedAndStopped) {
  Do("PlayMusic", R"({"AudioClip": {"Bundle": "main", "Asset": "audio/FairMusic"}, "Volume": 0.8, "Loop": true})");
  Run(0.1);
  EXPECT_TRUE(sounds.Music().IsPlaying());
  EXPECT_FLOAT_EQ(sounds.Music().Volume(), 0.8f);
  Do("FadeMusic", R"({"Volume": 0.2, "Duration": 500})");
  // Leaves a little more than the 500 ms of the fade, so its goal must be reached exactly.
  Run(0.6);
  EXPECT_FLOAT_EQ(sounds.Music().Volume(), 0.2f);
  Do("StopMusic");
  EXPECT_FALSE(sounds.Music().IsPlaying());
}

TEST_F(WidgetActionsTest, AButtonIsPressedOnceByThePlayerOrForThem) {
  auto& button = *AddView(R"({"Name": "Ok", "Template": "Widgets/Button"})").GetComponent<BaseButton>();
  listeners += button.ButtonPressedEvent().AddListener(Note("pressed"));
  // The press is due after 1 s, so there is none at 0.8 s and one at 1.2 s. If the player taps
  // first, that one counts and the automatic press is left out. Two rounds without a tap show that
  // the action can be repeated on the same button.
  for (const bool playerTaps : {false, false, true}) {
    Do("AutoButtonPress", R"({"Target": "View/Ok", "Duration": 1000})");
    if (playerTaps) Tap();
    Run(0.8);
    EXPECT_EQ(notes.size(), playerTaps);
    Run(0.4);
    EXPECT_THAT(TakeNotes(), ElementsAre("pressed"));
  }
}

TEST_F(WidgetActionsTest, AWaitForATapEndsWhenThereIsNothingToTap) {
  // Without a target the wait ends at once; otherwise a duration of -1, which sets no time limit,
  // would block the sequence for good.
  EXPECT_FALSE(Do("WaitForTap", R"({"Duration": -1})").IsRunning());
  AddView(R"({"Name": "Ok", "Template": "Widgets/Button"})");
  const TaskHandle waiting = Do("WaitForTap", R"({"Target": "View/Ok", "Duration": -1})");
  Run(1);
  EXPECT_TRUE(waiting.IsRunning());
  Tap();
  EXPECT_FALSE(waiting.IsRunning());
}

TEST_F(WidgetActionsTest, TimelineButtonsStepOnePageHoweverOftenTheLogicIsStarted) {
  AddView(R"({"Name": "List", "Components": {"Rectangle": {}, "Scroll": {"Content": "C", "Movement": "Unrestricted"},
      "ScrollViewSnapVertical": {"SnapObject": ".", "Items": ["C/0", "C/1", "C/2"]},
      "TimelineController": {"ScrollViewSnap": "."}}, "Children": [
      {"Name": "C", "Components": {"Rectangle": {}}, "Children": [
        {"Name": "0"}, {"Name": "1", "Position": [0, -100]}, {"Name": "2", "Position": [0, -200]}]},
      {"Name": "Back", "Template": "Widgets/Button", "Position": [-500, 0]},
      {"Name": "Next", "Template": "Widgets/Button", "Position": [500, 0]}]})");
  element->Get<EventSequencerActionMap>().AddInstant(
      "Note", [this](const ActionParams& p) { notes.push_back(p.Values()["Page"].ToText()); });
  // Each change of page runs this event, and @Index is filled in from it, so notes lists the pages
  // reached.
  Define("OnSnapIndexChanged", "Note", R"({"Page": "@Index"})");
  // The logic hasn't been started yet, so the action can only leave a hint in the log.
  Do("NextPage");
  EXPECT_THAT(log.Take(), testing::Contains(testing::Field(&LogCapture::Line::text, HasSubstr("StartTimelineLogic"))));

  // Started twice on purpose: if the buttons were connected twice, one tap would turn two pages.
  for (int i = 0; i < 2; ++i)
    Do("StartTimelineLogic", R"({"Targets": ["View/List", "View/List/Back", "View/List/Next"]})");
  // There is no page before the first, so Back leaves no note, and Next leads to page 1. The list
  // has just three pages: the request for page 7 and the NextPage after it add a single note, for
  // page 2.
  Tap({-500, 0});
  Tap({500, 0});
  Do("ChangePage", R"({"Index": "7", "Flag": true})");
  Do("NextPage");
  EXPECT_THAT(TakeNotes(), ElementsAre(HasSubstr("1"), HasSubstr("2")));
}

}  // namespace

}  // namespace velkor::ui
