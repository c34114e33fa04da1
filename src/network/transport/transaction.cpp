#include "network/transport/transaction.h"

namespace velkor::network {

namespace {

constexpr bool IsFine(int status) { return status >= 200 && status < 300; }

}  // namespace

bool Transaction::Success() const { return IsFine(reply.status) && (!expectsJson || IsResponseJson()); }

std::optional<int> Transaction::ErrorCode() const {
  return reply.status == 0 || IsFine(reply.status) ? std::nullopt : std::optional(reply.status);
}

bool Transaction::IsResponseJson() const {
  return reply.status != 0 && reply.headers["Content-Type"].find("application/json") != std::string_view::npos;
}

}  // namespace velkor::network
