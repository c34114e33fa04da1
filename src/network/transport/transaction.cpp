/*
 * Decides whether an arrived reply counts as the answer to its request. `Receive` stores it,
 * compares the ids, and has `FindFault` parse and judge the body where a record is expected or the
 * status is an error. A rejected reply gets an error text and usually loses its status, so that
 * `Success` and `ErrorCode` treat it as no answer.
 */
#include "network/transport/transaction.h"

#include "base/text/text.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <utility>

namespace velkor::network {

namespace {

constexpr bool IsFine(int status) { return status >= 200 && status < 300; }

}  // namespace

void Describe(Fields& f, ErrorResponse& r) {
  f("ShouldCreateNewAccount", r.shouldCreateNewAccount)("ShouldAuthenticateFacebook", r.shouldAuthenticateFacebook);
  f("ShouldRefreshBraskSessionKey", r.shouldRefreshBraskSessionKey);
  f("SessionAcquiredElsewhere", r.sessionAcquiredElsewhere)("UpgradeRequired", r.upgradeRequired);
}

// One key that is present is enough. With an empty list nothing can match, so the result is a
// mismatch.
std::string FindMismatch(const Json& json, const std::vector<std::string_view>& keys) {
  size_t position = 0;
  const auto isThere = [&](std::string_view key) { return !json.Find(key, position).IsMissing(); };
  return std::ranges::any_of(keys, isThere) ? "" : fmt::format("none of the keys {} is there", fmt::join(keys, ", "));
}

void Transaction::Receive(HttpReply arrived, std::string_view lastBody) {
  reply = std::move(arrived);
  const std::string_view answered = reply.headers[kAnsweredIdHeader];
  // A cache may answer a GET with what it has stored for another one.
  if (request.method != HttpMethod::Get && !answered.empty() && answered != request.headers[kRequestIdHeader]) {
    // The new reply is complete before it is assigned, so `answered`, which may view the old
    // headers, is still valid while the text is formatted. Body and status fall back to their
    // defaults.
    reply = {.headers = reply.headers, .error = fmt::format("the reply is for the request {}", answered)};
    return;
  }
  // Such as a document, which may be large and lie on any web server.
  const bool isReadLater = Success() && !findMismatch;
  if (isReadLater && (IsResponseJson() || !Trim(reply.body).starts_with('<'))) return;
  const std::string fault = isReadLater ? "it is a web page" : FindFault();
  // An error status stands whatever its body holds. The parsing above was still needed, as it
  // fills `json` with the details when there are any.
  if (!Success() || fault.empty()) return;
  // Only a body that failed to parse can count as repeated. If `{"a":1` comes with status 200, the
  // status becomes 0; if the next attempt brings the same bytes, 200 stays and only `error` tells
  // of the fault.
  const bool isRepeated = IsResponseJson() && json.IsMissing() && !reply.body.empty() && reply.body == lastBody;
  reply.error = fmt::format("status {}, but {}", reply.status, fault);
  if (!isRepeated) reply.status = 0;
}

std::string Transaction::FindFault() {
  if (Success() && !IsResponseJson()) return fmt::format("the media type is \"{}\"", reply.headers["Content-Type"]);
  try {
    json = Json::Parse(reply.body);
  } catch (const JsonError& error) {
    return fmt::format("the JSON is broken or cut: {}", error.what());
  }
  if (!Success()) return {};
  size_t position = 0;
  // `{"Common":{}}` counts as empty just like `{}`.
  const bool isEmpty =
      json.IsObject() && (json.Size() == 0 || (json.Size() == 1 && json.Find("Common", position) == Json::Object()));
  if (isEmpty) return replyKind == ReplyKind::MayBeEmpty ? "" : "the object is empty";
  // The pointer can't be null here: for a successful reply, `Receive` gets to this method only
  // when it is set.
  return findMismatch(json);
}

bool Transaction::Success() const { return IsFine(reply.status); }

std::optional<int> Transaction::ErrorCode() const {
  return reply.status == 0 || IsFine(reply.status) ? std::nullopt : std::optional(reply.status);
}

bool Transaction::IsResponseJson() const {
  return reply.status != 0 && reply.headers["Content-Type"].find("application/json") != std::string_view::npos;
}

}  // namespace velkor::network
