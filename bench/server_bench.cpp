// The local server's work for one call, without the network, and with its accounts on the disk.

#include "base/files.h"
#include "base/log/log_capture.h"
#include "base/text/base64.h"
#include "base/time/device_clock.h"
#include "server/game_server.h"
#include "tests/support/temporary_folder.h"

#include <benchmark/benchmark.h>

namespace velkor {
namespace {

struct ServerWithPlayer {
  explicit ServerWithPlayer(const std::filesystem::path& folder = {}) : server({.data = folder, .seed = 1}, clock) {
    const Json account = Ask("POST", "users/device", R"({"DeviceId": "device"})");
    id = account["QvaId"].AsText();
    const std::string password = fmt::format("device:{}", account["Password"].AsText());
    headers = {{"X-QVA-ID", id}, {"Authorization", "Basic " + EncodeBase64(password)}};
    const Json session = Ask("POST", "session", "");
    headers = {{"Authorization", fmt::format("Token {}", session["AccessToken"].AsText())}};
    Account().balances["Credits"] = 1'000'000'000'000;
    for (int i = 0; i < 20; ++i) Spin();
  }

  server::Account& Account() { return *server.GetWorld().accounts.Find(id); }
  Json Ask(const std::string& method, const std::string& path, const std::string& body) {
    const server::HttpReply reply =
        server.Answer({.method = method, .path = path, .query = {}, .headers = headers, .body = body});
    if (reply.status != 200) throw std::runtime_error(path + ": " + reply.body);
    return Json::Parse(reply.body);
  }
  void Spin() {
    headers.Set("X-Request-ID", std::to_string(++requests));
    const Json reply = Ask("POST", "Velkor/LanternMoor/spin", R"({"CLP": [1000, 20, 50]})");
    // A bonus game has to be played first: begin anew.
    if (reply["ResultCode"] != 1) Account().areas.Remove("SlotMachines/LanternMoor");
    log.Take();
  }

  LogCapture log;
  DeviceClock clock;
  server::GameServer server;
  network::HttpHeaders headers;
  std::string id;
  int requests = 0;
};

/// With so many accounts on the disk, each of which has played as much.
void SpinOnServer(benchmark::State& state) {
  const TemporaryFolder folder;
  {
    ServerWithPlayer one;
    Json accounts = Json::Object();
    for (int i = 1; i < state.range(0); ++i) {
      accounts.Set(std::to_string(i), Json::Object({{"Id", i},
                                                    {"Balances", Write(one.Account().balances)},
                                                    {"Areas", Write(one.Account().areas)}}));
    }
    WriteFile(folder / "accounts.json", accounts.ToText());
  }
  ServerWithPlayer player(folder.Path());
  for (auto _ : state) player.Spin();
}
BENCHMARK(SpinOnServer)->Arg(1)->Arg(10'000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace velkor
