/*
 * Runs the choreographer against one recording feature and checks which steps it starts, in which
 * order, and what it reports. `Configure` puts a choreography into the config source, the
 * choreographer looks up the feature of each step through `FeatureServices`, and the feature notes
 * the `Start` event it was given. Time passes only when a test runs frames, so whatever is
 * recorded without them happened within the call. Mistakes in the choreography are read from the
 * captured log, and exceptions that escape a task from `errors`.
 */
#include "games/slots/features/slots_choreographer.h"

#include "base/exceptions.h"
#include "base/log/log_capture.h"
#include "engine/scene/frame_loop.h"
#include "games/core/spins/reel_spin_events.h"
#include "games/core/spins/spin_event_data.h"
#include "games/slots/features/default_feature_definitions.h"
#include "games/slots/features/i_slots_feature.h"
#include "games/slots/model/config/basic_slots_config.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>

namespace velkor::slots {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// Records its `Start` event. It takes a second for the server event "slow", and isn't due for "absent".
struct RecordingFeature final : ISlotsFeature {
  explicit RecordingFeature(CoroutineRunner& runner) : tasks(runner) {}

  bool ShouldExecute(std::string_view serverEventId) override { return serverEventId != "absent"; }
  bool IsInstant(std::string_view serverEventId, const FeatureEvents&) override { return serverEventId != "slow"; }
  TaskHandle Execute(std::string_view serverEventId, const FeatureEvents& events) override {
    // Noted before any waiting, so `started` holds the order in which steps begin, not the order
    // in which they end. Without a `Start` event nothing is noted.
    started.push_back(events.GetEvent(FeatureEventKey::Start));
    return serverEventId == "slow" ? tasks.Start(CoWait()) : TaskHandle();
  }
  static Task<> CoWait() { co_await Seconds(1); }

  // Both types lead to this one object, so their events mix in `started`. A test may add a type
  // later, since `Find` reads the set at each call.
  std::set<SlotsFeatureType> types{SlotsFeatureType::AllSymbols, SlotsFeatureType::NudgingReel};
  std::vector<std::string> started;
  TaskScope tasks;
};

/// Has the feature under its types, and no other.
struct FeatureServices final : Services {
  explicit FeatureServices(RecordingFeature& feature) : feature(feature) {}
  void* Find(const BindingKey& key) override {
    const auto isType = [&key](SlotsFeatureType type) { return key.name == type; };
    return std::ranges::any_of(feature.types, isType) ? &feature : nullptr;
  }
  void* FindOrMake(TypeKey, detail::ManageObject) override { return nullptr; }
  std::string WhyMissing(const BindingKey&) override { return {}; }

  RecordingFeature& feature;
};

struct SlotsChoreographerTest : testing::Test {
  // An empty choreography leaves every moment to its defaults. The choreographer already exists by
  // now, and gets this document and later ones through `config`.
  SlotsChoreographerTest() { Configure("{}"); }
  void Configure(std::string_view choreography) {
    // Each call sets a new document, so nothing of an earlier choreography remains.
    auto document = std::make_shared<BasicSlotsConfig>();
    ReadInto(Json::Parse(choreography), document->featuresChoreography);
    config.Set(std::move(document));
  }

  FrameLoop frames;
  std::vector<std::string> errors;
  CoroutineRunner runner{frames.Tasks(),
                         [this](const std::exception_ptr& error) { errors.push_back(MessageOf(error)); }};
  // Declared after the runner, so that the feature's tasks end before the runner goes.
  RecordingFeature feature{runner};
  FeatureServices services{feature};
  Source<BasicSlotsConfig> config;
  SlotsChoreographer choreographer{runner, services, config};
};

TEST_F(SlotsChoreographerTest, TheDefaultsRunTheRegisteredFeaturesInOneFrame) {
  // Skips the first value, `Unknown`, which `Execute` refuses with an exception, as checked below.
  for (const SlotsMoment moment : EnumValues<SlotsMoment>().subspan(1))
    EXPECT_FALSE(choreographer.Execute(moment).IsRunning());
  // Default steps of types without a binding are passed over, and none of them causes an error in
  // the runner.
  EXPECT_THAT(feature.started, ElementsAre("NudgingReelsStart", "EarlySpinStop", "SpinStart", "SpinStop", "SpinEnd"));
  EXPECT_THAT(errors, IsEmpty());
  EXPECT_THROW(choreographer.Execute(SlotsMoment::Unknown), std::invalid_argument);
}

TEST(DefaultFeatureDefinitions, EveryFeatureTypeRunsAtSomeMoment) {
  std::set<SlotsFeatureType> types;
  for (const SlotsMoment moment : EnumValues<SlotsMoment>().subspan(1)) {
    for (const std::string& id : GetDefaultFeatureDefinitionIds(moment))
      types.insert(GetDefaultFeatureDefinition(id).feature);
  }
  // The set is sorted by enum value, so it can be compared with the list of types in order. A new
  // type without a default step at any moment fails here.
  EXPECT_THAT(types, testing::ElementsAreArray(EnumValues<SlotsFeatureType>().subspan(1)));
}

TEST_F(SlotsChoreographerTest, AConfiguredMomentReplacesItsDefaultsAndEachStepWaitsForTheOneBefore) {
  // "SpinEnd" isn't defined in this document, so the step comes from the default definitions.
  // "Absent" has a valid definition, but the feature declines its server event, so "Never" isn't
  // recorded.
  Configure(R"({"FeatureDefinitionIds": {"PostWinCelebration": ["Absent", "Slow", "SpinEnd"], "PreSpinStart": []},
      "FeatureDefinitions": {
        "Absent": {"Feature": "AllSymbols", "ServerEventId": "absent", "EventSequenceIds": {"Start": "Never"}},
        "Slow": {"Feature": "AllSymbols", "ServerEventId": "slow", "EventSequenceIds": {"Start": "First"}}}})");
  EXPECT_TRUE(choreographer.IsInstant(SlotsMoment::PreSpinStart));
  EXPECT_FALSE(choreographer.IsInstant(SlotsMoment::PostWinCelebration));
  choreographer.Execute(SlotsMoment::PreSpinStart);
  const TaskHandle moment = choreographer.Execute(SlotsMoment::PostWinCelebration);
  // Nine frames make 0.9 seconds, so "Slow" still waits for its full second and "SpinEnd" may not
  // have begun.
  for (int frame = 0; frame < 9; ++frame) frames.Run(0.1);
  EXPECT_THAT(feature.started, ElementsAre("First"));
  // Two frames, because ten times 0.1 can add up to slightly less than 1 in floating point.
  for (int frame = 0; frame < 2; ++frame) frames.Run(0.1);
  EXPECT_THAT(feature.started, ElementsAre("First", "SpinEnd"));
  EXPECT_EQ(moment.Outcome(), TaskOutcome::Finished);
}

