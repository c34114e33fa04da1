#pragma once

#include "base/reflect/type_key.h"

#include <cstddef>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>

// Sanitizers would double what a binding costs to compile, and have nothing to find in these calls.
#define VELKOR_GLUE __attribute__((no_sanitize("address", "undefined")))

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
  constexpr BindingName(Enum value) : enumeration(KeyOf<Enum>()), number(static_cast<int64_t>(value)) {}

  constexpr bool operator==(const BindingName&) const = default;
  constexpr bool IsEmpty() const { return !enumeration && !text[0]; }
  /// For messages: the text, or the enumeration and its number.
  std::string ToText() const;

  char text[48] = {};
  TypeKey enumeration = nullptr;
  int64_t number = 0;
};

struct BindingKey {
  TypeKey type = nullptr;
  BindingName name;
  bool operator==(const BindingKey&) const = default;
  /// For messages: the type, and the name if there is one.
  std::string ToText() const;
};

/// Services that can't be resolved as the modules bound them; the message names the types and who asked.
class BindingException : public std::runtime_error {
  using runtime_error::runtime_error;
};

/// Asked for a service that nobody bound.
class MissingBindingException : public BindingException {
  using BindingException::BindingException;
};

class Services;

namespace detail {

/// Makes an object from services, or destroys it where these are null. The object is in `object[0]`; what each type
/// sees under which it is bound, from `object[1]` on.
using ManageObject = void (*)(Services* services, void** object);

/// Lives on the stack while an object of that type is made or filled, so that errors can tell who asked for what.
class Asking {
 public:
  explicit Asking(TypeKey asker);
  Asking(const Asking&) = delete;
  Asking& operator=(const Asking&) = delete;
  ~Asking();

  /// Who asks just now; null outside the container.
  static TypeKey Now();
  /// "A needs B needs ", the outermost first.
  static std::string Chain();

 private:
  TypeKey asker_;
  const Asking* outer_;
};

}  // namespace detail

/// Gives out the services that a context can see. Contexts implement it; components and factories receive it.
class Services {
 public:
  virtual ~Services() = default;

  template <class T>
  VELKOR_GLUE T& Get() {
    return *static_cast<T*>(Require(KeyOf<std::remove_const_t<T>>()));
  }
  template <class T>
  T& Get(const BindingName& name) {
    return *static_cast<T*>(Require(KeyOf<std::remove_const_t<T>>(), name));
  }
  /// Null when there is no such binding.
  template <class T>
  T* TryGet(const BindingName& name = {}) {
    return static_cast<T*>(Find({KeyOf<std::remove_const_t<T>>(), name}));
  }

  // The same without the type. `Require` throws `MissingBindingException`.
  void* Require(TypeKey type, const BindingName& name = {});
  virtual void* Find(const BindingKey& key) = 0;
  /// For helpers of the container that need no binding: this context gets its own if it sees none.
  virtual void* FindOrMake(TypeKey type, detail::ManageObject manage) = 0;
  /// A test for later: it asks for services that nobody has needed yet, and throws if they can't be resolved. Adding it
  /// again for the same class does nothing.
  virtual void AddCheck(void (*)(Services& services)) {}

 protected:
  /// Why `Find` found nothing: "which no module binds".
  virtual std::string WhyMissing(const BindingKey& key) = 0;
};

}  // namespace velkor
