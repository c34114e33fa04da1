/*
 * Covers how an action is worked out from presets, which responder gets it, and when listeners
 * hear of it. The preset loader turns a config into an action, and the router passes that to the
 * responder bound for its system; a binding in the element's own context goes before the host's.
 * The responders here only record actions, which the tests then inspect. The last test compares
 * actions directly and needs no host.
 */
#include "analytics/events/event_action_context.h"
#include "framework/event_manager.h"
#include "sequencer/playback/event_executor.h"
#include "sequencer/routing/action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "tests/ui/elements/element_fixture.h"

namespace velkor::ui {
namespace {

using namespace sequencer;
using enum EventActionSystem;
using testing::ElementsAre;

// The members load through the host, which the base constructor has built by then. Alias changes
// one field of Coupon, while Ping and Pong refer to each other and form a loop.
struct RoutingTest : ElementTest {
  PresetEventActionLoader& presets = Load<PresetEventActionLoader>("EventActionPresets", R"({"Presets": [
    {"PresetId": "None", "Action": {"System": "None", "ActionId": "Nothing"}},
    {"PresetId": "Coupon", "Action": {"System": "Coupon", "SystemType": "Code", "ActionId": "GIFT"}},
    {"PresetId": "Alias", "Action": {"Preset": "Coupon", "ActionId": "OTHER"}},
    {"PresetId": "Ping", "Action": {"Preset": "Pong"}}, {"PresetId": "Pong", "Action": {"Preset": "Ping"}}]})");
  IActionRouter& router = host->Get<IActionRouter>();
};

TEST_F(RoutingTest, PresetsResolveOverrideAndFallBack) {
  // Drops what was logged while the fixture loaded, so that the first case counts only its own
  // errors.
  log.Take();
  // Each case has a config, the expected System/SystemType/ActionId and the number of errors. A
  // known preset settles the system and its type, while an ActionId in the config wins: Alias
  // turns GIFT into OTHER, and the config turns that into MINE. An unknown preset falls back on
  // the config's own fields, "dialog" in lower case isn't taken as a system, and the loop ends in
  // an empty action.
  const std::tuple<std::string_view, std::string_view, size_t> cases[] = {
      {R"({"Preset": "Coupon", "System": "Game", "SystemType": "X"})", "Coupon/Code/GIFT", 0},
      {R"({"Preset": "Alias"})", "Coupon/Code/OTHER", 0},
      {R"({"Preset": "Alias", "ActionId": "MINE"})", "Coupon/Code/MINE", 0},
      {R"({"Preset": "Unknown", "System": "Dialog", "ActionId": "Shop"})", "Dialog//Shop", 1},
      {R"({"System": "dialog", "ActionId": "Shop"})", "None//Shop", 1},
      {R"({})", "None//Nothing", 0},
      {R"({"Preset": "Ping"})", "None//", 1},
  };
  for (const auto& [json, name, errors] : cases) {
    EXPECT_EQ(presets.CreateEventAction(Read<EventActionConfig>(Json::Parse(json))).GetLoggingName(), name) << json;
    EXPECT_EQ(TakeErrors().size(), errors) << json;
  }
  // Loading again replaces the presets, so Coupon is gone.
  Load<PresetEventActionLoader>("EventActionPresets", "{}");
  EXPECT_THROW(presets.GetActionFromPreset("Coupon"), ConfigException);
}

TEST_F(RoutingTest, ListenersHearOfAnActionAfterItsResponderAndOnlyIfThereIsOne) {
  std::vector<size_t> handledBefore;
  // The size is read when the signal comes: 1 means that the responder already had the action. The
  // Lunet action adds no entry, as no signal is sent for it.
  listening += host->Get<ActionStartedSignal>().AddListener(
      [&](const EventAction&) { handledBefore.push_back(responder.actions.size()); });
  router.StartAction(EventActionPreset::Coupon);
  EXPECT_FALSE(router.CanStart(EventAction(Lunet)));
  EXPECT_THAT([&] { router.StartAction(EventAction(Lunet)); },
              testing::ThrowsMessage<std::runtime_error>("responder is null for system:Lunet"));
  EXPECT_THAT(handledBefore, ElementsAre(1));
}

