// velkor: see kUsage.

#include "base/async/workers.h"
#include "base/exceptions.h"
#include "base/files.h"
#include "base/log/console_level.h"
#include "base/log/log.h"
#include "base/text/text.h"
#include "base/time/device_clock.h"
#include "client/boot_times.h"
#include "client/call_without_handlers.h"
#include "client/crash_reporter.h"
#include "client/crash_sender.h"
#include "client/large_pages.h"
#include "client/release.h"
#include "config/localizer.h"
#include "devtools/automation/automation_server.h"
#include "devtools/devtools_feature.h"
#include "devtools/scene_loader/scene_loader_bootstrap.h"
#include "devtools/testers/ombr_tester.h"
#include "devtools/testers/zinth_tester.h"
#include "engine/content.h"
#include "engine/draw/graphics.h"
#include "framework/context.h"
#include "framework/event_manager.h"
#include "framework/loading_progress.h"
#include "onboarding/onboarding_feature.h"
#include "platform/native_bridge.h"
#include "startup/engine.h"
#include "startup/program.h"

#include <csignal>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <optional>
#include <string>
#include <string_view>

namespace {

using namespace velkor;
using namespace velkor::startup;

constexpr const char* kUsage = R"(velkor [options]
The game.

  --edition NAME       partner (the default), social or regional; each has its own profile
  --headless           without a window
  --profile DIR        keeps the player's account and settings there
  --server URL         plays on that game server
  --language CODE      en, de, ja, zh-Hant or zh-Hans; the game remembers it
  --deeplink URL       opens that link's target after the lobby, such as "deeplink=Game&actionid=LanternMoor"
  --automation PORT    lets others drive this run, as docs/automation.md says; 0 takes a free port
  --test-game ID       boots straight into that game; the back button reloads it
  --test-dialog FILE   shows only that element dialog, without a server; other documents come from the same folder
  --scenes             shows the scene picker
  --quit-at-home       ends in the lobby and prints how long each stage took; fails if it isn't reached in 60 s.
                       It skips the age gate, the terms and the tutorial, and records no answer
  --verbose            prints the whole log, not only warnings and errors
  --version            prints the version and the commit
)";

constexpr double kSecondsToReachHome = 60;

struct Options {
  bool isHeadless = false, quitsAtHome = false, picksScene = false;
  std::string edition{kDefaultEdition}, profile, server, language, deeplink, testGame;
  std::filesystem::path testDialog;
  // Empty means no automation, so that 0 can stand for a free port.
  std::optional<uint16_t> automationPort;
};

// What the handlers tell the running program: 0 as long as there was no signal, else its number.
// `Run` looks at it once a frame, as a handler itself mustn't save or log.
volatile std::sig_atomic_t endingSignal = 0;

/// Lets the game save and end. If it hangs, the next signal ends it at once. Some senders, such as `timeout`, send each
/// signal twice in a row.
void EndOrKill(int signal) {
  static TimeSpan first;
  const TimeSpan now = DeviceClock().Uptime();
  // SIGINT and SIGTERM share this moment, so one of them a second after the other ends the
  // program, too.
  if (first == TimeSpan()) first = now;
  // With signals at 5.00, 5.02 and 6.00 s the second is 20 ms after the first and only noted
  // again, while the third is a second late and gets the default action, which ends the process.
  if (now - first > std::chrono::milliseconds(100)) {
    std::signal(signal, SIG_DFL);
    raise(signal);
  }
  endingSignal = signal;
}

// Ends with 2, where `main` returns 1 for errors of the run.
[[noreturn]] void ExplainUse() {
  std::fputs(kUsage, stderr);
  std::exit(2);
}

// Flags without a value are compared first. Any other name moves `i` on to its value before it is
// looked at, so an option at the end without one explains the use. With `--edition social` `i`
// goes from 1 to 2 here, and the loop moves it to 3.
Options ReadOptions(int count, char** arguments) {
  Options options;
  // Set before the loop, so that `--verbose` can lower it again.
  SetConsoleLevel(LogLevel::Warn);
  for (int i = 1; i < count; ++i) {
    const std::string_view name = arguments[i];
    if (name == "--headless") {
      options.isHeadless = true;
    } else if (name == "--quit-at-home") {
      options.quitsAtHome = true;
    } else if (name == "--scenes") {
      options.picksScene = true;
    } else if (name == "--verbose") {
      SetConsoleLevel(LogLevel::Trace);
      for (const std::string_view logger : kLoggerNames) Logger::Get(logger).SetLevel(LogLevel::Trace);
    } else if (name == "--version") {
      fmt::print("velkor {}\n", ReleaseName());
      std::exit(0);
    } else if (++i == count) {
      ExplainUse();
    } else if (name == "--edition") {
      options.edition = arguments[i];
    } else if (name == "--profile") {
      options.profile = arguments[i];
    } else if (name == "--server") {
      options.server = arguments[i];
      if (!options.server.ends_with('/')) options.server += '/';
    } else if (name == "--language") {
      options.language = arguments[i];
    } else if (name == "--deeplink") {
      options.deeplink = arguments[i];
    } else if (name == "--test-game") {
      options.testGame = arguments[i];
    } else if (name == "--test-dialog") {
      // A bare file name has no parent path, and `Run` needs the folder for the other documents.
      options.testDialog = std::filesystem::absolute(arguments[i]);
    } else if (name == "--automation") {
      options.automationPort = ParseInteger<uint16_t>(arguments[i]);
      if (!options.automationPort) ExplainUse();
    } else {
      ExplainUse();
    }
  }
  // These need the program's services, which only a scene starts.
  if (options.picksScene && (options.quitsAtHome || !options.language.empty() || !options.deeplink.empty()))
    ExplainUse();
  LoadEdition(ContentFolder(), options.edition);  // refuses an unknown one before a window opens
  // Only after the loop, as the folder depends on the edition, which may come after other options.
  if (options.profile.empty()) options.profile = DataFolder(options.edition);
  return options;
}

