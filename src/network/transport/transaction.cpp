#include "network/transport/transaction.h"

namespace velkor::network {

namespace {

constexpr bool IsFine(int status) { return status >= 200 && status < 300; }

}  // namespace

void Transaction::Receive(HttpReply arrived) {
  reply = std::move(arrived);
  const bool isFine = IsFine(reply.status);
  if (isFine && !isAnswer) return;  // such as a document, which may be large
  try {
    if (IsResponseJson()) json = Json::Parse(reply.body);
  } catch (const JsonError&) {
    return;  // the server's, and as broken the next time: `GetResponse` throws
  }
  if (isFine && !isAnswer(json)) reply.status = 0;
}

bool Transaction::Success() const { return IsFine(reply.status); }

std::optional<int> Transaction::ErrorCode() const {
  return reply.status == 0 || IsFine(reply.status) ? std::nullopt : std::optional(reply.status);
}

bool Transaction::IsResponseJson() const {
  return reply.status != 0 && reply.headers["Content-Type"].find("application/json") != std::string_view::npos;
}

}  // namespace velkor::network
