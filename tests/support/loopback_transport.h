#pragma once

#include "base/time/device_clock.h"
#include "engine/scene/frame_loop.h"
#include "network/transport/curl_transport.h"
#include "network/transport/request.h"
#include "server/game_server.h"
#include "tests/support/happens_soon.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

namespace velkor {

/// Carries requests to a game server over real connections, for tests of what happens on these; others use
/// `DirectTransport`. The system delivers bytes when it likes, which may take longer than thousands of a test's frames.
/// Call `LetRepliesArrive` before time passes, or a request runs into its timeout now and then.
class LoopbackTransport final : public network::HttpTransport {
 public:
  LoopbackTransport(FrameLoop& frames, server::GameServer& server, const DeviceClock& clock)
      : frames_(frames),
        server_(server),
        clock_(clock),
        listener_(0, clock, [this](const server::HttpRequest& request) { return Answer(request); }),
        client_(frames) {}

  std::string Url() const { return fmt::format("http://127.0.0.1:{}/", listener_.Port()); }

  Subscription Send(const network::Request& request, std::function<void(network::HttpReply)> done) override {
    const std::string number = std::to_string(++lastNumber_);
    network::Request numbered = request;
    numbered.headers.Set(kNumberHeader, number);
    due_[number] = TimeSpan(0);
    const auto call = std::make_shared<Subscription>(
        client_.Send(numbered, [this, number, done = std::move(done)](network::HttpReply reply) {
          due_.erase(number);
          done(std::move(reply));
        }));
    return Subscription([this, number, call] {
      due_.erase(number);
      call->End();
    });
  }

  /// Runs frames that take no time until each request has its reply, but for those that the server withholds.
  void LetRepliesArrive() {
    const auto isNoneUnderWay = [this] {
      return std::ranges::none_of(due_, [now = clock_.Uptime()](const auto& one) { return one.second <= now; });
    };
    EXPECT_TRUE(isNoneUnderWay() || HappensSoon([&] {
                  listener_.Poll();
                  client_.WaitForArrivals(std::chrono::milliseconds(1));
                  frames_.Run(0);
                  return isNoneUnderWay();
                }));
  }

 private:
  static constexpr std::string_view kNumberHeader = "X-Test-Number";

  server::HttpReply Answer(const server::HttpRequest& request) {
    server::HttpReply reply = server_.Answer(request);
    const bool isWithheld = reply.delivery == server::Delivery::Nothing || reply.delivery == server::Delivery::Stalled;
    const auto due = due_.find(std::string(request.headers[kNumberHeader]));
    if (due != due_.end()) due->second = isWithheld ? TimeSpan::max() : clock_.Uptime() + reply.delay;
    return reply;
  }

  FrameLoop& frames_;
  server::GameServer& server_;
  const DeviceClock& clock_;
  std::map<std::string, TimeSpan> due_;  // when the server sends the replies still awaited, by the request's number
  int lastNumber_ = 0;
  network::HttpListener listener_;
  network::CurlTransport client_;
};

}  // namespace velkor
