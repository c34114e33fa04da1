#pragma once

#include "base/async/task_loop.h"

#include <coroutine>
#include <optional>
#include <stdexcept>
#include <utility>
#include <variant>

namespace velkor {

/// A value that a callback will give: a server's reply, a closed dialog. One task waits for it, at any time:
///
///   Answer<Choice> answer;
///   dialog.Show(answer.Giver());
///   std::optional<Choice> choice = co_await answer;  // empty when every giver was dropped without giving
///
/// The first value given counts. The task goes on in the same frame.
template <class T = std::monostate>
class Answer {
  struct Promise;
  struct State : RefCounted {
    std::optional<T> value;
    Promise* promise = nullptr;  // while there is one
    bool settled = false;
    detail::WakeUp waiter;

    void Settle() {
      settled = true;
      std::exchange(waiter, {}).Now();
    }
  };
  /// Counts the givers: when the last copy goes, so does the hope for an answer.
  struct Promise : RefCounted {
    explicit Promise(Shared<State> s) : state(std::move(s)) { state->promise = this; }
    ~Promise() override {
      state->promise = nullptr;
      if (!state->settled) state->Settle();
    }
    Shared<State> state;
  };

 public:
  /// A callback to hand out; fits `std::function<void(T)>`, or `std::function<void()>` for an answer without a value.
  class GiverOf {
   public:
    explicit GiverOf(Shared<Promise> promise) : promise_(std::move(promise)) {}
    void operator()(T value = T()) const {
      const Shared<State> state = promise_->state;
      if (state->settled) return;
      state->value = std::move(value);
      state->Settle();
    }

   private:
    Shared<Promise> promise_;
  };

  Answer() : state_(new State), first_(new Promise(state_)) {}
  Answer(const Answer&) = delete;
  Answer& operator=(const Answer&) = delete;

  /// Callable once or more; the answer counts as dropped when all that came from here are gone.
  GiverOf Giver() { return GiverOf(Shared(state_->promise ? state_->promise : new Promise(state_))); }

  /// Stays valid when the answer itself is destroyed.
  class [[nodiscard]] Wait {
   public:
    explicit Wait(Shared<State> state) : state_(std::move(state)) {}
    bool await_ready() const noexcept { return false; }
    template <class P>
    bool await_suspend(std::coroutine_handle<P> frame) {
      detail::StartedTask& task = frame.promise().Started();
      if (state_->settled) return task.IsStopping();
      if (state_->waiter.IsDue()) throw std::logic_error("Only one task can wait for an answer");
      state_->waiter = task.Wait();
      return true;
    }
    std::optional<T> await_resume() { return std::exchange(state_->value, std::nullopt); }

   private:
    Shared<State> state_;
  };
  Wait operator co_await() {
    first_ = {};
    return Wait(state_);
  }

 private:
  Shared<State> state_;
  Shared<Promise> first_;  // kept until somebody waits, so that handing out givers one by one is safe
};

}  // namespace velkor
