#pragma once

#include "base/time/date_time.h"
#include "network/forward.h"
#include "network/transport/http_headers.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace velkor::network {

/// Answers HTTP requests of programs on this machine: for the local game server, and for the automation of developer
/// builds. It does all its work in `Poll` or `Run`, on the caller's thread, and measures delays by the given clock, so
/// that tests own its time.
class HttpListener {
 public:
  struct Request {
    std::string method, path, query;  // as they came: path without its first "/", query without "?"
    HttpHeaders headers;
    std::string body;
  };

  /// What happens to a reply in transit.
  enum class Delivery {
    Whole,
    Stalled,  // the end never comes
    Dropped,  // the connection closes before the end
    Nothing,  // the client waits for as long as it likes
  };

  struct Reply {
    int status = 200;
    HttpHeaders headers = {};
    std::string body = {};
    TimeSpan delay{0};
    Delivery delivery = Delivery::Whole;
  };

  using Handler = std::function<Reply(const Request&)>;
  /// The method of requests that come as messages through a web socket. What they say is the body; everything else is
  /// that of the request that opened the socket. Only the reply's body goes back.
  static constexpr std::string_view kMessage = "MESSAGE";

  /// Port 0 takes a free one. Throws `std::system_error` when the port is taken.
  HttpListener(uint16_t port, const DeviceClock& clock, Handler handler);
  ~HttpListener();

  uint16_t Port() const;
  /// Answers what has come and never waits.
  void Poll();
  /// Answers until SIGINT or SIGTERM.
  void Run();

 private:
  class Connection;
  class MessageSocket;
  struct Loop;
  std::unique_ptr<Loop> loop_;
};

}  // namespace velkor::network