TEST_F(RoutingTest, ASkippedSequenceStillStartsItsActionWithTheContextsOwnResponder) {
  Give("Card",
       R"({"EventSequences": [)" +
           Noting("Go", "", 1000,
                  R"({"Id": "next", "Method": "ActionRouter", "MethodParams": {"EventAction": {"Preset": "Alias"}}})") +
           "]}");
  RecordingResponder local;
  Element& card = host->Create(EventAction(Lobby2, "Cell", "Card"));
  card.GetContext().AddModule<TestModule>(
      [&](TestModule& module) { module.Bind<IActionResponder>().To(local).ToName(Coupon); });
  card.Start();
  card.GetContext().Get<IEventExecutor>().DoEvent("Go");
  // The note would wait 1000 ms and no frame is run, so the action can come only from
  // fast-forwarding.
  card.GetContext().Get<IEventExecutor>().FastForwardEvent("Go");
  ASSERT_EQ(local.actions.size(), 1U);
  EXPECT_EQ(local.actions[0].actionId, "OTHER");
  EXPECT_EQ(local.actions[0].triggeringContext->loggingDetails.eventTriggeringOrigin, "Lobby2/Cell/Card");
  EXPECT_TRUE(responder.actions.empty());
}

TEST_F(RoutingTest, PreviousRestartsTheScreenBelowWithTheCallerAsItsOrigin) {
  struct OneStepBack final : IBackStack {
    // Hands out the action once. The second round of the loop below gets nullopt and starts
    // nothing, so the responder still has one action.
    std::optional<EventAction> PopPreviousAction() override { return std::exchange(previous, std::nullopt); }
    std::optional<EventAction> previous = EventAction(Coupon, "", "Below");
  } backStack;
  Give("Card", "{}");
  Element& card = host->Create(EventAction(Game, "", "Card"));
  card.GetContext().AddValueBinding<IBackStack>(backStack);
  card.Start();
  for (int i = 0; i < 2; ++i)
    card.GetContext().Get<IActionRouter>().StartAction(EventAction(Previous).WithIsReroutable(true));
  ASSERT_EQ(responder.actions.size(), 1U);
  EXPECT_EQ(responder.actions[0].actionId, "Below");
  EXPECT_TRUE(responder.actions[0].isReroute);
  EXPECT_EQ(responder.actions[0].Origin().actionId, "Card");
}

TEST_F(RoutingTest, GameActionsReduceTheBet) {
  int reductions = 0;
  listening += host->Get<EventManager>().reduceBetSignal.AddListener([&] { ++reductions; });
  for (const char* type : {"ReduceBet", "0", "1"}) router.StartAction(EventAction(GameActions, type));
  // All three types are accepted but two raise the signal, so at least one of the numeric ones
  // reduces the bet too.
  EXPECT_EQ(reductions, 2);
  EXPECT_ANY_THROW(router.StartAction(EventAction(GameActions, "RaiseBet")));
}

TEST(EventActionTest, OnlyParametersSetByCodeTellActionsApart) {
  const auto with = [](Json value) {
    EventAction action(Dialog, "", "Shop");
    action.actionParams["Page"] = std::move(value);
    return action;
  };
  // Values given as strings are ignored, whereas the numbers must be present on both sides and
  // equal. A different system type doesn't matter; a different ActionId does.
  EXPECT_TRUE(with("1").MatcheWithActionIdAndExtraParams(with("2")));
  EXPECT_TRUE(with(1).MatcheWithActionIdAndExtraParams(with(1).WithSystemType("LunetDialog")));
  EXPECT_FALSE(with(1).MatcheWithActionIdAndExtraParams(with(2)));
  EXPECT_FALSE(with(1).MatcheWithActionIdAndExtraParams(EventAction(Dialog, "", "Shop")));
  EXPECT_FALSE(with(1).MatcheWithActionIdAndExtraParams(with(1).WithActionId("Gift")));
}

}  // namespace
}  // namespace velkor::ui
