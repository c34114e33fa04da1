#pragma once

#include "base/ref_counted.h"
#include "base/reflect/inject.h"
#include "network/forward.h"
#include "network/transport/http_transport.h"

#include <chrono>
#include <functional>

namespace velkor::network {

/// The program's HTTP client. It looks at its connections once a frame and never holds one up.
class CurlTransport final : public HttpTransport {
 public:
  INJECT(CurlTransport(FrameLoop& frames));
  ~CurlTransport() override;

  Subscription Send(const Request& request, std::function<void(HttpReply)> done) override;

  /// Sleeps until something arrives, but no longer than that. For tests, whose frames take no time.
  void WaitForArrivals(std::chrono::milliseconds longest);

 private:
  class Connections;
  class Exchange;

  Shared<Connections> connections_;
  Subscription polling_;
};

}  // namespace velkor::network
