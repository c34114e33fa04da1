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
  /// The reply holds what the player has paid for or won and sees at once, such as a roll. Whoever asks again after a
  /// lost reply means the same and gets it, also after a restart. What else an interactive call has done, such as
  /// starting a challenge, shows in the player's state.
  bool givesResult = false;
  /// Set for a call that needs no session: the headers that say who asks, if anybody.
  std::optional<HttpHeaders> unauthenticated = {};
};

/// Base of the controllers, one for each area of the game server. Each call begins with its kind, which says what
/// happens to the game when the call keeps failing:
///
///   class GiftApiController : public ApiController {
///    public:
///     INJECT(GiftApiController(ApiDependencies& api)) : ApiController(api, api.endPoints.gifts) {}
///     ApiCall<Gifts> GetGifts() { return Send<Gifts>(Background, Request::Get(GetPath())); }
///     ApiCall<Gift> Accept(int id) { return Send<Gift>(Interactive, Request::Post(GetPath(id, "accept"))); }
///   };
///
/// A reply with a common block has updated the player's state before the caller sees it.
class ApiController {
 protected:
  using enum CallKind;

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

  /// Sends a request and reads the reply; as an `HttpReply` it comes as it is. `accept` sees it before the caller does
  /// and may ask for another attempt.
  template <class T = std::monostate>
  ApiCall<T> Send(CallKind kind, Request request, CallOptions options = {}, Accept<T> accept = nullptr) {
    return Send<T>(kind, [request = std::move(request)] { return request; }, std::move(options), std::move(accept));
  }
  /// The same with a request that is made anew for each attempt.
  template <class T = std::monostate, std::invocable MakeRequest>
  ApiCall<T> Send(CallKind kind, MakeRequest makeRequest, CallOptions options = {}, Accept<T> accept = nullptr) {
    Shared call(new detail::PendingReply<T>(std::move(accept)));
    Start(call, kind, std::move(makeRequest), std::move(options),
          detail::kIsJson<T> ? &detail::FindMismatch<T> : nullptr);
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
  void Start(const Shared<detail::PendingCall>& call, CallKind kind, std::function<Request()> makeRequest,
             CallOptions options, std::string (*findMismatch)(const Json& json));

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
