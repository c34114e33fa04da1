#pragma once

#include "base/ref_counted.h"

#include <functional>
#include <utility>
#include <vector>

namespace velkor {

/// What a `Subscription` ends: a listener, a lock, a request, a loading mark.
class Endable : public RefCounted {
 public:
  /// Called once, by the subscription. Must not throw.
  virtual void End() = 0;
};

/// Whoever holds it keeps something going; destroying it ends that. Keep it in a member declared last.
class [[nodiscard]] Subscription {
 public:
  Subscription() = default;
  explicit Subscription(Shared<Endable> target) : target_(std::move(target)) {}
  /// Runs `end` when the subscription ends.
  explicit Subscription(std::function<void()> end);
  Subscription(Subscription&& other) noexcept = default;
  Subscription& operator=(Subscription other) noexcept {  // ends what it held
    std::swap(target_, other.target_);
    return *this;
  }
  ~Subscription() { End(); }

  void End() {
    if (auto target = std::exchange(target_, {})) target->End();
  }
  explicit operator bool() const { return bool(target_); }

 private:
  Shared<Endable> target_;
};

/// Several subscriptions of one owner, ended in reverse order.
class Subscriptions {
 public:
  Subscriptions() = default;
  Subscriptions(Subscriptions&&) = default;
  Subscriptions& operator=(Subscriptions other) noexcept {
    std::swap(all_, other.all_);
    return *this;
  }
  ~Subscriptions() { Clear(); }

  Subscriptions& operator+=(Subscription subscription) {
    all_.push_back(std::move(subscription));
    return *this;
  }
  void Clear();

 private:
  std::vector<Subscription> all_;
};

}  // namespace velkor
