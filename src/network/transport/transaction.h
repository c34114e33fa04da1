#pragma once

#include "base/reflect/fields.h"
#include "base/time/date_time.h"
#include "network/transport/http_transport.h"
#include "network/transport/request.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::network {

/// What the mobile server may do after a failure that nobody dealt with.
enum class RecoveryStrategy { NoRecovery, BasicRecovery };

/// What the reply to a call holds, which decides what an empty object means and what follows a lost reply.
enum class ReplyKind : uint8_t {
  /// What can be all defaults, such as messages or a preview: `{}` is a reply, too.
  MayBeEmpty,
  /// What always says something, such as an account or a free spin: `{}` is none. Whether a lost order is done, such as
  /// a challenge that begins, shows in the player's state.
  NeverEmpty,
  /// What the player has paid for or won, and only this reply shows, such as a roll: `{}` is none. Whoever asks again
  /// after a lost reply gets it, also after a restart.
  Result,
};

/// Whether the server has done what a request asks for; `StateAfter` decides. The game can't read an `Unusable` reply.
enum class OrderState : uint8_t { NotSent, Unknown, Refused, Done, Unusable };

/// What the server writes with an error status. It may leave out what doesn't apply.
struct ErrorResponse {
  bool shouldCreateNewAccount = false;
  bool shouldAuthenticateFacebook = false;
  bool shouldRefreshBraskSessionKey = false;
  bool sessionAcquiredElsewhere = false;
  bool upgradeRequired = false;

  bool operator==(const ErrorResponse&) const = default;
};
void Describe(Fields& f, ErrorResponse& r);

/// One exchange with the game server, made anew for each attempt.
struct Transaction {
  Request request;
  RecoveryStrategy recoveryStrategy = RecoveryStrategy::NoRecovery;
  ReplyKind replyKind = ReplyKind::MayBeEmpty;
  /// Why that JSON isn't the expected record, in words; empty when it is. Null when the reply needn't be JSON.
  std::string (*findMismatch)(const Json& json) = nullptr;
  OrderState state = OrderState::NotSent;  // after this attempt and those before it
  bool isResumed = false;                  // the order is an earlier call's, so the reply's balances may be outdated
  DateTime requestTime = {};               // the server's time when the attempt began
  HttpReply reply = {};
  Json json = {};  // the reply's, where a record or an error is JSON

  /// Takes a reply, unless it is none; `reply.error` then says why. Such are those to another order, and what something
  /// else wrote in the server's place, such as a proxy or a hotel's login page. So is one that was cut, but not twice:
  /// then the server has no other, and the game can't use it.
  void Receive(HttpReply arrived, std::string_view lastBody);

  /// A status from 200 to 299.
  bool Success() const;
  /// The status of an error reply. Empty when the server didn't answer.
  std::optional<int> ErrorCode() const;
  bool IsResponseJson() const;

  template <class T>
  T GetResponse() const {
    return Read<T>(json.IsMissing() ? Json::Parse(reply.body) : json);
  }

 private:
  /// Reads the JSON. Returns why the reply is none, in words, or nothing.
  std::string FindFault();
};

/// For `Transaction::findMismatch`, of a record with these keys.
std::string FindMismatch(const Json& json, const std::vector<std::string_view>& keys);

}  // namespace velkor::network
