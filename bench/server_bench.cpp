// The local server's work for spins, with its accounts on the disk: one after the other without the network, and those
// of many clients at once.

#include "base/files.h"
#include "base/log/log_capture.h"
#include "base/text/base64.h"
#include "base/time/device_clock.h"
#include "server/game_server.h"
#include "tests/support/temporary_folder.h"

#include <arpa/inet.h>
#include <benchmark/benchmark.h>
#include <sys/socket.h>
#include <unistd.h>

#include <csignal>
#include <functional>
#include <optional>
#include <thread>

namespace velkor {
namespace {

/// Spins, whoever takes the requests to the server.
class Player {
 public:
  using Sender = std::function<server::HttpReply(const server::HttpRequest&)>;

  // Registers the device, opens a session and plays 20 spins, so the timed spins start from an
  // account with some history. The sender is stored first, because the requests made here already
  // use it.
  Player(Sender send, const std::string& device) : send_(std::move(send)), headers_{{"X-Device-ID", device}} {
    const Json account = Ask("POST", "users/device", Json::Object({{"DeviceId", device}}));
    id_ = account["QvaId"].AsText();
    const std::string password = fmt::format("{}:{}", device, account["Password"].AsText());
    headers_.Set("X-QVA-ID", id_);
    // Only the session request uses the device and its password; the spins use the token it
    // returns.
    headers_.Set("Authorization", "Basic " + EncodeBase64(password));
    // The request on the right goes out with the old headers, and then the whole set is replaced.
    // The device and account ids are gone from later requests.
    headers_ = {{"Authorization", fmt::format("Token {}", Ask("POST", "session")["AccessToken"].AsText())}};
    BeginAnew();
    for (int i = 0; i < 20; ++i) Spin();
  }

  const std::string& Id() const { return id_; }
  void Spin() {
    // A result code other than 1 resets the account and spins again, so one call can cost several
    // requests but always ends with an ordinary spin.
    const Json bet = Json::Object({{"CLP", Json::Array({1000, 20, 50})}});
    // A bonus game has to be played first.
    while (Ask("POST", "Velkor/LanternMoor/spin", bet)["ResultCode"] != 1) BeginAnew();
  }

 private:
  /// Rich, and with the experience that ends a new player's first spins.
  void BeginAnew() {
    // The reset comes first, since it would otherwise undo the balances set below.
    Ask("DELETE", "reset/device");
    Json balances = Json::Object({{"Credits", 1'000'000'000'000}, {"Experience", 1}});
    for (const char* other : {"LevelIndexPoint", "Loyalty", "Premium", "PremiumSilver", "PremiumGold"})
      balances.Set(other, 0);
    Ask("PUT", "balances", balances);
  }

  Json Ask(const std::string& method, const std::string& path, const Json& body = {}) {
    // Counts up from 1 for each player, so no two of its requests share an id.
    headers_.Set("X-Request-ID", std::to_string(++requests_));
    const server::HttpReply reply =
        send_({.method = method, .path = path, .query = {}, .headers = headers_, .body = body ? body.ToText() : ""});
    // Any status but 200 ends the benchmark with the path and the server's own text.
    if (reply.status != 200) throw std::runtime_error(path + ": " + reply.body);
    return Json::Parse(reply.body);
  }

