/*
 * Runs the local game server, or does one of two jobs that end by themselves: an export or the
 * measurement of a slot machine's return. The arguments are first gathered in one pass, so their
 * order doesn't matter, except that a repeated option takes its last value and troubles add up.
 * Then the content folder is checked, and the first job asked for decides what happens. Wrong
 * usage ends with exit code 2, an exception with its message on stderr and code 1.
 */
#include "base/files.h"
#include "base/log/console_level.h"
#include "base/text/text.h"
#include "base/time/device_clock.h"
#include "engine/content.h"
#include "server/export.h"
#include "server/game_server.h"
#include "server/slots/balance_report.h"

#include <cstdio>

using namespace velkor;

namespace {

constexpr const char* kUsage =
    "velkor-server [--port N] [--data DIR] [--content DIR] [--seed N] [--misbehave JSON]… [--no-cheats] [--verbose]\n"
    "velkor-server [--content DIR] --export DIR [--edition NAME] [--address URL]    writes what another server needs\n"
    "    to serve that edition (partner), found by clients at that address (http://127.0.0.1:8690/), and ends\n"
    "velkor-server [--content DIR] --balance GAME    measures the return of a slot machine for five seconds, and ends\n"
    "The local game server. Accounts are kept in the data folder; with the same seed the outcomes are the same.\n"
    "With --verbose the log shows each request and what is sent, without secrets.\n"
    "  --misbehave '{\"Path\": \"session\", \"Trouble\": \"Delay\", \"Seconds\": 5, \"Times\": 2}'\n"
    "Troubles: ";

[[noreturn]] void ExplainUse() {
  std::fputs(kUsage, stderr);
  for (server::Trouble trouble : EnumValues<server::Trouble>()) fmt::print(stderr, "{} ", EnumName(trouble));
  std::fputs(
      "\nA running server takes the same JSON by POST control/misbehave, and forgets it by POST control/behave.\n",
      stderr);
  std::exit(2);
}

template <class T>
T NumberOf(std::string_view text) {
  const auto number = ParseInteger<T>(text);
  // ExplainUse doesn't return, so T() is never reached; it only gives both branches of the
  // conditional a type.
  return number ? *number : (ExplainUse(), T());
}

}  // namespace

int main(int count, char** arguments) try {
  server::GameServer::Options options{
      .port = 8690, .data = DataFolder("server"), .content = ContentFolder(), .printsEvents = true};
  std::vector<server::Misbehaviour> misbehaviours;
  server::ExportOptions exported;
  std::filesystem::path exportFolder;
  std::string balancedGame;
  SetConsoleLevel(LogLevel::Warn);
  for (int i = 1; i < count; ++i) {
    const std::string_view name = arguments[i];
    if (name == "--verbose") {
      SetConsoleLevel(LogLevel::Trace);
      Logger::Get("SERVER").SetLevel(LogLevel::Debug);
      continue;
    }
    if (name == "--no-cheats") {
      options.hasCheats = false;
      continue;
    }
    // The options without a value have been dealt with above. What is left needs the next
    // argument, so a name in last place is an error, whether it is known or not.
    if (i + 1 == count) ExplainUse();
    const char* value = arguments[++i];
    if (name == "--port") {
      options.port = NumberOf<uint16_t>(value);
    } else if (name == "--data") {
      options.data = value;
    } else if (name == "--content") {
      options.content = value;
    } else if (name == "--export") {
      exportFolder = value;
    } else if (name == "--edition") {
      exported.edition = value;
    } else if (name == "--address") {
      exported.url = value;
      // With or without its final slash, an address gives the same export.
      if (!exported.url.ends_with('/')) exported.url += '/';
    } else if (name == "--balance") {
      balancedGame = value;
    } else if (name == "--seed") {
      options.seed = NumberOf<uint32_t>(value);
    } else if (name == "--misbehave") {
      // Several are kept in the order given, which matters: of those that fit a call, the first
      // one happens.
      misbehaviours.push_back(Read<server::Misbehaviour>(Json::Parse(value)));
    } else {
      ExplainUse();
    }
  }
  // This has to wait until all arguments are read, as --content may come last.
  if (!std::filesystem::is_directory(options.content / "documents")) {
    throw std::runtime_error(fmt::format("{} is no content folder. Name one with --content.",
                                         std::filesystem::absolute(options.content).string()));
  }
  // The export goes before the measurement: with both --export and --balance only the export is
  // done.
  if (!exportFolder.empty()) {
    exported.content = options.content;
    server::Export(exported, exportFolder);
    return 0;
  }

  if (!balancedGame.empty()) return server::PrintBalance(options.content, balancedGame) ? 0 : 1;

  const DeviceClock clock;
  server::GameServer server(options, clock);
  server.GetWorld().nextSignIn.Set("IsAsked", true);
  // They are handed over before Run, so that the very first call can already meet one.
  for (server::Misbehaviour& misbehaviour : misbehaviours) server.Misbehave(std::move(misbehaviour));
  fmt::print("The game server is at {}\n", server.Url());
  // Into a pipe, stdout is buffered in full. Without the flush, a program that starts the server
  // and waits for this line wouldn't get it while Run goes on.
  std::fflush(stdout);
  server.Run();
} catch (const std::exception& error) {
  fmt::print(stderr, "velkor-server: {}\n", error.what());
  return 1;
}
