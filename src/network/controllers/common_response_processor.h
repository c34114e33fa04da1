#pragma once

#include "base/async/signal.h"
#include "base/reflect/inject.h"
#include "base/time/date_time.h"
#include "network/forward.h"

#include <array>
#include <cstddef>
#include <cstdint>

namespace velkor::network {

struct CommonResponseBlock;

/// The steps in which a reply's common block updates the player's state, in their order.
enum class CommonStep : uint8_t {
  PurchasePackages,
  Levels,
  Balances,  // only with balances
  Counters,
  Boosts,
  Consumables,
  SagaMap,
  SagaQuests,
  PreviewQuests,
  LevelUp,     // only with a new level
  Experience,  // only with balances; the event hub has been notified of loyalty before
  Countables,
  Count,
};

/// Spreads the common block of each reply over the features that keep a part of the player's state. Each listens at its
/// step and looks whether its part of the block is there.
class CommonResponseProcessor {
 public:
  INJECT(CommonResponseProcessor(EventManager& events)) : events_(events) {}

  ReadOnlySignal<const CommonResponseBlock&, DateTime /*requestTime*/>& At(CommonStep step) {
    return steps_[static_cast<size_t>(step)];
  }
  /// All steps, before the caller of the request goes on. Outdated balances are left out, but tell what was awarded.
  void Process(const CommonResponseBlock& common, DateTime requestTime, bool isOutdated = false);

  /// Counts the replies that have carried balances.
  uint32_t BalancesVersion() const { return balancesVersion_; }
  /// Counts one, whose call began at that version.
  void NoteBalances(uint32_t versionAtStart) {
    if (versionAtStart != balancesVersion_++) DoubtBalances();
  }
  void DoubtBalances(bool isShown = false) { balancesInDoubt_.Dispatch(isShown); }
  /// The balances applied last may not be the server's latest: two calls with balances were in flight together, or the
  /// reply to something that the player has asked for is lost. The HUD shows too little when that was paid before.
  ReadOnlySignal<bool /*isShown*/>& BalancesInDoubtSignal() { return balancesInDoubt_; }

 private:
  EventManager& events_;
  std::array<Signal<const CommonResponseBlock&, DateTime>, static_cast<size_t>(CommonStep::Count)> steps_;
  uint32_t balancesVersion_ = 0;
  Signal<bool> balancesInDoubt_;
};

}  // namespace velkor::network
