/*
 * Dispatches values through signals and compares what the listeners heard, in order. A dispatch
 * calls the lasting listeners first and the one-shot ones after them, and many tests change the
 * signal from within a listener: they add, end, throw, dispatch again or destroy it. A latched
 * signal also calls a new listener at once with the kept value. A listener lives as long as its
 * `Subscription`, so the tests store those even where they never use them again.
 */
#include "base/async/signal.h"

#include "base/log/log_capture.h"

#include <gmock/gmock.h>

namespace velkor {
namespace {

using testing::ElementsAre;

/// Listeners write their name and the value that they heard.
struct SignalTest : testing::Test {
  std::vector<std::string> heard;
  // Destroyed after `signal`, so a subscription must be able to end when its signal has already
  // gone.
  Subscriptions subscriptions;
  // Held by pointer so that a test can destroy it or give it away.
  std::unique_ptr<Signal<int>> signal = std::make_unique<Signal<int>>();

  auto Hear(std::string name) {
    return [this, name](int value) { heard.push_back(fmt::format("{}{}", name, value)); };
  }
  std::vector<std::string> Dispatch(int value) {
    signal->Dispatch(value);
    // Empties `heard`, so each expectation sees just its own dispatch.
    return std::exchange(heard, {});
  }
};

TEST_F(SignalTest, ListenersHearInOrderAndOneShotOnesLast) {
  subscriptions += signal->AddOnce(Hear("once"));
  subscriptions += signal->AddListener(Hear("a"));
  Subscription b = signal->AddListener(Hear("b"));
  EXPECT_THAT(Dispatch(1), ElementsAre("a1", "b1", "once1"));
  b.End();
  EXPECT_THAT(Dispatch(2), ElementsAre("a2"));
}

TEST_F(SignalTest, AnEndedListenerIsNotCalledInTheSameDispatch) {
  // Declared ahead because the first listener ends all three, including itself while it runs.
  Subscription self, later, once;
  self = signal->AddListener([&](int) {
    heard.push_back("self");
    self.End();
    later.End();
    once.End();
  });
  later = signal->AddListener(Hear("later"));
  subscriptions += signal->AddListener(Hear("other"));
  once = signal->AddOnce(Hear("once"));
  EXPECT_THAT(Dispatch(1), ElementsAre("self", "other1"));
  EXPECT_THAT(Dispatch(2), ElementsAre("other2"));
}

TEST_F(SignalTest, ListenersAddedInADispatchWaitForTheNext) {
  // The listener that adds is itself a one-shot one, so both phases of this dispatch have already
  // chosen whom to call.
  subscriptions += signal->AddOnce([this](int) {
    subscriptions += signal->AddListener(Hear("new"));
    subscriptions += signal->AddOnce(Hear("new once"));
  });
  EXPECT_THAT(Dispatch(1), ElementsAre());
  EXPECT_THAT(Dispatch(2), ElementsAre("new2", "new once2"));
  EXPECT_THAT(Dispatch(3), ElementsAre("new3"));
}

TEST_F(SignalTest, AOneShotListenerAddedByAnotherListenerHearsTheSameDispatch) {
  // One-shot listeners are picked after the lasting ones have run, so this one is still in time.
  // Each dispatch adds another, hence `once2`.
  subscriptions += signal->AddListener([this](int) { subscriptions += signal->AddOnce(Hear("once")); });
  EXPECT_THAT(Dispatch(1), ElementsAre("once1"));
  EXPECT_THAT(Dispatch(2), ElementsAre("once2"));
}

TEST_F(SignalTest, AnInnerDispatchRunsCompletelyFirst) {
  subscriptions += signal->AddListener([this](int value) {
    if (value == 1) signal->Dispatch(2);
  });
  subscriptions += signal->AddListener(Hear("a"));
  subscriptions += signal->AddOnce(Hear("once"));
  // The inner dispatch uses up the one-shot listener with 2, so nothing is left of it when the
  // outer one goes on with 1.
  EXPECT_THAT(Dispatch(1), ElementsAre("a2", "once2", "a1"));
}

TEST_F(SignalTest, AListenerThatThrowsIsLoggedAndTheOthersGoOn) {
  LogCapture log;
  subscriptions += signal->AddListener([](int) { throw std::runtime_error("no card"); });
  subscriptions += signal->AddListener(Hear("a"));
  subscriptions += signal->AddOnce([](int) { throw std::runtime_error("no deck"); });
  subscriptions += signal->AddOnce(Hear("once"));
  EXPECT_THAT(Dispatch(1), ElementsAre("a1", "once1"));
  EXPECT_EQ(log.Take().size(), 2u);
}

/// Dispatches its own member, which goes with it.
struct Owner {
  std::string name = "a text that is not stored within the string";
  Signal<std::string> changed;
  void Change() { changed.Dispatch(name); }
};

TEST_F(SignalTest, AListenerMayDestroyTheSignalsOwner) {
  // Covers both phases, since either kind of listener may be the one that destroys the owner.
  for (const bool isOneShot : {false, true}) {
    auto owner = std::make_unique<Owner>();
    const std::string name = owner->name;
    const auto end = [&](const std::string& value) {
      // Destroys the signal in the middle of its dispatch, and with it the string that was
      // dispatched. `value` must still be readable on the next line, and the listeners after this
      // one must not be called.
      owner.reset();
      heard.push_back(value);
    };
    const auto hear = [&](const std::string&) { heard.push_back("too late"); };
    subscriptions += isOneShot ? owner->changed.AddOnce(end) : owner->changed.AddListener(end);
    subscriptions += isOneShot ? owner->changed.AddOnce(hear) : owner->changed.AddListener(hear);
    subscriptions += owner->changed.AddOnce(hear);
    owner->Change();
    EXPECT_THAT(std::exchange(heard, {}), ElementsAre(name));
  }
}

TEST_F(SignalTest, AListenerMayOwnItsSignal) {
  std::shared_ptr<Signal<int>> owned = std::move(signal);
  // The signal holds the listener and the listener holds the signal. Ending the subscription frees
  // the listener and thereby the signal, while `End` is still running.
  Subscription listening = owned->AddListener([owned](int) {});
  owned.reset();
  listening.End();
}

TEST_F(SignalTest, ALatchedSignalCallsNewListenersAtOnce) {
  subscriptions += signal->AddListener(Hear("before"));
  // Latching doesn't call those who already listen: `before` hears nothing until the next
  // dispatch.
  signal->StartAutoDispatching(5);
  subscriptions += signal->AddListener(Hear("a"));
  subscriptions += signal->AddOnce(Hear("once"));
  EXPECT_THAT(std::exchange(heard, {}), ElementsAre("a5", "once5"));
  // A one-shot listener that was called at once still gets the next dispatch as well, hence both
  // `once5` and `once7`. The dispatch leaves the kept value alone, so `late` hears 5, not 7.
  EXPECT_THAT(Dispatch(7), ElementsAre("before7", "a7", "once7"));
  subscriptions += signal->AddOnce(Hear("late"));
  signal->StopAutoDispatching();
  subscriptions += signal->AddOnce(Hear("later"));
  EXPECT_THAT(std::exchange(heard, {}), ElementsAre("late5"));
}

TEST_F(SignalTest, AListenerMayPublishTheNextState) {
  // Publishing 1 leads to 2 and then 3 within the first call. The value kept at the end must be
  // the innermost one, 3, even though the outer calls return later.
  subscriptions += signal->AddListener([this](int value) {
    if (value < 3) signal->Publish(value + 1);
  });
  signal->Publish(1);
  subscriptions += signal->AddListener(Hear("late"));
  EXPECT_THAT(heard, ElementsAre("late3"));
}

TEST_F(SignalTest, WithoutValuesALatchedSignalForgetsOneShotListeners) {
  Signal<> ready;
  ready.StartAutoDispatching();
  int calls = 0;
  subscriptions += ready.AddOnce([&] { ++calls; });
  ready.Dispatch();
  // Unlike a signal with a value, this one drops a one-shot listener once it was called at once.
  EXPECT_EQ(calls, 1);
}

TEST_F(SignalTest, ALatchedSignalMayGoWhileItCallsANewListener) {
  signal->StartAutoDispatching(5);
  subscriptions += signal->AddListener([this](int value) {
    // The signal goes while its own `AddListener` is still running.
    signal.reset();
    heard.push_back(fmt::format("{}", value));
  });
  EXPECT_THAT(heard, ElementsAre("5"));
}

TEST_F(SignalTest, WhatHasHappenedCallsEveryListenerOnce) {
  AutoDispatchingSignal<int> built(3);
  // The subscription is empty, as nothing is left to end.
  EXPECT_FALSE(built.AddListener(Hear("a")));
  EXPECT_FALSE(built.AddOnce(Hear("b")));
  EXPECT_THAT(heard, ElementsAre("a3", "b3"));
}

Task<> CoWait(double seconds) { co_await Seconds(seconds); }

TEST_F(SignalTest, ADispatchCanWaitForTheListenersTasks) {
  FrameClock clock;
  TaskLoop loop(clock);
  CoroutineRunner runner(loop, nullptr);
  CoroutineSignal<double> opening(runner);
  // Without listeners there is nothing to wait for, so the handle is empty.
  EXPECT_FALSE(opening.Dispatch(1));

  LogCapture log;
  subscriptions += opening.AddListener([&](double seconds) { return runner.Start(CoWait(seconds)); });
  // A listener that throws, like one that returns an empty handle, must not hold up or break the
  // wait.
  subscriptions += opening.AddListener([](double) -> TaskHandle { throw std::runtime_error("no screen"); });
  subscriptions += opening.AddListener([&](double seconds) { return runner.Start(CoWait(3 * seconds)); });
  subscriptions += opening.AddListener([](double) { return TaskHandle(); });
  const TaskHandle all = opening.Dispatch(0.1);
  // The waits take 0.1 and 0.3 seconds. The frames reach 0.11, 0.22 and 0.33, so the whole ends in
  // the third.
  for (const bool isRunning : {true, true, false}) {
    clock.Advance(0.11);
    loop.Run();
    EXPECT_EQ(all.IsRunning(), isRunning);
  }
}

TEST(SubscriptionTest, EndsOnceInReverseOrder) {
  LogCapture log;
  std::vector<int> ended;
  Subscriptions all;
  all += Subscription([&] { ended.push_back(1); });
  all += Subscription([] { throw std::runtime_error("no lock"); });
  all += Subscription([&] { ended.push_back(3); });
  Subscriptions moved;
  moved += Subscription([&] { ended.push_back(0); });
  // Ends what `moved` held before, hence the leading 0. `Clear` then goes from last to first and
  // carries on past the one that throws; a second `Clear` finds nothing.
  moved = std::move(all);
  moved.Clear();
  moved.Clear();
  EXPECT_THAT(ended, ElementsAre(0, 3, 1));
  EXPECT_EQ(log.Take().size(), 1u);
}

}  // namespace
}  // namespace velkor
