#pragma once

#include "base/subscription.h"
#include "base/task_loop.h"

#include <concepts>
#include <cstddef>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>
#include <vector>

namespace velkor {

namespace detail {

class SignalCore;

/// A pointer for each dispatched value, so that one compiled core serves all signal types.
using PackedValues = const void* const*;

/// One registration.
class Listener : public Endable {
 public:
  void End() final;
  /// Calls the function, and logs what it throws.
  void Call(PackedValues values);

 protected:
  virtual void Pass(PackedValues values) = 0;
  /// Destroys the function, which may own what others wait for.
  virtual void Release() = 0;

 private:
  friend SignalCore;
  SignalCore* signal_ = nullptr;  // null once it must not be called any more
};

/// Calls new listeners at once, with values that it keeps.
struct Latch : RefCounted {
  std::function<void(Listener&)> call;
  bool hasValues = false;
  bool isForever = false;
};

/// What all signals do, whatever their values.
class SignalCore final : public RefCounted {
 public:
  Subscription Add(Shared<Listener> listener, bool once);
  /// Calls the listeners, then the one-shot ones. Those that are added meanwhile wait for the next dispatch, ended ones
  /// are not called.
  void Dispatch(PackedValues values);
  void SetLatch(Shared<Latch> latch) { latch_ = std::move(latch); }
  /// The signal has gone: no listener is called any more, even if a dispatch is under way.
  void Close();

 private:
  friend Listener;
  void Remove(const Listener& listener);
  void RemoveEnded();

  std::vector<Shared<Listener>> listeners_, once_;
  Shared<Latch> latch_;
  int dispatching_ = 0;
  bool hasEnded_ = false;
  bool isClosed_ = false;
};

/// Owns the core, which is made when it is first needed.
class SignalBase {
 public:
  SignalBase(const SignalBase&) = delete;
  SignalBase& operator=(const SignalBase&) = delete;

 protected:
  SignalBase() = default;
  ~SignalBase() {
    if (core_) core_->Close();
  }
  Subscription Add(Shared<Listener> listener, bool once);
  void SetLatch(Shared<Latch> latch);

  Shared<SignalCore> core_;
};

template <class Function, class... Values>
class ListenerOf final : public Listener {
 public:
  explicit ListenerOf(Function function) : function_(std::move(function)) {}

 private:
  void Pass(PackedValues values) override { Unpack(values, std::index_sequence_for<Values...>()); }
  template <size_t... kIndex>
  void Unpack([[maybe_unused]] PackedValues values, std::index_sequence<kIndex...>) {
    (*function_)(*static_cast<std::add_pointer_t<const Values&>>(const_cast<void*>(values[kIndex]))...);
  }
  void Release() override { function_.reset(); }

  std::optional<Function> function_;
};

}  // namespace detail

/// What others see of a signal: they can listen. A latched signal calls each new listener at once with its values.
template <class... Values>
class ReadOnlySignal : public detail::SignalBase {
 public:
  template <std::invocable<const Values&...> Function>
  Subscription AddListener(Function function) {
    return Add(Wrap(std::move(function)), false);
  }
  /// Hears the next dispatch only. A latched signal without values calls at once and forgets; one with values calls at
  /// once and again at the next dispatch.
  template <std::invocable<const Values&...> Function>
  Subscription AddOnce(Function function) {
    return Add(Wrap(std::move(function)), true);
  }

 protected:
  ReadOnlySignal() = default;
  ~ReadOnlySignal() = default;

  void Latch(bool isForever, const Values&... values) {
    static_assert((!std::is_reference_v<Values> && ...), "a latched signal keeps its values");
    Shared latch(new detail::Latch);
    latch->call = [... values = values](detail::Listener& listener) {
      const void* packed[] = {std::addressof(values)..., nullptr};
      listener.Call(packed);
    };
    latch->hasValues = sizeof...(Values) > 0;
    latch->isForever = isForever;
    SetLatch(std::move(latch));
  }

 private:
  template <class Function>
  static Shared<detail::Listener> Wrap(Function function) {
    return Shared<detail::Listener>(new detail::ListenerOf<Function, Values...>(std::move(function)));
  }
};

/// A typed signal. Its owner dispatches it; services offer it to others as a `ReadOnlySignal&`, or whole where others
/// may dispatch it too.
template <class... Values>
class Signal : public ReadOnlySignal<Values...> {
 public:
  /// Takes values by value: a listener may change or destroy what they came from.
  void Dispatch(Values... values) {
    const void* packed[] = {std::addressof(values)..., nullptr};
    if (this->core_) this->core_->Dispatch(packed);  // this signal may be gone when that returns
  }
  /// From now on every new listener is called at once with these values. Present listeners hear nothing of it.
  void StartAutoDispatching(const Values&... values) { this->Latch(false, values...); }
  void StopAutoDispatching() { this->SetLatch({}); }
};

/// Something that has happened once and for all: every listener is called at once, and none is kept.
template <class... Values>
class AutoDispatchingSignal : public ReadOnlySignal<Values...> {
 public:
  explicit AutoDispatchingSignal(const Values&... values) { this->Latch(true, values...); }
};

/// A signal whose listeners start tasks; whoever dispatches it can wait for all of them.
template <class... Values>
class CoroutineSignal {
 public:
  explicit CoroutineSignal(CoroutineRunner& runner) : runner_(runner) {}

  template <class Function>
    requires std::is_invocable_r_v<TaskHandle, Function, const Values&...>
  Subscription AddListener(Function function) {
    return calls_.AddListener([function = std::move(function)](Tasks& tasks, const Values&... values) {
      tasks.push_back(function(values...));
    });
  }
  /// A task that ends when the listeners' tasks have ended; an empty handle without listeners.
  TaskHandle Dispatch(const Values&... values) {
    Tasks tasks;
    CoroutineRunner& runner = runner_;
    calls_.Dispatch(tasks, values...);
    return runner.RunInParallel(std::move(tasks));
  }

 private:
  using Tasks = std::vector<TaskHandle>;
  CoroutineRunner& runner_;
  Signal<Tasks&, Values...> calls_;
};

}  // namespace velkor
