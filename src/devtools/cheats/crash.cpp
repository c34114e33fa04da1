/*
 * Provokes failures on purpose: exceptions from a plain call and from a coroutine, growing memory
 * use and a blocked thread.
 */
#include "devtools/cheats/crash.h"

#include "base/async/task_loop.h"
#include "base/log/static_logger.h"

#include <thread>

namespace velkor::devtools {

void Crash::ThrowException() {
  QvLog::LogError("Forcing Android Hard Crash");
  throw std::runtime_error("!!!--- FORCED ANDROID CRASH ---!!!");
}

Task<> Crash::CoThrowException() {
  // Suspends first, so the exception leaves the resumed task and not the call that started it.
  co_await NextFrame();
  QvLog::LogError("Forcing Coroutine Exception");
  throw std::runtime_error("!!!--- Coroutine Exception ---!!!");
}

void Crash::ThrowMemException() {
  Image image(1024, 1024);
  std::ranges::fill(image.Bytes(), 0xFF);  // untouched pages would take no memory
  textures_.emplace_back(new Texture(std::move(image)));
}

void Crash::InfiniteLoop(int seconds) { std::this_thread::sleep_for(std::chrono::seconds(seconds)); }

}  // namespace velkor::devtools
