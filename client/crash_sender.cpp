#include "client/crash_sender.h"

#include "base/files.h"
#include "base/json/json.h"
#include "base/text/text.h"
#include "client/crash_reporter.h"
#include "framework/config_manager.h"
#include "network/transport/network_manager.h"

#include <cxxabi.h>

#include <cstdlib>
#include <string_view>

namespace velkor {
namespace {

/// "velkor::Shop::Open(int)" in place of "_ZN6velkor4Shop4OpenEi". The crashed program had no memory to spare for that.
std::string WithReadableNames(std::string_view report) {
  std::string result;
  for (const std::string_view line : Split(report, '\n')) {
    const size_t name = std::min(line.find(" _Z"), line.size() - 1) + 1;
    const std::unique_ptr<char, decltype(&std::free)> readable(
        abi::__cxa_demangle(std::string(line.substr(name)).c_str(), nullptr, nullptr, nullptr), &std::free);
    result.append(line.substr(0, name)).append(readable ? readable.get() : line.substr(name)).append("\n");
  }
  return result;
}

}  // namespace

Task<> CoSendCrashReports(Uses<ConfigManager, network::NetworkManager> services, std::filesystem::path profile) {
  const std::string& address = services.Get<ConfigManager>().Config().crashReportsUrl;
  if (address.empty()) co_return;
  for (int age = kMostCrashReports - 1; age >= 0; --age) {
    const std::filesystem::path file = CrashReport(profile, age);
    const std::optional<std::string> report = ReadFile(file);
    if (!report) continue;
    const Json body = Json::Object({{"Report", WithReadableNames(*report)}});
    const network::HttpReply reply =
        co_await services.Get<network::NetworkManager>().CoSendElsewhere(network::Request::Post(address, body));
    std::error_code ignored;
    if (reply.status == 200) std::filesystem::remove(file, ignored);
  }
}

}  // namespace velkor
