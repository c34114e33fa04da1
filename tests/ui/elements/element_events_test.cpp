/*
 * Checks how elements play their events: outros, pages, the parameters an event gets, doobers sent
 * between contexts, and the merging of ombrant configs. JSON documents are handed in with Give, an
 * element is started from them, and the sequences write their texts to notes, so a test reads the
 * order of events from that list. A document has to be given before the start that uses it. Time
 * passes only through RunFrames; sequences without a delay finish inside the call that starts
 * them.
 */
#include "sequencer/playback/event_sequence_executor.h"
#include "tests/ui/elements/element_fixture.h"
#include "ui/client_config_loader.h"
#include "ui/dialogs/dialog_signals.h"
#include "ui/elements/doober_controller.h"
#include "ui/elements/element_config.h"
#include "ui/elements/ombrant_meta.h"
#include "ui/elements/pageable_controller.h"
#include "ui/elements/params/lunet_event_params_factory.h"

namespace velkor::ui {
namespace {

using sequencer::EventAction;
using sequencer::EventParams;
using sequencer::ExternalElement;
using sequencer::InitData;
using testing::ElementsAre;
using testing::IsEmpty;

// The overlay sets just the name and leaves the other parameters alone. It captures the string by
// value because it runs after this call has returned.
InitData::Overlay Naming(std::string name) {
  return [name](EventParams& params) { params.name = name; };
}

// The name serves twice: as the object's name, by which a test can find and destroy the child, and
// as the @{Name} in the child's notes.
ExternalElement ChildNamed(const std::string& name) {
  return ExternalElement::Create("Child", name, std::make_shared<InitData>(InitData{.baseData = Naming(name)}));
}

// A child's delay of 100 ms lasts two frames of 0.05 s, so the frame counts in the tests can stop
// between two children.
struct ElementEventsTest : ElementTest {
  ElementEventsTest() {
    Give("Child", R"({"EventSequences": [)" + Noting("Intro", "in @{Name}", 100) + "," +
                      Noting("Outro", "out @{Name}", 100) + "]}");
  }
};

TEST_F(ElementEventsTest, AnOutroGoesThroughBuildablesAndThenExternalsOneAfterAnother) {
  Give("Card", R"({"EventSequences": [)" + Noting("Outro", "@{Name}", 100) + "," +
                   Noting("BuildableOutro", "build @{Name}") + "]}");
  const Ref<Element> card = Start("Card", {.baseData = Naming("card"),
                                           .buildables = {Naming("1"), Naming("2")},
                                           .externals = {ChildNamed("A"), ChildNamed("Gone"), ChildNamed("B")}});
  // The destroyed child is passed over with one logged error and no note, and the outro goes on
  // with B.
  card->Object().Require("Gone").Destroy();
  const TaskHandle outro = card->Outro();
  // Five frames are 0.25 s: the card's note takes 0.1 s, the buildables have no delay, and A takes
  // another 0.1 s. B's note is still to come, so the outro is running.
  RunFrames(5);
  EXPECT_THAT(TakeNotes(), ElementsAre("card", "build 1", "build 2", "out A"));
  EXPECT_TRUE(outro.IsRunning());
  RunFrames(5);
  EXPECT_THAT(notes, ElementsAre("out B"));
  EXPECT_EQ(outro.Outcome(), TaskOutcome::Finished);
  EXPECT_EQ(TakeErrors().size(), 1U);
}

TEST_F(ElementEventsTest, PagesFollowOneAnotherAndTheStepPastTheLastIsMarked) {
  Give("Book", R"({"EventSequences": [)" + Noting("Advance", "@{PageIndex} @{IsLastPage}") + "]}");
  auto& pages = Start("Book", {.pages = {ChildNamed("A"), ChildNamed("B")}})->GetContext().Get<PageableController>();
  pages.Advance();
  // A step plays the old page's outro, then the new page's intro, then Advance. That is at most
  // 0.2 s of delays, well within these 0.4 s.
  RunFrames(8);
  EXPECT_THAT(TakeNotes(), ElementsAre("in A", "0 False"));
  EXPECT_FALSE(pages.IsOnFinalPage());

  pages.Advance();
  // The index moves within the call, but closing has to wait until the page has arrived.
  EXPECT_TRUE(pages.IsOnFinalPage());
  EXPECT_FALSE(pages.CanClose());
  RunFrames(8);
  EXPECT_THAT(TakeNotes(), ElementsAre("out A", "in B", "1 False"));
  EXPECT_TRUE(pages.CanClose());

  // With two pages, this step leads to index 2, one past the last. It has an outro but no intro,
  // it is the one marked True, and CanClose stays false after it.
  pages.Advance();
  RunFrames(8);
  EXPECT_THAT(notes, ElementsAre("out B", "2 True"));
  EXPECT_FALSE(pages.CanClose());
}

TEST_F(ElementEventsTest, AQuickSecondStepWaitsUntilTheFirstPageHasArrived) {
  Give("Book", "{}");
  auto& pages = Start("Book", {.pages = {ChildNamed("A"), ChildNamed("B")}})->GetContext().Get<PageableController>();
  pages.Advance();
  // This call comes while A's intro is still waiting. The step is kept, so A arrives before it
  // leaves; the three delays take 0.3 of the 0.6 s.
  pages.Advance();
  RunFrames(12);
  EXPECT_THAT(notes, ElementsAre("in A", "out A", "in B"));
  EXPECT_TRUE(pages.CanClose());
}

TEST_F(ElementEventsTest, APageThatIsGoneIsSkipped) {
  Give("Book", R"({"EventSequences": [)" + Noting("Advance", "@{PageIndex}") + "]}");
  const Ref<Element> book = Start("Book", {.pages = {ChildNamed("Gone"), ChildNamed("B")}});
  // The first step finds no page: Advance still runs with index 0, but no intro plays. The second
  // step has no outro to wait for and goes straight to B.
  book->Object().Require("Gone").Destroy();
  auto& pages = book->GetContext().Get<PageableController>();
  pages.Advance();
  pages.Advance();
  RunFrames(8);
  EXPECT_THAT(notes, ElementsAre("0", "in B", "1"));
  EXPECT_TRUE(pages.CanClose());
  EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("Page 0 is skipped")));
}

