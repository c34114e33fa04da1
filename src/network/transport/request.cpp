/*
 * Builds JSON requests and does the text work on their URIs: percent-encoding, decoding and
 * resolving a reference against a root. Get, Post and Put share one helper that fills in missing
 * headers, while Delete sets its single header itself. The URI functions keep no state and go byte
 * by byte, so a UTF-8 character of two bytes is escaped as two triplets.
 */
#include "network/transport/request.h"

#include "base/json/json.h"

#include <fmt/core.h>

#include <charconv>

namespace velkor::network {

namespace {

const HttpHeaders kJsonTypeHeaders{{"Content-Type", "application/json"}, {"Accept-Type", "application/json"}};

Request WithJsonHeaders(HttpMethod method, std::string uri, HttpHeaders headers, std::optional<std::string> body = {}) {
  headers.AddMissing(kJsonTypeHeaders);
  return {.method = method, .uri = std::move(uri), .headers = std::move(headers), .postData = std::move(body)};
}

constexpr bool IsLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
constexpr bool IsDigit(char c) { return c >= '0' && c <= '9'; }

bool HasScheme(std::string_view uri) {
  size_t end = 0;
  while (end < uri.size() &&
         (IsLetter(uri[end]) || IsDigit(uri[end]) || std::string_view("+-.").find(uri[end]) != uri.npos))
    ++end;
  return end > 0 && IsLetter(uri[0]) && end < uri.size() && uri[end] == ':';
}

}  // namespace

Request Request::Get(std::string uri, HttpHeaders headers) {
  return WithJsonHeaders(HttpMethod::Get, std::move(uri), std::move(headers));
}

Request Request::Post(std::string uri) { return WithJsonHeaders(HttpMethod::Post, std::move(uri), {}); }

Request Request::Post(std::string uri, const Json& body, HttpHeaders headers) {
  return WithJsonHeaders(HttpMethod::Post, std::move(uri), std::move(headers), body.ToText());
}

Request Request::Put(std::string uri, const Json& body, HttpHeaders headers) {
  return WithJsonHeaders(HttpMethod::Put, std::move(uri), std::move(headers), body.ToText());
}

// Carries no body, hence no Content-Type, unlike the requests from the shared helper.
Request Request::Delete(std::string uri) {
  return {.method = HttpMethod::Delete, .uri = std::move(uri), .headers = {{"Accept-Type", "application/json"}}};
}

std::string EscapeUri(std::string_view text, std::string_view except) {
  std::string escaped;
  for (char c : text) {
    if (IsLetter(c) || IsDigit(c) || c == '-' || c == '.' || c == '_' || c == '~' || except.find(c) != except.npos) {
      escaped += c;
    } else {
      // The cast makes bytes above 127 count as 128 to 255, so two digits always suffice: 0xC3
      // becomes "%C3".
      escaped += fmt::format("%{:02X}", static_cast<unsigned char>(c));
    }
  }
  return escaped;
}

std::string UnescapeUri(std::string_view text) {
  std::string plain;
  for (size_t at = 0; at < text.size(); ++at) {
    unsigned char code = 0;
    const char* digits = text.data() + at + 1;
    // The length is tested before the digits are read. Both must be consumed: "%2F" becomes a
    // slash, while "%4G" stops after one digit and is copied as it stands.
    if (text[at] == '%' && at + 2 < text.size() && std::from_chars(digits, digits + 2, code, 16).ptr == digits + 2) {
      plain += static_cast<char>(code);
      at += 2;
    } else {
      plain += text[at];
    }
  }
  return plain;
}

std::string ResolveUri(std::string_view root, std::string_view reference) {
  if (HasScheme(reference)) return std::string(reference);
  const size_t host = root.find("//") + 2;
  const std::string_view origin = root.substr(0, root.find_first_of("/?#", host));
  // Must come before the test for a single slash, which would match these references too.
  if (reference.starts_with("//")) return std::string(root.substr(0, host - 2)).append(reference);
  if (reference.starts_with('/')) return std::string(origin).append(reference);
  std::string_view folder = root.substr(origin.size());
  folder = folder.substr(0, folder.find_first_of("?#"));
  // Without a slash, `rfind` gives `npos`, and adding one wraps to 0. The folder is then empty and
  // replaced by "/" below.
  folder = folder.substr(0, folder.rfind('/') + 1);
  return std::string(origin).append(folder.empty() ? "/" : folder).append(reference);
}

}  // namespace velkor::network
