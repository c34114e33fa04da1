/*
 * Sends events from the real outbox through a direct transport into the game server, with no fakes
 * for either side. The fixture advances the server's clock and the client's frames together, and
 * Ask makes side requests to set up trouble or read back what was stored.
 */
#include "analytics/backends/outbox.h"
#include "base/time/device_clock.h"
#include "network/transport/network_manager.h"
#include "server/game_server.h"
#include "tests/network/network_fixture.h"
#include "tests/support/direct_transport.h"

namespace velkor::analytics {
namespace {

/// The real outbox and game server.
struct SinkTest : network::ClientTest {
  SinkTest() { StartContext(transport, gameServer.Url()); }
  ~SinkTest() override { Quit(); }

  void Play(double seconds) {
    for (double time = 0; time < seconds; time += 0.1) {
      // The server reads this clock and the client the frames, so both must move by the same 0.1
      // seconds.
      clock.Advance(std::chrono::milliseconds(100));
      frames.Run(0.1);
    }
  }
  network::HttpReply Ask(network::Request request) {
    std::optional<network::HttpReply> answer;
    request.uri = gameServer.Url() + request.uri;
    const Subscription call = transport.Send(request, [&](auto reply) { answer = std::move(reply); });
    // Waits at most 50 frames, about five seconds; without a reply the caller gets an empty one.
    for (int frame = 0; frame < 50 && !answer; ++frame) Play(0.1);
    return answer.value_or(network::HttpReply());
  }

  ManualClock clock;
  server::GameServer gameServer{{.seed = 1, .printsEvents = true}, clock};
  DirectTransport transport{frames, gameServer};
};

TEST_F(SinkTest, EventsArriveThoughTheSinkRefusesSomeAndStalls) {
  Ask(network::Request::Post("analytics/refuse", Json::Object({{"Times", 2}})));
  gameServer.Misbehave({.path = "analytics/records", .trouble = server::Trouble::Stall});
  gameServer.Misbehave({.path = "analytics/records", .trouble = server::Trouble::Status, .status = 500});

  Outbox outbox(Get<network::NetworkManager>(), context->Runner(), Logger::Get("AWS"), "analytics/records", "test");
  for (int i = 0; i < 5; ++i) outbox.Put(fmt::format("{{\"EN\":{}}}\n", i), {});
  testing::internal::CaptureStdout();
  Play(60);
  // The two refused records, 0 and 1, are sent again behind the three accepted ones. Each appears
  // once despite the stalled and failed requests.
  EXPECT_EQ(testing::internal::GetCapturedStdout(), "{\"EN\":2}\n{\"EN\":3}\n{\"EN\":4}\n{\"EN\":0}\n{\"EN\":1}\n");
  EXPECT_EQ(Ask(network::Request::Get("analytics/records")).body, R"([{"EN":2},{"EN":3},{"EN":4},{"EN":0},{"EN":1}])");
  EXPECT_EQ(outbox.Lost(), 0);
}

}  // namespace
}  // namespace velkor::analytics
