#pragma once

#include "base/async/subscription.h"
#include "network/forward.h"
#include "network/transport/http_headers.h"

#include <cstddef>
#include <functional>
#include <string>

namespace velkor::network {

struct HttpReply {
  int status = 0;  // 0 when no whole reply came
  HttpHeaders headers = {};
  std::string body = {};
  std::string error = {};  // why none came, in words for the log
};

/// Carries requests to any server and knows nothing of accounts. Features talk to the game server through their
/// `ApiController`.
class HttpTransport {
 public:
  virtual ~HttpTransport() = default;

  /// The address must be absolute. Redirects aren't followed. `done` is called once, in the network step of a frame,
  /// unless the subscription has ended: that aborts the request.
  virtual Subscription Send(const Request& request, std::function<void(HttpReply)> done) = 0;

  static constexpr size_t kLargestHeaders = 256 << 10;  // all headers of a reply together
};

}  // namespace velkor::network