void HandleSignals() {
  // A connection that the other side has closed is an error of that connection, not the program's end.
  std::signal(SIGPIPE, SIG_IGN);
  for (int signal : {SIGINT, SIGTERM}) std::signal(signal, &EndOrKill);
  // A suspended program gets this when its terminal closes. `nohup` ignores it.
  const auto end = [](int signal) { endingSignal = signal; };
  // `signal` returns the earlier handler, which shows whether the signal was ignored at the start;
  // if so, that is restored.
  if (std::signal(SIGHUP, end) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
}

// Builds the program from the ground up, runs its frames until something quits, and takes it down
// in reverse: testers and automation go before the program, that before the engine, then the
// window and last the workers. An object that uses another must therefore be declared after it.
// The sending of old reports comes before the workers, since a forked child has only the thread
// that called `fork`.
void Run(const Options& options) {
  std::signal(SIGALRM, SIG_DFL);  // for `alarm`, which ends crash reports that hang; some launchers ignore it
  SendReportOfFailedStart(options.profile, options.edition, options.server);
  if (!options.isHeadless) UseLargePages();
  // From here on age 0 means this run's report, so the sending of the last one had to come first.
  ReportCrashes(options.profile, options.edition);
  Logger::Get("STARTUP").Info("velkor {}, edition {}", ReleaseName(), options.edition);
  Workers workers;
  const std::unique_ptr<Graphics> window = options.isHeadless ? nullptr : OpenWindow({});
  if (window) NameGraphicsInCrashReports(window->DriverName());
  Engine engine(workers, window.get());
  if (window) engine.audio.OpenDevice(workers);
  devtools::AddDevTools(engine.features);
  Program program(engine, workers,
                  {.profile = options.profile, .edition = options.edition, .configure = [&options](AppConfig& config) {
                     if (!options.server.empty()) config.networkEndpoint = options.server;
                     if (options.quitsAtHome) config.masterAnimationTuningFactor = 0;
                     if (!options.testDialog.empty())
                       devtools::OmbrTester::Configure(config, options.testDialog.parent_path());
                   }});
  // The window was opened before the settings could be read, so its title comes late.
  if (window) window->SetTitle(program.Root().Get<ConfigManager>().Config().productName);
  // Until here an interrupt has its usual effect, as nobody would look at `endingSignal`.
  HandleSignals();
  const Subscription end = engine.frames.At(FrameStep::Free).AddListener([&program] {
    // One copy, since a handler may change the value between the test and the log.
    const int signal = endingSignal;
    if (signal == 0) return;
    Logger::Get("STARTUP").Info("Ending on signal {}.", signal);
    program.GetDevice().Quit();
  });
  std::optional<devtools::AutomationServer> automation;
  if (options.automationPort) {
    automation.emplace(engine, program.Root(), *options.automationPort);
    fmt::print("Automation: {}\n", automation->Url());
    // Into a pipe the output is buffered in blocks, and a script would wait for this line until
    // the program ends.
    std::fflush(stdout);
  }
  // At most one of these is filled, and they stand outside the branches to live as long as the
  // frames run. The picker goes before a test game, and that before a dialog.
  std::optional<devtools::ZinthTester> gameTester;
  std::optional<devtools::OmbrTester> dialogTester;
  std::optional<devtools::SceneLoaderBootstrap> sceneLoader;
  if (options.picksScene) {
    sceneLoader.emplace(engine, program);
  } else if (!options.testGame.empty()) {
    gameTester.emplace(program, options.testGame);
  } else if (!options.testDialog.empty()) {
    dialogTester.emplace(program, options.testDialog.stem().string());
  } else {
    if (options.quitsAtHome) onboarding::SkipOnboarding(program.Root());
    program.Start();
    // The picker and the testers leave old reports where they are.
    program.Root().Get<CoroutineRunner>().Start(CoSendCrashReports(program.Root(), options.profile));
  }
  if (!options.language.empty()) program.Root().Get<config::Localizer>().SetCurrentLanguageCode(options.language);
  if (!options.deeplink.empty()) program.Root().Get<platform::NativeBridge>().OpenDeeplink(options.deeplink);
  std::optional<BootTimes> times;
  Subscription home, deadline;
  // Both the lobby and the deadline quit the program; this tells afterwards which it was.
  bool isHome = false;
  if (options.quitsAtHome) {
    times.emplace(program.Root().Get<LoadingProgressModel>());
    home = program.Root().Get<EventManager>().subViewOpenedSignal.AddListener([&](auto&) {
      isHome = true;
      times->Print();
      program.GetDevice().Quit();
    });
    // Looked at once a frame, so a single frame that hangs isn't cut short.
    deadline = engine.frames.At(FrameStep::Free).AddListener([&] {
      if (engine.frames.Clock().RealTime() > kSecondsToReachHome) program.GetDevice().Quit();
    });
  }
  // An error that ends the running game is a crash like any other.
  CallWithoutHandlers([](void* frames) { static_cast<FrameLoop*>(frames)->RunInRealTime(DeviceClock()); },
                      &engine.frames);
  // Also reached if a signal ended the run before the lobby; `main` prints this and returns 1.
  if (options.quitsAtHome && !isHome) throw std::runtime_error("The lobby wasn't reached; the log says what failed.");
}

}  // namespace

int main(int count, char** arguments) try {
  Run(ReadOptions(count, arguments));
  return 0;
} catch (const std::exception& error) {
  fmt::print(stderr, "velkor: {}\n", MessageOf(error));
  return 1;
}
