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
  bool expectsJson = false;   // any other reply is a failure
  bool isRepeat = false;      // its reply may have been written earlier, and lost then
  DateTime requestTime = {};  // the server's time when the attempt began
  HttpReply reply = {};

  /// A status from 200 to 299, and JSON where that is expected.
  bool Success() const;
  /// The status of an error reply. Empty when the server didn't answer, or with something else than it should.
  std::optional<int> ErrorCode() const;
  bool IsResponseJson() const;

  Json ResponseJson() const { return Json::Parse(reply.body); }
  template <class T>
  T GetResponse() const {
    return Read<T>(ResponseJson());
  }
};

}  // namespace velkor::network
