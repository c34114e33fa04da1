#pragma once

#include "network/controllers/api_call.h"
#include "network/controllers/common_response_processor.h"
#include "network/controllers/end_points_index.h"

#include <concepts>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace velkor::network {

namespace detail {

template <class T>
inline constexpr bool kIsJson = !std::same_as<T, std::monostate> && !std::same_as<T, HttpReply>;

template <class T>
std::string FindMismatch(const Json& json) {
  if constexpr (Described<T>) return network::FindMismatch(json, KeysOf(T{}));
  return {};
}

}  // namespace detail

/// What every controller needs; it takes this one service.
struct ApiDependencies {
  INJECT(ApiDependencies(MobileServer& server, CommonResponseProcessor& common, const EndPointsIndex& endPoints))
      : server(server), common(common), endPoints(endPoints) {}

  MobileServer& server;
  CommonResponseProcessor& common;
  const EndPointsIndex& endPoints;
};

/// How a call deals with failures, beside what its kind says.
struct CallOptions {
  RecoveryStrategy recovery = RecoveryStrategy::BasicRecovery;
  /// Asked at each failure: true when the caller deals with it, so that no dialog and no further attempt follow.
  std::function<bool(const Transaction&)> onFailure = {};
  /// Off when the caller itself tells the player that an interactive call has failed.
  bool showsNotice = true;
  /// Set for what must never happen to another player, who may have signed in meanwhile: the call ends unsent then.
  std::string accountId = {};
  /// Set for a call that needs no session: the headers that say who asks, if anybody.
  std::optional<HttpHeaders> unauthenticated = {};
};

/// A request, or a function that makes it anew for each attempt.
class RequestMaker {
 public:
  RequestMaker(Request request) : make_([request = std::move(request)] { return request; }) {}
  template <std::invocable Make>
  RequestMaker(Make make) : make_(std::move(make)) {}
  Request operator()() const { return make_(); }

 private:
  std::function<Request()> make_;
};

/// Base of the controllers, one for each area of the game server. Each call begins with its kind, which says what
/// happens to the game when the call keeps failing, and with the kind of its reply:
///
///   class GiftApiController : public ApiController {
///    public:
///     INJECT(GiftApiController(ApiDependencies& api)) : ApiController(api, api.endPoints.gifts) {}
///     ApiCall<Gifts> GetGifts() { return Send<Gifts>(Background, MayBeEmpty, Request::Get(GetPath())); }
///     ApiCall<Gift> Accept(int id) { return Send<Gift>(Interactive, Result, Request::Post(GetPath(id, "accept"))); }
///   };
///
/// A reply with a common block has updated the player's state before the caller sees it.
class ApiController {
 protected:
  using enum CallKind;
  using enum ReplyKind;

  ApiController(ApiDependencies& api, std::string basePath) : api_(api), basePath_(std::move(basePath)) {}
  ~ApiController() = default;

  /// A path below the controller's own. Each part is one segment: whatever it holds, it can't reach another path.
  /// Empty optional parts are left out.
  template <class... Parts>
  std::string GetPath(const Parts&... parts) const {
    return JoinPath({ToSegment(parts)...});
  }

  template <class T>
  using Accept = std::type_identity_t<std::function<ApiCallbackResult(T&)>>;

  /// Sends a request and reads the reply. `accept` sees it before the caller does and may ask for another attempt.
  template <class T>
    requires detail::kIsJson<T>
  ApiCall<T> Send(CallKind kind, ReplyKind replyKind, RequestMaker request, CallOptions options = {},
                  Accept<T> accept = nullptr) {
    Shared call(new detail::PendingReply<T>(std::move(accept)));
    Start(call, kind, std::move(request), std::move(options), replyKind, &detail::FindMismatch<T>);
    return ApiCall<T>(std::move(call));
  }
  /// The same for a reply that isn't read, or that comes as it is, as an `HttpReply`.
  template <class T = std::monostate>
    requires(!detail::kIsJson<T>)
  ApiCall<T> Send(CallKind kind, RequestMaker request, CallOptions options = {}, Accept<T> accept = nullptr) {
    Shared call(new detail::PendingReply<T>(std::move(accept)));
    Start(call, kind, std::move(request), std::move(options), MayBeEmpty, nullptr);
    return ApiCall<T>(std::move(call));
  }

  ApiDependencies& Api() const { return api_; }

 private:
  using Segment = std::optional<std::string>;
  static Segment ToSegment(std::string_view part) { return std::string(part); }
  static Segment ToSegment(std::integral auto part) { return std::to_string(part); }
  template <class T>
  static Segment ToSegment(const std::optional<T>& part) {
    return part ? ToSegment(*part) : std::nullopt;
  }
  std::string JoinPath(const std::vector<Segment>& segments) const;
  void Start(const Shared<detail::PendingCall>& call, CallKind kind, RequestMaker makeRequest, CallOptions options,
             ReplyKind replyKind, std::string (*findMismatch)(const Json& json));

  ApiDependencies& api_;
  std::string basePath_;
};

template <class T>
ApiCallbackResult detail::PendingReply<T>::Receive(const Transaction& transaction, CommonResponseProcessor& common) {
  T reply{};
  if constexpr (std::same_as<T, HttpReply>) {
    reply = transaction.reply;
  } else if constexpr (kIsJson<T>) {
    reply = transaction.GetResponse<T>();
    if constexpr (requires { common.Process(*reply.common, transaction.requestTime); }) {
      const bool isOutdated = transaction.isResumed;
      if (reply.common) common.Process(*reply.common, transaction.requestTime, isOutdated);
      if (reply.common && reply.common->balances && !isOutdated) common.NoteBalances(balancesVersion);
    }
  }
  const ApiCallbackResult result = accept_ ? accept_(reply) : ApiCallbackResult::Ok;
  if (result == ApiCallbackResult::Ok) value = std::move(reply);
  return result;
}

}  // namespace velkor::network
