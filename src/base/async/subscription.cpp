/*
 * Lets a plain function serve as what a subscription ends, logging what it throws, and ends an
 * owner's subscriptions one by one.
 */
#include "base/async/subscription.h"

#include "base/log/log.h"

namespace velkor {

namespace {

class CallAtEnd final : public Endable {
 public:
  explicit CallAtEnd(std::function<void()> end) : end_(std::move(end)) {}
  void End() override {
    try {
      end_();
    } catch (...) {
      Logger::Get("DEFAULT").Error(std::current_exception(), "The end of a subscription failed:");
    }
  }

 private:
  std::function<void()> end_;
};

}  // namespace

Subscription::Subscription(std::function<void()> end) : target_(new CallAtEnd(std::move(end))) {}

void Subscriptions::Clear() {
  while (!all_.empty()) {
    // Taken out before it ends, so that code run by its end may add to the list.
    Subscription last = std::move(all_.back());
    all_.pop_back();
  }
}

}  // namespace velkor
