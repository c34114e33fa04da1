#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"

#include <cstddef>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

namespace velkor {

namespace detail {

class SignalCore;

/// A pointer for each dispatched value, so that one compiled core serves all signal types.
using PackedValues = const void* const*;

/// Calls a listener's function, or destroys it when there are no values.
using UseFunction = void (*)(void* function, PackedValues values);

/// One registration.
class Listener final : public Endable {
 public:
  Listener(void* function, UseFunction use) : function_(function), use_(use) {}
  ~Listener() override { Release(); }
  void End() override;
  /// Calls the function, and logs what it throws.
  void Call(PackedValues values);

 private:
  friend SignalCore;
  /// The function may own what others wait for: it goes when it can't be called any more, whoever keeps this.
  void Release();

  void* function_;
  UseFunction use_;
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
  /// Calls the listeners, then the one-shot ones, among them those that a listener has just added. Others that are
  /// added meanwhile wait for the next dispatch; ended ones are not called.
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
  /// Takes over the function.
  Subscription Add(void* function, UseFunction use, bool once);
  void SetLatch(Shared<Latch> latch);

  Shared<SignalCore> core_;
};

/// Compiles faster than `std::invocable`.
template <class Function, class... Values>
concept IsListener = requires(Function& function, const Values&... values) { function(values...); };

template <class Function, class... Values>
struct FunctionOf {
  static void Use(void* function, PackedValues values) {
    if (values) {
      Call(*static_cast<Function*>(function), values, std::index_sequence_for<Values...>());
    } else {
      delete static_cast<Function*>(function);
    }
  }
  template <size_t... kIndex>
  static void Call(Function& function, PackedValues values, std::index_sequence<kIndex...>) {
    function(*static_cast<std::add_pointer_t<const Values&>>(const_cast<void*>(values[kIndex]))...);
  }
};

}  // namespace detail

/// What others see of a signal: they can listen. A latched signal calls each new listener at once with its values.
template <class... Values>
class ReadOnlySignal : public detail::SignalBase {
 public:
  template <class Function>
    requires detail::IsListener<Function, Values...>
  Subscription AddListener(Function function) {
    return Add(new Function(std::move(function)), &detail::FunctionOf<Function, Values...>::Use, false);
  }
  /// Gets the next dispatch only. A latched signal without values calls at once and forgets; one with values calls at
  /// once and again at the next dispatch.
  template <class Function>
    requires detail::IsListener<Function, Values...>
  Subscription AddOnce(Function function) {
    return Add(new Function(std::move(function)), &detail::FunctionOf<Function, Values...>::Use, true);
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
  /// From now on every new listener is called at once with these values. Current listeners aren't called.
  void StartAutoDispatching(const Values&... values) { this->Latch(false, values...); }
  void StopAutoDispatching() { this->SetLatch({}); }
  /// For a state that lasts: current listeners get it now, new ones when they are added. Latched first, so that a
  /// listener may publish the next state while it handles this one.
  void Publish(const Values&... values) {
    StartAutoDispatching(values...);
    Dispatch(values...);
  }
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
