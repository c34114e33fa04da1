#pragma once

#include "base/reflect/inject.h"
#include "framework/forward.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <tuple>
#include <utility>

namespace velkor {

namespace detail {

/// One object and the types under which a context gives it out. Made on first use.
struct Binding {
  static constexpr size_t kMaximumKeys = 6;
  enum class State : uint8_t { Unmade, Making, Made };

  std::array<TypeKey, kMaximumKeys> keys{};
  std::array<void*, 1 + kMaximumKeys> object{};  // see `ManageObject`
  ManageObject manage = nullptr;                 // null for an object that outlives the context
  TypeKey type = nullptr;                        // the class of the object
  BindingName name;
  const ContextBindingModule* module = nullptr;  // that bound it
  State state = State::Unmade;
  bool crossContext = false;  // child contexts see it
  bool perContext = false;    // and make their own
  bool replaces = false, removes = false;

  Binding() = default;
  Binding(const Binding&) = delete;
  Binding& operator=(const Binding&) = delete;
  ~Binding() { Free(); }
  /// Destroys the object, if it is this binding's own.
  void Free();

  void AddKey(TypeKey key);
  void SetMaker(TypeKey type, ManageObject manage);
  void SetObject(ManageObject manage);
};

template <class T, class... Keys>
VELKOR_GLUE void Manage(Services* services, void** object) {
  if (!services) {
    delete static_cast<T*>(object[0]);
  } else {
    T* made = New<T>(*services);
    *object++ = made;
    ((*object++ = static_cast<Keys*>(made)), ...);
  }
}

template <class T>
void Destroy(Services*, void** object) {
  delete static_cast<T*>(object[0]);
}

}  // namespace detail

/// What may follow `To`: the name, and who sees the binding.
class BindingOptions {
 public:
  explicit BindingOptions(detail::Binding& binding) : binding_(binding) {}
  /// Only those who ask under this name get it.
  BindingOptions& ToName(const BindingName& name);
  /// Child contexts see it too.
  BindingOptions& CrossContext();
  /// Child contexts see it too, and each makes an object of its own from what it sees itself.
  BindingOptions& PerContext();

 private:
  detail::Binding& binding_;
};

/// What `Bind<T>()` returns. One object may answer for several types:
/// `Bind<IReceiver>().Bind<ISender>().To<Controller>()`.
template <class... Keys>
class [[nodiscard]] BindingBuilder {
 public:
  explicit BindingBuilder(detail::Binding& binding) : binding_(binding) {}

  template <class Key>
  BindingBuilder<Keys..., Key> Bind() const {
    binding_.AddKey(KeyOf<Key>());
    return BindingBuilder<Keys..., Key>(binding_);
  }
  /// An object of this class, made on first use.
  template <class T>
  BindingOptions To() const {
    binding_.SetMaker(KeyOf<T>(), &detail::Manage<T, Keys...>);
    return BindingOptions(binding_);
  }
  /// For a class that is its own key.
  BindingOptions ToSelf() const { return To<std::tuple_element_t<0, std::tuple<Keys...>>>(); }
  /// An object that outlives the context.
  template <class T>
  BindingOptions To(T& object) const {
    binding_.object = {&object, static_cast<Keys*>(&object)...};
    binding_.SetObject(nullptr);
    return BindingOptions(binding_);
  }
  /// An object that the context owns from now on.
  template <class T>
  BindingOptions To(std::unique_ptr<T> object) const {
    BindingOptions options = To(*object.release());
    binding_.SetObject(&detail::Destroy<T>);
    return options;
  }

 private:
  detail::Binding& binding_;
};

}  // namespace velkor
