#pragma once

#include "base/async/started_task.h"

#include <coroutine>
#include <exception>
#include <optional>
#include <type_traits>
#include <utility>

namespace velkor {

template <class T>
class Task;

namespace detail {

/// Common part of every coroutine frame. Calls form a chain from the innermost frame to the started one.
class PromiseBase {
 public:
  std::suspend_always initial_suspend() noexcept { return {}; }
  void unhandled_exception() noexcept;

  struct FinalAwaiter {
    bool await_ready() noexcept { return false; }
    template <class Promise>
    std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> finished) noexcept {
      return finished.promise().Return();
    }
    void await_resume() noexcept {}
  };
  FinalAwaiter final_suspend() noexcept { return {}; }

  /// The task that this frame belongs to while it runs.
  StartedTask& Started() const { return *started_; }

 protected:
  void RethrowError() const {
    if (error_) std::rethrow_exception(error_);
  }

  std::coroutine_handle<> self_;

 private:
  friend class StartedTask;
  template <class T>
  friend class velkor::Task;

  /// Makes this frame the innermost one of its caller's task; answers what runs next.
  std::coroutine_handle<> Enter(PromiseBase& caller, std::coroutine_handle<>& owner);
  std::coroutine_handle<> Return() noexcept;
  /// Destroys the frames from this one outwards, without recursion.
  void DestroyChain();

  StartedTask* started_ = nullptr;
  PromiseBase* caller_ = nullptr;
  std::coroutine_handle<>* owner_ = nullptr;  // the caller's handle to this frame
  std::exception_ptr error_;
};

template <class T>
class Promise final : public PromiseBase {
 public:
  Task<T> get_return_object();
  template <class U = T>
    requires std::is_convertible_v<U&&, T>
  void return_value(U&& value) {
    value_.emplace(std::forward<U>(value));
  }
  T TakeResult() {
    RethrowError();
    return std::move(*value_);
  }

 private:
  std::optional<T> value_;
};

template <>
class Promise<void> final : public PromiseBase {
 public:
  Task<void> get_return_object();
  void return_void() {}
  void TakeResult() { RethrowError(); }
};

}  // namespace detail

/// A cooperative task. `co_await CoLoad()` calls it: it returns a value, throws, and ends with its caller.
/// `tasks_.Start(CoLoad())` starts it on its own (see `TaskScope`). A task that is neither does nothing.
template <class T = void>
class [[nodiscard, clang::coro_return_type, clang::coro_lifetimebound]] Task {
 public:
  using promise_type = detail::Promise<T>;

  Task(Task&& other) noexcept : promise_(std::exchange(other.promise_, nullptr)) {}
  Task& operator=(Task&& other) noexcept {
    std::swap(promise_, other.promise_);
    return *this;
  }
  ~Task() {
    if (promise_) Frame().destroy();
  }

  class Call {
   public:
    explicit Call(promise_type* promise) : promise_(promise), frame_(Handle(promise)) {}
    Call(const Call&) = delete;
    Call& operator=(const Call&) = delete;
    ~Call() {
      if (frame_) frame_.destroy();
    }
    bool await_ready() const noexcept { return false; }
    template <class Promise>
    std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> caller) noexcept {
      return promise_->Enter(caller.promise(), frame_);
    }
    T await_resume() { return promise_->TakeResult(); }

   private:
    promise_type* promise_;
    std::coroutine_handle<> frame_;
  };
  Call operator co_await() && noexcept { return Call(std::exchange(promise_, nullptr)); }

 private:
  friend promise_type;
  friend class TaskScope;
  explicit Task(promise_type* promise) : promise_(promise) {}
  static std::coroutine_handle<> Handle(promise_type* promise) {
    return std::coroutine_handle<promise_type>::from_promise(*promise);
  }
  std::coroutine_handle<> Frame() const { return Handle(promise_); }

  promise_type* promise_;
};

namespace detail {

template <class T>
Task<T> Promise<T>::get_return_object() {
  self_ = std::coroutine_handle<Promise>::from_promise(*this);
  return Task<T>(this);
}

inline Task<void> Promise<void>::get_return_object() {
  self_ = std::coroutine_handle<Promise>::from_promise(*this);
  return Task<void>(this);
}

}  // namespace detail

}  // namespace velkor
