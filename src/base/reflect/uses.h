#pragma once

#include "base/reflect/services.h"

#include <type_traits>

namespace velkor {

template <class... Items>
class Uses;
template <class T, BindingName kName>
class Named;

namespace detail {

/// One entry of a `Uses` list.
template <class T>
struct UsedService {
  static T& Get(Services& services) { return services.Get<T>(); }
  static void Check(Services& services) { Get(services); }
};

template <class T>
struct UsedService<T*> {
  static void Check(Services& services) { services.TryGet<T>(); }
};

template <class T, BindingName kName>
struct UsedService<Named<T, kName>> {
  static T& Get(Services& services) { return services.Get<T>(kName); }
  static void Check(Services& services) { Get(services); }
};

template <class... Items>
struct UsedService<Uses<Items...>> {
  static void Check(Services& services) { (UsedService<Items>::Check(services), ...); }
};

/// Whether an entry, or each entry of a nested list, is among others.
template <class Wanted, class Item>
inline constexpr bool kIsListed = std::is_same_v<Wanted, Item> || std::is_same_v<Wanted, Item*>;
template <class Wanted, class... Items>
inline constexpr bool kIsListed<Wanted, Uses<Items...>> = (kIsListed<Wanted, Items> || ...);
template <class... Wanted, class... Items>
inline constexpr bool kIsListed<Uses<Wanted...>, Uses<Items...>> = (kIsListed<Wanted, Uses<Items...>> && ...);

}  // namespace detail

/// Services that a class looks up while it works, rather than when it is made. Any other type doesn't compile:
///
///   INJECT(OfferController(Uses<ViewLockerManager, Popup*, Named<Logger, "OFFERS">> services));
///
///   services_.Get<ViewLockerManager>().Lock(…);
///   if (auto* popup = services_.TryGet<Popup>()) …  // a pointer in the list: it may be unbound
///
/// It converts to any shorter list, so functions take a `Uses`, too. A list may hold another one: what such a function
/// needs. `Context::CheckBindings` finds entries that no module binds.
template <class... Items>
class Uses {
 public:
  Uses() = default;
  Uses(Services& services) : services_(&services) {}  // NOLINT: a context has them all
  template <class... More>
    requires detail::kIsListed<Uses, Uses<More...>>
  Uses(const Uses<More...>& longer) : services_(longer.services_) {}  // NOLINT

  /// Also `Get<Named<Logger, "OFFERS">>()`.
  template <class T>
  auto& Get() const {
    static_assert(detail::kIsListed<std::remove_const_t<T>, Uses>, "the Uses list lacks this type");
    return detail::UsedService<T>::Get(*services_);
  }
  /// Null when nobody binds it.
  template <class T>
  T* TryGet() const {
    static_assert(detail::kIsListed<std::remove_const_t<T>*, Uses>, "the Uses list lacks this pointer");
    return services_->TryGet<T>();
  }
  /// Whether there is a context: templates in tests and tools may have none.
  explicit operator bool() const { return services_; }
  /// The context itself, for what makes objects or further contexts in it: `scene.Create(name, parent, …)`.
  Services& Container() const { return *services_; }

 private:
  template <class... Others>
  friend class Uses;

  Services* services_ = nullptr;
};

}  // namespace velkor
