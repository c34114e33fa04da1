#pragma once

#include "base/reflect/uses.h"

#include <utility>

namespace velkor {

/// A function without state that gets services from whichever context calls it, for tables that features fill. Its
/// first parameter says which:
///
///   using Setter = ServiceFunction<void(EventParams&)>;
///
///   setters.push_back([](Uses<Wallet> services, EventParams& params) { … });
template <class Signature>
class ServiceFunction;

template <class Result, class... Arguments>
class ServiceFunction<Result(Arguments...)> {
 public:
  template <class Used>
  ServiceFunction(Result (*function)(Used, Arguments...))  // NOLINT: functions are written where they are added
      : function_(reinterpret_cast<void (*)()>(function)),
        call_([](void (*erased)(), Services& services, Arguments... arguments) -> Result {
          return reinterpret_cast<Result (*)(Used, Arguments...)>(erased)(services,
                                                                          std::forward<Arguments>(arguments)...);
        }),
        check_(&detail::UsedService<Used>::Check) {}
  template <class Lambda>
    requires requires(Lambda lambda) { *+lambda; }
  ServiceFunction(Lambda lambda) : ServiceFunction(+lambda) {}  // NOLINT

  Result operator()(Services& services, Arguments... arguments) const {
    return call_(function_, services, std::forward<Arguments>(arguments)...);
  }
  /// Lets `Context::CheckBindings` ask for what it needs.
  void AddCheck(Services& services) const { services.AddCheck(check_); }

 private:
  void (*function_)();
  Result (*call_)(void (*)(), Services&, Arguments...);
  void (*check_)(Services& services);
};

}  // namespace velkor
