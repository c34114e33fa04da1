/*
 * Calls listeners and forgets ended ones only when no dispatch is walking the lists. Ending a
 * listener clears its `signal_`, which `Dispatch` tests before each call; `Forget` later erases
 * such entries.
 */
#include "base/signal.h"

#include "base/log.h"

namespace velkor::detail {

void Listener::End() {
  if (signal_) signal_->hasEnded_ = true;
  if (auto* signal = std::exchange(signal_, nullptr); signal && !signal->dispatching_) signal->Forget();
}

SignalCore::~SignalCore() {
  for (auto* list : {&listeners_, &once_}) {
    for (Shared<Listener>& listener : *list) listener->signal_ = nullptr;
  }
}

void SignalCore::Add(Shared<Listener> listener, bool once) {
  listener->signal_ = this;
  (once ? once_ : listeners_).push_back(std::move(listener));
}

void SignalCore::CallOne(Listener& listener, void* values) {
  try {
    listener.call_(listener, values);
  } catch (...) {
    Logger::Get("DEFAULT").Error("A signal's listener failed: {}", MessageOf(std::current_exception()));
  }
}

void SignalCore::Dispatch(void* values) {
  ++dispatching_;
  // The end is fixed beforehand: with two listeners present and one added meanwhile, only indexes
  // 0 and 1 are called. Indexes also survive a reallocation of the vector.
  for (size_t i = 0, end = listeners_.size(); i < end; ++i) {
    Shared<Listener> listener = listeners_[i];
    if (listener->signal_) CallOne(*listener, values);
  }
  // One-shot listeners are forgotten before they are called: what they dispatch or add belongs to the next time.
  for (Shared<Listener>& listener : std::exchange(once_, {})) {
    if (std::exchange(listener->signal_, nullptr)) CallOne(*listener, values);
  }
  // A nested dispatch leaves the counter above zero, so erasing waits for the outermost one and
  // shifts no index in use.
  if (--dispatching_ == 0 && hasEnded_) Forget();
}

void SignalCore::Forget() {
  hasEnded_ = false;
  std::vector<Shared<Listener>> ended;  // their functions may own what listens here
  for (auto* list : {&listeners_, &once_}) {
    std::erase_if(*list, [&](Shared<Listener>& listener) {
      if (listener->signal_) return false;
      ended.push_back(std::move(listener));
      return true;
    });
  }
}

}  // namespace velkor::detail
