// velkor-soak: see kUsage.

#include "base/exceptions.h"
#include "base/text/text.h"
#include "tests/soak/left_out/left_out.h"
#include "tests/soak/random_run/soak_run.h"
#include "tests/soak/tour/tour.h"

#include <unistd.h>

#include <csignal>

#if __has_feature(address_sanitizer)
#include <sanitizer/common_interface_defs.h>
#endif

namespace {

using namespace velkor;
using namespace velkor::soak;

// Kept by hand: a new option needs a line here and a branch in `ReadOptions`.
constexpr const char* kUsage = R"(velkor-soak [options]
A robot plays the real client against the local server, on a virtual clock. Exits with 0 if all invariants held.
  --seed N          the same seed gives the same run
  --minutes M       of virtual play
  --tour            in place of the robot's own way: visits everything that the content offers, and names what can't be
                    opened, won or had
  --leave-out       in place of the robot's own way: plays the lobby and a slot without one member of their documents
                    after the other, an eighth of them for each seed, and names those that are needed
  --content FOLDER  of the tour, in place of this checkout's. Drawings and sounds are still those of the build
  --edition NAME    partner (the default), social or regional
  --game ID         plays only this game, such as Belfry
  --faults          bad replies, outages, long frames, pauses and kills
  --impatient       taps quickly in every round, as it otherwise does in one of three
  --fail-route R    "GET inbox", for example: this route of the server fails in one way for good, from the first request
                    or a later one, and must not end play
  --routes NAME     prints the routes that may fail in that edition
  --language CODE   the device's
  --window 450x975  also checks the layout of all that is shown, in a window of that size
  --images FOLDER   saves a screenshot of each problem there
  --verbose         prints every action, request, and logged warning and error
  --plant BUG       Lock, Claim, UseAfterFree, Objects, Text, Bet, Sum, Dialog, Button, Standstill or Count: a bug that the run must report
)";

// Exit code 2 tells wrong usage from a failed run, which gives 1.
[[noreturn]] void ExplainUse() {
  std::fputs(kUsage, stderr);
  std::exit(2);
}

// For numbers that may not parse: an empty value ends the program with the usage text.
template <class T>
T Required(std::optional<T> value) {
  if (!value) ExplainUse();
  return *value;
}

// Options may come in any order, and a repeated one overwrites the earlier value. Those without a
// value must be compared before the branch that steps on to the value.
SoakOptions ReadOptions(int count, char** arguments) {
  SoakOptions options;
  for (int i = 1; i < count; ++i) {
    const std::string_view name = arguments[i];
    if (name == "--faults") {
      options.hasFaults = true;
    } else if (name == "--impatient") {
      options.isImpatient = true;
    } else if (name == "--verbose") {
      options.isVerbose = true;
    } else if (name == "--tour") {
      options.isTour = true;
    } else if (name == "--leave-out") {
      // From here on, options take a value. `i` moves to it while `name` still holds the option:
      // for "--seed 7" as the first arguments, `i` goes from 1 to 2. An option at the very end has
      // no value and leads to the usage text.
      options.leavesOut = true;
    } else if (++i == count) {
      ExplainUse();
    } else if (name == "--seed") {
      options.seed = Required(ParseInteger<uint32_t>(arguments[i]));
    } else if (name == "--minutes") {
      options.minutes = Required(ParseInteger<uint32_t>(arguments[i]));
    } else if (name == "--edition") {
      options.edition = arguments[i];
    } else if (name == "--content") {
      options.content = arguments[i];
    } else if (name == "--game") {
      options.game = arguments[i];
    } else if (name == "--routes") {
      // Answers right away and exits, so arguments after this one aren't read.
      fmt::print("{}\n", fmt::join(FaultyNetwork::DispensableRoutes(arguments[i]), "\n"));
      std::exit(0);
    } else if (name == "--fail-route") {
      options.failingRoute = arguments[i];
    } else if (name == "--language") {
      options.language = arguments[i];
    } else if (name == "--images") {
      options.images = arguments[i];
    } else if (name == "--window") {
      Screen& window = options.window.emplace();
      // Both numbers must be read: "450x975" gives 2 and passes, "450" gives 1 and doesn't.
      if (std::sscanf(arguments[i], "%dx%d", &window.width, &window.height) != 2) ExplainUse();
    } else if (name == "--plant") {
      options.plant = Read<Plant>(Json(arguments[i]));
    } else {
      ExplainUse();
    }
  }
  return options;
}

// Signal handlers and the sanitizer's callback take no argument of ours, so the run has to be
// reachable from here.
SoakRun* currentRun = nullptr;

// The pointer is taken away before printing. A second crash while printing, or a signal that
// follows the sanitizer's callback, then finds null and prints nothing.
void ReportCrash() {
  if (SoakRun* run = std::exchange(currentRun, nullptr)) run->PrintState();
}

void ReportCrashes() {
#if __has_feature(address_sanitizer)
  __sanitizer_set_death_callback(&ReportCrash);
  // The address sanitizer handles bad memory accesses itself and calls the callback above; an
  // abort is left to the handler below.
  const auto signals = {SIGABRT};
#else
  const auto signals = {SIGABRT, SIGSEGV, SIGFPE};
#endif
  for (int signal : signals) {
    std::signal(signal, [](int number) {
      ReportCrash();
      // With the default action back in place, raising the signal again ends the process by that
      // signal, so the caller sees a crash and not an ordinary exit.
      std::signal(number, SIG_DFL);
      std::raise(number);
    });
  }
}

bool Run(const SoakOptions& options) {
  SoakRun run(options);
  currentRun = &run;
  // Declared after `run` and so destroyed before it: a crash during the destruction of `run`
  // doesn't reach for a half-destroyed object.
  const Subscription forget([] { currentRun = nullptr; });
  // Real time, unlike the journal's virtual seconds, for the summary.
  const auto start = std::chrono::steady_clock::now();
  std::string failure;
  try {
    run.Play();
  } catch (const std::exception& error) {
    failure = MessageOf(error);
    run.PrintState();
    // Nobody can replace the screenshots of another user.
    std::string name = fmt::format("velkor-soak-{}-{}-{}{}{}", getuid(), options.edition, options.seed,
                                   options.hasFaults ? "-faults" : "", options.failingRoute);
    std::ranges::replace_if(name, [](char c) { return c == ' ' || c == '/' || c == '*'; }, '-');
    const auto screenshot = std::filesystem::temp_directory_path() / (name + ".png");
    run.SaveScreenshot(screenshot);
    fmt::print("Screenshot: {}\n", screenshot.string());
  }
  // Printed after a failure too, with the reason as the last line.
  run.PrintSummary(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
  if (!failure.empty()) fmt::print("FAILED: {}\n", failure);
  return failure.empty();
}

}  // namespace

// The handler around the whole body also catches what option reading, the tour and the leave-out
// plays throw, and turns it into exit code 1.
int main(int count, char** arguments) try {
  ReportCrashes();
  const SoakOptions options = ReadOptions(count, arguments);
  // Leaving out wins if both modes are asked for. Those two return a number of problems, so 0
  // means success, while `Run` returns true for it.
  const bool isFine = options.leavesOut ? PlayWithoutEachMember(options) == 0
                      : options.isTour  ? TakeTour(options) == 0
                                        : Run(options);
  return isFine ? 0 : 1;
} catch (const std::exception& error) {
  fmt::print(stderr, "velkor-soak: {}\n", MessageOf(error));
  return 1;
}
