// crash_reports.py loads this into a game. It takes over the pause between two frames, and in the 300th the game
// crashes in the way that CRASH names.

#include <sys/resource.h>

#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <forward_list>
#include <stdexcept>
#include <string>
#include <thread>

namespace crash {

int* volatile nothing = nullptr;

void WriteToNothing() { *nothing = 1; }

int Overflow(int depth) {
  volatile char used[1000];
  used[depth % 1000] = 1;
  return Overflow(depth + 1) + used[0];
}

void Throw() { throw std::runtime_error("thrown for anna@example.org to nobody"); }

void FillMemory() {
  const rlimit limit = {256 << 20, 256 << 20};
  setrlimit(RLIMIT_DATA, &limit);
  for (std::forward_list<std::string> all;;) all.emplace_front(1000, 'x');
}

void Crash(const std::string& kind) {
  if (kind == "signal") WriteToNothing();
  if (kind == "signal in a thread") std::thread(WriteToNothing).join();
  if (kind == "overflow") Overflow(0);
  if (kind == "error") Throw();
  if (kind == "error in a thread") std::thread(Throw).join();
  if (kind == "memory") FillMemory();
  if (kind == "endless loop") std::fputs("endless loop\n", stderr);
  while (kind == "endless loop") {
  }
}

}  // namespace crash

/// Opening a window begins with this, so a game with a window crashes at its start.
extern "C" int SDL_InitSubSystem(unsigned) {
  crash::WriteToNothing();
  return 0;
}

extern "C" int nanosleep(const timespec* time, timespec* left) {
  static int frame = 0;
  if (const char* kind = std::getenv("CRASH"); kind && ++frame == 300) crash::Crash(kind);
  return clock_nanosleep(CLOCK_MONOTONIC, 0, time, left) ? -1 : 0;
}
