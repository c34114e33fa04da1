#include "client/boot_times.h"

#include "base/files.h"
#include "base/text/text.h"
#include "framework/loading_progress.h"

#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <optional>
#include <utility>

namespace velkor {
namespace {

/// When the process was made, by the device's uptime and to a hundredth of a second; now where the system doesn't tell.
TimeSpan ProcessBegin(const DeviceClock& clock) {
  constexpr size_t kStartTime = 19;  // of the fields behind the program's name
  const std::optional<std::string> stat = ReadFile("/proc/self/stat");
  if (!stat) return clock.Uptime();
  const auto fields = Split(std::string_view(*stat).substr(stat->rfind(')') + 2), ' ');
  const auto ticks = fields.size() > kStartTime ? ParseInteger<int64_t>(fields[kStartTime]) : std::nullopt;
  if (!ticks) return clock.Uptime();
  return std::chrono::duration_cast<TimeSpan>(std::chrono::seconds(*ticks)) / sysconf(_SC_CLK_TCK);
}

double Milliseconds(TimeSpan span) { return std::chrono::duration<double, std::milli>(span).count(); }

}  // namespace

BootTimes::BootTimes(LoadingProgressModel& progress) : begin_(ProcessBegin(clock_)), entered_(begin_) {
  stages_ = progress.StageSignal().AddListener(
      [this](BootstrapProgressState stage, float) { Enter(std::string(EnumName(stage))); });
}

void BootTimes::Enter(std::string stage) {
  const TimeSpan now = clock_.Uptime();
  times_[stage_] += now - std::exchange(entered_, now);
  stage_ = std::move(stage);
}

void BootTimes::Print() {
  Enter("");
  for (const auto& [stage, time] : times_) fmt::print("{:8.1f} ms  {}\n", Milliseconds(time), stage);
  fmt::print("{:8.1f} ms  from the start of the process to the home screen\n", Milliseconds(entered_ - begin_));
  std::fflush(stdout);
}

}  // namespace velkor
