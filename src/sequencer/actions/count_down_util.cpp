/*
 * Writes the time left into a text once per second of real time. CountDownToZero ends a count-down
 * that the text already has, starts a new coroutine and remembers its handle for the next call.
 */
#include "sequencer/actions/count_down_util.h"

#include "engine/text/text.h"

#include <algorithm>
#include <cmath>

namespace velkor::sequencer {

namespace {

Task<> CoCountDown(const FrameClock& clock, Ref<Text> text, TimeSpan timeLeft, std::function<void()> callback) {
  const double start = clock.RealTime();
  while (text) {
    // The small addition makes a wake-up that comes slightly early, say at 2.9995 s, count as
    // second 3.
    const double elapsed = clock.RealTime() - start, second = std::floor(elapsed + 1e-3);
    const TimeSpan left = timeLeft - FromSeconds(second);
    // From 2 s, the text shows 2, 1, 0, then 0 once more at -1, and the loop ends at -2.
    if (left < std::chrono::seconds(-1)) break;
    text->SetText(ToCountdownText(std::max(left, TimeSpan(0))));
    co_await RealSeconds(second + 1 - elapsed);
  }
  if (text && callback) callback();
}

}  // namespace

CountDownUtil::CountDownUtil(CoroutineRunner& runner) : runner_(runner) {}

TaskHandle CountDownUtil::CountDownToZero(Text& text, TimeSpan timeLeft, std::function<void()> callback) {
  std::erase_if(running_, [&text](const auto& entry) {
    if (entry.first.Get() == &text) entry.second.Stop();
    // Finished count-downs of other texts are dropped here too, which keeps the list short.
    return !entry.second.IsRunning();
  });
  TaskHandle task = runner_.Start(CoCountDown(runner_.Loop().Clock(), text, timeLeft, std::move(callback)));
  running_.emplace_back(text, task);
  return task;
}

}  // namespace velkor::sequencer
