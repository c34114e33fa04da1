#pragma once

#include "base/async/signal.h"
#include "base/json/json.h"

namespace velkor::platform {

/// The signed-in user, for the support desk. The default bodies serve editions without sign-in.
class ISupportUser {
 public:
  virtual ~ISupportUser() = default;
  /// An object of texts; missing when there is no user.
  virtual Json GetMetadata() const { return {}; }
  virtual ReadOnlySignal<>& LoginSuccessSignal() { return never_; }
  virtual ReadOnlySignal<>& LogoutSuccessSignal() { return never_; }

 private:
  Signal<> never_;
};

}  // namespace velkor::platform