TEST_F(ElementTest, AnInitParamsCreatorTakesThePlaceOfTheInitData) {
  struct Awards final : ILunetInitParamsCreator {
    std::shared_ptr<EventParams> CreateEventParams() override {
      auto params = std::make_shared<EventParams>();
      params->name = "award";
      return params;
    }
  };
  Give("Card", R"({"ElementData": {"InitParamsCreator": "AwardDialog"}, "EventSequences": [)" +
                   Noting("Init", "@{Name}") + "]}");
  // Create and Start are called apart because the module has to be added in between, before Init
  // gets its parameters. If the creator were ignored, the note would be "base".
  Element& card =
      host->Create(EventAction({}, "", "Card").WithInitData(std::make_shared<InitData>(InitData{Naming("base")})));
  card.GetContext().AddModule<TestModule>([](TestModule& module) {
    module.Rebind<ILunetInitParamsCreator>().To<Awards>().ToName(InitParamsCreatorInfo::AwardDialog);
  });
  card.Start();
  EXPECT_THAT(notes, ElementsAre("award"));
}

TEST_F(ElementTest, WithoutTheModuleOfItsInitParamsCreatorAnElementTakesItsInitData) {
  Give("Card", R"({"ElementData": {"InitParamsCreator": "CollectionDialog"}, "EventSequences": [)" +
                   Noting("Init", "@{Name}") + "]}");
  // No module binds a creator under this name, so the element logs an error that names it and
  // falls back on the init data.
  Start(EventAction({}, "", "Card").WithInitData(std::make_shared<InitData>(InitData{Naming("base")})));
  EXPECT_THAT(notes, ElementsAre("base"));
  EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("CollectionDialog")));
}