TEST_F(SlotsChoreographerTest, WhatAnEventLacksToBePresentedIsNamed) {
  const games::ReelSpinEvents events(
      {games::ConnectSymbolsEventData(), games::NudgingReelsSpinEventData(), games::QuestSpinEventData()});
  // `FeatureServices` has nothing for ConnectSymbol, so this line comes back at each check,
  // whatever the choreography. The quest event is named in neither check.
  const auto binding = testing::HasSubstr("'ConnectSymbol' isn't presented: it lacks a binding");
  LogCapture log;
  const auto takeErrors = [&] {
    std::vector<std::string> texts;
    for (const LogCapture::Line& line : log.Take()) texts.push_back(line.text);
    return texts;
  };
  choreographer.CheckFeaturesOf(events);
  EXPECT_THAT(takeErrors(), ElementsAre(binding));
  // Replaces the moment that holds NudgingReel's default step. Ids are case-sensitive, so the
  // lower-case one doesn't bring the step back, and the event now lacks a step although its
  // feature is bound.
  Configure(R"({"FeatureDefinitionIds": {"PreWinCelebration": ["nudgingreel"]}})");
  choreographer.CheckFeaturesOf(events);
  EXPECT_THAT(takeErrors(), ElementsAre(binding, testing::HasSubstr("'NudgingReel' isn't presented: it lacks a step")));
}

TEST_F(SlotsChoreographerTest, CountersMayBePresentedInBatchesAlone) {
  // With the type bound, only the choice of step can decide whether the counter counts as
  // presented.
  feature.types.insert(SlotsFeatureType::VelkorCounter);
  LogCapture log;
  for (const auto& [step, isPresented] : {std::pair("BatchedVelkorCounter", true), {"SpinEnd", false}}) {
    // The doubled braces are `fmt` escapes for single ones in the JSON.
    Configure(fmt::format(R"({{"FeatureDefinitionIds": {{"PostWinCelebration": ["{}"]}}}})", step));
    choreographer.CheckFeaturesOf(games::ReelSpinEvents({games::VelkorCounterEventData()}));
    EXPECT_EQ(log.Take().empty(), isPresented) << step;
  }
}

TEST_F(SlotsChoreographerTest, AMistakeCostsOneStepAndIsNamed) {
  LogCapture log;
  const std::pair<const char*, const char*> kCases[] = {
      {"spinstop", "Default step for id 'spinstop' not defined!"},
      {"Typeless", "Could not create unknown SlotsFeature!"},
      {"SpinStop", "'AllSymbols' requires event with key 'Start'."},  // the default's events aren't merged in
  };
  // Each faulty step stands before "SpinEnd", which must still run. "spinstop" fails for its case
  // alone, since "SpinStop" is defined.
  for (const auto& [id, message] : kCases) {
    Configure(fmt::format(R"({{"FeatureDefinitionIds": {{"Intro": ["{}", "SpinEnd"]}},
        "FeatureDefinitions": {{"Typeless": {{}}, "SpinStop": {{"Feature": "AllSymbols"}}}}}})",
                          id));
    EXPECT_TRUE(choreographer.IsInstant(SlotsMoment::Intro));
    choreographer.Execute(SlotsMoment::Intro);
    // Taken after both `IsInstant` and `Execute`, so the two together log the mistake just once.
    EXPECT_THAT(log.Take(), ElementsAre(testing::Field(&LogCapture::Line::text, testing::HasSubstr(message))));
    // The exchange empties the record for the next case.
    EXPECT_THAT(std::exchange(feature.started, {}), ElementsAre("SpinEnd")) << "the others come all the same";
  }
}

}  // namespace
}  // namespace velkor::slots
