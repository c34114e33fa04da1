#pragma once

#include "base/inject.h"
#include "framework/factory.h"

#include <array>
#include <memory>
#include <utility>

namespace velkor {

class ContextBindingModule;

namespace detail {

inline constexpr size_t kMaximumKeys = 6;

/// One object and the types under which a context gives it out. Made on first use.
struct Binding {
  enum class State : uint8_t { Waiting, Making, Ready };
  using MakeObject = void (*)(Services&, Binding&);

  std::array<TypeKey, kMaximumKeys> keys{};
  std::array<void*, kMaximumKeys> views{};  // the object as each of these types sees it
  BindingName name;
  MakeObject make = nullptr;  // null for an object that was given
  Made made;
  const ContextBindingModule* module = nullptr;  // that bound it
  State state = State::Waiting;
  bool crossContext = false, perContext = false, replaces = false, removes = false;

  Binding() = default;
  Binding(const Binding&) = delete;
  Binding& operator=(const Binding&) = delete;
  ~Binding() { Free(); }
  void Free() {
    if (Made old = std::exchange(made, {}); old.destroy) old.destroy(old.object);
  }
  template <class T, class... Keys>
  void Set(T* object, void (*destroy)(void*)) {
    made = {object, destroy};
    views = {static_cast<Keys*>(object)...};
    state = State::Ready;
  }
};

template <class T, class... Keys>
void MakeBound(Services& services, Binding& binding) {
  binding.Set<T, Keys...>(Make<T>(services).release(), &Destroy<T>);
}

template <class T, class Signature>
void MakeBoundFactory(Services& services, Binding& binding) {
  Made made = MakeFactory<T>(services, std::type_identity<Signature>());
  binding.Set<Factory<Signature>, Factory<Signature>>(static_cast<Factory<Signature>*>(made.object), made.destroy);
}

}  // namespace detail

/// What follows `To`: the name and who sees the binding.
class BindingOptions {
 public:
  explicit BindingOptions(detail::Binding& binding) : binding_(binding) {}
  /// Only those who ask under this name get it.
  BindingOptions& ToName(const BindingName& name) {
    binding_.name = name;
    return *this;
  }
  /// Child contexts see it too.
  BindingOptions& CrossContext() {
    binding_.crossContext = true;
    return *this;
  }
  /// Child contexts see it too, and each makes an object of its own from what it sees itself.
  BindingOptions& PerContext() {
    binding_.crossContext = binding_.perContext = true;
    return *this;
  }

 private:
  detail::Binding& binding_;
};

/// What `Bind<T>()` returns: `Bind<IReceiver>().Bind<ISender>().To<Controller>()`.
template <class... Keys>
class [[nodiscard]] BindingBuilder {
 public:
  BindingBuilder(ContextBindingModule& module, bool replaces) : module_(module), replaces_(replaces) {}

  /// One more type under which the same object answers.
  template <class Key>
  BindingBuilder<Keys..., Key> Bind() const {
    return {module_, replaces_};
  }
  /// An object of this class, made on first use.
  template <class T>
  BindingOptions To() const {
    return BindingOptions(Add(&detail::MakeBound<T, Keys...>));
  }
  /// For a class that is its own key.
  BindingOptions ToSelf() const { return To<std::tuple_element_t<0, std::tuple<Keys...>>>(); }
  /// An object that outlives the context.
  template <class T>
  BindingOptions To(T& object) const {
    detail::Binding& binding = Add(nullptr);
    binding.Set<T, Keys...>(&object, nullptr);
    return BindingOptions(binding);
  }
  /// An object that the context owns from now on.
  template <class T>
  BindingOptions To(std::unique_ptr<T> object) const {
    detail::Binding& binding = Add(nullptr);
    binding.Set<T, Keys...>(object.release(), &detail::Destroy<T>);
    return BindingOptions(binding);
  }

 private:
  detail::Binding& Add(detail::Binding::MakeObject make) const;

  ContextBindingModule& module_;
  bool replaces_;
};

/// What `BindFactory<ICard(CardConfig)>()` returns.
template <class Signature>
class [[nodiscard]] FactoryBindingBuilder {
 public:
  explicit FactoryBindingBuilder(ContextBindingModule& module) : module_(module) {}
  template <class T>
  BindingOptions To() const;

 private:
  ContextBindingModule& module_;
};

}  // namespace velkor
