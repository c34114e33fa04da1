/*
 * Posts stored crash reports to the configured address by two routes that share one coroutine. The
 * running game starts it among its own tasks; after a crash in the first seconds a forked child
 * builds just the services it needs, turns the frame loop by hand until it is done and exits,
 * while the parent waits. Both decide about the files in the same place, so what the child has
 * delivered is gone when the game looks later.
 */
#include "client/crash_sender.h"

#include "base/files.h"
#include "base/json/json.h"
#include "base/log/log_capture.h"
#include "base/text/text.h"
#include "client/crash_reporter.h"
#include "engine/content.h"
#include "engine/device/device.h"
#include "engine/scene/frame_loop.h"
#include "framework/config_manager.h"
#include "framework/context.h"
#include "framework/editions.h"
#include "framework/prefs/player_prefs.h"
#include "network/transport/curl_transport.h"
#include "network/transport/network_manager.h"

#include <cxxabi.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <string_view>

namespace velkor {
namespace {

/// "velkor::Shop::Open(int)" in place of "_ZN6velkor4Shop4OpenEi". The crashed program had no memory to spare for that.
std::string WithReadableNames(std::string_view report) {
  std::string result;
  for (const std::string_view line : Split(report, '\n')) {
    // Without a match `find` gives npos, the minimum is size - 1 and `name` the line's size, so
    // the whole line is copied. In "3 _Zx" the match is at 1 and the name starts at 2. For an
    // empty line size - 1 wraps to npos, and + 1 wraps back to 0.
    const size_t name = std::min(line.find(" _Z"), line.size() - 1) + 1;
    // The result comes from malloc, hence `free`. It is null for what isn't a whole mangled name,
    // and then the text stays as it was.
    const std::unique_ptr<char, decltype(&std::free)> readable(
        abi::__cxa_demangle(std::string(line.substr(name)).c_str(), nullptr, nullptr, nullptr), &std::free);
    result.append(line.substr(0, name)).append(readable ? readable.get() : line.substr(name)).append("\n");
  }
  return result;
}

/// A server that is away gets the report later, and one that refuses it isn't asked for ever.
bool IsOld(const std::filesystem::path& file) {
  std::error_code ignored;
  return std::filesystem::file_time_type::clock::now() - last_write_time(file, ignored) > std::chrono::days(7);
}

/// In a process of its own, which ends with any error and after two seconds, whatever happens.
[[noreturn]] void SendAndExit(const std::filesystem::path& profile, std::string_view edition,
                              const std::string& server) noexcept {
  alarm(2);
  const LogCapture log;  // the console's thread is in the game's process only
  // `_exit` runs no exit handlers and flushes no buffers, which are copies of the parent's.
  if (!HasCrashedAtStart(profile)) _exit(0);
  FrameLoop frames;
  PlayerPrefs prefs(frames.Tasks());
  ConfigManager config(ContentFolder(), prefs);
  // The server given at the start wins over that of the edition.
  config.SetOverride([&](AppConfig& settings) {
    LoadEdition(ContentFolder(), edition)(settings);
    if (!server.empty()) settings.networkEndpoint = server;
  });
  Device device(frames, profile);
  network::CurlTransport transport(frames);
  const Context::Pointer context = Context::Create(frames.Tasks());
  network::NetworkManager network(transport, config, device, context->Runner(), Logger::Get("NETWORK"));
  context->AddValueBinding(config);
  context->AddValueBinding(network);
  const TaskHandle sending = context->Runner().Start(CoSendCrashReports(*context, profile));
  while (sending.IsRunning()) {
    transport.WaitForArrivals(std::chrono::milliseconds(10));
    frames.Run(0.01);
  }
  _exit(0);
}

}  // namespace

Task<> CoSendCrashReports(Uses<ConfigManager, network::NetworkManager> services, std::filesystem::path profile) {
  const std::string& address = services.Get<ConfigManager>().Config().crashReportsUrl;
  if (address.empty()) co_return;
  for (int age = 0; age < kMostCrashReports; ++age) {  // the latest first: there may be little time
    const std::filesystem::path file = CrashReport(profile, age);
    // A missing file is skipped, not taken as the end: age 0 may have arrived earlier while age 1
    // still waits.
    const std::string report = ReadFile(file).value_or("");
    if (report.empty()) continue;
    const Json body = Json::Object({{"Report", WithReadableNames(report)}});
    const network::HttpReply reply =
        co_await services.Get<network::NetworkManager>().CoSendElsewhere(network::Request::Post(address, body));
    const bool hasArrived = reply.status >= 200 && reply.status < 300;
    if (hasArrived) {
      Logger::Get("STARTUP").Info("{} has arrived.", file.string());
    } else {
      Logger::Get("STARTUP").Warn("{} hasn't arrived, status {} {}", file.string(), reply.status, reply.error);
    }
    std::error_code ignored;
    if (hasArrived || IsOld(file)) std::filesystem::remove(file, ignored);
  }
}

void SendReportOfFailedStart(const std::filesystem::path& profile, std::string_view edition,
                             const std::string& server) {
  std::error_code ignored;
  if (!exists(CrashReport(profile, 0), ignored)) return;
  const pid_t sender = fork();
  if (sender == 0) SendAndExit(profile, edition, server);
  // Also returns if the child crashed or its alarm went off. If `fork` fails, the start goes on
  // without it.
  if (sender > 0) waitpid(sender, nullptr, 0);
}

}  // namespace velkor
