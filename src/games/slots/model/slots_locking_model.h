#pragma once

#include "base/async/signal.h"
#include "base/reflect/inject.h"

namespace velkor::slots {

/// Keeps every slot from spinning while anybody holds a lock. One for the application.
class SlotsLockingModel {
 public:
  SlotsLockingModel() { unlockSignal_.StartAutoDispatching(); }

  Subscription Lock();
  bool IsLocked() const { return locks_ > 0; }

  // A new listener of the signal that tells the present state is called at once.
  ReadOnlySignal<>& LockSlotsSignal() { return lockSignal_; }
  ReadOnlySignal<>& UnlockSlotsSignal() { return unlockSignal_; }

 private:
  int locks_ = 0;
  Signal<> lockSignal_, unlockSignal_;
};

/// One context's share of the lock, which its sequences take and release. It ends with the context.
class SlotsLock {
 public:
  INJECT(SlotsLock(SlotsLockingModel& locking)) : locking_(locking) {}

  /// Locking twice needs one `Unlock`.
  void Lock() { lock_ = locking_.Lock(); }
  void Unlock() { lock_.End(); }

 private:
  SlotsLockingModel& locking_;
  Subscription lock_;
};

}  // namespace velkor::slots
