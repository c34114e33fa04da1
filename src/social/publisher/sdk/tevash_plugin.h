#pragma once

#include "base/json/json.h"
#include "social/forward.h"

#include <string_view>

namespace velkor::social {

/// The regional publisher's native plug-in. Most methods take a callback key, and answer later with a message to the
/// bridge: "key|onLogin|result".
class ITevashPlugin {
 public:
  virtual ~ITevashPlugin() = default;
  virtual void Initialize(TVPlugController& bridge) = 0;
  /// `arguments` is an array. Missing for a method without a result.
  virtual Json Call(std::string_view method, const Json& arguments) = 0;
};

}  // namespace velkor::social