  const Sender send_;
  network::HttpHeaders headers_;
  std::string id_;
  int requests_ = 0;
};

/// With so many accounts on the disk, each of which has played as much.
void SpinOnServer(benchmark::State& state) {
  LogCapture log;
  const DeviceClock clock;
  const TemporaryFolder folder;
  // The player keeps a reference to the server it is given, so that server has to outlive it.
  const auto play = [&](server::GameServer& server) {
    return Player([&](const server::HttpRequest& request) { return server.Answer(request); }, "device");
  };
  {
    // A first server without a data folder plays one account, which serves as the pattern for the
    // others. It is gone before the measured server starts.
    server::GameServer server({.seed = 1}, clock);
    const server::Account& one = *server.GetWorld().accounts.Find(play(server).Id());
    Json accounts = Json::Object();
    // Starts at 1 because the measured player adds an account of its own: 10,000 means 9,999
    // copies, and 1 means an empty file.
    for (int i = 1; i < state.range(0); ++i) {
      accounts.Set(std::to_string(i),
                   Json::Object({{"Id", i}, {"Balances", Write(one.balances)}, {"Areas", Write(one.areas)}}));
    }
    WriteFile(folder / "accounts.json", accounts.ToText());
  }
  server::GameServer server({.data = folder.Path(), .seed = 1}, clock);
  Player player = play(server);
  for (auto _ : state) {
    player.Spin();
    log.Take();
  }
}
BENCHMARK(SpinOnServer)->Arg(1)->Arg(10'000)->Unit(benchmark::kMicrosecond);

/// As `velkor-server` runs it, for clients on other threads.
class RunningServer {
 public:
  /// Only after it has answered, or the signal ends this program.
  ~RunningServer() { std::raise(SIGTERM); }
  const std::string& Url() const { return server_.Url(); }

 private:
  // The server uses the folder and the clock, so they come first. The thread comes last: it starts
  // when all else is ready and is joined before the server is destroyed.
  const LogCapture log_;
  const DeviceClock clock_;
  const TemporaryFolder folder_;
  server::GameServer server_{{.data = folder_.Path(), .seed = 1}, clock_};
  const std::jthread thread_{[this] { server_.Run(); }};
};

/// To a server on this machine. Waits ten seconds for an answer.
class Connection {
 public:
  explicit Connection(const std::string& url) : socket_(socket(AF_INET, SOCK_STREAM, 0)) {
    // Reads the digits after the last colon, so a URL ending in ":8080" gives 8080.
    const auto port = static_cast<uint16_t>(std::stoi(url.substr(url.rfind(':') + 1)));
    const sockaddr_in address{
        .sin_family = AF_INET, .sin_port = htons(port), .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    const timeval longestWait{.tv_sec = 10, .tv_usec = 0};
    // The limit holds for each single recv, not for the reply as a whole.
    setsockopt(socket_, SOL_SOCKET, SO_RCVTIMEO, &longestWait, sizeof longestWait);
    if (connect(socket_, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0)
      throw std::runtime_error("The server takes no connection.");
  }
  // The destructor closes the socket, so a copy would close it a second time.
  Connection(const Connection&) = delete;
  Connection& operator=(const Connection&) = delete;
  ~Connection() { close(socket_); }

  // Writes the request by hand and blocks until the full reply is there. The connection stays open
  // for the next request. The query isn't written, and Player leaves it empty.
  server::HttpReply Send(const server::HttpRequest& request) const {
    std::string text =
        fmt::format("{} /{} HTTP/1.1\r\nContent-Length: {}\r\n", request.method, request.path, request.body.size());
    for (const auto& [name, value] : request.headers) text += fmt::format("{}: {}\r\n", name, value);
    text += "\r\n" + request.body;
    // Without this flag, writing to a connection the server has closed would end the program with
    // a signal. This way the recv below reports it.
    send(socket_, text.data(), text.size(), MSG_NOSIGNAL);

    constexpr std::string_view kStatus = "HTTP/1.1 ", kLength = "Content-Length: ", kEnd = "\r\n\r\n";
    text.clear();
    // Until the headers are complete, body is npos and reading goes on. After that the loop ends
    // once the body has arrived: with 100 bytes of headers and a length of 40, at 140 bytes.
    for (size_t body = text.npos, size = 0; body == text.npos || text.size() < body + size;) {
      char part[16 << 10];
      const ssize_t received = recv(socket_, part, sizeof part, 0);
      // Zero means that the server closed the connection; a negative value is an error or the
      // timeout.
      if (received <= 0) throw std::runtime_error("The server doesn't answer.");
      text.append(part, received);
      if (body != text.npos || text.find(kEnd) == text.npos) continue;
      body = text.find(kEnd) + kEnd.size();
      // The conversion stops at the line break after the digits.
      size = std::stoul(text.substr(text.find(kLength) + kLength.size()));
    }
    return {.status = std::stoi(text.substr(kStatus.size())), .body = text.substr(text.find(kEnd) + kEnd.size())};
  }

 private:
  const int socket_;
};

// Shared by the client threads. Setup fills it before they start and Teardown empties it after
// they finish, so they only read it.
std::optional<RunningServer> runningServer;

/// All at once, each on a thread and a connection of its own.
void SpinsOfFiftyClients(benchmark::State& state) {
  const Connection connection(runningServer->Url());
  // The sender refers to the connection, which is declared first and so outlives the player. The
  // thread index gives each client its own device and account.
  Player player([&](const server::HttpRequest& request) { return connection.Send(request); },
                fmt::format("device{}", state.thread_index()));
  // The threads wait for each other at the start of the loop, so all players are registered and
  // warmed up before timing begins.
  for (auto _ : state) player.Spin();
  state.SetItemsProcessed(state.iterations());
}
// Each thread does 400 spins, 20,000 in all. Real time is used because the clients mostly wait on
// their sockets, which CPU time wouldn't show.
BENCHMARK(SpinsOfFiftyClients)
    ->Setup([](const benchmark::State&) { runningServer.emplace(); })
    ->Teardown([](const benchmark::State&) { runningServer.reset(); })
    ->Threads(50)
    ->Iterations(400)
    ->UseRealTime()
    ->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace velkor
