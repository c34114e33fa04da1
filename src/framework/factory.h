#pragma once

#include "framework/binding.h"

#include <array>
#include <cstddef>
#include <memory>
#include <tuple>
#include <type_traits>
#include <utility>

namespace velkor {

/// Makes objects that their caller owns. `Factory<Card(CardConfig)>&` in an `INJECT` list needs no binding: the
/// `CardConfig` in Card's own `INJECT` list comes from the caller, the rest from the context. Several values keep their
/// order. For an interface a module binds the class: `BindFactory<ICard(CardConfig)>().To<Card>()`.
template <class T, class... Values>
class Factory<T(Values...)> {
 public:
  virtual ~Factory() = default;
  virtual std::unique_ptr<T> operator()(Values... values) const = 0;
};

namespace detail {

inline constexpr size_t kFromContext = size_t(-1);

/// For each parameter the number of the value that it takes, the next one of its type, or `kFromContext`. Both lists
/// end with null.
template <size_t kSize>
constexpr std::array<size_t, kSize> MatchValues(const std::array<TypeKey, kSize>& parameters, const TypeKey* value) {
  std::array<size_t, kSize> sources{};
  size_t taken = 0;
  for (size_t i = 0; i + 1 < kSize; ++i) sources[i] = value[taken] == parameters[i] ? taken++ : kFromContext;
  sources[kSize - 1] = taken;
  return sources;
}

template <class Class, class Signature>
class ClassFactory;

template <class Class, class T, class... Values>
class ClassFactory<Class, T(Values...)> final : public Factory<T(Values...)> {
 public:
  explicit ClassFactory(Services& services) : services_(services) {}

  std::unique_ptr<T> operator()(Values... values) const override {
    Asking asking(KeyOf<Class>());
    const void* const addresses[] = {std::addressof(values)..., nullptr};
    return std::unique_ptr<T>(New(addresses, static_cast<typename Class::Injected*>(nullptr)));
  }
  /// Asks for the services that its objects will need.
  static void Check(Services& services) {
    Asking asking(KeyOf<Class>());
    ClassFactory(services).New(nullptr, static_cast<typename Class::Injected*>(nullptr));
  }

 private:
  /// Without values it only asks for the services.
  template <class... Parameters>
  Class* New(const void* const* addresses, Class (*)(Parameters...)) const {
    static constexpr TypeKey kValues[] = {KeyOf<std::remove_cvref_t<Values>>()..., nullptr};
    static constexpr auto kSources = MatchValues(
        std::array<TypeKey, sizeof...(Parameters) + 1>{KeyOf<std::remove_cvref_t<Parameters>>()..., nullptr}, kValues);
    static_assert(kSources.back() == sizeof...(Values),
                  "the class's INJECT list lacks one of the factory's values, or has them in another order");
    return [&]<size_t... kIndex>(std::index_sequence<kIndex...>) -> Class* {
      if (!addresses) return (Ask<Parameters, kSources[kIndex]>(), ..., nullptr);
      return new Class(Get<Parameters, kSources[kIndex]>(addresses)...);
    }(std::index_sequence_for<Parameters...>());
  }

  template <class Parameter, size_t kSource>
  decltype(auto) Get(const void* const* addresses) const {
    if constexpr (kSource == kFromContext) {
      static_assert(Argument<Parameter>::kFromContext, "the factory's signature lacks a value of the INJECT list");
      return Argument<Parameter>::From(services_);
    } else {
      using Value = std::tuple_element_t<kSource, std::tuple<Values...>>;
      return static_cast<Value&&>(*static_cast<std::remove_reference_t<Value>*>(const_cast<void*>(addresses[kSource])));
    }
  }

  template <class Parameter, size_t kSource>
  void Ask() const {
    if constexpr (kSource == kFromContext) static_cast<void>(Argument<Parameter>::From(services_));
  }

  Services& services_;
};

template <class Class, class Signature>
void ManageFactory(Services* services, void** object) {
  if (!services) {
    delete static_cast<Factory<Signature>*>(object[0]);
  } else {
    object[0] = object[1] = static_cast<Factory<Signature>*>(new ClassFactory<Class, Signature>(*services));
    services->AddCheck(&ClassFactory<Class, Signature>::Check);
  }
}

template <class T, class... Values>
struct Argument<Factory<T(Values...)>&> {
  static constexpr bool kFromContext = true;
  static Factory<T(Values...)>& From(Services& services) {
    using Wanted = Factory<T(Values...)>;
    if constexpr (std::is_abstract_v<T>) {
      return services.Get<Wanted>();
    } else {
      return *static_cast<Wanted*>(services.FindOrMake(KeyOf<Wanted>(), &ManageFactory<T, T(Values...)>));
    }
  }
};

}  // namespace detail

/// What `BindFactory<ICard(CardConfig)>()` returns.
template <class Signature>
class [[nodiscard]] FactoryBindingBuilder {
 public:
  explicit FactoryBindingBuilder(detail::Binding& binding) : binding_(binding) {}
  /// The class of the objects that it makes. Each context makes them from what it sees itself.
  template <class T>
  BindingOptions To() const {
    binding_.SetMaker(KeyOf<Factory<Signature>>(), &detail::ManageFactory<T, Signature>);
    return BindingOptions(binding_).PerContext();
  }

 private:
  detail::Binding& binding_;
};

}  // namespace velkor
