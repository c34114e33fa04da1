#include "network/transport/secret_mask.h"

#include "base/text/letter_case.h"

#include <fmt/format.h>

#include <algorithm>

namespace velkor::network {

namespace {

constexpr size_t kLongestBody = 4 << 10;  // enough to see what it is

/// Any key that has one of these in it, in lower case.
constexpr std::string_view kSecretKeys[] = {"password",  "token",      "sessionkey", "secret",    "email",   "receipt",
                                            "signature", "first_name", "last_name",  "firstname", "lastname"};

bool IsSecret(std::string_view key) {
  if (key == "Data") return true;  // a receipt
  if (key == "name") return true;  // of a person, in the replies of social networks; documents have "Name"
  return std::ranges::any_of(
      kSecretKeys, [&](std::string_view secret) { return !std::ranges::search(key, secret, {}, ToLower).empty(); });
}

/// Caches the keys that `IsSecret` has refused, since lists repeat them.
class SecretKeyCache {
 public:
  bool IsSecretKey(std::string_view key) {
    if (key.empty()) return false;
    std::string_view& harmless = harmless_[(key.size() * 7 + key.front() * 3 + key.back()) % std::size(harmless_)];
    if (key == harmless) return false;
    if (IsSecret(key)) return true;
    harmless = key;
    return false;
  }

 private:
  std::string_view harmless_[64];
};

/// Behind the quote that ends the text that begins there.
size_t EndOfText(std::string_view body, size_t begin) {
  for (size_t quote = body.find('"', begin + 1); quote != body.npos; quote = body.find('"', quote + 1)) {
    size_t first = quote;  // of the backslashes before it
    while (body[first - 1] == '\\') --first;
    if ((quote - first) % 2 == 0) return quote + 1;
  }
  return body.size();
}

size_t SkipBlanks(std::string_view body, size_t at) {
  return std::min(body.find_first_not_of(" \t\r\n", at), body.size());
}

/// Behind a value of any kind, objects and arrays included.
size_t EndOfValue(std::string_view body, size_t at) {
  int depth = 0;
  while (at < body.size()) {
    const char c = body[at];
    if (depth == 0 && (c == ',' || c == '}' || c == ']')) return at;
    depth += (c == '{' || c == '[') - (c == '}' || c == ']');
    at = c == '"' ? EndOfText(body, at) : at + 1;
  }
  return at;
}

}  // namespace

std::string MaskSecrets(std::string_view body) {
  if (body.find('\0') != body.npos) return fmt::format("{} bytes", body.size());
  std::string masked;
  SecretKeyCache keys;
  size_t copied = 0;
  const size_t end = std::min(body.size(), kLongestBody);
  for (size_t at = body.find('"'); at < end; at = body.find('"', at)) {
    const size_t keyEnd = EndOfText(body, at), colon = SkipBlanks(body, keyEnd);
    const std::string_view key = body.substr(at + 1, keyEnd - at - 2);
    at = keyEnd;
    if (colon >= body.size() || body[colon] != ':' || !keys.IsSecretKey(key)) continue;
    masked.append(body.substr(copied, colon + 1 - copied)).append("\"***\"");
    at = copied = EndOfValue(body, colon + 1);
  }
  if (copied < end) masked.append(body.substr(copied, end - copied));
  if (end < body.size()) masked += "…";
  return masked;
}

}  // namespace velkor::network
