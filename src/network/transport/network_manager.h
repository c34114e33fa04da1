#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "network/forward.h"
#include "network/transport/http_transport.h"
#include "network/transport/request.h"

#include <optional>
#include <string>
#include <string_view>
#include <utility>

namespace velkor::network {

/// Sends requests, above all to the configured game server with the headers of the running session. What an outcome
/// means is for the `MobileServer` to judge.
class NetworkManager {
 public:
  INJECT(NetworkManager(HttpTransport& transport, ConfigManager& config, Device& device, CoroutineRunner& runner,
                        Named<Logger, "NETWORK"> log));

  /// The headers that prove who plays; from now on calls count as authenticated. Empty ones end that.
  void SetAuthentication(HttpHeaders authentication) { authentication_ = std::move(authentication); }
  const HttpHeaders& GetAuthentication() const { return authentication_; }
  bool IsAuthenticated() const { return !authentication_.IsEmpty(); }

  /// Whether the device has any way to the game server, or to another address.
  bool IsReachable() const;
  bool IsReachable(std::string_view address) const;
  /// Whether the latest request that ended got no reply.
  bool IsConnectionLost() const { return isConnectionLost_; }
  /// Where a request to the game server goes.
  std::string GetAddress(const Request& request) const;

  /// Always ends: with the server's reply, or without one after the request's longest wait or a `Reset`. The configured
  /// headers win over the request's own, these over the authentication, which only ever goes to the configured server.
  [[clang::coro_wrapper]] Task<HttpReply> CoSend(Request request, HttpHeaders authentication) {
    return CoTransmit(std::move(request), std::move(authentication));
  }
  /// The same for other services, which get the request's own headers only.
  [[clang::coro_wrapper]] Task<HttpReply> CoSendElsewhere(Request request) {
    return CoTransmit(std::move(request), std::nullopt);
  }
  /// Aborts every request in flight, except those to other services.
  void Reset() { ++generation_; }

 private:
  Task<HttpReply> CoTransmit(Request request, std::optional<HttpHeaders> authentication);
  void Prepare(Request& request, const std::optional<HttpHeaders>& authentication) const;

  HttpTransport& transport_;
  ConfigManager& config_;
  Device& device_;
  const FrameClock& clock_;
  Logger& log_;
  HttpHeaders authentication_;
  int generation_ = 0;
  bool isConnectionLost_ = false;
};

}  // namespace velkor::network
