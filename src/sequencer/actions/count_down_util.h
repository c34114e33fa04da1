#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "base/time/date_time.h"
#include "engine/scene/ref.h"
#include "sequencer/forward.h"

#include <functional>
#include <utility>
#include <vector>

namespace velkor::sequencer {

/// Lets texts count down in hours, minutes and seconds of real time.
class CountDownUtil {
 public:
  INJECT(CountDownUtil(CoroutineRunner& runner));

  /// Stops when the text is destroyed or gets another count-down. The callback is called after the last 00:00:00.
  TaskHandle CountDownToZero(Text& text, TimeSpan timeLeft, std::function<void()> callback = {});

 private:
  CoroutineRunner& runner_;
  std::vector<std::pair<Ref<Text>, TaskHandle>> running_;
};

}  // namespace velkor::sequencer
