// velkor: see kUsage.

#include "base/exceptions.h"
#include "base/files.h"
#include "base/text.h"
#include "base/workers.h"
#include "devtools/automation/automation_server.h"
#include "engine/draw/graphics.h"
#include "startup/bootstrapper.h"
#include "startup/program.h"

#include <cstdio>
#include <cstdlib>
#include <string_view>

namespace {

using namespace velkor;
using namespace velkor::startup;

constexpr const char* kUsage = R"(velkor [options]
The game.

  --headless           runs without a window
  --profile DIR        where the player's account and settings are kept
  --server URL         the game server, instead of the configured one
  --language CODE      en, de, ja, zh-Hant
  --automation PORT    lets others drive this run, as docs/automation.md says; 0 takes a free port
  --quit-at-home       ends as soon as the home screen stands
)";

struct Options : ProgramOptions {
  bool isHeadless = false, quitsAtHome = false;
  std::optional<uint16_t> automationPort;
};

[[noreturn]] void ExplainUse() {
  std::fputs(kUsage, stderr);
  std::exit(2);
}

Options ReadOptions(int count, char** arguments) {
  const std::filesystem::path build = std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path();
  Options options;
  options.profile = DataFolder();
  options.content = build / "../../content";
  options.art = build / "art";
  options.sound = build / "sound";
  for (int i = 1; i < count; ++i) {
    const std::string_view name = arguments[i];
    if (name == "--headless") {
      options.isHeadless = true;
    } else if (name == "--quit-at-home") {
      options.quitsAtHome = true;
    } else if (++i == count) {
      ExplainUse();
    } else if (name == "--profile") {
      options.profile = arguments[i];
    } else if (name == "--server") {
      options.server = arguments[i];
    } else if (name == "--language") {
      options.language = arguments[i];
    } else if (name == "--automation") {
      options.automationPort = ParseInteger<uint16_t>(arguments[i]);
      if (!options.automationPort) ExplainUse();
    } else {
      ExplainUse();
    }
  }
  return options;
}

}  // namespace

int main(int count, char** arguments) try {
  const Options options = ReadOptions(count, arguments);
  Workers workers;
  const std::unique_ptr<Graphics> window = options.isHeadless ? nullptr : OpenWindow({.title = "Dunmarrow"});
  Program program(options, workers, window.get());
  FrameLoop& frames = program.Frames();
  std::optional<devtools::AutomationServer> automation;
  if (options.automationPort) {
    automation.emplace(program.GetEngine(), program.Root(), *options.automationPort);
    fmt::print("Automation: {}\n", automation->Url());
    std::fflush(stdout);
  }
  Subscription home = frames.At(FrameStep::Free).AddListener([&] {
    if (options.quitsAtHome && program.Root().Get<Bootstrapper>().IsHome()) frames.Quit();
  });
  frames.RunInRealTime(DeviceClock());
  return 0;
} catch (const std::exception& error) {
  fmt::print(stderr, "velkor: {}\n", MessageOf(error));
  return 1;
}
