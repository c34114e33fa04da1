#pragma once

#include "base/async/subscription.h"

#include <any>
#include <concepts>
#include <cstddef>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

namespace velkor {

/// Events by name, for code that shares no signal. One registry for the whole program; the newest callback is called
/// first.
class EventController {
 public:
  /// The callback is registered until its subscription ends or it returns false.
  ///
  ///   spin_ = EventController::OnEvent<int>("Spin", [](int bet) { … });
  ///
  /// A value that is missing or of another type arrives as `T()`.
  template <class... Values, std::invocable<Values...> Callback>
  static Subscription OnEvent(std::string name, Callback callback) {
    return Register(std::move(name), [callback = std::move(callback)](std::span<const std::any> values) mutable {
      [[maybe_unused]] size_t i = 0;
      std::tuple<Values...> typed{Cast<Values>(values, i++)...};
      if constexpr (std::same_as<std::invoke_result_t<Callback, Values...>, bool>) {
        return std::apply(callback, std::move(typed));
      } else {
        std::apply(callback, std::move(typed));
        return true;
      }
    });
  }

  template <class... Values>
  static void TriggerEvent(const std::string& name, const Values&... values) {
    Execute(name, std::vector<std::any>{Pack(values)...});
  }

  static void RemoveEvent(const std::string& name);
  static void RemoveAllEvents();
  static std::vector<int> GetRegisteredIDs(const std::string& name);

 private:
  using EventDelegate = std::function<bool(std::span<const std::any> values)>;

  template <class T>
  static T Cast(std::span<const std::any> values, size_t index) {
    const T* value = index < values.size() ? std::any_cast<T>(&values[index]) : nullptr;
    return value ? *value : T();
  }
  template <class T>
  static std::any Pack(const T& value) {
    if constexpr (std::convertible_to<T, std::string_view>) {
      return std::string(value);
    } else {
      return value;
    }
  }

  static Subscription Register(std::string name, EventDelegate callback);
  static void Execute(const std::string& name, std::span<const std::any> values);
};

}  // namespace velkor
