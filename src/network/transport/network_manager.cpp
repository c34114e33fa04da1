/*
 * Sends a request for callers that wait in a coroutine, and reports failures to send as a reply
 * with status 0 rather than an exception. `Prepare` completes the address and headers and refuses
 * some targets. The wait then ends with a reply, at the request's time limit or, for authenticated
 * requests, when `generation_` changes. Servers are compared by origin, which decides whether
 * credentials may go along.
 */
#include "network/transport/network_manager.h"

#include "base/log/log.h"
#include "base/text/text.h"
#include "engine/device/device.h"
#include "framework/config_manager.h"

#include <algorithm>
#include <stdexcept>

namespace velkor::network {

namespace {

/// "https://host:port". Two addresses lead to the same server when these are equal. Empty for an address that might be
/// read in two ways.
std::string_view OriginOf(std::string_view uri) {
  const size_t host = uri.find("://");
  if (host == uri.npos) return {};
  const std::string_view origin = uri.substr(0, uri.find_first_of("/?#", host + 3));
  return origin.find_first_of("@\\") == origin.npos ? origin : std::string_view();
}

bool IsOwnMachine(std::string_view origin) {
  // For an empty origin `npos + 3` wraps round to 2, which `min` cuts to 0, so the host is empty
  // and matches nothing below.
  std::string_view host = origin.substr(std::min(origin.find("://") + 3, origin.size()));
  // Cuts off the port: "[::1]:80" becomes "[::1]", while a bare "[::1]" must keep its last colon.
  if (!host.ends_with(']')) host = host.substr(0, host.rfind(':'));
  return host == "localhost" || host == "[::1]" ||
         (host.starts_with("127.") && host.find_first_not_of("0123456789.") == host.npos);
}

bool IsSafe(std::string_view origin) {
  return origin.starts_with("https://") || (origin.starts_with("http://") && IsOwnMachine(origin));
}

}  // namespace

NetworkManager::NetworkManager(HttpTransport& transport, ConfigManager& config, Device& device, CoroutineRunner& runner,
                               Named<Logger, "NETWORK"> log)
    : transport_(transport), config_(config), device_(device), clock_(runner.Loop().Clock()), log_(log) {}

bool NetworkManager::IsReachable() const { return IsReachable(config_.Config().networkEndpoint); }

bool NetworkManager::IsReachable(std::string_view address) const {
  return device_.IsOnline() || IsOwnMachine(OriginOf(address));
}

std::string NetworkManager::GetAddress(const Request& request) const {
  return ResolveUri(config_.Config().networkEndpoint, request.uri);
}

Task<HttpReply> NetworkManager::CoTransmit(Request request, std::optional<HttpHeaders> authentication) {
  const int generation = generation_;
  const double end = clock_.RealTime() + request.longestWait;
  std::optional<HttpReply> reply;
  Subscription sending;
  try {
    Prepare(request, authentication);
    sending = transport_.Send(request, [&](HttpReply arrived) { reply = std::move(arrived); });
  } catch (const std::exception& error) {
    reply = HttpReply{.error = error.what()};
  }
  const auto isAborted = [&] { return authentication && generation != generation_; };
  co_await Until([&] { return reply || isAborted() || clock_.RealTime() >= end; });
  // A late reply must not write to `reply` any more.
  sending.End();
  // An abort says nothing about the network, so the flag stays as it was. Any status counts as a
  // connection, even 500.
  if (!isAborted()) isConnectionLost_ = !reply || reply->status == 0;
  if (!reply) reply = HttpReply{.error = isAborted() ? "aborted" : "no answer in time"};
  if (reply->status == 0) log_.Error("WebRequest Error = {}", reply->error);
  co_return std::move(*reply);
}

void NetworkManager::Prepare(Request& request, const std::optional<HttpHeaders>& authentication) const {
  const AppConfig& config = config_.Config();
  request.uri = GetAddress(request);
  const std::string_view origin = OriginOf(request.uri);
  const bool isGameServer = origin == OriginOf(config.networkEndpoint);
  if (authentication) {
    for (const auto& [name, value] : config.networkHeaders) request.headers.Set(name, value);
    if (isGameServer) {
      request.headers.AddMissing(*authentication);
    } else {
      // Removes even one that the caller or `networkHeaders` has set, so the credentials don't
      // reach another server.
      request.headers.Remove("Authorization");
    }
  }
  // Two ambiguous addresses have equal, empty origins and so pass for the game server, but
  // `IsSafe` refuses them here.
  if ((isGameServer || request.headers.Find("Authorization")) && !IsSafe(origin))
    throw std::runtime_error("the address must begin with https:// or lead to this machine");
}

}  // namespace velkor::network
