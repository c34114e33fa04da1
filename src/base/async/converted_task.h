#pragma once

#include "base/async/task.h"

#include <coroutine>
#include <utility>

namespace velkor {

/// A task whose caller gets something made of what it returns: a typed front for code that is compiled once.
template <class Result, class Returned, Result (*kConvert)(Returned&&)>
class [[nodiscard]] ConvertedTask {
 public:
  explicit ConvertedTask(Task<Returned> task) : task_(std::move(task)) {}

  class Wait {
   public:
    explicit Wait(Task<Returned>&& task) : call_(std::move(task).operator co_await()) {}
    bool await_ready() const noexcept { return false; }
    template <class Promise>
    std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> caller) noexcept {
      return call_.await_suspend(caller);
    }
    Result await_resume() { return kConvert(call_.await_resume()); }

   private:
    typename Task<Returned>::Call call_;
  };
  Wait operator co_await() && { return Wait(std::move(task_)); }

 private:
  Task<Returned> task_;
};

}  // namespace velkor
