/*
 * Answers the client's requests from a game server in the same process. Send only queues a
 * request; in the Network step of a frame, Deliver asks the server or the interceptor and calls
 * back once the reply is due. Requests are known by number rather than by address, because
 * callbacks may change the list. The frame clock and the server are held by reference and must
 * outlive the transport.
 */
#pragma once

#include "engine/scene/frame_loop.h"
#include "network/transport/http_transport.h"
#include "network/transport/request.h"
#include "server/game_server.h"

#include <algorithm>
#include <cstddef>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor {

/// Carries requests to a game server without a network between, so that only frames take time. A reply comes in the
/// frame after its request, or when the server's trouble lets it.
class DirectTransport final : public network::HttpTransport {
 public:
  /// Takes the place of `GameServer::Answer`, to watch or change what is exchanged.
  using Interceptor = std::function<server::HttpReply(const server::HttpRequest& request)>;

  DirectTransport(FrameLoop& frames, server::GameServer& server, Interceptor interceptor = {})
      : clock_(frames.Clock()),
        server_(server),
        interceptor_(std::move(interceptor)),
        steps_(frames.At(FrameStep::Network).AddListener([this] { Deliver(); })) {}

  Subscription Send(const network::Request& request, std::function<void(network::HttpReply)> done) override {
    waiting_.push_back({++lastNumber_, request, std::move(done)});
    // Ending the subscription withdraws the request. After delivery no entry has the number any
    // more, and nothing happens.
    return Subscription([this, number = lastNumber_] { std::erase_if(waiting_, IsNumber{number}); });
  }

 private:
  struct Exchange {
    int number;
    network::Request request;
    std::function<void(network::HttpReply)> done;
    std::optional<server::HttpReply> reply = {};
    double due = 0;
  };
  struct IsNumber {
    int number;
    bool operator()(const Exchange& exchange) const { return exchange.number == number; }
  };

  void Deliver() {
    // Works on a copy of the numbers, since a callback may send or withdraw requests. Those it
    // sends wait for the next frame.
    std::vector<int> numbers;
    for (const Exchange& exchange : waiting_) numbers.push_back(exchange.number);
    for (int number : numbers) {
      const auto exchange = std::ranges::find_if(waiting_, IsNumber{number});
      if (exchange != waiting_.end()) Deliver(*exchange);
    }
  }

  void Deliver(Exchange& exchange) {
    using enum server::Delivery;
    if (!exchange.reply) Ask(exchange);
    const server::HttpReply& given = *exchange.reply;
    // An exchange that gets nothing or stalls stays in the list until its sender withdraws it.
    if (exchange.due > clock_.RealTime() || given.delivery == Nothing || given.delivery == Stalled) return;
    network::HttpReply reply{.error = "the connection has closed"};
    if (given.delivery == Whole) reply = {given.status, given.headers, given.body, {}};
    // The callback is moved out before its exchange is erased, and called last, because it may
    // change the list.
    const auto done = std::move(exchange.done);
    std::erase_if(waiting_, IsNumber{exchange.number});
    done(std::move(reply));
  }

  void Ask(Exchange& exchange) {
    const network::Request& request = exchange.request;
    const size_t host = request.uri.find("://") + 3;
    const std::string_view path = std::string_view(request.uri).substr(request.uri.find('/', host) + 1);
    const size_t question = std::min(path.find('?'), path.size());
    std::string method(EnumName(request.method));
    std::ranges::transform(method, method.begin(), [](char c) { return 'a' <= c && c <= 'z' ? c - 32 : c; });
    const server::HttpRequest received{.method = method,
                                       .path = std::string(path.substr(0, question)),
                                       .query = std::string(path.substr(std::min(question + 1, path.size()))),
                                       .headers = request.headers,
                                       .body = request.postData.value_or("")};
    exchange.reply = interceptor_ ? interceptor_(received) : server_.Answer(received);
    exchange.due = clock_.RealTime() + TotalSeconds(exchange.reply->delay);
  }

  const FrameClock& clock_;
  server::GameServer& server_;
  Interceptor interceptor_;
  std::vector<Exchange> waiting_;
  int lastNumber_ = 0;
  // Declared last and so destroyed first, which keeps Deliver from running on members already
  // gone.
  Subscription steps_;
};

}  // namespace velkor
