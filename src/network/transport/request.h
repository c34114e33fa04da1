#pragma once

#include "base/reflect/enum_names.h"
#include "network/forward.h"
#include "network/transport/http_headers.h"

#include <cstddef>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace velkor::network {

enum class HttpMethod { Delete, Get, Put, Post };
ENUM_NAMES(HttpMethod, Delete, Get, Put, Post)

/// The same for all attempts of one call, so that a server can tell a repeated request from a second one.
inline constexpr std::string_view kRequestIdHeader = "X-Request-ID";
/// In the reply, the id of the request that it answers. Gateways write the header above into replies, too.
inline constexpr std::string_view kAnsweredIdHeader = "X-QVA-Request-ID";

/// What one HTTP call sends. The functions fill in the headers for JSON; given ones win over these.
struct Request {
  HttpMethod method = HttpMethod::Get;
  std::string uri;  // relative to the game server's root, or absolute
  HttpHeaders headers = {};
  std::optional<std::string> postData = {};
  size_t largestReply = 16 << 20;
  double longestWait = 30;  // seconds until the reply must have come
  /// Called each time when a part of the reply has come. `total` is 0 where the server doesn't tell.
  std::function<void(size_t received, size_t total)> onProgress = {};

  static Request Get(std::string uri, HttpHeaders headers = {});
  static Request Post(std::string uri);
  /// For a record: `Request::Post(path, Write(record))`.
  static Request Post(std::string uri, const Json& body, HttpHeaders headers = {});
  static Request Put(std::string uri, const Json& body, HttpHeaders headers = {});
  static Request Delete(std::string uri);
};

/// For one segment of a path or one value of a query: what could end it or mean something else is percent-encoded.
std::string EscapeUri(std::string_view text, std::string_view except = {});
/// The inverse. A percent sign without two hexadecimal digits stays as it is.
std::string UnescapeUri(std::string_view text);

/// The address that a reference leads to, seen from an absolute one.
std::string ResolveUri(std::string_view root, std::string_view reference);

}  // namespace velkor::network
