#pragma once

#include "base/inject.h"

#include <array>
#include <functional>
#include <memory>
#include <tuple>

namespace velkor {

/// Makes objects that their caller owns. `Factory<Card(CardConfig)>&` in an `INJECT` list needs no binding: the values
/// of Card's own `INJECT` list come from the caller, in order, everything else from the context. For an interface bind
/// which class is made: `BindFactory<ICard(CardConfig)>().To<Card>()`.
template <class T, class... Values>
class Factory<T(Values...)> {
 public:
  explicit Factory(std::function<std::unique_ptr<T>(Values...)> make) : make_(std::move(make)) {}
  std::unique_ptr<T> operator()(Values... values) const { return make_(std::forward<Values>(values)...); }

 private:
  std::function<std::unique_ptr<T>(Values...)> make_;
};

namespace detail {

inline constexpr size_t kFromContext = size_t(-1);

/// For each parameter the number of the caller's value that it takes, the next one of its type, or `kFromContext`.
template <size_t kParameters, size_t kValues>
constexpr std::array<size_t, kParameters> MatchValues(std::array<TypeKey, kParameters> parameters,
                                                      std::array<TypeKey, kValues> values) {
  std::array<size_t, kParameters> sources{};
  size_t next = 0;
  for (size_t i = 0; i < kParameters; ++i) {
    sources[i] = next < kValues && parameters[i] == values[next] ? next++ : kFromContext;
  }
  return sources;
}

template <size_t kSource, class Parameter, class Values>
decltype(auto) ValueOrService(Services& services, Values& values) {
  if constexpr (kSource != kFromContext) {
    return std::get<kSource>(std::move(values));
  } else {
    static_assert(Argument<Parameter>::kFromContext,
                  "the factory's signature lacks a value that the constructor takes");
    return Argument<Parameter>::From(services);
  }
}

template <class T, class... Parameters, class... Values>
std::unique_ptr<T> MakeWith(Services& services, std::tuple<Values&&...> values, T (*)(Parameters...)) {
  static constexpr auto kSources =
      MatchValues(std::array<TypeKey, sizeof...(Parameters)>{KeyOf<std::remove_cvref_t<Parameters>>()...},
                  std::array<TypeKey, sizeof...(Values)>{KeyOf<std::remove_cvref_t<Values>>()...});
  return [&]<size_t... kIndex>(std::index_sequence<kIndex...>) {
    static_assert((0 + ... + (kSources[kIndex] != kFromContext)) == sizeof...(Values),
                  "the factory's signature has a value that the constructor does not take, or another order");
    return std::unique_ptr<T>(new T(ValueOrService<kSources[kIndex], Parameters>(services, values)...));
  }(std::index_sequence_for<Parameters...>());
}

/// The factory of `T` that makes objects of class `Class`.
template <class Class, class T, class... Values>
Made MakeFactory(Services& services, std::type_identity<T(Values...)>) {
  auto make = [&services](Values... values) -> std::unique_ptr<T> {
    Asking asking(KeyOf<Class>());
    return MakeWith(services, std::tuple<Values&&...>(std::forward<Values>(values)...),
                    static_cast<std::add_pointer_t<typename Class::Injected>>(nullptr));
  };
  using Made = Factory<T(Values...)>;
  return {new Made(std::move(make)), &Destroy<Made>};
}

template <class T, class... Values>
struct Argument<Factory<T(Values...)>&> {
  static constexpr bool kFromContext = true;
  static Factory<T(Values...)>& From(Services& services) {
    if constexpr (std::is_abstract_v<T>) {
      return services.Get<Factory<T(Values...)>>();
    } else {
      return services.GetOrMake<Factory<T(Values...)>>(
          [](Services& own) { return MakeFactory<T>(own, std::type_identity<T(Values...)>()); });
    }
  }
};

}  // namespace detail

}  // namespace velkor
