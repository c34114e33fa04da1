/*
 * Plays events by name through an executor and checks the notes they leave. The executor tests
 * fill the libraries with sequences whose single item notes a text, raise events, move the
 * simulated time forward and read the notes. TakeNotes empties the list, so a later check sees
 * just what was added since. The last test leaves the executor aside and tracks plain tasks by id.
 */
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/coroutine_with_id_tracker.h"
#include "sequencer/playback/event_sequence_executor.h"
#include "sequencer/playback/runnable_event_sequence.h"
#include "tests/sequencer/sequencer_fixture.h"

namespace velkor::sequencer {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

enum class ReelEvent { Land, Stop };
ENUM_NAMES(ReelEvent, Land, Stop)

struct CardParams final : ICommonEventParamsFactory {
  std::shared_ptr<EventParams> CreateEventParams() override {
    auto params = std::make_shared<EventParams>();
    params->symbol = "K";
    return params;
  }
};

struct Switch final : IReadyVerifier {
  bool IsReady() const override { return isReady; }
  bool isReady = true;
};

class EventExecutorTest : public SequencerTest {
 protected:
  /// A library with one event, which notes the text after so many milliseconds.
  void AddLibrary(std::string_view event, std::string_view text, int delay = 0) {
    // Each call makes a library of its own, so adding the same event twice gives it two sequences
    // instead of replacing the first.
    auto sequences = std::make_shared<EventSequences>();
    EventSequence& sequence = (*sequences)[event];
    sequence.rootItem = "a";
    sequence.items["a"].delayMS = delay;
    sequence.items["a"].method = "Note";
    sequence.items["a"].methodParams = MethodParams(Json::Object({{"Text", text}}));
    libraries.AddEventSequenceLibrary(sequences, EventSequenceSource::Events);
  }

  EventSequenceLibraries libraries;
  CardParams factory;
  Switch ready;
  // Must stay below the members it is built from, since members are constructed in the order of
  // their declaration.
  EventSequenceExecutor own{context->Runner(), sequencer, libraries, factory, &ready};
  IEventExecutor& executor = own;
};

TEST_F(EventExecutorTest, SequencesOfSeveralLibrariesFollowOneAnother) {
  AddLibrary("Land", "first", 100);
  AddLibrary("Land", "@Symbol");
  // No parameters are passed here, so the factory makes them, and its symbol K is what "@Symbol"
  // in the second library turns into.
  const TaskHandle landing = executor.DoEvent(ReelEvent::Land);
  EXPECT_TRUE(landing.IsRunning());
  EXPECT_THAT(TakeNotes(), IsEmpty());
  frames.RunFor(0.15);
  EXPECT_THAT(TakeNotes(), ElementsAre("first", "K"));
  EXPECT_FALSE(landing.IsRunning());
  EXPECT_FALSE(executor.IsInstant("Land", Params()));
  executor.DoEventInstantly("Land", factory.CreateEventParams());
  EXPECT_THAT(TakeNotes(), ElementsAre("first", "K"));
}

TEST_F(EventExecutorTest, NothingHappensBeforeTheFeatureIsReady) {
  AddLibrary("Land", "land");
  ready.isReady = false;
  // An event raised while the verifier says no gives an empty handle, yet HasEvent below still
  // answers from the libraries.
  EXPECT_FALSE(executor.DoEvent("Land"));
  executor.DoEventInstantly("Land", Params());
  EXPECT_THAT(TakeNotes(), IsEmpty());
  EXPECT_TRUE(executor.HasEvent("Land"));
  EXPECT_FALSE(executor.HasEvent("Land", EventSequenceSource::Saga));
}

TEST_F(EventExecutorTest, AListOfEventsWaitsForEach) {
  AddLibrary("Land", "land", 100);
  AddLibrary("Stop", "stop");
  RunnableEventSequence list(executor);
  list.Add("Unknown", Params());
  EXPECT_TRUE(list.IsInstant());
  list.AddGrouped(ReelEvent::Land, {Params(), Params()});
  bool hasLanded = false, sawLanding = false;
  // The callback has to wait for its turn. The two landings take 100 ms each, one after the other:
  // at 0.15 s one has ended and hasLanded is set, at about 0.2 s the second ends, and only then
  // are the parameters for Stop made.
  list.AddGrouped(ReelEvent::Stop, [&] {
    sawLanding = hasLanded;
    return std::vector{Params()};
  });
  EXPECT_FALSE(list.IsInstant());
  const TaskHandle all = list.Execute(context->Runner());
  frames.RunFor(0.15);
  EXPECT_THAT(TakeNotes(), ElementsAre("land"));
  hasLanded = true;
  frames.RunFor(0.1);
  EXPECT_THAT(TakeNotes(), ElementsAre("land", "stop"));
  EXPECT_TRUE(sawLanding) << "the parameters are made too early";
  EXPECT_FALSE(all.IsRunning());
}

Task<> CoSleep(double seconds) { co_await Seconds(seconds); }

TEST_F(SequencerTest, ATaskIsStoppedByTheNextOfItsId) {
  CoroutineRunner& runner = context->Runner();
  CoroutineWithIdTracker tasks(runner);
  const TaskHandle first = runner.Start(CoSleep(1));
  const TaskHandle second = runner.Start(CoSleep(0.1));
  tasks.Add("Spin", first);
  tasks.Add("Spin", second);
  EXPECT_EQ(first.Outcome(), TaskOutcome::Stopped);
  // An id without a task does not hold up the waiter, which ends with the 0.1 s sleep of the
  // second task.
  const TaskHandle waiter = tasks.WaitFor({"Spin", "Unknown"});
  frames.RunFor(0.15);
  EXPECT_FALSE(waiter.IsRunning());
  EXPECT_FALSE(tasks.WaitFor({"Spin"}));
}

}  // namespace
}  // namespace velkor::sequencer