TEST_F(ElementTest, TheOptimisationFillsOnlyWhatAnEventReads) {
  Give("Card", R"({"EventSequences": [)" + Noting("Open", "@{Origin}") + "]}");
  const EventAction action = EventAction({}, "", "Card").WithOrigin(EventAction({}, "", "Lobby"));
  // Before the setting is loaded, the receivers are filled in although the sequence reads only
  // Origin.
  EXPECT_TRUE(Start(action)->GetContext().Get<RootEventParamsFactory>().CreateEventParams("Open")->dooberReceivers);

  Load<ClientConfigLoader>("ClientMeta", R"({"RequiredParamOptimizationEnabled": true})");
  Context& card = Start(action)->GetContext();
  const auto params = card.Get<RootEventParamsFactory>().CreateEventParams("Open");
  EXPECT_EQ(params->origin, "Lobby");
  EXPECT_FALSE(params->dooberReceivers);

  // A further document handles the event, too.
  const auto more = std::make_shared<sequencer::EventSequences>();
  (*more)["Open"] = {};
  // Even an empty sequence for Open in a second library brings the receivers back, and it does so
  // for an element that has already started.
  card.Get<sequencer::EventSequenceLibraries>().AddEventSequenceLibrary(more, sequencer::EventSequenceSource::Campaign);
  EXPECT_TRUE(card.Get<RootEventParamsFactory>().CreateEventParams("Open")->dooberReceivers);
}

TEST_F(ElementTest, DoobersReachReceiversOfOtherContextsUntilThoseClose) {
  Give("Meter", R"({"Decorations": [{"Id": "Empty"}], "Views": [{"GameObjectName": "Jar", "InstantiatableId": "Empty"}],
    "EventSequences": [)" +
                    Noting("Arrived", "arrived") + "," + Noting("Init", "open", 0, R"(
      {"Id": "next", "Method": "RegisterAsDooberReceiver",
       "MethodParams": {"Target": "Jar", "DooberId": "Chips", "DooberReceivedEventName": "Arrived", "Offset": {"y": 5}}})") +
                    "]}");
  Give("Sender", R"({"EventSequences": [)" +
                     Noting("Init", "@DooberReceivers[Chips]", 0,
                            R"({"Id": "next", "Method": "SendDoober", "MethodParams": {"DooberId": "Chips"}})") +
                     "]}");
  auto& doobers = host->Get<DooberController>();
  // The second visit registers the same id again, which would throw if closing the first meter had
  // not released it.
  for (int visit = 0; visit < 2; ++visit) {
    const Ref<Element> meter = Start("Meter");
    // The object moves after Init has registered it, so the noted position shows that the
    // receiver's place is worked out when it is read: (10, 20, 0) plus the offset of 5 in y gives
    // (10, 25, 0).
    meter->Object().SetPosition({10, 20, 0});
    Start("Sender");
    EXPECT_THAT(TakeNotes(), ElementsAre("open", "(10.000, 25.000, 0.000)", "arrived"));
    // An id has one receiver at a time, so a second registration throws while the meter is open.
    // Once the meter is destroyed, sending throws, as there is no receiver.
    EXPECT_THROW(doobers.RegisterDooberReceiver("Chips", {stage, {}, {}}), std::logic_error);
    meter->Object().Destroy();
    EXPECT_THROW(doobers.SendDoober("Chips"), std::logic_error);
  }
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(ElementTest, OmbrantMetaJoinsGroupsAndHasNoDuplicatesAfterARestart) {
  constexpr std::string_view kMeta =
      R"({"Configs": [{"MainConfigId": "Moor", "ConfigIds": ["A", "B"]}, {"ConfigIds": ["X"]},
                                                     {"MainConfigId": "Moor", "ConfigIds": ["B", "C"]}]})";
  Load<OmbrantMeta>("OmbrantMeta", kMeta);
  // The second load must not append to the first. The two Moor groups share B, which is kept once:
  // A, B and B, C give A, B, C.
  const auto& meta = Load<OmbrantMeta>("OmbrantMeta", kMeta);
  EXPECT_THAT(meta.GetOmbrantConfigs("Moor"), ElementsAre("A", "B", "C"));
  EXPECT_THAT(meta.GetOmbrantConfigs(""), IsEmpty());
}

}  // namespace
}  // namespace velkor::ui
