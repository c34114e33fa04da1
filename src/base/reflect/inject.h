#pragma once

#include "base/reflect/services.h"
#include "base/reflect/uses.h"

#include <memory>

/// Declares a constructor and tells the container its parameter list:
///
///   INJECT(ServerConnector(MobileServer& server, Localizer& texts, Named<Logger, "NETWORK"> log));
///
/// References, `Named`, `Lazy`, `Uses` and pointers (null when unbound) come from the context. Values come from whoever
/// calls the class's `Factory`.
#define INJECT(...)             \
  using Injected = __VA_ARGS__; \
  __VA_ARGS__

namespace velkor {

/// Makes objects of one kind, taking values from its caller: `framework/factory.h`.
template <class Signature>
class Factory;

/// A service bound under a name.
template <class T, BindingName kName>
class Named {
 public:
  Named(T& service) : service_(service) {}  // NOLINT: tests pass the service itself
  operator T&() const { return service_; }  // NOLINT
  T& operator*() const { return service_; }
  T* operator->() const { return &service_; }

 private:
  T& service_;
};

/// A service that is looked up on first use, for two that need each other. Not before the constructors are done.
template <class T>
class Lazy {
 public:
  explicit Lazy(Services& services) : services_(&services), asker_(detail::Asking::Now()) {}
  Lazy(T& service) : service_(&service) {}  // NOLINT: tests pass the service itself
  T& operator*() const { return Get(); }
  T* operator->() const { return &Get(); }

 private:
  T& Get() const {
    if (!service_) {
      detail::Asking asking(asker_);
      service_ = &services_->Get<T>();
    }
    return *service_;
  }
  Services* services_ = nullptr;
  TypeKey asker_ = nullptr;
  mutable T* service_ = nullptr;
};

namespace detail {

/// Where one parameter of an `INJECT` list comes from.
template <class Parameter>
struct Argument {
  static constexpr bool kFromContext = false;
};

template <class T>
struct Argument<T&> {
  static constexpr bool kFromContext = true;
  VELKOR_GLUE static T& From(Services& services) { return services.Get<T>(); }
};

template <>
struct Argument<Services&> {
  static constexpr bool kFromContext = true;
  static Services& From(Services& services) { return services; }
};

template <class T>
struct Argument<T*> {
  static constexpr bool kFromContext = true;
  static T* From(Services& services) { return services.TryGet<T>(); }
};

template <class T, BindingName kName>
struct Argument<Named<T, kName>> {
  static constexpr bool kFromContext = true;
  static T& From(Services& services) { return services.Get<T>(kName); }
};

template <class T>
struct Argument<Lazy<T>> {
  static constexpr bool kFromContext = true;
  static Lazy<T> From(Services& services) {
    services.AddCheck(&UsedService<T>::Check);
    return Lazy<T>(services);
  }
};

template <class... Items>
struct Argument<Uses<Items...>> {
  static constexpr bool kFromContext = true;
  static Uses<Items...> From(Services& services) {
    services.AddCheck(&UsedService<Uses<Items...>>::Check);
    return services;
  }
};

template <class T, class... Parameters>
VELKOR_GLUE T* NewFrom(Services& services, T (*)(Parameters...)) {
  return new T(Argument<Parameters>::From(services)...);
}

template <class T>
VELKOR_GLUE T* New(Services& services) {
  if constexpr (requires { typename T::Injected; }) {
    return NewFrom(services, static_cast<typename T::Injected*>(nullptr));
  } else {
    return new T();
  }
}

template <class T, class Base, class... Parameters>
VELKOR_GLUE void InjectInto(T& target, Services& services, void (Base::*inject)(Parameters...)) {
  (target.*inject)(Argument<Parameters>::From(services)...);
}

}  // namespace detail

/// A new object, its constructor's parameters taken from the context.
template <class T>
std::unique_ptr<T> Make(Services& services) {
  detail::Asking asking(KeyOf<T>());
  return std::unique_ptr<T>(detail::New<T>(services));
}

/// Calls `target.Inject(…)` with services, where it has such a method.
template <class T>
void InjectInto(T& target, Services& services) {
  if constexpr (requires { &T::Inject; }) {
    detail::Asking asking(KeyOf<T>());
    detail::InjectInto(target, services, &T::Inject);
  }
}

}  // namespace velkor
