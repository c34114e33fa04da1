/*
 * Keeps listeners, calls them with packed values and drops them once ended. A registration goes
 * from the typed signal to a shared core, which first lets a latch call the new listener and then
 * stores it if it is still wanted. A listener whose signal pointer is null is skipped from then
 * on. While a dispatch is under way, ended listeners stay in the list, and the outermost dispatch
 * removes them at its end.
 */
#include "base/async/signal.h"

#include "base/log/log.h"

#include <algorithm>

namespace velkor::detail {

namespace {

void LogFailure() { Logger::Get("DEFAULT").Error(std::current_exception(), "A signal's listener failed:"); }

}  // namespace

void Listener::End() {
  if (auto* signal = std::exchange(signal_, nullptr)) signal->Remove(*this);
}

void Listener::Release() {
  if (void* function = std::exchange(function_, nullptr)) use_(function, nullptr);
}

void Listener::Call(PackedValues values) {
  try {
    use_(function_, values);
  } catch (...) {
    LogFailure();
  }
}

Subscription SignalCore::Add(Shared<Listener> listener, bool once) {
  const Shared keep(this);  // the listener may destroy the signal
  // A copy keeps the latch alive if the listener replaces it while being called.
  if (const Shared<Latch> latch = latch_) {
    latch->call(*listener);
    if (latch->isForever || (once && !latch->hasValues)) return {};
  }
  if (isClosed_) return {};
  listener->signal_ = this;
  (once ? once_ : listeners_).push_back(listener);
  return Subscription(Shared<Endable>(listener));
}

void SignalCore::Dispatch(PackedValues values) {
  const Shared keep(this);
  ++dispatching_;
  // A listener may add others and so move the vector's storage, hence indices and a fixed end:
  // with 3 at the start, a fourth waits. The index advances before the call, so after a throw the
  // loop goes on with the next one.
  for (size_t i = 0, end = listeners_.size(); i < end;) {
    try {
      while (i < end) {
        Listener& listener = *listeners_[i++];
        if (listener.signal_) listener.use_(listener.function_, values);
      }
    } catch (...) {
      LogFailure();  // and the others go on
    }
  }
  // One-shot listeners are forgotten before they are called: what they dispatch or add belongs to the next time.
  for (const Shared<Listener>& listener : std::exchange(once_, {})) {
    // Close no longer finds these in its lists, hence the extra look at the flag.
    if (std::exchange(listener->signal_, nullptr) && !isClosed_) listener->Call(values);
    listener->Release();
  }
  if (--dispatching_ == 0 && hasEnded_) RemoveEnded();
}

void SignalCore::Close() {
  isClosed_ = true;
  latch_ = {};
  for (auto* list : {&listeners_, &once_}) {
    for (const Shared<Listener>& listener : *list) listener->signal_ = nullptr;
  }
  hasEnded_ = true;
  if (dispatching_ == 0) RemoveEnded();
}

void SignalCore::Remove(const Listener& listener) {
  if (dispatching_ > 0) {
    hasEnded_ = true;
    return;
  }
  for (auto* list : {&listeners_, &once_}) {  // from the back: owners end their subscriptions in reverse order
    const auto found = std::find_if(list->rbegin(), list->rend(), [&](const auto& l) { return l.Get() == &listener; });
    if (found == list->rend()) continue;
    // A reverse iterator's base lies one past its element: for the last of 3, this gives index 2.
    list->erase(std::next(found).base());
    return;
  }
}

void SignalCore::RemoveEnded() {
  hasEnded_ = false;
  std::vector<Shared<Listener>> ended;
  const auto hasEnded = [](const Shared<Listener>& listener) { return !listener->signal_; };
  for (auto* list : {&listeners_, &once_}) {
    std::copy_if(list->begin(), list->end(), std::back_inserter(ended), hasEnded);
    std::erase_if(*list, hasEnded);
  }
  // Released when the lists are in order again, since destroying a function may end other
  // subscriptions of this signal.
  for (const Shared<Listener>& listener : ended) listener->Release();
}

Subscription SignalBase::Add(void* function, UseFunction use, bool once) {
  Shared listener(new Listener(function, use));
  if (!core_) core_ = Shared(new SignalCore);
  return core_->Add(std::move(listener), once);
}

void SignalBase::SetLatch(Shared<Latch> latch) {
  if (!core_) core_ = Shared(new SignalCore);
  core_->SetLatch(std::move(latch));
}

}  // namespace velkor::detail
