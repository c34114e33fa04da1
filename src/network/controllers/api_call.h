#pragma once

#include "base/async/answer.h"
#include "network/forward.h"
#include "network/mobile_server.h"

#include <coroutine>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <variant>

namespace velkor::network {

/// What came of a call to the game server.
template <class T = std::monostate>
struct ApiReply {
  std::optional<T> value;
  int status = 0;             // of the last attempt; 0 when the server didn't answer
  std::string errorText;      // what it wrote instead
  DateTime requestTime;       // by the server's clock, when the last attempt began
  bool hasEndedPlay = false;  // a failure during the call has raised a dialog that restarts the application

  explicit operator bool() const { return value.has_value(); }
  const T& operator*() const { return *value; }
  T& operator*() { return *value; }
  const T* operator->() const { return &*value; }
  T* operator->() { return &*value; }
};

namespace detail {

/// A call in flight, shared by the mobile server and whoever waits.
class PendingCall : public RefCounted {
 public:
  /// Takes what a reply says.
  virtual ApiCallbackResult Receive(const Transaction& transaction, CommonResponseProcessor& common) = 0;

  Answer<> ended;
  TaskHandle task;
  bool endsWithCaller = false;
  uint32_t balancesVersion = 0;  // when the call began
  int status = 0;
  std::string errorText;
  DateTime requestTime;
  bool hasEndedPlay = false;
};

template <class T>
class PendingReply final : public PendingCall {
 public:
  using Accept = std::function<ApiCallbackResult(T&)>;
  explicit PendingReply(Accept accept) : accept_(std::move(accept)) {}
  ApiCallbackResult Receive(const Transaction& transaction, CommonResponseProcessor& common) override;

  std::optional<T> value;

 private:
  Accept accept_;
};

}  // namespace detail

/// A call to the game server that somebody may wait for:
///
///   if (auto bonus = co_await api.Collect()) Show(bonus->amount);
///
/// Destroying it cancels a GET. What may have changed something at the server goes on to its end, and the
/// player's balances follow, whether or not anybody still waits.
template <class T = std::monostate>
class [[nodiscard]] ApiCall {
 public:
  explicit ApiCall(Shared<detail::PendingReply<T>> call) : call_(std::move(call)) {}
  ApiCall(ApiCall&&) noexcept = default;
  ApiCall& operator=(ApiCall&& other) noexcept {
    std::swap(call_, other.call_);
    return *this;
  }
  ~ApiCall() {
    if (call_ && call_->endsWithCaller) call_->task.Stop();
  }

  /// Lets the call go on without anybody waiting.
  TaskHandle Detach() && { return std::exchange(call_, {})->task; }

  class [[nodiscard]] Wait : public Answer<>::Wait {
   public:
    explicit Wait(const Shared<detail::PendingReply<T>>& call)
        : Answer<>::Wait(call->ended.operator co_await()), call_(call) {}
    ApiReply<T> await_resume() {
      return {std::move(call_->value), call_->status, std::move(call_->errorText), call_->requestTime,
              call_->hasEndedPlay};
    }

   private:
    Shared<detail::PendingReply<T>> call_;
  };
  Wait operator co_await() { return Wait(call_); }

 private:
  Shared<detail::PendingReply<T>> call_;
};

}  // namespace velkor::network
