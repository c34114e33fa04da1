#pragma once

#include "base/async/signal.h"
#include "base/async/task_loop.h"
#include "base/ref_counted.h"
#include "base/reflect/services.h"
#include "framework/binding.h"
#include "framework/forward.h"

#include <cstddef>
#include <cstdint>
#include <exception>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace velkor {

/// Dispatched when the context that bound it begins to close.
class ContextDestroyedSignal : public Signal<> {};

/// Runs after every module's `OnPostBind`. Each context needs one.
class IContextPostBinder {
 public:
  virtual ~IContextPostBinder() = default;
  virtual void PostBindings() = 0;
};

/// Receives the errors of tasks that nobody waits for.
class IExceptionHandler {
 public:
  virtual ~IExceptionHandler() = default;
  virtual void Handle(const std::exception_ptr& error) = 0;
};

/// Owns the services that its modules bind: creates each on first use, destroys them in reverse order of creation.
/// A child context sees its own bindings, then its parent's cross-context ones.
///
/// A context gives out itself, its `CoroutineRunner` and its `ContextDestroyedSignal`; the first one also the
/// `TaskLoop`.
class Context final : public Services, public RefCounted {
 public:
  struct Closer {
    void operator()(Context* context) const;
  };
  /// Closes the context when it is destroyed. This may happen inside one of the context's own tasks.
  using Pointer = std::unique_ptr<Context, Closer>;

  static Pointer Create(TaskLoop& loop);
  /// Closes with its parent, if not before.
  static Pointer Create(Context& parent);

  /// Fails once the context has started.
  void AddModule(std::unique_ptr<ContextBindingModule> module);
  template <class Module, class... Arguments>
  void AddModule(Arguments&&... arguments) {
    AddModule(std::make_unique<Module>(std::forward<Arguments>(arguments)...));
  }
  /// Gives out an object that outlives the context; before or after the start.
  template <class T>
  void AddValueBinding(T& value) {
    AddObject(KeyOf<T>(), &value, nullptr);
  }
  template <class T>
  void AddValueBinding(std::unique_ptr<T> value) {
    AddObject(KeyOf<T>(), value.release(), &detail::Destroy<T>);
  }

  /// The same for child contexts, too.
  template <class T>
  void AddCrossContextValue(T& value) {
    AddObject(KeyOf<T>(), &value, nullptr, true);
  }

  /// Takes the modules through binding, post-binding, initialisation and launch.
  void Start();
  bool IsStarted() const { return phase_ != Phase::New; }

  CoroutineRunner& Runner() { return runner_; }

  /// Makes every service that this context binds, and asks for those that its factories will need. Answers what went
  /// wrong, a line each. For tests.
  std::vector<std::string> CheckBindings();

  void* Find(const BindingKey& key) override;
  void* FindOrMake(TypeKey type, detail::ManageObject manage) override;
  void AddCheck(void (*ask)(Services& services)) override;

 private:
  enum class Phase : uint8_t { New, Binding, Open, Closing, Closed };
  struct Place;
  struct Table;
  struct Freeing;

  Context(TaskLoop& loop, Context* parent);
  ~Context() override;
  std::string WhyMissing(const BindingKey& key) override;
  void Close();
  void FreeServices();
  void OnTaskError(const std::exception_ptr& error);

  void AddObject(TypeKey type, void* object, detail::ManageObject manage, bool crossContext = false);
  void AddBindings(ContextBindingModule& module);
  void Add(std::unique_ptr<detail::Binding> binding);
  void* Resolve(const Place& place);
  const Place& CopyForThis(const BindingKey& key, const detail::Binding& binding);

  Shared<Context> self_;  // until its owner releases it
  Shared<Context> parent_;
  std::vector<Context*> children_;  // that still have services, in order of creation
  std::vector<std::unique_ptr<ContextBindingModule>> modules_;
  size_t boundModules_ = 0;
  Phase phase_ = Phase::New;
  CoroutineRunner runner_;
  std::unique_ptr<Table> table_;
};

}  // namespace velkor
