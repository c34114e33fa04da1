#pragma once

#include "base/forward.h"

#include <cstddef>
#include <cstring>
#include <type_traits>

namespace velkor {

/// Base of the objects whose methods can be called by name.
class MessageTarget {
 protected:
  MessageTarget() = default;
  MessageTarget(const MessageTarget&) = default;
  MessageTarget& operator=(const MessageTarget&) = default;
  virtual ~MessageTarget() = default;
};

/// A method listed with `f.Message("Collect", &Dialog::Collect)`. It may take one argument, which is read from JSON.
class Message {
 public:
  template <class Target, class... Argument>
  explicit Message(void (Target::*method)(Argument...)) : call_(&CallMethod<Target, Argument...>) {
    static_assert(sizeof method <= sizeof method_ && sizeof...(Argument) <= 1);
    std::memcpy(method_, &method, sizeof method);
  }

  /// The target must be of the class, or of one derived from the class, that listed the method.
  void Call(MessageTarget& target, const Json& argument) const { call_(method_, target, argument); }

 private:
  template <class Target, class... Argument>
  static void CallMethod(const std::byte* stored, MessageTarget& target, const Json& argument);

  alignas(void*) std::byte method_[2 * sizeof(void*)] = {};
  void (*call_)(const std::byte* stored, MessageTarget& target, const Json& argument);
};

}  // namespace velkor
