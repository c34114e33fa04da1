#pragma once

#include "base/log/log_capture.h"
#include "base/text/base64.h"
#include "base/time/device_clock.h"
#include "engine/scene/frame_loop.h"
#include "network/transport/request.h"
#include "server/game_server.h"
#include "tests/support/direct_transport.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <optional>
#include <string>
#include <string_view>
#include <utility>

namespace velkor::server {

/// A game server in time that only the test moves.
struct ServerTest : testing::Test {
  using Reply = network::HttpReply;
  using Request = network::Request;

  /// Empty when no answer comes.
  std::optional<Reply> Send(Request request) {
    std::optional<Reply> answer;
    request.uri = server->Url() + request.uri;
    const Subscription call = transport.Send(request, [&](Reply reply) { answer = std::move(reply); });
    frames.Run(0);
    return answer;
  }
  /// The body of an answer that must come.
  Json Ask(const Request& request, int status = 200) {
    const std::optional<Reply> reply = Send(request);
    if (!reply) return ADD_FAILURE() << request.uri << ": no answer", Json();
    EXPECT_EQ(reply->status, status) << request.uri << ": " << reply->body << reply->error;
    return Json::Parse(reply->body);
  }

  /// Makes an account, starts a session and answers the headers that go with the player's calls.
  network::HttpHeaders Join() {
    const Json account = Ask(Request::Post("users/device", Json::Object({{"DeviceId", "device"}})));
    accountId = account["QvaId"].AsText();
    return StartSession(account);
  }
  network::HttpHeaders StartSession(const Json& account, std::string_view device = "device") {
    Request request = Request::Post("session");
    request.headers = LoginHeaders(account["QvaId"].AsText(), account["Password"].AsText());
    request.headers.Set("X-Device-ID", device);
    return {{"Authorization", "Token " + std::string(Ask(request)["AccessToken"].AsText())}};
  }
  static network::HttpHeaders LoginHeaders(std::string_view id, std::string_view password) {
    return {{"X-QVA-ID", std::string(id)},
            {"Authorization", "Basic " + EncodeBase64("device:" + std::string(password))}};
  }

  std::string accountId;  // of the last who joined
  LogCapture log;
  ManualClock clock;
  FrameLoop frames;
  std::optional<GameServer> server{std::in_place, GameServer::Options{.seed = 1}, clock};
  DirectTransport transport{frames, *server};
};

}  // namespace velkor::server
