#pragma once

#include "base/reflect/fields.h"
#include "base/time/date_time.h"
#include "network/transport/http_transport.h"
#include "network/transport/request.h"

#include <optional>

namespace velkor::network {

/// What the mobile server may do after a failure that nobody dealt with.
enum class RecoveryStrategy { NoRecovery, BasicRecovery };

/// One exchange with the game server, made anew for each attempt.
struct Transaction {
  Request request;
  RecoveryStrategy recoveryStrategy = RecoveryStrategy::NoRecovery;
  /// Whether the game server wrote that JSON. Null when the reply needn't be JSON.
  bool (*isAnswer)(const Json& json) = nullptr;
  bool isRepeat = false;      // its reply may have been written earlier, and lost then
  bool isResumed = false;     // in an earlier call, so that its balances are outdated
  DateTime requestTime = {};  // the server's time when the attempt began
  HttpReply reply = {};
  Json json = {};  // the reply's, where the server's answer or an error is JSON

  /// What something else wrote in the server's place, such as a proxy or a hotel's login page, counts as no reply.
  void Receive(HttpReply arrived);

  /// A status from 200 to 299.
  bool Success() const;
  /// The status of an error reply. Empty when the server didn't answer.
  std::optional<int> ErrorCode() const;
  bool IsResponseJson() const;

  template <class T>
  T GetResponse() const {
    return Read<T>(json.IsMissing() ? Json::Parse(reply.body) : json);
  }
};

}  // namespace velkor::network
