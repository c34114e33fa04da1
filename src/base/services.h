#pragma once

#include "base/type_key.h"

#include <memory>
#include <stdexcept>
#include <string>
#include <type_traits>

namespace velkor {

/// What tells several bindings of one type apart: a text or an enumeration value. An enumeration value never equals
/// its own text.
struct BindingName {
  constexpr BindingName() = default;
  constexpr BindingName(std::string_view name) {  // NOLINT: names are written where they are used
    if (name.size() >= sizeof text) throw std::length_error("a binding's name has at most 47 characters");
    for (size_t i = 0; i < name.size(); ++i) text[i] = name[i];
  }
  constexpr BindingName(const char* name) : BindingName(std::string_view(name)) {}
  template <class Enum>
    requires std::is_enum_v<Enum>
  constexpr BindingName(Enum value) : enumeration(KeyOf<Enum>()), number(static_cast<long>(value)) {}

  constexpr bool operator==(const BindingName&) const = default;
  constexpr bool IsEmpty() const { return !enumeration && !text[0]; }
  /// For messages: the text, or the enumeration and its number.
  std::string ToText() const;

  char text[48] = {};
  TypeKey enumeration = nullptr;
  long number = 0;
};

struct BindingKey {
  TypeKey type = nullptr;
  BindingName name;
  bool operator==(const BindingKey&) const = default;
};

/// Services that can't be had as the modules bound them; the message names the types and who asked.
class BindingException : public std::runtime_error {
  using runtime_error::runtime_error;
};

/// Asked for a service that nobody bound.
class MissingBindingException : public BindingException {
  using BindingException::BindingException;
};

namespace detail {

/// Stands on the stack while an object of that type is made or filled, so that errors can tell who asked for what.
class Asking {
 public:
  explicit Asking(TypeKey asker);
  Asking(const Asking&) = delete;
  Asking& operator=(const Asking&) = delete;
  ~Asking();

  /// "A needs B needs ", the outermost first.
  static std::string Chain();

 private:
  TypeKey asker_;
  const Asking* outer_;
};

/// An object that a context keeps.
struct Made {
  void* object = nullptr;
  void (*destroy)(void*) = nullptr;
};

template <class T>
void Destroy(void* object) {
  delete static_cast<T*>(object);
}

}  // namespace detail

/// Gives out the services that a context can see. Contexts implement it; components and factories receive it.
class Services {
 public:
  virtual ~Services() = default;

  template <class T>
  T& Get(const BindingName& name = {}) {
    return *static_cast<T*>(Require({KeyOf<std::remove_const_t<T>>(), name}));
  }
  /// Null when there is no such binding.
  template <class T>
  T* TryGet(const BindingName& name = {}) {
    return static_cast<T*>(Find({KeyOf<std::remove_const_t<T>>(), name}));
  }
  /// For helpers of the container that need no binding: makes one for this context if there is none.
  template <class T>
  T& GetOrMake(detail::Made (*make)(Services&)) {
    return *static_cast<T*>(FindOrMake({KeyOf<T>(), {}}, make));
  }

 protected:
  virtual void* Find(const BindingKey& key) = 0;
  /// Like `Find`, but throws `MissingBindingException`.
  virtual void* Require(const BindingKey& key) = 0;
  virtual void* FindOrMake(const BindingKey& key, detail::Made (*make)(Services&)) = 0;
};

}  // namespace velkor
