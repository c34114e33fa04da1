/*
 * Races a task against a timer: two helper coroutines share one answer, and the first to finish
 * gives it and lets the caller go on.
 */
#include "base/async/wait_at_most.h"

#include "base/async/answer.h"

namespace velkor {

namespace {

template <class Wait>
Task<> CoGiveAfter(Wait wait, Answer<>::GiverOf give) {
  co_await std::move(wait);
  give();
}

}  // namespace

Task<> CoWaitAtMost(CoroutineRunner& runner, TaskHandle task, double seconds) {
  Answer<> ended;
  TaskScope waits(runner);
  waits.Start(CoGiveAfter(std::move(task), ended.Giver()));
  waits.Start(CoGiveAfter(RealSeconds(seconds), ended.Giver()));
  co_await ended;
}

}  // namespace velkor
