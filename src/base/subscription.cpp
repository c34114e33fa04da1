/*
 * Wraps a plain function as something that can be ended, and clears a group of subscriptions from
 * last to first.
 */
#include "base/subscription.h"

namespace velkor {

namespace {

class CallAtEnd final : public Endable {
 public:
  explicit CallAtEnd(std::function<void()> end) : end_(std::move(end)) {}
  void End() override { end_(); }

 private:
  std::function<void()> end_;
};

}  // namespace

Subscription::Subscription(std::function<void()> end) : target_(new CallAtEnd(std::move(end))) {}

void Subscriptions::Clear() {
  while (!all_.empty()) {
    // Taken out before it is destroyed, so the list is consistent if that reaches it again.
    Subscription last = std::move(all_.back());
    all_.pop_back();
  }
}

}  // namespace velkor
