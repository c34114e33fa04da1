#pragma once

#include "base/subscription.h"
#include "base/task_loop.h"

#include <functional>
#include <optional>
#include <tuple>
#include <type_traits>
#include <vector>

namespace velkor {

namespace detail {

class SignalCore;

/// One registration. `call` passes the dispatched values on, packed behind one pointer.
class Listener : public Endable {
 public:
  using Call = void (*)(Listener& self, void* values);
  explicit Listener(Call call) : call_(call) {}
  void End() final;

 private:
  friend class SignalCore;
  Call call_;
  SignalCore* signal_ = nullptr;  // null once it must not be called any more
};

/// The one implementation behind all signal types.
class SignalCore final : public RefCounted {
 public:
  ~SignalCore() override;
  void Add(Shared<Listener> listener, bool once);
  /// Calls the listeners, then the one-shot ones. Listeners that are added meanwhile wait for the next dispatch, ended
  /// ones are not called; one that throws is logged and the others go on.
  void Dispatch(void* values);
  /// Calls one listener, logging what it throws.
  static void CallOne(Listener& listener, void* values);

 private:
  friend class Listener;
  void Forget();

  std::vector<Shared<Listener>> listeners_, once_;
  int dispatching_ = 0;
  bool hasEnded_ = false;
};

template <class Function, class... Values>
class ListenerOf final : public Listener {
 public:
  explicit ListenerOf(Function function) : Listener(&Pass), function_(std::move(function)) {}

 private:
  static void Pass(Listener& self, void* values) {
    std::apply(static_cast<ListenerOf&>(self).function_, *static_cast<std::tuple<const Values&...>*>(values));
  }
  Function function_;
};

}  // namespace detail

/// What others see of a signal: they can listen. A latched signal calls each new listener at once with its values.
template <class... Values>
class ReadOnlySignal {
 public:
  ReadOnlySignal(const ReadOnlySignal&) = delete;
  ReadOnlySignal& operator=(const ReadOnlySignal&) = delete;

  template <std::invocable<const Values&...> Function>
  Subscription AddListener(Function function) {
    return Add(std::move(function), false);
  }
  /// Hears the next dispatch only. A latched signal without values calls at once and forgets; one with values calls at
  /// once and again at the next dispatch.
  template <std::invocable<const Values&...> Function>
  Subscription AddOnce(Function function) {
    return Add(std::move(function), true);
  }

 protected:
  ReadOnlySignal() = default;
  ~ReadOnlySignal() = default;

  using Packed = std::tuple<const Values&...>;

  template <class Function>
  Subscription Add(Function function, bool once) {
    Shared<detail::Listener> listener(new detail::ListenerOf<Function, Values...>(std::move(function)));
    if (!core_) core_ = Shared(new detail::SignalCore);
    Shared<detail::SignalCore> core = core_;  // the listener may destroy this signal
    if (latched_) {
      std::tuple<Values...> now = *latched_;
      Packed packed(now);
      detail::SignalCore::CallOne(*listener, &packed);
      if (once && sizeof...(Values) == 0) return {};
    }
    core->Add(listener, once);
    return Subscription(Shared<Endable>(listener));
  }

  Shared<detail::SignalCore> core_;
  std::optional<std::tuple<Values...>> latched_;
};

/// A typed signal. Its owner dispatches it; services offer it to others as a `ReadOnlySignal&`, or whole where others
/// may dispatch it too.
template <class... Values>
class Signal : public ReadOnlySignal<Values...> {
 public:
  void Dispatch(const Values&... values) {
    if (!this->core_) return;
    typename ReadOnlySignal<Values...>::Packed packed(values...);
    Shared<detail::SignalCore>(this->core_)->Dispatch(&packed);  // this signal may be gone when that returns
  }
  /// From now on every new listener is called at once with these values. Present listeners hear nothing of it.
  void StartAutoDispatching(const Values&... values) { this->latched_.emplace(values...); }
  void StopAutoDispatching() { this->latched_.reset(); }
};

/// Something that has happened once and for all: every listener is called at once.
template <class... Values>
class AutoDispatchingSignal : public ReadOnlySignal<Values...> {
 public:
  explicit AutoDispatchingSignal(const Values&... values) { this->latched_.emplace(values...); }
};

/// A signal whose listeners start tasks; whoever dispatches it can wait for all of them.
template <class... Values>
class CoroutineSignal {
 public:
  explicit CoroutineSignal(CoroutineRunner& runner) : runner_(runner) {}

  template <class Function>
    requires std::is_invocable_r_v<TaskHandle, Function, const Values&...>
  Subscription AddListener(Function function) {
    return calls_.AddListener(
        [function = std::move(function)](std::vector<TaskHandle>* tasks, const Values&... values) {
          tasks->push_back(function(values...));
        });
  }
  /// A task that ends when the listeners' tasks have ended; an empty handle without listeners.
  TaskHandle Dispatch(const Values&... values) {
    std::vector<TaskHandle> tasks;
    CoroutineRunner& runner = runner_;
    calls_.Dispatch(&tasks, values...);
    return runner.RunInParallel(std::move(tasks));
  }

 private:
  CoroutineRunner& runner_;
  Signal<std::vector<TaskHandle>*, Values...> calls_;
};

}  // namespace velkor
