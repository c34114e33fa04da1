#pragma once

#include "base/task_loop.h"

#include <optional>
#include <type_traits>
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
  struct State : RefCounted {
    std::optional<T> value;
    bool given = false;
    detail::WakeUp waiting;

    void Settle() {
      given = true;
      if (waiting.task) waiting.task->Loop().WakeNow(std::exchange(waiting, {}));
    }
  };
  /// Counts the givers: when the last copy goes, so does the hope for an answer.
  struct Promise : RefCounted {
    explicit Promise(Shared<State> s) : state(std::move(s)) {}
    ~Promise() override {
      if (!state->given) state->Settle();
    }
    Shared<State> state;
  };

 public:
  /// A callback to hand out; fits `std::function<void(T)>`, or `std::function<void()>` for an answer without a value.
  class GiverOf {
   public:
    explicit GiverOf(Shared<Promise> promise) : promise_(std::move(promise)) {}
    void operator()(T value = T()) const {
      if (promise_->state->given) return;
      promise_->state->value = std::move(value);
      promise_->state->Settle();
    }

   private:
    Shared<Promise> promise_;
  };

  Answer() : state_(new State), first_(new Promise(state_)) {}
  Answer(const Answer&) = delete;
  Answer& operator=(const Answer&) = delete;

  /// Callable once or more; the answer counts as dropped when all that came from here are gone.
  GiverOf Giver() {
    if (!first_) first_ = Shared(new Promise(state_));
    return GiverOf(first_);
  }

  bool await_ready() {
    first_ = {};
    return state_->given;
  }
  template <class P>
  void await_suspend(std::coroutine_handle<P> frame) {
    state_->waiting = frame.promise().Started().Wait(frame.promise(), frame);
  }
  std::optional<T> await_resume() { return std::move(state_->value); }

 private:
  Shared<State> state_;
  Shared<Promise> first_;  // kept until somebody waits, so that handing out givers one by one is safe
};

}  // namespace velkor
